/*
 * Builds the results that strategies hand back, and turns successes into failures. `toFoundResult`
 * starts from a scored candidate and `elementToFindResult` from a known element or none, while
 * `composeMultiResult` joins a target's result with its ancestor's and decides anew whether the
 * pair is a heal. Found selectors carry the uuid of the recorded selector, so they can be matched
 * to it later. The given results are copied, with one exception: `composeMultiResult` writes
 * `isHeal` on the ancestor's result that it receives.
 */
import { computeRelativeXpath, type FindDescriptor, isChosenByUser } from '../../model/page/index.ts';
import { elementToSelector } from '../match/element-to-selector.ts';
import { getLatestSelector, getSelectorVariant } from '../match/selector-variants.ts';
import { toFindDetails } from '../report/find-details.ts';
import { getDigestContextNode, toFindSummaryPrototype } from '../report/find-summary.ts';
import type { EvaluatedCandidates, FindResult, ScoredCandidate } from '../types.ts';
import type { FindExecutionConfiguration } from './execution-configuration.ts';
import {
  isAnotherAncestor,
  isAtomicResultAnAutoHeal,
  isMultiResultAnAutoHeal,
  isUpdate,
} from './heal-rules.ts';

export function toFoundResult(
  strategyId: string,
  descriptor: FindDescriptor,
  evaluated: EvaluatedCandidates,
  chosen: ScoredCandidate,
  configuration?: FindExecutionConfiguration,
): FindResult {
  // The selector is replaced by the variant that the candidate was matched with. Uuid, update and
  // heal are then judged against that variant and not against the first recorded one.
  const findDescriptor: FindDescriptor = {
    ...descriptor,
    selector: getSelectorVariant(descriptor, chosen.selectorVariantId),
  };
  const { uuid } = findDescriptor.selector;
  // `foundCandidate` keeps the attributes as they were read, while `foundSelector` has the
  // recorded uuid. For an unreported find the conditional spread adds nothing, so details and
  // summary are absent.
  return {
    findDescriptor,
    findCandidates: evaluated,
    ...(configuration?.isReported && describeFind(findDescriptor, evaluated, chosen, configuration)),
    foundCandidate: chosen,
    foundElement: chosen.candidate,
    foundSelector: withUuid(chosen.attributes, uuid),
    isUpdate: isUpdate(findDescriptor, chosen),
    isHeal: isAtomicResultAnAutoHeal(strategyId, findDescriptor, chosen),
    ...(uuid !== undefined && { primarySelectorUuid: uuid }),
    strategyId,
    success: true,
    meetsCriteriaForAdvancedAutoHeal: false,
  };
}

/**
 * The summary is built from the details and the context node, so both come first.
 */
function describeFind(
  descriptor: FindDescriptor,
  evaluated: EvaluatedCandidates,
  chosen: ScoredCandidate,
  configuration: FindExecutionConfiguration,
): Pick<FindResult, 'findDetails' | 'findSummary'> {
  const findDetails = toFindDetails(evaluated, chosen, configuration.returnSimilarityMatrix);
  const contextNode = getDigestContextNode(descriptor, chosen, configuration);
  const findSummary = toFindSummaryPrototype(descriptor, configuration, findDetails, chosen, contextNode);
  return { findDetails, findSummary };
}

/**
 * Passing no element is what makes the result a failure. A missing descriptor stays missing.
 */
export function toFailedResult(strategyId: string, descriptor?: FindDescriptor): FindResult {
  return elementToFindResult(
    strategyId,
    undefined,
    descriptor && { ...descriptor, selector: getLatestSelector(descriptor) },
  );
}

/** For an element that is known in advance; without one, a failed result. */
export function elementToFindResult(
  strategyId: string,
  element?: Element,
  descriptor?: FindDescriptor,
): FindResult {
  const result: FindResult = {
    findCandidates: { validCandidates: [], invalidCandidates: [], minimumScore: 0 },
    isHeal: false,
    isUpdate: false,
    strategyId,
    success: element !== undefined,
    meetsCriteriaForAdvancedAutoHeal: false,
  };
  const uuid = descriptor?.selector.uuid;
  if (descriptor) result.findDescriptor = descriptor;
  if (uuid !== undefined) result.primarySelectorUuid = uuid;
  if (element) {
    // With a descriptor, its uuid replaces the one that was read, and is removed if the descriptor
    // has none. Without a descriptor, the selector stays as read.
    const read = elementToSelector(element);
    const attributes = descriptor ? withUuid(read, uuid) : read;
    result.foundElement = element;
    result.foundSelector = attributes;
    result.findCandidates.validCandidates.push({
      candidate: element,
      score: 0,
      xpath: read.xpath ?? '',
      attributes,
      selectorVariantId: descriptor?.selectorVariantId ?? read.uuid ?? '',
    });
  }
  return result;
}

/** What was found before stays readable; there is just no element to act on. */
export function convertToFailed(result: FindResult): FindResult {
  // Works on a shallow copy and leaves the given result intact. `isHeal` survives, so a rejected
  // heal can still be told from a plain miss. Ancestors are converted as well, so no level is left
  // with an element or selector.
  const { foundElement: _element, foundSelector: _selector, ...failed } = result;
  if (failed.findDigest) failed.findDigest = { ...failed.findDigest, success: false };
  if (failed.auxiliaryFindResults) {
    failed.auxiliaryFindResults = Object.fromEntries(
      Object.entries(failed.auxiliaryFindResults).map(([uuid, entry]) => [uuid, convertToFailed(entry)]),
    );
  }
  return { ...failed, success: false };
}

/** The target's result with its ancestor's attached. */
export function composeMultiResult(
  targetDescriptor: FindDescriptor,
  targetResult: FindResult,
  ancestorDescriptor: FindDescriptor,
  ancestorResult: FindResult,
): FindResult {
  const target = { ...targetDescriptor, selector: getLatestSelector(targetDescriptor) };
  const ancestor = { ...ancestorDescriptor, selector: getLatestSelector(ancestorDescriptor) };
  const ancestorUuid = ancestor.selector.uuid ?? '';
  // The target has been recognised by itself: of what is around it, parts may change.
  if (!isChosenByUser(ancestor)) ancestorResult.isHeal = isAnotherAncestor(targetResult, ancestorResult);
  // `isMultiResultAnAutoHeal` reads the ancestor's `isHeal`, so the line above has to settle it
  // first. An update of either part makes the whole an update.
  const composed: FindResult = {
    ...targetResult,
    auxiliaryFindResults: { [ancestorUuid]: ancestorResult },
    isHeal: isMultiResultAnAutoHeal(target, targetResult, ancestor, ancestorResult),
    isUpdate: targetResult.isUpdate || ancestorResult.isUpdate,
  };
  if (target.selector.uuid !== undefined) composed.primarySelectorUuid = target.selector.uuid;
  // A failed target has no selector and gets no path.
  if (composed.foundSelector) {
    // A target that was found alone has no path from its ancestor but the recorded one.
    const ancestorXpath = ancestorResult.foundSelector?.xpath;
    // For '/html/body/div/span' below '/html/body/div' this gives './span'. If the ancestor was
    // not found, or the target does not lie below it, the recorded path is used.
    const relativeXpath =
      (ancestorXpath && computeRelativeXpath(composed.foundSelector.xpath ?? '', ancestorXpath)) ||
      target.selector.relative_xpath;
    // The path that the selector brought along is dropped first, so it cannot survive when neither
    // source has one.
    const { relative_xpath: _own, ...foundSelector } = composed.foundSelector;
    composed.foundSelector = {
      ...foundSelector,
      findable_ancestor_uuid: ancestorUuid,
      ...(relativeXpath && { relative_xpath: relativeXpath }),
    };
  }
  // Once the pair is no heal, the ancestor must not claim to be one. The object is already
  // attached to `composed`, so the change shows there.
  if (!composed.isHeal) ancestorResult.isHeal = false;
  return composed;
}

function withUuid<Selector extends { uuid?: string }>(
  selector: Selector,
  uuid: string | undefined,
): Selector {
  // Returns the same object when nothing changes and a copy otherwise, so a candidate's attributes
  // are not altered. An undefined uuid is deleted, which leaves no empty key behind.
  if (selector.uuid === uuid) return selector;
  const copy = { ...selector };
  if (uuid === undefined) delete copy.uuid;
  else copy.uuid = uuid;
  return copy;
}
