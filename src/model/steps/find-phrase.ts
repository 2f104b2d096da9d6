import {
  cookiePhrase,
  elementPhrase,
  emailPhrase,
  getFoundElementSelectors,
  getFoundTargetSelector,
  isPasswordField as isPasswordSelector,
  listOf,
  STARTING_TAB_SELECTOR,
  tabPhrase,
  tagPhrase,
} from '../../find/selectors/index.ts';
import {
  type CustomFindDescriptor,
  compactWhitespace,
  convertToNormalizedFindEmailDescriptor,
  type ElementSelector,
  type FindOptions,
  FindType,
  fieldsOf,
  inEnglish,
  isMobileFindDescriptor,
  isMobileFindSpecification,
  type MobileElementSelector,
  type Phrase,
  PropertyComparator,
  phraseOf,
  quoted,
  say,
  withVariableNames,
} from '../page/index.ts';
import { chosenElementPhrase } from './chosen-element.ts';
import type { AnyFind } from './flow-item.ts';
import { mobileElementPhrase } from './mobile-find-phrase.ts';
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
  const found = phraseOfFind(step);
  return found && inEnglish(found);
}

export function phraseOfFind(step: StepWithFindFields, isForValue = false): Phrase | undefined {
  const descriptor = step.findDescriptor;
  const mobileFind = isMobileFindSpecification(descriptor)
    ? { findTarget: { ...descriptor }, findType: descriptor.type }
    : descriptor;
  if (isMobileFindDescriptor(mobileFind)) return mobileElementPhrase(mobileFind);
  switch (descriptor?.type) {
    case FindType.FIND_FIRST:
    case FindType.FIND_LAST:
    case FindType.FIND_ALL:
    case FindType.FIND_ANY:
      return phraseOfCustomFind(descriptor);
    case FindType.FIND_ONE: {
      const named = withVariableNames(descriptor, step.findOptions);
      return chosenElementPhrase(named) ?? elementPhrase(named, isForValue);
    }
    case 'email': {
      const { selector, configuration } = convertToNormalizedFindEmailDescriptor(descriptor);
      return emailPhrase(selector, configuration?.emailPreferences);
    }
    case 'location':
      return descriptor.url ? say`URL ${descriptor.url}` : say`current URL`;
    case 'cookie':
      return cookiePhrase(descriptor.cookieSelector ?? {});
    case FindType.FIND_TAB: {
      const tab = descriptor.foundTabSelectors ?? {};
      return tab.uuid === STARTING_TAB_SELECTOR ? say`the initial tab` : tabPhrase(tab);
    }
    default:
      return undefined;
  }
}

/** As `humanizeFind`, with words for what has none of its own. */
export const findPhrase = (step: StepWithFindFields): Phrase => phraseOfFind(step) ?? say`an element`;

/** By what its text is the value of, whatever it says. */
export const valuePhrase = (step: StepWithFindFields): Phrase => phraseOfFind(step, true) ?? say`an element`;

function phraseOfCustomFind({ type, primarySelectors, ...find }: CustomFindDescriptor): Phrase {
  const tag = getFoundTargetSelector({ type, primarySelectors, ...find })?.tag_name;
  const isAll = type === FindType.FIND_ALL;
  const subject = tag ? tagPhrase({ tag_name: tag, uuid: '' }) : isAll ? say`elements` : say`element`;
  const { css_query, xpath } = primarySelectors ?? {};
  const chosen = phraseOf(`${type.replace('find_', '')} {}`, subject);
  if (css_query) return say`${chosen} matching css query ${quoted(compactWhitespace(css_query))}`;
  if (xpath) return say`${chosen} matching xpath ${quoted(compactWhitespace(xpath))}`;
  return say`${chosen} matching ${quoted('<unrecognized query>')}`;
}

/** How long a step waits for which attributes of its element. */
export function humanizeWaitUntil(step: StepWithFindFields): string | undefined {
  const condition = waitPhrase(step);
  return condition && inEnglish(condition);
}

export function waitPhrase(step: StepWithFindFields): Phrase | undefined {
  const { findDescriptor, findOptions } = step;
  const found = findDescriptor && getFoundElementSelectors(findDescriptor);
  if (!findOptions?.waitUntil || findDescriptor?.type !== FindType.FIND_ONE || !found) return undefined;
  const { timeoutSeconds, properties } = findOptions.waitUntil;
  const { targetAttributes, ancestorAttributes } = getWaitUntilAttributes(properties, found);
  if (!timeoutSeconds || !(targetAttributes || ancestorAttributes)) return undefined;
  const labels = isMobileFindSpecification(findDescriptor)
    ? MOBILE_FULL_ATTRIBUTE_OPTION_SELECTOR_KEYS
    : ADDITIONAL_DETAIL_SELECTORS_HUMANIZED;
  const attributes = (keys: string[]) => {
    const list = listOf(keys.map(key => phraseOf(labels[key] ?? key)));
    return keys.length > 1 ? say`${list} attributes` : say`${list} attribute`;
  };
  const elements = [
    ...(targetAttributes ? [say`target element matching ${attributes(targetAttributes)}`] : []),
    ...(ancestorAttributes ? [say`ancestor element matching ${attributes(ancestorAttributes)}`] : []),
  ];
  return say`up to ${timeoutSeconds} seconds until ${listOf(elements)} is present`;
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

/** The step's element is a field for one line of text. */
export const isInputField = (step: StepWithFindFields): boolean => inputSelectorOf(step) !== undefined;

export const isPasswordField = (step: StepWithFindFields): boolean =>
  isPasswordSelector(inputSelectorOf(step));

export function isFindTabDescriptor(descriptor: unknown): boolean {
  return fieldsOf(descriptor).findType === FindType.FIND_TAB;
}
