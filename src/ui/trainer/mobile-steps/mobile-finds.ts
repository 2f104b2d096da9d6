import {
  isMobileFindElementDescriptor,
  type MobileElementSelector,
  type MobileFindDescriptor,
} from '../../../model/page/index.ts';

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
