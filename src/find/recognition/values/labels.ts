import { getTextsBeside, membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';
import { isInitials } from '../words/initials.ts';
import { headings, phrasesOf } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';

/** A label stands no further from its value. */
const mostLevels = 4;
/** They are about whatever was done last, and stand below each other. */
const passing = '[role=alert], [role=status], [aria-live], [class*=toast i], [class*=snackbar i]';
const messages = '[class*=error i], [class*=alert i], [class*=message i], [class*=notif i]';
const pressed = 'button, [role=button]';
const rows = 'tr, li, [role=row], [role=listitem]';

/** What it says is all that there is to it. */
export const isMessage = (element: Element): boolean =>
  membersOf(element).matches(messages) || membersOf(element).closest(passing) !== null;

/** What something cost before stands beside what it costs now. */
export const isStruckOut = (element: Element): boolean =>
  membersOf(element).closest('del, s, strike') !== null ||
  getComputedStyle(element).textDecorationLine === 'line-through';

export type Side = 'before' | 'after';

/**
 * It stands just before its value, in the same text or another, or just after where that comes first: "status", "total".
 * `side`: where it stood when the value was recorded.
 */
export function labelOf(element: Element, side?: Side): string | undefined {
  const [, ownLabel] = /^([^:：\d]{2,40})(?::\s+|：)\S/.exec(textIn(element).trim()) ?? [];
  if (ownLabel) return splitWords(ownLabel).join(' ');
  if (membersOf(element).matches(headings) || membersOf(element).closest(passing)) return undefined;
  let box = parentElementOf(element);
  // The title of the page is no label.
  for (
    let level = 0;
    box && box !== document.documentElement && level < mostLevels;
    level++, box = parentElementOf(box)
  ) {
    const { before, after } = getTextsBeside(element, box, part => !isStruckOut(part));
    // A message is about the field above it, which only its hint may name.
    const hint = hintAbove(element, box, before);
    if (hint) return hint;
    const label = before ?? after;
    if (!label) continue;
    if (side && side !== (before ? 'before' : 'after')) return undefined;
    // Figures stand above what they count. What stands below a name says more of it.
    const isFigure = side === 'after' || /\p{N}/u.test(textIn(element));
    if (!before && (!isFigure || parentElementOf(label)?.closest(headings))) return undefined;
    if (areMarks(parentElementOf(label)!, element)) return undefined;
    const isPressed = membersOf(element).matches(pressed);
    if ((!before || isPressed) && isOfField(label, element)) return undefined;
    // What stands over a column is no label.
    if (parentElementOf(label)?.closest(rows) !== membersOf(element).closest(rows)) return undefined;
    // Nor is the last of several tabs, or what a picture of somebody says.
    if (parentElementOf(label)?.closest('[role=tab]')) return undefined;
    if (isInitials(splitWords(label.data).join(' '), [splitWords(textIn(element)).join(' ')]))
      return undefined;
    // Buttons stand beside each other.
    if (isPressed && parentElementOf(label)?.closest(pressed)) return undefined;
    const words = splitWords(label.data);
    // A number beside it is another value.
    return /\p{N}/u.test(label.data) || !isLabel(label, element, box) ? undefined : words.join(' ');
  }
  return undefined;
}

const mark = /(?:^|[-_\s])(?:tag|badge|chip|pill)(?:$|[-_\s])/i;

/** They stand beside each other, as buttons do, and none is about the next. */
export const areMarks = (...both: Element[]): boolean =>
  both.every(each => mark.test(String(membersOf(each).className)));

/** Neither the button below a form nor what stands over it is called as a field of it is. */
function isOfField(label: Text, element: Element): boolean {
  const control = parentElementOf(label)?.closest('label')?.control;
  return control != null && !membersOf(element).contains(control);
}

/** Of the field between the last text and the element. */
function hintAbove(element: Element, box: Element, before: Text | undefined): string | undefined {
  const isBetween = (field: Element) =>
    isBefore(field, element) && (before === undefined || isBefore(before, field));
  const field = Array.from(membersOf(box).querySelectorAll('input, textarea')).findLast(isBetween);
  const { getAttribute } = membersOf(field ?? box);
  const hint = field && (getAttribute.call(field, 'aria-label') || getAttribute.call(field, 'placeholder'));
  return hint ? splitWords(hint).join(' ') : undefined;
}

const isBefore = (one: Node, other: Node): boolean =>
  (one.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;

/** It is drawn in another way than its value, unless the two are by themselves in one line. */
function isLabel(text: Text, element: Element, box: Element): boolean {
  const parent = parentElementOf(text)!;
  const isLikeIt = (other: Element) =>
    membersOf(other).localName === membersOf(parent).localName &&
    membersOf(other).className === membersOf(parent).className;
  // What holds a name of its own is the next entry.
  if (phrasesOf(element).length > 1 && Array.from(membersOf(element).children).some(isLikeIt)) return false;
  const isPair = () => phrasesOf(box).length <= 2 || isLineOfTwo(parent, element);
  return !isLikeIt(element) || (areInLine(parent, element) && isPair());
}

/** A grid may hold labels and values in turn, and no rows. */
function isLineOfTwo(label: Element, element: Element): boolean {
  const list = parentElementOf(element);
  const isInLine = (other: Element) => areInLine(other, element);
  return (
    list !== null &&
    parentElementOf(label) === list &&
    Array.from(membersOf(list).children).filter(isInLine).length === 2
  );
}

export function areInLine(one: Element, other: Element): boolean {
  const [a, b] = [one, other].map(each => membersOf(each).getBoundingClientRect());
  return a!.top < b!.bottom && b!.top < a!.bottom;
}
