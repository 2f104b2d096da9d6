import {
  type ConfidenceLevel,
  type CustomFindDescriptor,
  computeRelativeXpath,
  type ElementSelector,
  type FindDescriptor,
  type FindOptions,
  FindType,
  isCustomFindDescriptor,
  type OrdinalPreference,
  type PropertyPreferences,
} from '../../model/page/index.ts';
import { buildElementSelectorString } from './selector-text.ts';
import type { FoundElementSelectors } from './types.ts';

type AnyFindDescriptor = FindDescriptor | CustomFindDescriptor;

export function getTargetFindDescriptor(descriptor: FindDescriptor): FindDescriptor {
  return { ...descriptor, auxiliaryDescriptors: [] };
}

export function getAncestorFindDescriptor(descriptor: FindDescriptor): FindDescriptor | undefined {
  return descriptor.auxiliaryDescriptors?.[0];
}

export function hasAncestor(descriptor: FindDescriptor): boolean {
  return Boolean(getAncestorFindDescriptor(descriptor));
}

export function getFoundElementSelectors(descriptor: AnyFindDescriptor): FoundElementSelectors | undefined {
  if (isCustomFindDescriptor(descriptor)) return descriptor.foundElementSelectors;
  return getFullElementSelector(descriptor.selector, getAncestorFindDescriptor(descriptor)?.selector);
}

export function getFoundTargetSelector(descriptor: AnyFindDescriptor): ElementSelector | undefined {
  return getTargetSelector(getFoundElementSelectors(descriptor));
}

export function getFoundAncestorSelector(descriptor: AnyFindDescriptor): ElementSelector | undefined {
  return getAncestorSelector(getFoundElementSelectors(descriptor));
}

export function getTargetSelector(found: FoundElementSelectors | undefined): ElementSelector | undefined {
  return Array.isArray(found) ? found[0] : found;
}

export function getAncestorSelector(found: FoundElementSelectors | undefined): ElementSelector | undefined {
  return Array.isArray(found) ? found[1] : undefined;
}

export function getFullElementSelector(
  target: ElementSelector,
  ancestor: ElementSelector | undefined,
): FoundElementSelectors {
  return ancestor ? [target, ancestor] : target;
}

export function isInvalidElementSelectors(found: FoundElementSelectors | undefined): boolean {
  const selectors = Array.isArray(found) ? found : [found];
  return selectors.length === 0 || selectors.some(selector => !selector?.uuid);
}

export function getTargetOrdinalPreference(descriptor: AnyFindDescriptor): OrdinalPreference | undefined {
  return isCustomFindDescriptor(descriptor) ? undefined : descriptor.configuration?.ordinalPreference;
}

export function getAncestorOrdinalPreference(descriptor: AnyFindDescriptor): OrdinalPreference | undefined {
  if (isCustomFindDescriptor(descriptor)) return undefined;
  return getAncestorFindDescriptor(descriptor)?.configuration?.ordinalPreference;
}

export function getTargetPropertyPreferences(descriptor: AnyFindDescriptor): PropertyPreferences | undefined {
  return isCustomFindDescriptor(descriptor) ? undefined : descriptor.configuration?.propertyPreferences;
}

export function getAncestorPropertyPreferences(
  descriptor: AnyFindDescriptor,
): PropertyPreferences | undefined {
  if (isCustomFindDescriptor(descriptor)) return undefined;
  return getAncestorFindDescriptor(descriptor)?.configuration?.propertyPreferences;
}

export function hasIntendedPropertyPreferences(preferences: PropertyPreferences | undefined): boolean {
  return Object.values(preferences ?? {}).some(preference => Boolean(preference?.intended));
}

/** Whether the user chose the element by its position or by property values instead of by its looks. */
export function isConfigured(descriptor: AnyFindDescriptor | undefined): boolean {
  return Boolean(
    descriptor &&
      (getTargetOrdinalPreference(descriptor) ||
        getAncestorOrdinalPreference(descriptor) ||
        hasIntendedPropertyPreferences(getTargetPropertyPreferences(descriptor)) ||
        hasIntendedPropertyPreferences(getAncestorPropertyPreferences(descriptor))),
  );
}

export function getConfidenceLevel(findOptions: FindOptions | undefined): ConfidenceLevel | undefined {
  return findOptions?.trainingHints?.confidenceLevel;
}

export function isRepeatedElementDetected(findOptions: FindOptions | undefined): boolean {
  return Boolean(findOptions?.trainingHints?.repeatedElementDetected);
}

/** The target's selector with its path from the ancestor, and the ancestor's: what a find takes for a pair. */
export function createSelectorUsingAncestor(
  targetSelector: ElementSelector,
  ancestorSelector: ElementSelector,
): [target: ElementSelector, ancestor: ElementSelector] {
  const relativeXpath = computeRelativeXpath(targetSelector.xpath ?? '', ancestorSelector.xpath ?? '');
  const { relative_xpath: _, ...target } = targetSelector;
  return [relativeXpath ? { ...target, relative_xpath: relativeXpath } : target, ancestorSelector];
}

/** The find of an element, under its ancestor when it has one, with the properties that the find waits for. */
export function toFindOneDescriptor(found: FoundElementSelectors, findOptions?: FindOptions): FindDescriptor {
  const [target, ancestor] = Array.isArray(found) ? found : [found];
  const descriptor = toSingleDescriptor(target!, findOptions);
  if (ancestor) descriptor.auxiliaryDescriptors = [toSingleDescriptor(ancestor, findOptions)];
  return descriptor;
}

function toSingleDescriptor(found: ElementSelector, findOptions: FindOptions | undefined): FindDescriptor {
  const { repeat_xpaths: _, ...selector } = found;
  const descriptor: FindDescriptor = { selector, type: FindType.FIND_ONE };
  const awaitedKeys = findOptions?.waitUntil?.properties?.[selector.uuid ?? ''] ?? [];
  if (awaitedKeys.length) {
    const preferences = awaitedKeys.map(key => [key, { intended: true }] as const);
    descriptor.configuration = { propertyPreferences: Object.fromEntries(preferences) };
  }
  return descriptor;
}

/** In equal components elements look the same, and have the same path from their shadow roots. */
const hostPathsOf = (descriptor: AnyFindDescriptor): string =>
  'shadowParents' in descriptor ? (descriptor.shadowParents ?? []).map(({ xpath }) => xpath).join() : '';

/** What the user typed into a field does not count: two entries on one field have the same target. */
export function isSameTarget(a: AnyFindDescriptor | undefined, b: AnyFindDescriptor | undefined): boolean {
  const first = a && getFoundTargetSelector(a);
  const second = b && getFoundTargetSelector(b);
  if (!first || !second) return false;
  const textOf = ({ value: _, ...selector }: ElementSelector) => buildElementSelectorString(selector);
  return textOf(first) === textOf(second) && hostPathsOf(a) === hostPathsOf(b);
}
