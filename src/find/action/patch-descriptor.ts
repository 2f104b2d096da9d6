import {
  type FindDescriptor,
  getEffectiveSelectorValue,
  mapHintsToFindDescriptor,
  mapWaitUntilToPropertyPreferences,
} from '../../model/page/index.ts';

/**
 * Folds wait-until properties, hints and intended values into the descriptor, so that every strategy sees one
 * self-contained record. Hints are written into the descriptor that is given.
 */
export function patchFindDescriptor(descriptor: FindDescriptor): FindDescriptor {
  return withIntendedValues(mapHintsToFindDescriptor(mapWaitUntilToPropertyPreferences(descriptor)));
}

/** A property that is intended without a value of its own has to keep its recorded one. */
function withIntendedValues(descriptor: FindDescriptor): FindDescriptor {
  const preferences = descriptor.configuration?.propertyPreferences;
  if (!preferences) return descriptor;
  const propertyPreferences = { ...preferences };
  for (const [key, preference] of Object.entries(preferences)) {
    if (!preference.intended || preference.value != null) continue;
    const value = getEffectiveSelectorValue(key, descriptor.selector);
    propertyPreferences[key] = { ...preference, ...(value !== undefined && { value }) };
  }
  return {
    ...descriptor,
    configuration: { ...descriptor.configuration, propertyPreferences },
    ...(descriptor.auxiliaryDescriptors && {
      auxiliaryDescriptors: descriptor.auxiliaryDescriptors.map(withIntendedValues),
    }),
  };
}
