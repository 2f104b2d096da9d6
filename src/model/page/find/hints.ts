import type { ElementSelector } from '../selectors/types.ts';
import type { FindDescriptor } from './types.ts';

/** Puts the hinted values into the selectors of the given descriptor itself, at every depth. */
export function mapHintsToFindDescriptor(descriptor: FindDescriptor): FindDescriptor {
  const substitutions = descriptor.findOptions?.hints?.selectorSubstitutions;
  if (substitutions) substitute(descriptor, substitutions);
  return descriptor;
}

function substitute(descriptor: FindDescriptor, substitutions: Record<string, ElementSelector>): void {
  const uuid = descriptor.selector.uuid ?? '';
  if (Object.hasOwn(substitutions, uuid)) {
    for (const holder of [descriptor, ...(descriptor.overrides ?? [])]) {
      holder.selector = { ...holder.selector, ...substitutions[uuid] };
    }
  }
  for (const auxiliary of descriptor.auxiliaryDescriptors ?? []) substitute(auxiliary, substitutions);
}

/** Accepting a changed element is allowed unless it was forbidden. */
export function isAutoHealAuthorized(descriptor: Pick<FindDescriptor, 'findOptions'> | undefined): boolean {
  return descriptor?.findOptions?.autoHealOptions?.isAutoHealAuthorized !== false;
}
