import { maybeGetRootNode, membersOf } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';

/**
 * What says nothing is known by how it is drawn: an arrow, a star, a switch. Makers call each kind by a class. Absent
 * where there are none of that kind: everything else that says nothing can be meant then.
 */
export function findSameLooks(
  recorded: ElementSelector,
  elements: readonly Element[],
): Element[] | undefined {
  const looks = looksOf(classesOf(recorded));
  if (!looks.length) return undefined;
  const same = elements.filter(element => areLike(looks, readLooks(element)));
  return same.length ? same : undefined;
}

/** For those that have all its classes. */
export const queryOfLooks = (recorded: ElementSelector): string =>
  looksOf(classesOf(recorded))
    .map(name => `.${CSS.escape(name)}`)
    .join('');

/** No other element of its tag is drawn like it. `classes`: those that it will have again. */
export function hasLooksOfItsOwn(element: Element, classes?: string): boolean {
  const looks = classes === undefined ? readLooks(element) : looksOf(classes);
  const root = membersOf(maybeGetRootNode(element) as ParentNode);
  const ofTag = Array.from(root.querySelectorAll(CSS.escape(membersOf(element).localName)));
  return looks.length > 0 && !ofTag.some(each => each !== element && areLike(looks, readLooks(each)));
}

export const haveSameLooks = (a: ElementSelector, b: ElementSelector): boolean =>
  areLike(looksOf(classesOf(a)), looksOf(classesOf(b)));

/** Also where neither has a class. */
export function isDrawnLike(recorded: ElementSelector, element: Element): boolean {
  const [then, now] = [looksOf(classesOf(recorded)), readLooks(element)];
  return then.length + now.length === 0 || areLike(then, now);
}

const classesOf = ({ class_name, drawing_class }: ElementSelector): string =>
  class_name ?? drawing_class ?? '';

/** The pointer and the page's state add classes, and take them away. */
function areLike(then: readonly string[], now: readonly string[]): boolean {
  const [before, after] = [then, now].map(names => names.filter(name => !isState(name)));
  const [fewer, more] = (before!.length < after!.length ? [before, after] : [after, before]).map(names =>
    names!.map(toCall),
  );
  return fewer!.length > 0 && fewer!.every(name => more!.includes(name));
}

/** What makers call something, in whatever way they write it: "delete-all", "deleteAll". */
export const toCall = (code: string): string => code.replace(/[-_]/g, '').toLowerCase();

export const readLooks = (element: Element): string[] =>
  looksOf(membersOf(element).getAttribute('class') ?? '');

/** Names with numbers are made up by the page's build. */
const looksOf = (classes: string): string[] => classes.split(/\s+/).filter(name => /^[^\d]{3,}$/.test(name));

/** They come and go. */
export const isState = (name: string): boolean => state.test(name);
const state =
  /(?:^|[-_])(?:(?:in)?active|current|(?:un|de)?selected|(?:un)?checked|opened|open|closed|expanded|collapsed|focused|focus|hover|pressed|disabled|hidden|visible|shown|show|first|last|odd|even|unread|new|on|off)$/i;
