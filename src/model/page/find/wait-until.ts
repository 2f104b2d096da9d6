import { isSimpleElementSelectorCommonKeys } from '../selectors/guards.ts';
import type { FindDescriptor } from './types.ts';

/** Nothing also for a timeout of 0, which still counts as a timeout in `descriptorHasWaitTimeout`. */
export function getWaitUntilTimeoutMs(descriptor: Pick<FindDescriptor, 'findOptions'>): number | undefined {
  const seconds = descriptor.findOptions?.waitUntil?.timeoutSeconds;
  return seconds ? seconds * 1000 : undefined;
}

export function descriptorHasWaitTimeout(descriptor: Pick<FindDescriptor, 'findOptions'>): boolean {
  return descriptor.findOptions?.waitUntil?.timeoutSeconds != null;
}

export function descriptorHasIntendedProperties(descriptor: FindDescriptor): boolean {
  const preferences = Object.values(descriptor.configuration?.propertyPreferences ?? {});
  return preferences.some(({ intended }) => intended === true) || waitedForKeys(descriptor).length > 0;
}

export function findIsWaitUntil(descriptor: FindDescriptor): boolean {
  return (
    descriptorHasWaitTimeout(descriptor) && withAuxiliaries(descriptor).some(descriptorHasIntendedProperties)
  );
}

export function descriptorHasOrdinalPreference(descriptor: Pick<FindDescriptor, 'configuration'>): boolean {
  return descriptor.configuration?.ordinalPreference?.position != null;
}

/** By its values or its place, and not by its looks. */
export const isChosenByUser = (descriptor: FindDescriptor): boolean =>
  descriptorHasIntendedProperties(descriptor) || descriptorHasOrdinalPreference(descriptor);

export function findIsRepeatedElements(descriptor: FindDescriptor): boolean {
  return withAuxiliaries(descriptor).some(descriptorHasOrdinalPreference);
}

/** A copy in which the user also insists on every attribute that the find waits for. */
export function mapWaitUntilToPropertyPreferences(descriptor: FindDescriptor): FindDescriptor {
  const properties = descriptor.findOptions?.waitUntil?.properties;
  if (!properties || Object.keys(properties).length === 0) return descriptor;

  const insist = (each: FindDescriptor): FindDescriptor => {
    const propertyPreferences = { ...each.configuration?.propertyPreferences };
    for (const key of waitedForKeys(each, properties).filter(isSimpleElementSelectorCommonKeys)) {
      propertyPreferences[key] = { ...propertyPreferences[key], intended: true };
    }
    return { ...each, configuration: { ...each.configuration, propertyPreferences } };
  };
  const mapped = insist(descriptor);
  if (descriptor.auxiliaryDescriptors?.length) {
    mapped.auxiliaryDescriptors = descriptor.auxiliaryDescriptors.map(insist);
  }
  return mapped;
}

function waitedForKeys(
  descriptor: FindDescriptor,
  properties = descriptor.findOptions?.waitUntil?.properties,
): string[] {
  return properties?.[descriptor.selector.uuid ?? ''] ?? [];
}

function withAuxiliaries(descriptor: FindDescriptor): FindDescriptor[] {
  return [descriptor, ...(descriptor.auxiliaryDescriptors ?? [])];
}
