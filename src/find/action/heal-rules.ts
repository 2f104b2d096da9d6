import { renderedText } from '../../model/page/dom/index.ts';
import {
  compareStrings,
  descriptorHasIntendedProperties,
  descriptorHasOrdinalPreference,
  type ElementSelector,
  type FindDescriptor,
  getComparator,
  getEffectiveSelectorValue,
  ignoreValueAttribute,
  isChosenByUser,
  isSimpleElementSelector,
  type OtherAttribute,
  PROTOTYPE_TO_SELECTOR_ATTRIBUTE_MAP,
} from '../../model/page/index.ts';
import {
  areMatchedByHash,
  COMPARED_TEXT_LENGTH,
  normalizeTextFor,
  normalizeTextForMatching,
  normalizeWholeText,
} from '../match/matching.ts';
import { getLatestOverrideSelector, IDENTIFYING_PROPERTIES } from '../match/selector-variants.ts';
import { shareCode } from '../recognition/element/codes.ts';
import { compareNames } from '../recognition/element/names.ts';
import { hasSameTextAround } from '../recognition/recognition.ts';
import { compareRows, isRowCalled } from '../recognition/rows/compare-rows.ts';
import type { FindResult, ScoredCandidate } from '../types.ts';

/** What they demand is compared, whatever the element's tag is. */
const MODEL_STRATEGY_IDS = ['ModelExactFindStrategy', 'ModelConsistentFindStrategy'];

/** Their results are never heals, unless the user's intended values say so. */
const NON_HEALING_STRATEGY_IDS = [
  'RepeatedElementFindStrategy',
  'PlaceInRowFindStrategy',
  'WaitUntilFindStrategy',
  'FindSummaryStrategy',
  'OverriddenFindOneStrategy',
  ...MODEL_STRATEGY_IDS,
];

/** All that was read of the element itself; title and address are the page's. */
const UPDATE_COMPARED_PROPERTIES = [
  ...Object.values(PROTOTYPE_TO_SELECTOR_ATTRIBUTE_MAP),
  'relative_xpath',
].filter(key => !['uuid', 'title', 'url'].includes(key));

/** Whether the element is another one than the one that was recorded. */
export function isAtomicResultAnAutoHeal(
  strategyId: string,
  descriptor: FindDescriptor,
  candidate: ScoredCandidate,
): boolean {
  const isByPosition = descriptorHasOrdinalPreference(descriptor);
  if (descriptorHasIntendedProperties(descriptor)) {
    const misses = missesIntendedProperties(descriptor, candidate);
    if (misses || !isByPosition) return misses;
  }
  if (!isByPosition && isInOtherRow(descriptor, candidate)) return true;
  const finders = [strategyId, candidate.findStrategy?.getStrategyId() ?? ''];
  if (finders.some(id => MODEL_STRATEGY_IDS.includes(id))) return hasOtherTag(descriptor, candidate);
  if (finders.some(id => NON_HEALING_STRATEGY_IDS.includes(id))) return false;
  const isExpected = isRowChosen(descriptor) ? isCalledTheSame : isKnownElement;
  return isByPosition || !isExpected(descriptor, candidate);
}

const isRowChosen = ({ auxiliaryDescriptors = [] }: FindDescriptor): boolean =>
  auxiliaryDescriptors.some(isChosenByUser);

/** In the row that the user asks for stands another element than the recorded one, with an address of its own. */
const isCalledTheSame = (descriptor: FindDescriptor, candidate: ScoredCandidate): boolean =>
  !hasOtherTag(descriptor, candidate) && (compareNames(descriptor.selector, candidate.attributes) ?? 1) === 1;

function isInOtherRow(descriptor: FindDescriptor, { candidate }: ScoredCandidate): boolean {
  if (!candidate || isRowChosen(descriptor)) return false;
  const row = compareRows(descriptor.selector, candidate);
  const { own_row, stands_by } = descriptor.selector;
  return own_row || stands_by ? row !== 'same' : row === 'other';
}

/** Whatever else it says by now. */
const isInRowOfThatName = ({ selector }: FindDescriptor, { foundCandidate }: FindResult): boolean =>
  foundCandidate !== undefined &&
  isRowCalled(selector) &&
  compareRows(selector, foundCandidate.candidate) === 'same';

const hasOtherTag = ({ selector }: FindDescriptor, { attributes }: ScoredCandidate): boolean =>
  Boolean(selector.tag_name && attributes.tag_name) &&
  selector.tag_name!.toLowerCase() !== attributes.tag_name!.toLowerCase();

export function isMultiResultAnAutoHeal(
  target: FindDescriptor,
  targetResult: FindResult,
  ancestor: FindDescriptor,
  ancestorResult: FindResult,
): boolean {
  if (!targetResult.success) return false;
  // Without the row that the user asked for, the target is only one that looks like it.
  if (isChosenByUser(ancestor) && !ancestorResult.foundCandidate) return true;
  if (![ancestor, target].some(descriptorHasIntendedProperties)) {
    return targetResult.isHeal || (ancestorResult.isHeal && !isInRowOfThatName(target, targetResult));
  }
  const misses = (descriptor: FindDescriptor, { foundCandidate, isHeal }: FindResult) =>
    (descriptorHasOrdinalPreference(descriptor) && isHeal) ||
    (foundCandidate !== undefined &&
      descriptorHasIntendedProperties(descriptor) &&
      missesIntendedProperties(descriptor, foundCandidate));
  return misses(target, targetResult) || misses(ancestor, ancestorResult);
}

/** So much of an ancestor's words may change before it counts as another one. */
const shareOfWordsThatStay = 0.75;

/**
 * An ancestor tells its target from others that look the same. One that stands in the recorded place and has the
 * recorded size, but shows other words, is the next row after the recorded one has gone. What a page puts on top moves
 * the recorded words down, and takes none away.
 */
export function isAnotherAncestor(targetResult: FindResult, ancestorResult: FindResult): boolean {
  const found = ancestorResult.foundCandidate;
  if (!found || NON_HEALING_STRATEGY_IDS.includes(ancestorResult.strategyId)) return false;
  const targetWords = toWords(targetResult.findDescriptor?.selector);
  const recordedWords = toWords(ancestorResult.findDescriptor?.selector).filter(
    word => !targetWords.includes(word),
  );
  const foundWords = new Set(normalizeWholeText(renderedText(found.candidate) ?? '').split(' '));
  const kept = recordedWords.filter(word => foundWords.has(word));
  return kept.length < shareOfWordsThatStay * recordedWords.length;
}

/** The last one may be cut. */
function toWords({ text = '' }: ElementSelector = {}): string[] {
  const compared = normalizeTextForMatching(text);
  const words = compared.split(' ').filter(Boolean);
  return compared.length < COMPARED_TEXT_LENGTH ? words : words.slice(0, -1);
}

/** Whether the element is the recorded one with some property changed. */
export function isUpdate({ selector }: FindDescriptor, { attributes }: ScoredCandidate): boolean {
  return (
    !areMatchedByHash(selector, attributes, UPDATE_COMPARED_PROPERTIES) ||
    !otherAttributesMatch(selector.other_attributes, attributes.other_attributes)
  );
}

function otherAttributesMatch(
  first: OtherAttribute[] | undefined,
  second: OtherAttribute[] | undefined,
): boolean {
  if (!first || !second) return !first && !second;
  return (
    first.length === second.length &&
    first.every(({ id, value, is_truncated }) =>
      second.some(other => other.id === id && other.value === value && other.is_truncated === is_truncated),
    )
  );
}

export function shouldFailAutoHealedResult({ isHeal }: FindResult, isAutoHealAuthorized: boolean): boolean {
  return isHeal && !isAutoHealAuthorized;
}

/** Some value that the user insists on is missing, and was not accepted in another form either. */
function missesIntendedProperties(descriptor: FindDescriptor, { attributes }: ScoredCandidate): boolean {
  const preferences = descriptor.configuration?.propertyPreferences;
  const waitedFor = descriptor.findOptions?.waitUntil?.properties?.[descriptor.selector.uuid ?? ''] ?? [];
  const intended = Object.entries(preferences ?? {}).filter(([, preference]) => preference.intended);
  const keys = new Set([...intended.map(([key]) => key), ...waitedFor.filter(key => key != null)]);
  const misses = (selector: ElementSelector) =>
    [...keys].some(key => {
      const expected = getEffectiveSelectorValue(key, selector, preferences);
      const found = getEffectiveSelectorValue(key, attributes);
      const comparator = getComparator(key, preferences);
      // As their matchers compare them.
      const isText = key === 'text' || key === 'label';
      const [wanted, shown] = [expected, found].map(value =>
        isText && value ? normalizeTextFor(comparator, value) : value,
      );
      return !compareStrings(wanted, shown, comparator);
    });
  const override = getLatestOverrideSelector(descriptor);
  return misses(descriptor.selector) && (!override || misses(override));
}

/** A field is the same with something else in it. */
const withoutWritten = ({ value, ...selector }: ElementSelector): ElementSelector =>
  ignoreValueAttribute(selector) ? selector : { ...selector, ...(value && { value }) };

function isKnownElement(
  descriptor: FindDescriptor,
  { attributes: found, candidate }: ScoredCandidate,
): boolean {
  const { selector, originalSelector, overrides = [] } = descriptor;
  const known = [
    ...overrides
      .map(override => override.selector)
      .filter(override => isSimpleElementSelector(override) && override.uuid === found.uuid),
    ...(originalSelector ? [originalSelector] : []),
    selector,
  ];
  // Two icons are not the same button because neither has a text.
  return known.some(recorded => {
    const [then, now] = [recorded, found].map(withoutWritten);
    if (!areMatchedByHash(then, now, IDENTIFYING_PROPERTIES)) return false;
    const likeness = compareNames(recorded, found);
    if (likeness === undefined && candidate && hasSameTextAround(recorded, candidate)) return true;
    return likeness === 1 || shareCode(recorded, found);
  });
}
