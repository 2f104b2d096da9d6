import { maybeGetRootNode, membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { isDrawnId } from './element/drawn-ids.ts';
import { isState, readLooks, toCall } from './element/looks.ts';
import { controls, partOf } from './element/parts.ts';
import { type Root, readPart } from './element/relatives.ts';
import { areNested } from './element/surroundings.ts';
import { findRow } from './rows/find-row.ts';

/** Components put no more boxes around what they draw. */
const mostBoxes = 4;

/**
 * What makers call an element and no other of its row or page, or the box that holds no other of its kind: ".cur-year",
 * "#hired-on *".
 */
export function ownMarkOf(element: Element): string | undefined {
  const part = partOf(readPart(element));
  const scope = membersOf(findRow(parentElementOf(element)) ?? (maybeGetRootNode(element) as Root));
  const isOwn = (mark: string, of = element) => {
    const marked = scope.querySelectorAll(mark);
    return marked.length === 1 && marked[0] === of;
  };
  const own = classesOf(element).find(mark => isOwn(mark));
  if (own || part === 'shown') return own;
  const isOther = (other: Element) => !areNested(other, element) && partOf(readPart(other)) === part;
  let box = parentElementOf(element);
  for (let level = 0; box && level < mostBoxes; level++, box = parentElementOf(box)) {
    if (Array.from(membersOf(box).querySelectorAll(controls)).some(isOther)) return undefined;
    const { id } = membersOf(box);
    // Numbers count rows, or are drawn anew.
    const isNamed = id && !/\d/.test(id) && !isDrawnId(id, membersOf(box).getRootNode());
    const mark = [...(isNamed ? [`#${CSS.escape(id)}`] : []), ...classesOf(box)].find(each =>
      isOwn(each, box!),
    );
    if (mark) return `${mark} *`;
  }
  return undefined;
}

/** Whether makers still call an element what they called only the recorded one, be it by an id or by a class. */
export function createMarkComparison({
  own_mark: mark,
  id = '',
  unique_attributes: codes = '',
}: ElementSelector): ((element: Element) => boolean) | undefined {
  const isIdOwn = codes.split(' ').includes('id') && !/\d/.test(id);
  const call = toCall(mark ? mark.replace(/^[.#]/, '') : isIdOwn ? id : '');
  if (!call) return undefined;
  return element => {
    const { matches, id: now } = membersOf(element);
    return (
      (mark !== undefined && matches.call(element, mark)) ||
      [now, ...readLooks(element)].some(each => toCall(each) === call)
    );
  };
}

const classesOf = (element: Element): string[] =>
  readLooks(element)
    .filter(name => !isState(name))
    .map(name => `.${CSS.escape(name)}`);
