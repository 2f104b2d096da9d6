import { getTextAround, membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { splitWords } from '../words/words.ts';
import { isField, lettersOfNames } from './names.ts';

/** So near stand neighbours, in words. */
const near = 3;

/** Whether the element stands between what it stood between, as far as that is still in the page. */
export function keepsNeighbours(recorded: ElementSelector, element: Element): boolean {
  const name = lettersOfNames(recorded);
  const wordsBesideName = (text = '') => splitWords(text).filter(word => !name.includes(word));
  const then = [wordsBesideName(recorded.text_before).at(-1), wordsBesideName(recorded.text_after)[0]];
  const page = getTextAround(element, undefined, Number.POSITIVE_INFINITY);
  const [before, after] = [wordsBesideName(page.before), wordsBesideName(page.after)];
  const isKept = (word: string | undefined, beside: readonly string[]) =>
    word === undefined || beside.includes(word) || !(before.includes(word) || after.includes(word));
  const standsBetween = ([first, second]: typeof then) =>
    isKept(first, before.slice(-near)) && isKept(second, after.slice(0, near));
  if (isField(recorded)) {
    const form = getTextAround(element, formOf(element), Number.POSITIVE_INFINITY);
    const inForm = splitWords(`${form.before} ${form.after}`);
    return then.some(word => word !== undefined && isKept(word, inForm)) || !then.some(Boolean);
  }
  return standsBetween(then) || standsBetween(then.toReversed());
}

/** The part of the page that says what is done with what is written in the field. */
function formOf(field: Element): Element {
  let form = field;
  for (let part = parentElementOf(field); part; part = parentElementOf(part)) {
    form = part;
    const isForm = membersOf(part).matches('form') || membersOf(part).querySelector('form, button');
    if (isForm && membersOf(part).textContent?.trim()) break;
  }
  return form;
}
