import { membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import { isAboutOther, isDoneBy } from '../words/questions.ts';
import { textsIn } from '../words/texts.ts';

/** They are about whatever was done last. */
export const passing =
  'dialog, [role=dialog], [role=alertdialog], [role=alert], [role=status], [aria-live], [class*=modal i], [class*=toast i], [class*=snackbar i]';
const longestQuestion = 300;
const mostLevels = 6;
/** Who fills in a form is asked for something else. */
const toFillIn = 'select, textarea, input:not([type=hidden], [type=checkbox], [type=button], [type=submit])';
const mark = '! ';

/** "! Remove Lena Fischer?": what the element does is asked above it, or was told beside it. */
export function questionOf(element: Element): string | undefined {
  const box = boxAround(element);
  if (!box || membersOf(box).querySelector(toFillIn)) return undefined;
  const question = textOf(box);
  const others = Array.from(membersOf(box).querySelectorAll('button, [role=button]')).filter(
    other => other !== element && membersOf(other).textContent?.trim(),
  );
  const { textContent } = membersOf(element);
  const said = textContent?.trim() || membersOf(element).getAttribute('aria-label') || '';
  const isAsked = question && question.length <= longestQuestion && isDoneBy(said, question, !others.length);
  return isAsked ? `${mark}${question}` : undefined;
}

export const isQuestion = (recorded: string): boolean => recorded.startsWith(mark);

/** Whether the same is asked of somebody else now. */
export function isAskedOfOther(recorded: string, element: Element): boolean {
  const box = boxAround(element);
  return box !== undefined && isAboutOther(recorded.slice(mark.length), textOf(box));
}

/** A page may draw its questions itself: in a box over all else. */
function boxAround(element: Element): Element | undefined {
  let known = membersOf(element).closest(passing);
  // Its buttons may stand in a part of their own.
  while (known && !textOf(known)) known = parentElementOf(known)?.closest(passing) ?? null;
  if (known) return known;
  let box = parentElementOf(element);
  for (let level = 0; box && box !== box.ownerDocument.body && level < mostLevels; level++) {
    const isOver = ['absolute', 'fixed'].includes(getComputedStyle(box).position);
    if (isOver) return /[?？]/.test(textOf(box)) ? box : undefined;
    box = parentElementOf(box);
  }
  return undefined;
}

/** What stands in boxes of their own are sentences. */
const textOf = (box: Element): string =>
  Array.from(textsIn(box))
    .filter(({ data }) => data.trim())
    .map(text => {
      const isPart = text.parentElement && getComputedStyle(text.parentElement).display.startsWith('inline');
      return `${text.data.trim()}${isPart || text.nextSibling ? ' ' : ' | '}`;
    })
    .join('')
    .replace(/\s+/g, ' ')
    .replace(/ \| $/, '')
    .trim();
