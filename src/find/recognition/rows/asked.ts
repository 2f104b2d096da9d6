import { membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';
import { saysDeed } from '../words/deeds.ts';
import { isAboutOther, isDoneBy, namesSomebody } from '../words/questions.ts';
import { headings, holds, textsIn } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import { createRowSearch } from './find-row.ts';
import { isName } from './names-in-lists.ts';
import { labelOfMenu } from './openers.ts';

/** They are about whatever was done last. */
export const passing =
  'dialog, [role=dialog], [role=alertdialog], [role=alert], [role=status], [aria-live], [class*=modal i], [class*=toast i], [class*=snackbar i]';
const longestQuestion = 300;
const mostLevels = 6;
/** In words. */
const longestTitle = 8;
/** Who fills in a form is asked for something else. */
const toFillIn = 'select, textarea, input:not([type=hidden], [type=checkbox], [type=button], [type=submit])';
const mark = '! ';
/** "1204", "INV-204" */
const recordNumbers = /(?:\p{L}+-?)?\d{3,}/gu;

/** "! Remove Lena Fischer?": what the element does is asked above it, or was told beside it. */
export function questionOf(element: Element): string | undefined {
  const menu = labelOfMenu(element);
  if (menu) return namesSomebody(menu) ? `${mark}${menu}` : undefined;
  const box = boxAround(element);
  if (!box) return undefined;
  const { textContent } = membersOf(element);
  const said = textContent?.trim() || membersOf(element).getAttribute('aria-label') || '';
  const others = Array.from(membersOf(box).querySelectorAll('button, [role=button]')).filter(
    other => other !== element && membersOf(other).textContent?.trim(),
  );
  const question = membersOf(box).querySelector(toFillIn) ? '' : textOf(box);
  const isAsked = question && question.length <= longestQuestion && isDoneBy(said, question, !others.length);
  if (isAsked) return `${mark}${question}`;
  const leaves = ['closes', 'cancels', 'agrees'] as const;
  const title = leaves.some(deed => saysDeed(deed, said)) ? undefined : entryInTitle(box);
  return title && `${mark}${title}`;
}

/** "Kay Garland" over what is known of her, or "Edit Kay Garland", where she stands in a list behind that. */
function entryInTitle(box: Element): string | undefined {
  const title = Array.from(membersOf(box).querySelectorAll(headings), textIn).find(text => text.trim());
  const words = splitWords(title ?? '');
  if (!words.length || words.length > longestTitle) return undefined;
  const findRow = createRowSearch();
  const isEntry = (text: Text) => {
    const called = splitWords(text.data);
    return (
      called.length > 0 &&
      isName({ text: text.data.trim() }) &&
      holds(words, called) &&
      !membersOf(box).contains(text) &&
      findRow(text.parentElement) !== undefined
    );
  };
  return Array.from(textsIn(box.ownerDocument.body)).some(isEntry) ? title!.trim() : undefined;
}

export const isQuestion = (recorded: string): boolean => recorded.startsWith(mark);

/** Whether the same is asked of somebody else now. */
export function isAskedOfOther(recorded: string, element: Element): boolean {
  const menu = labelOfMenu(element);
  if (menu) return isAboutOther(recorded.slice(mark.length), menu);
  const box = boxAround(element);
  if (!box) return false;
  const [before, now] = [recorded.slice(mark.length), textOf(box)];
  return isAboutOther(before, now) || isRecordStillThere(before, now, box);
}

/** "Delete order 1204?" is about whatever a test has just made, unless that order still stands in the page. */
function isRecordStillThere(before: string, now: string, box: Element): boolean {
  const [then, there] = [before, now].map((text): string[] => text.match(recordNumbers) ?? []);
  const gone = then!.filter(number => !there!.includes(number));
  if (!gone.length || !there!.some(number => !then!.includes(number))) return false;
  const said = Array.from(textsIn(box.ownerDocument.body))
    .filter(text => !membersOf(box).contains(text))
    .flatMap(({ data }) => data.match(recordNumbers) ?? []);
  return gone.some(number => said.includes(number));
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
