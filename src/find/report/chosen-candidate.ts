/*
 * Builds the report on a find: what was recorded of the element, what the chosen element shows
 * now, and how well the two agree attribute by attribute. toTargetAttributeMap describes the
 * recorded side, and toChosenCandidate takes such a map and lays the found side over its entries,
 * so the map has to be ready first. Both draw their attributes from attributesToReport, leave out
 * what isSecret names, and take their counts in the document from the PageReading passed in.
 */
import {
  type AttributeDetails,
  type ElementSelector,
  type FindDescriptor,
  getComparatorForAttribute,
  getEffectiveValue,
  getIsUserIntended,
  truncateText,
  uuidV4,
} from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { stripSelectorReferences } from '../action/strip-references.ts';
import type { CandidateTracker } from '../locate/candidate-tracker.ts';
import { withElementConstraints } from '../locate/decorators.ts';
import { FindResultLogSeverity, FindResultLogType } from '../match/constants.ts';
import { ALL_LOCATOR_CREATORS, createOtherAttributeLocatorDetails } from '../match/locator-details.ts';
import { getNowInMillis } from '../selectors/clock.ts';
import { isPasswordField } from '../selectors/password-field.ts';
import type {
  EvaluatedCandidates,
  FindResult,
  LocatorDetails,
  PropertyPreferences,
  ScoredCandidate,
} from '../types.ts';
import { allCandidates } from './find-details.ts';
import { stringify } from './logger.ts';
import type { PageReading } from './page-reading.ts';
import type { FindCandidate, FindCandidateAttribute, FindTargetAttribute } from './types.ts';

const FIND_DIGEST_ATTRIBUTE_VALUE_TRUNCATION_LIMIT = 1000;
const anyNumberOfElements = [withElementConstraints(false)];

function truncateDigestValue(text: string): string {
  return truncateText(text, FIND_DIGEST_ATTRIBUTE_VALUE_TRUNCATION_LIMIT);
}

/** What was recorded of each attribute, by attribute id. */
export function toTargetAttributeMap(
  descriptor: FindDescriptor,
  evaluated: EvaluatedCandidates,
  contextNode: Node | undefined,
  page: PageReading,
): Map<string, FindTargetAttribute> {
  const preferences = descriptor.configuration?.propertyPreferences;
  // Two forms of one selector are kept apart: wholePage carries no context node and goes into the
  // page counts, while the form in context goes to the value reading and the matcher.
  const wholePage = stripSelectorReferences(descriptor.selector);
  const selector = inContext(wholePage, contextNode);
  const candidates = allCandidates(evaluated);
  const records = new Map<string, FindTargetAttribute>();
  for (const details of attributesToReport(otherAttributeIds(selector))) {
    const value = getEffectiveValue(details, selector, preferences);
    // An attribute skipped here has no entry in the map, and toChosenCandidateAttributes then
    // falls back to its bare names, without a target value.
    if (!value || isSecret(details, selector)) continue;
    const locator = details.locatorCreator(anyNumberOfElements);
    // Where canOnlyMatch is set, the two counts in the DOM are left out as keys, not reported as
    // zero; the count among the candidates is still given.
    const { canOnlyMatch } = details;
    records.set(details.attributeCanonicalId, {
      ...namesOf(details, preferences),
      target_value: truncateDigestValue(value),
      ...(!canOnlyMatch && {
        total_target_matches_in_dom: page.count(locator, wholePage, true, preferences),
        total_target_matches_in_dom_any_tag: page.count(locator, wholePage, false, preferences),
      }),
      total_target_matches_in_candidates: locator.matcher.getMatchedCandidatesCount(
        selector,
        candidates,
        preferences,
      ),
    });
  }
  return records;
}

/** The found element as the service receives it. The element is read and tracked once more. */
export function toChosenCandidate(
  found: ScoredCandidate,
  result: FindResult,
  { candidateTracker: tracker, logger }: FindExecutionConfiguration,
  targets: Map<string, FindTargetAttribute>,
  contextNode: Node | undefined,
  page: PageReading,
): FindCandidate {
  const element = found.candidate;
  // Without a found selector, the template carries nothing but the uuid of the primary selector,
  // or 'unknown' if that is missing too.
  const template = result.foundSelector
    ? inContext(result.foundSelector, contextNode)
    : { uuid: result.primarySelectorUuid ?? 'unknown' };
  // Tracks the element again before its id and times are asked for below, so those reads see the
  // tracker as this call leaves it.
  const selector = stripSelectorReferences(tracker.generateAndTrackSelector(element, template));
  // The comparison is with undefined, so a tracked time of 0 is kept. The fallback is a function
  // because it should run only when the time is missing, after the warning has been logged.
  const timeOr = (name: string, time: number | undefined, fallback: () => number) => {
    if (time !== undefined) return time;
    const message = `Element with no ${name} time tracked (element xpath ${found.xpath})`;
    logger.logInternal('FindDetails', FindResultLogType.Error, FindResultLogSeverity.Warn, message);
    return fallback();
  };
  // Taken ahead of the record because it is also the fallback for the last located time: with
  // neither time tracked, both fields carry the same moment instead of two readings of the clock.
  const firstLocated = timeOr('first located', tracker.getFirstLocatedTime(element), getNowInMillis);
  return {
    id: tracker.getCandidateId(element) ?? uuidV4(),
    xpath: found.xpath,
    selector: stringify(withShortTexts(selector)),
    first_located_time: firstLocated,
    last_located_time: timeOr('last located', tracker.getLastLocatedTime(element), () => firstLocated),
    last_changed_time: timeOr('last changed', tracker.getLastChangedTime(element), getNowInMillis),
    score: found.score,
    attributes: toChosenCandidateAttributes(found, result, tracker, targets, contextNode, page),
    evaluation_selector_variant_id: found.selectorVariantId,
  };
}

function toChosenCandidateAttributes(
  found: ScoredCandidate,
  result: FindResult,
  tracker: CandidateTracker,
  targets: Map<string, FindTargetAttribute>,
  contextNode: Node | undefined,
  page: PageReading,
): FindCandidateAttribute[] {
  const descriptor = result.findDescriptor;
  if (!descriptor) throw new Error('Undefined find descriptor in generating find digest');
  const recorded = descriptor.selector;
  const preferences = descriptor.configuration?.propertyPreferences;
  const wholePage = stripSelectorReferences(found.attributes);
  const selector = inContext(wholePage, contextNode);
  const firstSelector = tracker.getFirstSelector(found.candidate);
  const candidates = allCandidates(result.findCandidates);
  // Joins the ids of both sides, so an attribute that was lost or newly gained is still looked at;
  // the set keeps an id present on both sides from being reported twice.
  const otherIds = new Set([...otherAttributeIds(wholePage), ...otherAttributeIds(recorded)]);

  return attributesToReport(otherIds).flatMap<FindCandidateAttribute>(details => {
    // Read without the preferences that toTargetAttributeMap passes for the recorded value.
    const value = getEffectiveValue(details, wholePage);
    const target = targets.get(details.attributeCanonicalId) ?? namesOf(details, preferences);
    if (isSecret(details, recorded)) return [];
    // With no value on either side nothing is reported. With a recorded value alone the entry says
    // that it did not match; with a found value alone it goes on to the comparison, without a
    // target value.
    if (!value) return target.target_value === undefined ? [] : [{ ...target, ...noMatch }];
    const locator = details.locatorCreator(anyNumberOfElements);
    const { matcher } = locator;
    const { canOnlyMatch } = details;
    const { weight, matchCategory } = matcher.matchWeight(descriptor, selector, true);
    // Changes and matches are judged on the full values, and shortening touches just the reported
    // text. A difference beyond the truncation limit can therefore show as a change although the
    // reported part looks the same.
    return [
      {
        ...target,
        found_value: truncateDigestValue(value),
        is_found_value_truncated: truncateDigestValue(value).length < value.length,
        was_located_by:
          !canOnlyMatch &&
          tracker.getCandidateWasLocatedBy(
            found.candidate,
            recorded.uuid ?? '',
            locator.getLocatorId(),
            contextNode,
          ),
        did_change_from_first_found:
          firstSelector !== undefined && getEffectiveValue(details, firstSelector) !== value,
        did_match_target: matcher.areMatched(recorded, selector, preferences),
        target_match_similarity: matcher.similarity(recorded, selector, preferences),
        target_match_weight: weight,
        target_match_type: matchCategory,
        ...(!canOnlyMatch && {
          total_found_matches_in_dom: page.count(locator, wholePage, true),
          total_found_matches_in_dom_any_tag: page.count(locator, wholePage, false),
        }),
        total_found_matches_in_candidates: matcher.getMatchedCandidatesCount(selector, candidates),
      },
    ];
  });
}

/**
 * Spread over a target whose attribute the found element lacks. The keys for the found value and
 * its counts stay absent.
 */
const noMatch = {
  did_match_target: false,
  target_match_similarity: 0,
  target_match_weight: 0,
  target_match_type: 'none',
} as const;

/**
 * Entries with neither a selector key nor an attribute name are dropped, since namesOf could name
 * no source for them. Array.from also passes the index as a second argument to the creator, which
 * matters if that ever gains another parameter.
 */
function attributesToReport(otherIds: Iterable<string>): LocatorDetails[] {
  const others = Array.from(otherIds, createOtherAttributeLocatorDetails);
  return [...ALL_LOCATOR_CREATORS, ...others].filter(
    ({ selectorKey, attributeName }) => selectorKey || attributeName,
  );
}

function otherAttributeIds({ other_attributes = [] }: ElementSelector): string[] {
  return other_attributes.map(({ id }) => id);
}

function namesOf(details: AttributeDetails, preferences?: PropertyPreferences): FindTargetAttribute {
  const { attributeCanonicalId, selectorKey, attributeName } = details;
  return {
    attribute_id: attributeCanonicalId,
    ...(selectorKey && { selector_key: selectorKey }),
    ...(attributeName && { attribute_name: attributeName }),
    target_comparator: getComparatorForAttribute(details, preferences),
    is_user_intended: getIsUserIntended(details, preferences),
  };
}

/** What was typed into a password field stands in some older selectors; it never goes out. */
export function isSecret({ selectorKey }: AttributeDetails, recorded: ElementSelector): boolean {
  // The recorded selector decides, even when the found element is being reported, so both sides of
  // the comparison leave out the same attribute.
  return selectorKey === 'value' && isPasswordField(recorded);
}

/**
 * Copies the selector when there is a context node, so the caller's own object stays free of it;
 * without one, the very same object comes back.
 */
function inContext(selector: ElementSelector, contextNode: Node | undefined): ElementSelector {
  return contextNode ? { ...selector, currentContextNode: contextNode } : selector;
}

/**
 * Shortens strings that stand directly on the selector. Lists and nested objects pass through as
 * they are, with their texts at full length.
 */
function withShortTexts(selector: ElementSelector): ElementSelector {
  return Object.fromEntries(
    Object.entries(selector).map(([key, value]) => [
      key,
      typeof value === 'string' ? truncateDigestValue(value) : value,
    ]),
  );
}
