import { useCallback } from 'react';
import { textOf } from '../../../model/page/index.ts';
import { useText } from '../../shell/texts/use-text.ts';

/** An attribute, a property or a style, with its value on the element that was picked. */
export interface PropertyOption {
  value: string;
  /** The property's name for people who write no code. */
  text: string;
  attrValue?: string | undefined;
  /** What an earlier step compares it with, templates included. */
  expected?: string | undefined;
  /** Nobody has chosen it: of another element another property may say more. */
  isProposed?: boolean;
}

/** What people read most stands first. */
const commonProperties = [
  'innerText',
  'chosenText',
  'text',
  'value',
  'label',
  'content-desc',
  'hint',
  'placeholderValue',
  'checked',
  'enabled',
  'disabled',
  'href',
  'placeholder',
  'title',
  'alt',
  'src',
  'className',
  'id',
];
export const isCommonProperty = (name: string): boolean => commonProperties.includes(name);
const rankOf = (name: string) => {
  const rank = commonProperties.indexOf(name);
  return rank < 0 ? commonProperties.length : rank;
};

/** The properties that say what an element is about, the best first. Those of a field change with what is in it. */
export function tellingProperties(options: readonly PropertyOption[]): readonly string[] {
  const valueAt = (name: string) => options.find(({ value }) => value === name)?.attrValue?.toLowerCase();
  const tag = valueAt('tagName');
  const isTicked = ['checkbox', 'radio'].includes(valueAt('type') ?? '');
  if (tag === 'input') return [isTicked ? 'checked' : 'value'];
  if (tag === 'textarea') return ['value'];
  if (tag === 'select') return ['chosenText', 'value'];
  return [...(valueAt('aria-checked') ? ['aria-checked'] : []), 'innerText', 'slotText', 'textContent'];
}

/** The first of the names that there is. */
export const firstOption = (
  options: readonly PropertyOption[],
  names: readonly string[],
): PropertyOption | undefined => names.map(name => options.find(({ value }) => value === name)).find(Boolean);

export type NameOfProperty = (property: string) => string;

export function usePropertyNames(): NameOfProperty {
  const text = useText('trainer');
  return useCallback(name => text(`form.property.${name}`, { defaultValue: name }), [text]);
}

export const toPropertyOptions = (
  values: Readonly<Record<string, unknown>>,
  nameOf: NameOfProperty,
): PropertyOption[] =>
  Object.entries(values)
    .map(([value, given]) => ({
      value,
      text: nameOf(value),
      ...(given !== undefined && { attrValue: textOf(given) }),
    }))
    .sort((a, b) => rankOf(a.value) - rankOf(b.value) || a.text.localeCompare(b.text));

/** Names of which nobody knows the values now. */
export const withoutValues = (names: readonly string[] = []): Record<string, undefined> =>
  Object.fromEntries(names.map(name => [name, undefined]));
