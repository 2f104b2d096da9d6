import {
  FindType,
  isMobileFindElementDescriptor,
  type MobileElementSelector,
  type MobileFindDescriptor,
} from '../../../model/page/index.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';

/** How a mobile step finds what was picked. */
export function findOfTarget({ findDescriptor }: SelectionTarget): MobileFindDescriptor | undefined {
  if (!findDescriptor) return undefined;
  // A pick in a web view is complete already.
  if (findDescriptor.findTarget) return findDescriptor;
  const { type = FindType.FIND_ONE, selector, findOptions } = findDescriptor;
  return { findType: type, findTarget: { selector }, ...(findOptions && { findOptions }) };
}

export const selectorOfFind = (find: MobileFindDescriptor | undefined): MobileElementSelector | undefined =>
  (find?.findTarget as { selector?: MobileElementSelector } | undefined)?.selector;

/** Whether it names an element, and not only its looks. */
export function isFindComplete(find: MobileFindDescriptor | undefined): boolean {
  const { iOS, android } = selectorOfFind(find) ?? {};
  return Boolean((iOS ?? android)?.xpath);
}

export const isOnlyByXPath = (find: MobileFindDescriptor | undefined): boolean =>
  find?.findOptions?.onlyFindByXPath ?? false;

export function withOnlyByXPath(find: MobileFindDescriptor, onlyFindByXPath: boolean): MobileFindDescriptor {
  const isSaid = onlyFindByXPath || find.findOptions?.onlyFindByXPath !== undefined;
  return isSaid && isMobileFindElementDescriptor(find)
    ? { ...find, findOptions: { ...find.findOptions, onlyFindByXPath } }
    : find;
}
