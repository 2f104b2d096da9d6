import {
  getTextAround,
  membersOf,
  parentElementOf,
  type TextAround,
  textIn,
} from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { findIn } from '../words/texts.ts';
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

/** Where the recorded element is missing, the next one stands by its words, too, but further away. */
export function standsAsNear(recorded: ElementSelector, element: Element): boolean {
  const [then, now] = distancesFromName(recorded, element);
  return Number.isFinite(then) && now <= then;
}

/** Details between them may have got longer. */
export function standsFurther(recorded: ElementSelector, element: Element): boolean {
  const [then, now] = distancesFromName(recorded, element);
  return Number.isFinite(then) && now > then + near;
}

/** In words, then and now. */
function distancesFromName(recorded: ElementSelector, element: Element): [number, number] {
  const { stands_by = '', text_before: before = '', text_after: after = '' } = recorded;
  const phrase = splitWords(stands_by.split('/')[0]!);
  const distanceIn = (text: TextAround) => {
    const [above, below] = [splitWords(text.before).reverse(), splitWords(text.after)];
    const places = [findIn(above, phrase.toReversed())[0], findIn(below, phrase)[0]];
    return Math.min(...places.map(place => place ?? Number.POSITIVE_INFINITY));
  };
  return [distanceIn({ before, after }), distanceIn(getTextAround(element))];
}

/** The part of the page that says what is done with what is written in the field. */
function formOf(field: Element): Element {
  let form = field;
  for (let part = parentElementOf(field); part; part = parentElementOf(part)) {
    form = part;
    const isForm = membersOf(part).matches('form') || membersOf(part).querySelector('form, button');
    if (isForm && textIn(part).trim()) break;
  }
  return form;
}
