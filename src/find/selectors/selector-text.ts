import {
  buildStepArgumentString,
  type ElementSelector,
  escapeZerezuzezoString,
  type FindDescriptor,
  type FindOptions,
  ignoreValueAttribute,
  isMobileElementSelector,
  type MobileElementSelector,
  serializeStepArgumentValue,
} from '../../model/page/index.ts';

/** What the user typed tells no element from another, unlike the caption of a button or the value of a choice. */
const isWritten = (selector: ElementSelector, key: string): boolean =>
  key === 'value' ? !ignoreValueAttribute(selector) : key !== 'currentContextNode';

/** A selector as script text. Two selectors with the same text name the same element. */
export function buildElementSelectorString(selector: ElementSelector | MobileElementSelector): string {
  if (isMobileElementSelector(selector)) {
    const attributes = Object.entries(selector.android ?? selector.iOS ?? {});
    return writeEntries(attributes.map(([key, value]) => `${key}: "${escapeZerezuzezoString(value)}"`));
  }
  const written = { ...selector, selector_type: selector.selector_type || 'element' };
  return writeEntries(
    Object.entries(written)
      .filter(([key]) => isWritten(selector, key))
      .map(([key, value]) => [key, serializeStepArgumentValue(value, true)])
      .filter(([, text]) => text !== undefined)
      .map(([key, text]) => `${key}: ${text}`),
  );
}

export function buildFindDescriptorString(descriptor: FindDescriptor): string {
  const { selector, configuration, shadowParents } = descriptor;
  const isConfigured =
    configuration?.ordinalPreference || Object.keys(configuration?.propertyPreferences ?? {}).length > 0;
  const parts = [
    isConfigured && `configuration: ${buildStepArgumentString({ params: configuration, legacy: true })}`,
    shadowParents && `shadowParents: [${shadowParents.map(buildElementSelectorString).join(',')}]`,
  ].filter(part => typeof part === 'string');
  const target = buildElementSelectorString(selector);
  return parts.length ? `{${[`selector: ${target}`, ...parts].join(', ')}}` : target;
}

/** For services that write finds as text. */
export function buildFindHintsString(hints: FindOptions['hints']): string {
  if (!hints) return '';
  const entries = Object.keys(hints)
    .sort()
    .map(key => [key, serializeStepArgumentValue(hints[key as keyof typeof hints], true)])
    .filter(([, text]) => text !== undefined)
    .map(([key, text]) => `${key}:${text}`);
  return `{hints:{${entries.join(',')}}}`;
}

/** Entries are ordered as whole texts, by code unit, so that equal selectors give equal texts everywhere. */
export function writeEntries(entries: string[]): string {
  return `{${entries.toSorted().join(', ')}}`;
}
