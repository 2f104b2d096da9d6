import {
  type ElementSelector,
  type FindDescriptor,
  getEffectiveSelectorValue,
  PropertyComparator,
  truncateText,
} from '../../model/page/index.ts';
import { isPasswordField } from './password-field.ts';
import { numberedOrdinal } from './phrases.ts';

const labelLimit = 60;

/** An element as the log of a find names it; the level tells a target from an ancestor or a shadow host. */
export function humanizeSelector(descriptor: FindDescriptor, level: string): string {
  const { article, phrase } = describe(descriptor.selector, level);
  const ordinal = descriptor.configuration?.ordinalPreference;
  if (!ordinal) return `${article} ${phrase}`;
  return `the ${numberedOrdinal(ordinal.position ?? 1)}${ordinal.ascending ? '' : ' to the last'} ${phrase}`;
}

function describe(selector: ElementSelector, level: string): { article: string; phrase: string } {
  if (selector.href) return { article: 'a', phrase: `link to "${selector.href}"` };
  const noun = nounFor(selector, level);
  const label = labelFor(selector);
  return { article: noun === 'input field' ? 'an' : 'a', phrase: label ? `${noun} ("${label}")` : noun };
}

function nounFor({ tag_name, inputElementType }: ElementSelector, level: string): string {
  const tag = tag_name?.toLowerCase() ?? 'unknown';
  if (tag === 'button' || inputElementType === 'button' || inputElementType === 'submit') return 'button';
  const nouns: Record<string, string> = {
    iframe: 'frame',
    a: 'link',
    select: 'input field',
    input: 'input field',
  };
  return Object.hasOwn(nouns, tag) ? nouns[tag]! : `<${tag}> ${level}`;
}

function labelFor(selector: ElementSelector): string | undefined {
  const { aria_label, label, placeholder, src, value, text } = selector;
  const found = aria_label || label || placeholder || src || (!isPasswordField(selector) && value) || text;
  return found && found.length > labelLimit ? `${truncateText(found, labelLimit)}…` : found;
}

/** The properties that the user wants the element to have; absent when nothing was ever configured. */
export function humanizeConfiguredProperties(descriptor: FindDescriptor): string | undefined {
  const preferences = descriptor.configuration?.propertyPreferences;
  if (!preferences) return undefined;
  return Object.entries(preferences)
    .filter(([key, { intended }]) => intended && !(key === 'value' && isPasswordField(descriptor.selector)))
    .flatMap(([key, { comparator }]) => {
      const value = getEffectiveSelectorValue(key, descriptor.selector, preferences);
      const relation = comparator === PropertyComparator.CONTAINS ? ' contains ' : '=';
      return value === undefined ? [] : [`{${key}${relation}${value}}`];
    })
    .join(' ');
}
