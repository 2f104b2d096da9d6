/*
 * Rebuilds the selected conditions of a saved step or awaited tab, so that a form can show them
 * again. Current steps keep them as preferences on the target and ancestor descriptors; older ones
 * name attributes in their wait, by the uuid of the selector. The wait is read only if no
 * descriptor has property preferences. Both ways end in checked options with the labels of newly
 * offered ones.
 */
import { getAncestorFindDescriptor, getTargetFindDescriptor } from '../../../find/selectors/index.ts';
import {
  type FindDescriptor,
  type FindOptions,
  isSimpleElementSelectorCommonKeys,
  PropertyComparator,
  type PropertyPreferences,
} from '../../../model/page/index.ts';
import type { AwaitedTab } from '../../../model/steps/script/index.ts';
import { type AnySelector, attributeOption } from './attribute-options.ts';
import {
  type RepeatedElementAttributeOption,
  type RepeatedElementOption,
  type SelectorRole,
  toOptionKey,
} from './options.ts';

/** The conditions that a step already has, all of them selected. */
export function reconstructRepeatedElementOptions(
  findDescriptor: FindDescriptor,
  findOptions?: FindOptions,
): RepeatedElementOption[] {
  if (hasLegacyWaitUntilConfiguration(findDescriptor, findOptions)) {
    return reconstructRepeatedElementOptionsLegacy(findDescriptor, findOptions);
  }
  const target = getTargetFindDescriptor(findDescriptor);
  const ancestor = getAncestorFindDescriptor(findDescriptor);
  const ofTarget = target.configuration?.ordinalPreference;
  // One place is restored at most, and the target's comes before the ancestor's. The role has to
  // follow the same choice, or the option would be saved to the other descriptor.
  const ordinal = ofTarget ?? ancestor?.configuration?.ordinalPreference;
  const selectorRole: SelectorRole = ofTarget ? 'target' : 'ancestor';
  // A place saved without details is the first from the start. An ancestor without a selector adds
  // no attributes, though its place still counts.
  return [
    ...reconstructAttributeOptions(target.configuration?.propertyPreferences, 'target', target.selector),
    ...(ancestor?.selector
      ? reconstructAttributeOptions(
          ancestor.configuration?.propertyPreferences,
          'ancestor',
          ancestor.selector,
        )
      : []),
    ...(ordinal
      ? [
          {
            checked: true,
            key: toOptionKey(selectorRole, 'position'),
            selectorRole,
            ascending: ordinal.ascending ?? true,
            position: ordinal.position ?? 1,
          },
        ]
      : []),
  ];
}

/** The conditions under which a step takes a tab for the awaited one. */
export const reconstructOptionsFromTab = (tabSelector: AwaitedTab): RepeatedElementAttributeOption[] =>
  reconstructAttributeOptions(tabSelector.configuration?.propertyPreferences, 'target', tabSelector);

/**
 * Preferences that are not intended mark cleared attributes and are skipped. The comparator falls
 * back on equality and the value on what the selector has: an intended id without a value, on an
 * element with the id pay, comes back as id equals pay.
 */
function reconstructAttributeOptions(
  preferences: PropertyPreferences | undefined,
  role: SelectorRole,
  selector: AnySelector,
): RepeatedElementAttributeOption[] {
  return Object.entries(preferences ?? {})
    .filter(([, { intended }]) => intended)
    .map(([key, { comparator, value }]) => {
      const option = attributeOption(selector, role, key);
      return {
        ...option,
        checked: true,
        comparator: comparator ?? PropertyComparator.EQUALS,
        value: value ?? option.value,
      };
    });
}

/** Older steps only list, in their wait, the attributes that have to be as they were. */
function hasLegacyWaitUntilConfiguration(findDescriptor: FindDescriptor, findOptions?: FindOptions): boolean {
  // A timeout of zero or a missing one counts as no wait.
  const { timeoutSeconds, properties } = findOptions?.waitUntil ?? {};
  // Both descriptors are checked, so preferences on the ancestor alone also rule out the older
  // form. A saved place does not, as only property preferences are looked at.
  const descriptors = [findDescriptor, getAncestorFindDescriptor(findDescriptor)];
  const hasPreferences = descriptors.some(each => each?.configuration?.propertyPreferences);
  return Boolean(timeoutSeconds && properties) && !hasPreferences;
}

/**
 * The same map serves both roles; the uuid of each selector picks its own list from it.
 */
function reconstructRepeatedElementOptionsLegacy(
  findDescriptor: FindDescriptor,
  findOptions?: FindOptions,
): RepeatedElementAttributeOption[] {
  const properties = findOptions?.waitUntil?.properties;
  if (!properties) return [];
  const { selector } = findDescriptor;
  const ancestor = getAncestorFindDescriptor(findDescriptor)?.selector;
  return [
    ...reconstructAttributeOptionsLegacy(properties, 'target', selector),
    ...(ancestor ? reconstructAttributeOptionsLegacy(properties, 'ancestor', ancestor) : []),
  ];
}

function reconstructAttributeOptionsLegacy(
  properties: Record<string, string[]>,
  role: SelectorRole,
  selector: AnySelector & { uuid?: string },
): RepeatedElementAttributeOption[] {
  // A selector that the wait does not mention gives no options. Of the keys text and xpath only
  // text remains, since xpath is no simple condition.
  return (properties[selector.uuid ?? ''] ?? [])
    .filter(isSimpleElementSelectorCommonKeys)
    .map(key => ({ ...attributeOption(selector, role, key), checked: true }));
}
