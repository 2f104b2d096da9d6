import type { MobilePlatformEnum } from '../../api/models/index.ts';
import type { Question } from '../../find/index.ts';
import {
  compareStrings,
  fieldsOf,
  getValueFromSelector,
  type MobileElementSelector,
  type PropertyPreferences,
} from '../../model/page/index.ts';
import type { PageSourceElementsMap } from '../../model/page/page-source.ts';
import { attributesOf } from './element-selector.ts';
import { findInSource, type ScreenFinding } from './find-element.ts';

/** The values by which the user tells the element, whatever was recorded of it. */
function chosenValues(find: object, selector: MobileElementSelector) {
  const { findTarget = find } = fieldsOf(find);
  const preferences: PropertyPreferences = fieldsOf(findTarget).configuration?.propertyPreferences ?? {};
  return Object.entries(preferences)
    .filter(([, { intended }]) => intended)
    .map(([key, { comparator, value = getValueFromSelector(selector, key) }]) => ({
      key,
      comparator,
      value,
    }));
}

export const isToldByValues = (find: object): boolean => chosenValues(find, {}).length > 0;

/** Finds the element of a step on the screen, by what the user says of it if that is anything. */
export function findOnScreen(
  find: object,
  selector: MobileElementSelector,
  elements: PageSourceElementsMap,
  platform: MobilePlatformEnum,
  onlyByXPath?: boolean,
  question?: Question,
): ScreenFinding {
  const wanted = chosenValues(find, selector);
  const findRecorded = () => findInSource(selector, elements, platform, onlyByXPath, question);
  if (!wanted.length) return findRecorded();
  const meant = Object.values(elements).filter(element => {
    const now = attributesOf(element, platform);
    return wanted.every(({ key, value, comparator }) =>
      compareStrings(value, String(now[key] ?? ''), comparator),
    );
  });
  const [first] = meant;
  if (!first) return { missing: true };
  const found = { hasChanged: false, count: meant.length };
  const recorded = meant.length > 1 ? findRecorded() : undefined;
  if (recorded && 'element' in recorded && !recorded.hasChanged && meant.includes(recorded.element))
    return { ...found, element: recorded.element };
  return { ...found, element: first, ...(recorded && { among: { count: meant.length, position: 1 } }) };
}
