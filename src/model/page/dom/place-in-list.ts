import type { DragOutcome, DragRepeat } from '../drag-outcome.ts';
import { elementAround } from './element-tree.ts';
import { membersOf } from './members.ts';
import { getTextsBeside } from './text-around.ts';

const longestSaying = 40;

/** Lists count their entries anew. */
export const sayingOf = (entry: Element | undefined): string =>
  ((entry && membersOf(entry).textContent) ?? '')
    .replace(/^[^\p{L}\p{N}]*\p{N}+[.):]?\s*(?=[\p{L}\p{Ps}])/u, '')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, longestSaying);

/** What the entries of a list say, from the first one to the last, but for the dragged one. */
export interface Surroundings {
  before: readonly string[];
  after: readonly string[];
  /** What is written over it. */
  list: string | undefined;
}

export const isAlike = (one: Element, other: Element): boolean => {
  const { classList } = membersOf(one);
  const sharesClass =
    !classList.length || [...classList].some(name => membersOf(other).classList.contains(name));
  return membersOf(one).localName === membersOf(other).localName && sharesClass;
};

/** Lists that stand beside each other have a name each: "Done (3)". Numbers in it count the entries. */
export function nameOfList(entry: Element): string | undefined {
  const list = elementAround(entry);
  for (let part = list, around = part && elementAround(part); part && around; ) {
    if ([...membersOf(around).children].some(each => each !== part && isAlike(each, part!))) return undefined;
    const { before } = getTextsBeside(list!, around);
    const name = lettersOf(before?.data);
    if (name) return name.length > longestSaying ? undefined : name;
    [part, around] = [around, elementAround(around)];
  }
  return undefined;
}

const lettersOf = (text: string | null = ''): string =>
  (text ?? '')
    .replace(/[^\p{L}]+/gu, ' ')
    .trim()
    .toLowerCase();

/** Where both have a name, and the list that took the entry is still there. */
const isOtherList = (now: string | undefined, recorded: string | undefined): boolean =>
  now !== undefined &&
  recorded !== undefined &&
  now !== recorded &&
  lettersOf(document.body.textContent).includes(recorded);

/** Others may have come between them since, and lists begin and end with nothing. */
export function comparePlace(
  { before, after, list }: Surroundings,
  { between: [one, other] = ['', ''], list: recordedList }: Pick<DragOutcome, 'between' | 'list'>,
): Extract<DragRepeat, 'same' | 'misplaced' | 'elsewhere'> {
  const isBetween = (ahead: readonly string[], behind: readonly string[]) => {
    const [from, to] = [one ? ahead.lastIndexOf(one) : -1, other ? behind.indexOf(other) : behind.length];
    const isThere = (from >= 0 || !one) && to >= 0;
    const isOtherBetween = other !== '' && ahead.includes(other, from + 1);
    return isThere && !isOtherBetween && !(one && behind.slice(0, to).includes(one));
  };
  if (isOtherList(list, recordedList)) return 'misplaced';
  if ((!one && !other) || isBetween(before, after)) return 'same';
  const all = [...before, ...after];
  if (all.some((_, at) => isBetween(all.slice(0, at), all.slice(at)))) return 'misplaced';
  const isKept = (before.at(-1) ?? '') === one || (after[0] ?? '') === other;
  return !isKept && [one, other].some(each => each && all.includes(each)) ? 'elsewhere' : 'same';
}
