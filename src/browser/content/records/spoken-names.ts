import { isNameOfRow, leadsNowhere } from '../../../find/index.ts';
import {
  cells,
  editorAround,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
} from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { holdsPlaces, isLikeMap } from '../press-place.ts';
import {
  columnOf,
  givenName,
  hasWords,
  isHelp,
  pictureName,
  shortName,
  toldName,
  wordsIn,
  wordsSaidTwice,
} from './given-names.ts';
import { fieldAround, nameOfField, onlyFieldIn, openerOf, wordsBeside } from './spoken-owners.ts';
import { edgeOf, headOfLine, isLikePage, nameBelow } from './spoken-parts.ts';

/** An icon may lie in some boxes that have no words either. */
const mostBoxes = 3;
/** Stars and dots come in rows of at least as many. */
const fewestAlike = 3;

const fields = 'input, select, textarea';
const sliders = '[role=slider], [class*="slider-handle"], [class*="slider-thumb"]';
const rows = 'tr, li, [role=row], [role=listitem]';

type SpokenNames = Pick<
  ElementSelector,
  'spoken_kind' | 'spoken_name' | 'spoken_owner' | 'spoken_place' | 'spoken_row'
>;

/** What people say of an element that shows no words of its own, and of one that each row has. For the sentences only. */
export function spokenNamesOf(element: Element, selector: ElementSelector): SpokenNames {
  const names = nameOf(element, selector);
  const row = rowOf(element, selector, names.spoken_kind === 'checkbox');
  if (row) return row === names.spoken_name ? names : { ...names, spoken_row: row };
  const isToldAlone = names.spoken_place ?? (names.spoken_kind && names.spoken_kind !== 'checkbox');
  const owner = isToldAlone ? undefined : ownerOf(element, selector, names.spoken_name);
  if (!owner || owner === names.spoken_name) return names;
  return { ...names, ...called(names.spoken_name ?? shortName(selector.text)), spoken_owner: owner };
}

function nameOf(element: Element, selector: ElementSelector): SpokenNames {
  const { tag_name, text } = selector;
  const own = membersOf(element);
  if (tag_name === 'body') return {};
  if (own.matches(fields)) return nameOfInput(element, selector);
  const known = nameOfKind(element, text);
  if (known) return known;
  const line = hasWords(text) && !holdsPlaces(element) ? undefined : headOfLine(element);
  if (line) return called(line);
  if (hasWords(text))
    return called(
      dayOf(element, text!) ?? wordsSaidTwice(element, text!) ?? (leadsNowhere(selector) ? text : undefined),
    );
  const inBoxes = nameInBoxes(element);
  if (inBoxes.spoken_name) return inBoxes;
  return (
    edgeOf(element) ??
    called(
      (own.matches(cells) ? columnOf(element) : undefined) ??
        nameOfComponent(element) ??
        nameOfCell(element) ??
        nameBelow(element) ??
        pictureName(element) ??
        arrowOf(element) ??
        colourOf(element) ??
        nameOfPart(element),
    )
  );
}

function nameOfInput(element: Element, selector: ElementSelector): SpokenNames {
  const { aria_label, caption, id, inputElementType, label, placeholder } = selector;
  if (label) return {};
  const known = columnOf(element) ?? nameOfComponent(element);
  if (!known && inputElementType === 'checkbox' && isHelp(aria_label)) return { spoken_kind: 'checkbox' };
  if (known || aria_label || placeholder) return called(known);
  // Another field shows a date or a sum beside it.
  const isNaming = id && /\p{L}/u.test(caption ?? '');
  return called(nameOfPart(element) ?? (isNaming ? caption : undefined));
}

/** Of the part of the page in which there is nothing else, if its makers have given it one that can be read. */
function nameOfPart(element: Element): string | undefined {
  const words = wordsIn(element);
  let part: Element | null = element;
  for (let level = 0; part && level <= mostBoxes && wordsIn(part) === words; level++) {
    const name = membersOf(part).getAttribute('data-testid');
    if (name && /^[a-z]+(?:[-_ ][a-z]+)?$/.test(name)) return name.replace(/[-_]/, ' ');
    part = parentElementOf(part);
  }
  return undefined;
}

const called = (name: string | undefined): SpokenNames => (name ? { spoken_name: name } : {});

/** What it is for people, whatever the page makes it of. */
function nameOfKind(element: Element, text: string | undefined): SpokenNames | undefined {
  const own = membersOf(element as HTMLElement);
  const as = (spoken_kind: string, name: string | undefined) => ({ spoken_kind, ...called(name) });
  if (own.isContentEditable)
    return editorAround(element as HTMLElement) === element ? as('text field', toldName(element)) : undefined;
  if (isLikeMap(element) && isLikePage(element)) return as('page', toldName(element));
  if (own.matches(sliders) || (!hasWords(text) && own.querySelector(sliders)))
    return as('slider', hasWords(text) ? toldName(element) : nameInBoxes(element).spoken_name);
  if (own.matches('[role=checkbox]') && !hasWords(text)) return as('checkbox', givenName(element));
  const box = hasWords(text) ? undefined : own.closest('label')?.control;
  if (box?.matches('[type=checkbox]')) return as('checkbox', nameOfField(box));
  const list = own.closest('[role=combobox]');
  const showsChoice = list && (list === element || (hasWords(text) && shortName(wordsIn(list)) === text));
  const field = showsChoice ? list : hasWords(text) ? undefined : onlyFieldIn(element);
  const name = field && nameOfField(field);
  return name ? as(membersOf(field).matches('[role=combobox]') ? 'list' : 'text field', name) : undefined;
}

/** Whose it is, of many that say the same. */
function ownerOf(element: Element, { text, namesakes = '' }: ElementSelector, name: string | undefined) {
  if (membersOf(element).matches(fields)) return undefined;
  const field = hasWords(text) ? openerOf(element) : fieldAround(element);
  if (field) return nameOfField(field);
  const isSortMark = membersOf(element).closest('th, [role=columnheader]') !== null;
  return hasWords(text) || !(name || isSortMark)
    ? undefined
    : wordsBeside(element, Number(namesakes.split('/')[1]) > 1);
}

/** A number in a calendar says less than what the page calls the day. */
function dayOf(element: Element, text: string): string | undefined {
  if (!/^\d{1,2}$/.test(text)) return undefined;
  let part: Element | null = element;
  for (let level = 0; part && level < mostBoxes; level++, part = parentElementOf(part)) {
    const name = toldName(part);
    if (name !== text && name?.match(/\d+/g)?.some(number => Number(number) === Number(text))) return name;
  }
  return undefined;
}

/** Fields of numbers have one to count up and one to count down. */
function arrowOf(element: Element): string | undefined {
  const { className } = membersOf(element);
  const [, way] = (fieldAround(element) && /(?:^|[-_\s])(up|down)(?=$|[-_\s])/.exec(String(className))) ?? [];
  return way;
}

/** Of a palette: "#ffcc00". */
function colourOf(element: Element): string | undefined {
  const { style, childElementCount } = membersOf(element as HTMLElement);
  if (childElementCount || !style?.backgroundColor || !placeAmongAlike(element)) return undefined;
  const parts = /^rgb\((\d+), (\d+), (\d+)\)$/.exec(getComputedStyle(element).backgroundColor)?.slice(1);
  return parts && `#${parts.map(part => Number(part).toString(16).padStart(2, '0')).join('')}`;
}

/** An icon is called as the box that holds nothing else. Of several in one box each has its place, as the stars of a rating. */
function nameInBoxes(element: Element): SpokenNames {
  let place: string | undefined;
  let part: Element | null = element;
  for (let level = 0; part && level <= mostBoxes; level++) {
    const name = givenName(part);
    if (name) return { spoken_name: name, ...(place && { spoken_place: place }) };
    place ??= placeAmongAlike(part);
    part = parentElementOf(part);
    if (part && hasWords(membersOf(part).textContent)) break;
  }
  return {};
}

function placeAmongAlike(part: Element): string | undefined {
  const beside = Array.from(membersOf(parentElementOf(part) ?? document.body).children);
  const looksOf = (each: Element) => `${each.localName} ${membersOf(each).classList[0]}`;
  const alike = beside.filter(each => looksOf(each) === looksOf(part));
  return alike.length < fewestAlike ? undefined : String(alike.indexOf(part) + 1);
}

/** What has no words in a cell is told by it: a day of a calendar by its date. */
function nameOfCell(element: Element): string | undefined {
  const day = membersOf(element).closest('[data-date]')?.getAttribute('data-date');
  const isDay = day && /^\d{4}-\d\d-\d\d$/.test(day);
  if (isDay) return new Date(`${day}T12:00`).toLocaleDateString('en-GB', { day: 'numeric', month: 'long' });
  const cell = membersOf(element).closest(cells);
  return cell && cell !== element ? toldName(cell) : undefined;
}

/** What the page calls the component in whose shadow tree the element is, or the one around that. */
function nameOfComponent(element: Element): string | undefined {
  const root = maybeGetRootNode(element);
  if (!(root instanceof ShadowRoot)) return undefined;
  const { host } = root;
  return givenName(host) ?? nameOfComponent(host);
}

/** The row's own name is known in small letters and without its marks; people know it as the page writes it. */
function rowOf(element: Element, recorded: ElementSelector, isTick: boolean) {
  const { own_row: known = '', namesakes = '', text = '' } = recorded;
  // Tables may show the tick of a row only under the pointer.
  const isOneOfSeveral = isTick || Number(namesakes.split('/')[1]) > 1;
  const row = membersOf(element).closest(`:is(${rows}):not(:has(th + th, [role=columnheader]))`);
  if (!known.includes(',') || !isOneOfSeveral || !row) return undefined;
  const texts = document.createTreeWalker(row, NodeFilter.SHOW_TEXT);
  const found: string[] = [];
  while (texts.nextNode()) {
    const { data } = texts.currentNode as Text;
    if (isNameOfRow(recorded, data) && !text.includes(data.trim())) found.push(data);
  }
  return shortName(found.join(' '));
}
