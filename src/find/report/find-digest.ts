/*
 * Builds the digest of one finished find from its result, its configuration and a reading of the
 * page. The selector variant that located the element is settled first, then the chosen candidate
 * is described against that selector's targets, and the model checks and the heal verdict are
 * drawn from this description. One page reading is shared by the candidate's description and the
 * page attributes. Without a found candidate the digest is still made, with the fields about the
 * chosen element undefined.
 */
import { appStateAttributeMatch } from '../../model/page/dom/index.ts';
import {
  type AppStateAttribute,
  type ElementSelector,
  type FindDescriptor,
  uuidV4,
} from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { getPrimaryTextAttribute } from '../match/attribute-details.ts';
import {
  ADVANCED_AUTO_HEAL_FIND_STRATEGY_ID,
  type FindDescriptorType,
  type FindElementSelectorType,
  SELECTOR_UPDATE_TYPE_HEAL,
  SELECTOR_UPDATE_TYPE_NONE,
  SELECTOR_UPDATE_TYPE_UPDATE,
  type SelectorUpdateType,
} from '../match/constants.ts';
import { getLatestSelector, getSelectorVariant } from '../match/selector-variants.ts';
import { getNowInMillis } from '../selectors/clock.ts';
import type { FindCandidateTextSimilarity, FindModel, FindModelAttribute, FindResult } from '../types.ts';
import { toChosenCandidate, toTargetAttributeMap } from './chosen-candidate.ts';
import { getNextBestScore } from './find-details.ts';
import { getDigestContextNode } from './find-summary.ts';
import { PageReading } from './page-reading.ts';
import type { DigestAppStateAttribute, FindCandidate, FindDigest } from './types.ts';

/** What the service learns from a find: the chosen element beside the recorded one, and the page around it. */
export function toFindDigest(
  result: FindResult,
  configuration: FindExecutionConfiguration,
  selectorType: FindElementSelectorType,
  findDescriptorType: FindDescriptorType,
  findEndTime: number,
  isWaitUntil: boolean,
  didPreviousMeetCriteria: boolean,
  previous?: FindResult,
  page = new PageReading(configuration.logger),
): FindDigest {
  const { findDescriptor, findCandidates, findDetails, foundCandidate } = result;
  // A digest cannot be built without the descriptor, so this throws instead of returning a partial
  // one; callers must be ready for that.
  if (!findDescriptor) throw new Error('Undefined find descriptor in generating find digest');
  const selector = getSelectorForResultOrLatest(findDescriptor, result);
  // The copy carries the selector settled above, so the element is compared with the variant that
  // found it and not with whichever one the descriptor happens to hold.
  const chosen = describeChosenCandidate(result, { ...findDescriptor, selector }, configuration, page);
  const model: FindModel | undefined = findDescriptor.findModel;
  // Read once, so that the created and last updated times of a new digest are equal.
  const now = getNowInMillis();
  // The heal check runs only if the previous attempt met the criteria. Counts fall back to 0 when
  // the result has no details, while the candidate scores stay undefined when nothing was found.
  return {
    id: `${uuidV4()}-fd`,
    selector_invariant_id: selector.uuid ?? '',
    selector_variant_id: foundCandidate?.selectorVariantId ?? findDescriptor.selectorVariantId,
    model_variant_id: model?.model_variant_id,
    success: result.success,
    find_strategy_id: result.strategyId,
    is_rejected: false,
    is_model_exact_match: isModelPhaseMatch(model, 'is_expected_exact_phase', chosen),
    is_model_consistent_match: isModelPhaseMatch(model, 'is_expected_consistent_phase', chosen),
    is_advanced_auto_heal:
      didPreviousMeetCriteria && isAdvancedAutoHeal(result, isWaitUntil, chosen, previous),
    selector_update_type: selectorUpdateType(result),
    selector_type: selectorType,
    find_descriptor_type: findDescriptorType,
    chosen_candidate: chosen,
    top_alternative_candidates: [],
    candidate_count: findDetails?.allCandidateCount ?? 0,
    valid_candidate_count: findDetails?.validCandidateCount ?? 0,
    find_start_time: configuration.findStartTimeMs,
    step_start_time: configuration.stepStartTimeMs,
    find_end_time: findEndTime,
    created_time: now,
    last_updated_time: now,
    chosen_candidate_score: chosen?.score,
    next_best_candidate_score: getNextBestScore(findCandidates, foundCandidate),
    app_state_attributes: toAppStateAttributes(page.appState, model),
  };
}

function describeChosenCandidate(
  result: FindResult,
  descriptor: FindDescriptor,
  configuration: FindExecutionConfiguration,
  page: PageReading,
): FindCandidate | undefined {
  const { findDescriptor, findCandidates, foundCandidate } = result;
  // Nothing found means nothing to describe; the digest then has no chosen candidate, and the
  // model matches come out undefined, not false.
  if (!foundCandidate || !findDescriptor) return undefined;
  // Targets and candidate are both read relative to this one node, so it is worked out once and
  // handed to both calls.
  const contextNode = getDigestContextNode(findDescriptor, foundCandidate, configuration);
  const targets = toTargetAttributeMap(descriptor, findCandidates, contextNode, page);
  return toChosenCandidate(foundCandidate, result, configuration, targets, contextNode, page);
}

/** The selector variant that the element was found with, else the latest. */
export function getSelectorForResultOrLatest(
  descriptor: FindDescriptor,
  { foundCandidate }: FindResult,
): ElementSelector {
  // A candidate without a variant id falls back to the latest selector, and so does a find that
  // located nothing.
  return foundCandidate?.selectorVariantId
    ? getSelectorVariant(descriptor, foundCandidate.selectorVariantId)
    : getLatestSelector(descriptor);
}

function isAdvancedAutoHeal(
  result: FindResult,
  isWaitUntil: boolean,
  chosen: FindCandidate | undefined,
  previous?: FindResult,
): boolean {
  if (result.strategyId !== ADVANCED_AUTO_HEAL_FIND_STRATEGY_ID) return false;
  // An absent xpath never counts as the same choice, so two finds without one are not mistaken for
  // a repeat.
  const choseTheSame = !!chosen?.xpath && chosen.xpath === previous?.findDigest?.chosen_candidate?.xpath;
  // In a wait, choosing the previous element again is no heal, even if its text matches. Outside a
  // wait the same choice still qualifies.
  return didPrimaryTextMatch(result.findDescriptor, chosen) && !(isWaitUntil && choseTheSame);
}

/** Whether the element shows the recorded text, or one that the service judged to mean the same. */
function didPrimaryTextMatch(
  descriptor: FindDescriptor | undefined,
  chosen: FindCandidate | undefined,
): boolean {
  const primaryText = getPrimaryTextAttribute(descriptor?.findModel);
  // Without a primary text in the model there is nothing to confirm, so the answer is false and no
  // advanced heal is claimed.
  if (!descriptor || !chosen || !primaryText) return false;
  const attributeOf = (id: string | undefined) =>
    chosen.attributes.find(({ attribute_id }) => attribute_id === id);
  // A direct match settles it, and the judged texts are consulted only when it fails.
  if (attributeOf(primaryText.attribute_id)?.did_match_target) return true;
  const evaluation = descriptor.evaluation?.candidatesTextEvaluation;
  const judged = (evaluation?.candidate_text_matches ?? []) as FindCandidateTextSimilarity[];
  // The evaluation names its own attribute, which may differ from the primary one. An attribute
  // the element lacks reads as empty text.
  const found = (attributeOf(evaluation?.attribute_id)?.found_value ?? '').toLocaleLowerCase();
  // Case is ignored on both sides: a found STORE agrees with a judged Store whose match is true.
  // Judgements with any other match value are passed over.
  return judged.some(({ match, text }) => match === true && text.toLocaleLowerCase() === found);
}

/** Absent when the model expects nothing in the phase. */
function isModelPhaseMatch(
  model: FindModel | undefined,
  phase: 'is_expected_exact_phase' | 'is_expected_consistent_phase',
  chosen: FindCandidate | undefined,
): boolean | undefined {
  const expected = model?.attributes?.filter((attribute: FindModelAttribute) => attribute[phase]) ?? [];
  // This guard matters because every() on an empty list is true, which would report a match for a
  // model that expects nothing.
  if (!chosen || !expected.length) return undefined;
  const matched = new Set(
    chosen.attributes
      .filter(attribute => attribute.did_match_target)
      .map(attribute => attribute.attribute_id),
  );
  // Extra matches do no harm, but one missing attribute does: with id and name expected, matching
  // id, name and title gives true, and matching id alone gives false.
  return expected.every(attribute => matched.has(attribute.attribute_id));
}

function selectorUpdateType({ isHeal, isUpdate }: FindResult): SelectorUpdateType {
  // Heal is tested first, so a result flagged as both heal and update is recorded as a heal.
  if (isHeal) return SELECTOR_UPDATE_TYPE_HEAL;
  return isUpdate ? SELECTOR_UPDATE_TYPE_UPDATE : SELECTOR_UPDATE_TYPE_NONE;
}

function toAppStateAttributes(
  captured: AppStateAttribute[],
  model: FindModel | undefined,
): DigestAppStateAttribute[] {
  // Without a model there are no targets to add, and the captured list itself is returned, not a
  // copy.
  if (!model) return captured;
  return captured.map(attribute => {
    // May find nothing for an attribute the model has not learned; the undefined is passed on, and
    // appStateAttributeMatch decides what comes of it.
    const learned = model.app_state_attributes?.find(
      ({ attribute_id }) => attribute_id === attribute.attribute_id,
    );
    const match = appStateAttributeMatch(attribute, learned);
    // With no match to report the attribute goes out as captured, without target fields, which
    // differs from a recorded mismatch.
    if (!match) return attribute;
    // Spreads into a new object, so the captured page state keeps its original attributes.
    return {
      ...attribute,
      target_value: match.targetValue,
      did_match_target: match.isMatch,
      target_match_similarity: match.similarity,
    };
  });
}
