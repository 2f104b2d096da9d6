import {
  type FindDescriptor,
  getAncestorDescriptor,
  getEffectiveSelectorValue,
  mapHintsToFindDescriptor,
  mapWaitUntilToPropertyPreferences,
} from '../../model/page/index.ts';
import { withTextOfAncestor } from '../recognition/element/surroundings.ts';

/**
 * Folds wait-until properties, hints and intended values into the descriptor, so that every strategy sees one
 * self-contained record. Hints are written into the descriptor that is given.
 */
export function patchFindDescriptor(descriptor: FindDescriptor): FindDescriptor {
  const patched = withIntendedValues(mapHintsToFindDescriptor(mapWaitUntilToPropertyPreferences(descriptor)));
  const ancestor = getAncestorDescriptor(patched);
  const selector = ancestor && withTextOfAncestor(patched.selector, ancestor.selector);
  return !selector || selector === patched.selector ? patched : { ...patched, selector };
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
