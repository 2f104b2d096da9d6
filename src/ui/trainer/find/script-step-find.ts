/*
 * Reads and writes the find inside a script step's descriptor, which has two shapes: a scroll step
 * keeps it under `targetElementDescriptor`, others under `find`. Both functions test for the
 * scroll shape first and throw when neither fits.
 */
import { type FindOptions, isMobileFindSpecification } from '../../../model/page/index.ts';
import type { AnyFind } from '../../../model/steps/index.ts';
import { isScrollToElementStepDescriptor } from '../../../model/steps/script/index.ts';

/** A mobile step keeps its find inside its script step. */
export interface ScriptStepWithFind {
  descriptor?: AnyFind;
}

/**
 * Returning `never` lets it stand after `??` without widening the type of the find.
 */
const refuse = (): never => {
  throw new Error('Invalid step type for configure find');
};

/** Of the element that a mobile step works on, or scrolls to. */
export function getScriptStepFindTarget({ descriptor }: ScriptStepWithFind): {
  findDescriptor: AnyFind;
  findOptions: FindOptions;
} {
  if (isScrollToElementStepDescriptor(descriptor)) {
    const { findTarget, findOptions = {} } = descriptor.targetElementDescriptor;
    return { findDescriptor: findTarget, findOptions };
  }
  const findDescriptor = descriptor?.find?.findTarget ?? refuse();
  // Here the options lie inside the find itself, and a find of another kind yields empty ones.
  const findOptions = isMobileFindSpecification(findDescriptor) ? (findDescriptor.findOptions ?? {}) : {};
  return { findDescriptor, findOptions };
}

/** Changes the given script step. */
export function setScriptStepFindTarget(
  { descriptor }: ScriptStepWithFind,
  findDescriptor: AnyFind,
  findOptions: FindOptions | undefined,
): void {
  // A copy, so the caller's descriptor is not changed. The scroll shape also gets the options
  // beside the target, where the getter reads them.
  const findTarget = { ...findDescriptor, findOptions };
  if (isScrollToElementStepDescriptor(descriptor)) {
    Object.assign(descriptor.targetElementDescriptor, { findTarget, findOptions });
  } else if (descriptor?.find) descriptor.find.findTarget = findTarget;
  else refuse();
}
