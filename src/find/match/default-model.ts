import type { ElementSelector } from '../../model/page/index.ts';
import { holdsDrawnPart, isDrawnAnew } from '../recognition/element/codes.ts';
import { isNamedIn, opensChoices } from '../recognition/values/choices.ts';
import type { FindModel } from '../types.ts';
import {
  DEFAULT_CONSISTENT_PHASE_TIMEOUT_MS,
  DEFAULT_EXACT_PHASE_TIMEOUT_MS,
  FAST_CONSISTENT_PHASE_TIMEOUT_MS,
  FAST_EXACT_PHASE_TIMEOUT_MS,
  PAGE_LOAD_WAIT_FAST,
  type PageInteractionSpeed,
} from './constants.ts';
import { MODEL_FULL_WEIGHTED_LOCATORS } from './weight-tables.ts';

const DEFAULT_MODEL_ID = 'default-model';

/** Any of these names an element. How it looks, and what developers call it, is not demanded of it then. */
export const NAMING_ATTRIBUTE_IDS = [
  'innerText',
  'selector_label',
  'slotText',
  'aria-label',
  'placeholder',
  'value',
  'icon-id',
];

/** Tag and geometry tell too little, or change too easily, to be demanded of the element; so does the pointer on it. */
const notExpectedExact = [
  'selector_clickable',
  'style',
  'tagName',
  'selector_bounding_x',
  'selector_bounding_y',
  'selector_bounding_width',
  'selector_bounding_height',
  'width',
  'height',
];
const notExpectedConsistent = ['aria-owns', 'aria-controls', 'aria-labelledby', 'src', 'href'];

const references = ['id', 'name', 'for_attr', 'aria_owns', 'aria_controls', 'aria_labelledby', 'data_target'];

/** Ids that the page makes up whenever it loads are never there again. */
const isMadeUp = (selector: ElementSelector, key: string): boolean =>
  references.includes(key) && holdsDrawnPart(String(selector[key as keyof ElementSelector] ?? ''));

/** Nor are those of the page that is looked at now. */
export const isMadeUpAnew = (recorded: ElementSelector, found: ElementSelector, key: string): boolean => {
  const [before, now] = [recorded, found].map(selector => selector[key as keyof ElementSelector]);
  return references.includes(key) && Boolean(before && now) && isDrawnAnew(String(before), String(now));
};

const namingKeys = keysOf(id => NAMING_ATTRIBUTE_IDS.includes(id));
/** Of the place, whoever asks has made sure. */
const keysWithoutName = keysOf(
  id => !notExpectedExact.includes(id) && !['selector_xpath', 'selector_relative_xpath'].includes(id),
);

function keysOf(isWanted: (attributeId: string) => boolean): (keyof ElementSelector)[] {
  const rows = MODEL_FULL_WEIGHTED_LOCATORS.filter(({ attributeCanonicalId }) =>
    isWanted(attributeCanonicalId),
  );
  return [...new Set(rows.map(({ selectorKey }) => selectorKey as keyof ElementSelector))];
}

/** Whether the element in the recorded place has all that the exact phase expects of it, to the letter. */
export function isExactlyAsExpected(recorded: ElementSelector, found: ElementSelector): boolean {
  const isKept = (key: keyof ElementSelector) => !recorded[key] || recorded[key] === found[key];
  const isNamed = namingKeys.some(key => recorded[key]);
  return isNamed
    ? isKept('visible') && namingKeys.every(isKept)
    : keysWithoutName.every(
        key => isKept(key) || isMadeUp(recorded, key) || isMadeUpAnew(recorded, found, key),
      );
}

/** Expects of the element whatever its selector records, until the service has learned better. */
export function createDefaultModel(
  selector: ElementSelector,
  pageInteractionSpeed: PageInteractionSpeed,
): FindModel {
  const isFast = pageInteractionSpeed === PAGE_LOAD_WAIT_FAST;
  // "Shift: Early" is known by "Shift".
  const isChosenText = opensChoices(selector) && isNamedIn(selector.value_of ?? '');
  const recorded = MODEL_FULL_WEIGHTED_LOCATORS.filter(({ selectorKey }) => {
    const value = selector[selectorKey as keyof ElementSelector];
    return typeof value === 'string' && value !== '' && !(selectorKey === 'text' && isChosenText);
  });
  const isNamed = recorded.some(({ attributeCanonicalId }) =>
    NAMING_ATTRIBUTE_IDS.includes(attributeCanonicalId),
  );
  const isExpected = (id: string, isExact: boolean, key = '') => {
    if (isMadeUp(selector, key)) return false;
    if (isNamed)
      return (
        NAMING_ATTRIBUTE_IDS.includes(id) || id === 'selector_visible' || (isExact && id === 'selector_xpath')
      );
    return !notExpectedExact.includes(id) && (isExact || !notExpectedConsistent.includes(id));
  };
  return {
    exact_phase_timeout_ms: isFast ? FAST_EXACT_PHASE_TIMEOUT_MS : DEFAULT_EXACT_PHASE_TIMEOUT_MS,
    consistent_phase_timeout_ms: isFast
      ? FAST_CONSISTENT_PHASE_TIMEOUT_MS
      : DEFAULT_CONSISTENT_PHASE_TIMEOUT_MS,
    model_generation_version: 1,
    digest_count: 0,
    model_variant_id: DEFAULT_MODEL_ID,
    workspace_id: DEFAULT_MODEL_ID,
    selector_invariant_id: DEFAULT_MODEL_ID,
    environment_id: DEFAULT_MODEL_ID,
    created_time: 0,
    last_updated_time: 0,
    attributes: recorded.map(({ attributeCanonicalId, attributeName, selectorKey }) => ({
      attribute_id: attributeCanonicalId,
      ...(attributeName && { attribute_name: attributeName }),
      ...(selectorKey && { selector_key: selectorKey }),
      is_expected_exact_phase: isExpected(attributeCanonicalId, true, selectorKey),
      is_expected_consistent_phase: isExpected(attributeCanonicalId, false, selectorKey),
      stability: 1,
      differentiation_weight: 1,
    })),
  };
}

export function isDefaultModel(findModel: FindModel | undefined): boolean {
  return findModel?.model_variant_id === DEFAULT_MODEL_ID;
}
