import {
  getFoundElementSelectors,
  getFoundTargetSelector,
  humanizeCookieSelector,
  humanizeFindOneDescriptor,
  humanizeTabSelector,
  humanizeTag,
  humanizeValueArray,
  isPasswordField as isPasswordSelector,
  STARTING_TAB_SELECTOR,
} from '../../find/selectors/index.ts';
import {
  type CustomFindDescriptor,
  compactWhitespace,
  convertToNormalizedFindEmailDescriptor,
  type ElementSelector,
  type FindOptions,
  FindType,
  fieldsOf,
  humanizeEmailSelector,
  isMobileFindDescriptor,
  isMobileFindSpecification,
  type MobileElementSelector,
  PropertyComparator,
} from '../page/index.ts';
import type { AnyFind } from './flow-item.ts';
import { getElementDescriptionFromMobileFindDescriptor } from './mobile-find-phrase.ts';
import { isCustomFindType } from './recorded-find.ts';
import {
  ADDITIONAL_DETAIL_SELECTORS_HUMANIZED,
  MOBILE_FULL_ATTRIBUTE_OPTION_SELECTOR_KEYS,
} from './selector-labels.ts';

interface StepWithFindFields {
  findDescriptor?: AnyFind;
  findOptions?: FindOptions | undefined;
}

/** What a step acts on, as it stands in the step's sentence after the verb. */
export function humanizeFind(step: StepWithFindFields): string | undefined {
  const descriptor = step.findDescriptor;
  const mobileFind = isMobileFindSpecification(descriptor)
    ? { findTarget: { ...descriptor }, findType: descriptor.type }
    : descriptor;
  if (isMobileFindDescriptor(mobileFind)) return getElementDescriptionFromMobileFindDescriptor(mobileFind);
  switch (descriptor?.type) {
    case FindType.FIND_FIRST:
    case FindType.FIND_LAST:
    case FindType.FIND_ALL:
    case FindType.FIND_ANY:
      return humanizeCustomFind(descriptor);
    case FindType.FIND_ONE:
      return humanizeFindOneDescriptor(descriptor);
    case 'email': {
      const { selector, configuration } = convertToNormalizedFindEmailDescriptor(descriptor);
      return humanizeEmailSelector(selector, configuration?.emailPreferences);
    }
    case 'location':
      return descriptor.url ? `URL ${descriptor.url}` : 'current URL';
    case 'cookie':
      return humanizeCookieSelector(descriptor.cookieSelector ?? {});
    case FindType.FIND_TAB: {
      const tab = descriptor.foundTabSelectors ?? {};
      return tab.uuid === STARTING_TAB_SELECTOR ? 'the initial tab' : humanizeTabSelector(tab);
    }
    default:
      return undefined;
  }
}

/** As `humanizeFind`, with words for what has none of its own. */
export const findPhrase = (step: StepWithFindFields): string => humanizeFind(step) ?? 'an element';

function humanizeCustomFind(descriptor: CustomFindDescriptor): string {
  const word = descriptor.type.replace('find_', '');
  const tag = getFoundTargetSelector(descriptor)?.tag_name;
  const subject = tag
    ? `${word} ${humanizeTag({ tag_name: tag, uuid: '' })}`
    : `${word} element${descriptor.type === FindType.FIND_ALL ? 's' : ''}`;
  return `${subject} ${humanizeQuery(descriptor)}`;
}

function humanizeQuery({ primarySelectors }: CustomFindDescriptor): string {
  const { css_query, xpath } = primarySelectors ?? {};
  if (css_query) return `matching css query "${compactWhitespace(css_query)}"`;
  return xpath ? `matching xpath "${compactWhitespace(xpath)}"` : 'matching "<unrecognized query>"';
}

/** How long a step waits for which attributes of its element. */
export function humanizeWaitUntil(step: StepWithFindFields): string | undefined {
  const { findDescriptor, findOptions } = step;
  const found = findDescriptor && getFoundElementSelectors(findDescriptor);
  if (!findOptions?.waitUntil || findDescriptor?.type !== FindType.FIND_ONE || !found) return undefined;
  const { timeoutSeconds, properties } = findOptions.waitUntil;
  const { targetAttributes, ancestorAttributes } = getWaitUntilAttributes(properties, found);
  if (!timeoutSeconds || !(targetAttributes || ancestorAttributes)) return undefined;
  const labels = isMobileFindSpecification(findDescriptor)
    ? MOBILE_FULL_ATTRIBUTE_OPTION_SELECTOR_KEYS
    : ADDITIONAL_DETAIL_SELECTORS_HUMANIZED;
  const matching = (role: string, keys: string[] | undefined) =>
    keys &&
    ` ${role} element matching ${humanizeValueArray(keys.map(key => labels[key] ?? key))} ` +
      (keys.length > 1 ? 'attributes' : 'attribute');
  const parts = [matching('target', targetAttributes), matching('ancestor', ancestorAttributes)];
  return `up to ${timeoutSeconds} seconds until${parts.filter(Boolean).join(' and')} is present`;
}

/** The attribute keys that a wait names for the found element and for its ancestor. */
function getWaitUntilAttributes(
  properties: Record<string, string[]> | undefined,
  found: ElementSelector | MobileElementSelector | ElementSelector[],
): { targetAttributes?: string[] | undefined; ancestorAttributes?: string[] | undefined } {
  const [target, ancestor] = Array.isArray(found) ? found : [found];
  const keysOf = (selector: { uuid?: string } | undefined) => {
    const keys = selector?.uuid === undefined ? undefined : properties?.[selector.uuid];
    return keys?.length ? keys : undefined;
  };
  return { targetAttributes: keysOf(target), ancestorAttributes: keysOf(ancestor) };
}

/** The words between a property and its value in the options of the find form. */
export function humanizeComparator(option: { selectorRole: string; comparator: string }): string {
  const isTarget = option.selectorRole === 'target';
  if (option.comparator === PropertyComparator.CONTAINS) return isTarget ? 'contains' : 'containing';
  return option.comparator === PropertyComparator.EQUALS && isTarget ? 'is' : '';
}

function inputSelectorOf({ findDescriptor }: StepWithFindFields) {
  const { type } = findDescriptor ?? {};
  if (type !== FindType.FIND_ONE && !isCustomFindType(type)) return undefined;
  const target = getFoundTargetSelector(findDescriptor);
  return target?.tag_name?.toLowerCase() === 'input' ? target : undefined;
}

/** It takes one line of text. */
export const isInputField = (step: StepWithFindFields): boolean => inputSelectorOf(step) !== undefined;

export const isPasswordField = (step: StepWithFindFields): boolean =>
  isPasswordSelector(inputSelectorOf(step));

export function isFindTabDescriptor(descriptor: unknown): boolean {
  return fieldsOf(descriptor).findType === FindType.FIND_TAB;
}
