import { isHelp, leadsNowhere, passwordKind, tellingName } from '../../../find/index.ts';
import {
  cells,
  editorAround,
  getTextsBeside,
  membersOf,
  parentElementOf,
} from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { holdsPlaces, isLikeMap } from '../press-place.ts';
import { nameWithoutSigns, readWithoutSigns } from './drawn-words.ts';
import {
  called,
  columnOf,
  givenName,
  hasWords,
  holdsList,
  labelsOf,
  type SpokenNames,
  shortName,
  shownName,
  toldName,
  wordsAsDrawn,
  wordsIn,
} from './given-names.ts';
import { placeAmongBlocks } from './spoken-blocks.ts';
import {
  dateOf,
  nameOfComponent,
  nameOfControl,
  nameOfDrawing,
  nameOfPart,
  nameOfStar,
  plainName,
  shownValue,
} from './spoken-drawings.ts';
import { headBeside } from './spoken-grid.ts';
import { wordsOfMakers } from './spoken-icons.ts';
import {
  fieldAround,
  labelBefore,
  lineBefore,
  nameOfField,
  onlyFieldIn,
  openerOf,
  wordsBeside,
  wordsOfHost,
} from './spoken-owners.ts';
import { headOfLine, isLikePage } from './spoken-parts.ts';
import { heads, isAloneInCell, isTickOfRow, nameOfCard, placeAmongRows, rowOf } from './spoken-rows.ts';
import { choiceBeside, digitOfCode, headOfCards, monthOf, wordsAfter } from './spoken-series.ts';
import { isDrawnList, kindOfWhole } from './spoken-wholes.ts';

/** A day may be written in some boxes, one of which says more. */
const mostBoxes = 3;

const fewestLetters = 3;

const fields = 'input, select, textarea';
const sliders = '[role=slider], [class*="slider-handle"], [class*="slider-thumb"]';
/** Some say how far they are pulled. */
const knobs = '[class*=slider] button:is([class*=marker], [class*=thumb], [class*=knob])';
/** What is more to people than its words. */
const kindsWithWords = {
  cell: 'td, [role=cell], [role=gridcell]',
  heading: 'h1, h2, h3, h4, h5, h6, [role=heading]',
  tab: '[role=tab]',
};

/** What people say of an element that shows no words of its own, and of one that each row has. For the sentences only. */
export const spokenNamesOf = (element: Element, selector: ElementSelector): SpokenNames =>
  nameWithoutSigns(element, selector, shown => namesOf(element, shown));

function namesOf(element: Element, selector: ElementSelector): SpokenNames {
  const names = nameOf(element, selector);
  if (names.spoken_row) return names;
  const { spoken_kind: kind, spoken_name: name, spoken_place } = names;
  const isTick = isTickOfRow(element, selector) || (kind === 'checkbox' && isAloneInCell(element));
  if (isTick && membersOf(element).closest(heads))
    return toldName(element) ? names : { spoken_kind: 'checkbox for all rows' };
  const row = rowOf(element, selector, isTick || kind === 'checkbox');
  if (row && isTick) return { spoken_kind: 'checkbox', spoken_row: row };
  if (row) return isSaidIn(row, name ?? selector.text) ? names : { ...names, spoken_row: row };
  // What only its makers call it.
  const isPlain = name !== undefined && name === plainName(element.id);
  const isToldAlone = isPlain || spoken_place || (kind && !['checkbox', 'handle', 'icon'].includes(kind));
  const isLine = name !== undefined && !hasWords(selector.text) && name === headOfLine(element);
  const owner = isToldAlone || isLine ? undefined : ownerOf(element, selector, name ?? kind);
  const place = owner || spoken_place ? undefined : placeAmongRows(element, selector);
  if (place && membersOf(element).matches(fields)) return { ...names, spoken_place: place };
  if (!owner || isSaidIn(owner, name)) return names;
  return { ...names, ...called(name ?? shortName(selector.text)), spoken_owner: owner };
}

/** "Buy Bananas" needs no "of Bananas, 2 €". */
const isSaidIn = (owner: string, name = ''): boolean => {
  const [first = ''] = owner.match(/[\p{L}\p{N}]+/gu) ?? [];
  return owner === name || (first.length >= fewestLetters && name.split(/[^\p{L}\p{N}]+/u).includes(first));
};

function nameOf(element: Element, selector: ElementSelector): SpokenNames {
  const { tag_name } = selector;
  const own = membersOf(element);
  if (tag_name === 'body') return {};
  // How to use a cross is read out to those who cannot see it.
  const text = hasWords(tellingName(selector.text ?? '')) ? selector.text : undefined;
  if (own.matches(fields)) {
    const names = nameOfInput(element, selector);
    return isForPassword(element, selector) ? { ...names, spoken_kind: passwordKind } : names;
  }
  const known = nameOfKind(element, text);
  if (known) return known;
  const head = headOfCards(element);
  if (head) return { spoken_kind: 'list', ...called(head) };
  const line = hasWords(text) && !showsPlaces(element) ? undefined : headOfLine(element);
  if (line) return called(line);
  return hasWords(text) ? nameByWords(element, selector) : nameOfDrawing(element, selector);
}

/** What is a pixel large is there for those who cannot see it. */
const showsPlaces = (element: Element): boolean =>
  holdsPlaces(element) &&
  [...membersOf(element).children].every(each => each.getBoundingClientRect().width > 1);

/** Of a link or a button, only what is better than its whole text. */
function nameByWords(element: Element, selector: ElementSelector): SpokenNames {
  const text = selector.text!.replaceAll('\\"', '"');
  const day = dayOf(element, text);
  const name = day ?? shownName(element, holdsList(element) ? undefined : text);
  const isSaid = membersOf(element).matches('a, button') && name === text && !leadsNowhere(selector);
  // As the days of a calendar.
  const isNumbered = day || /^\d{1,2}(?!\S)/.test(text);
  const [kind] = Object.entries(kindsWithWords).find(([, own]) => membersOf(element).matches(own)) ?? [];
  return isSaid ? {} : { ...(kind && !isNumbered && { spoken_kind: kind }), ...called(name) };
}

const passwords = new WeakSet<Element>();

/** In the languages of most pages. */
const passwordWords =
  /pass|pwd|pin|kennw|clave|contrase|senha|parol|wachtw|has[lł]o|heslo|jelsz|[sş]ifre|lozink|l[öo]senord|salasana|secret|geheim|[ck]od|key|token|パスワード|暗証|密[码碼]|비밀번호|парол/i;
const signs = 'button, [role=button], svg, img, i';

/** Also while the page shows what somebody writes in it. */
function isForPassword(field: Element, selector: ElementSelector): boolean {
  const own = membersOf(field);
  const isOne = own.matches('[type=password], [autocomplete$="-password"], [name=password i]');
  if (isOne && !isKeptFromFilling(field, selector)) passwords.add(field);
  return passwords.has(field);
}

/** Pages also call a name a new password, so that the browser does not fill it in. */
function isKeptFromFilling(field: Element, { label }: ElementSelector): boolean {
  const own = membersOf(field);
  if (!label || !own.matches('[autocomplete=new-password]:not([type=password])')) return false;
  const names = [label, ...['id', 'name', 'placeholder', 'aria-label'].map(name => own.getAttribute(name))];
  // By which a password is shown or hidden.
  const hasSign = parentElementOf(field)?.querySelector(signs) != null;
  return !hasSign && !names.some(name => passwordWords.test(name ?? ''));
}

function nameOfInput(element: Element, selector: ElementSelector): SpokenNames {
  const { aria_label, caption, id, inputElementType, label, placeholder, title_attr } = selector;
  const kind = inputElementType === 'range' ? { spoken_kind: 'slider' } : {};
  const digit = digitOfCode(element);
  if (digit) return digit;
  const [around] = (element as HTMLInputElement).labels ?? [];
  const toggled = around && nameOfSwitch(around, element);
  if (toggled) return { spoken_kind: 'switch', ...called(toggled) };
  // Components may label a field by what is chosen in it.
  // Some sliders show their value there.
  const isNaming = !kind.spoken_kind || /\p{L}/u.test(label ?? '');
  if (label && isNaming && label !== (element as HTMLInputElement).value) {
    const [own] = (element as HTMLInputElement).labels ?? [];
    const whole = shownName(own && !own.contains(element) ? own : element, label);
    // What the field is good for may stand in its label, too.
    const said = (whole?.endsWith('…') && own && shortName(wordsAsDrawn(own)?.split('\n')[0])) || whole;
    const name = said?.replace(kind.spoken_kind ? shownValue : '', '');
    return name === label && !kind.spoken_kind ? {} : { ...kind, ...called(name) };
  }
  const known =
    columnOf(element) ??
    nameOfComponent(element) ??
    (['checkbox', 'radio'].includes(inputElementType ?? '') ? wordsOfHost(element) : undefined) ??
    labelBefore(element) ??
    wordsOfItsName(element) ??
    ((kind.spoken_kind || isSharedHint(placeholder)) && !aria_label ? lineBefore(element) : undefined);
  if (!known && inputElementType === 'checkbox' && isHelp(aria_label)) return { spoken_kind: 'checkbox' };
  if (!known && aria_label && !tellingName(aria_label)) return { spoken_kind: 'text field' };
  const isBox = ['checkbox', 'radio'].includes(inputElementType ?? '');
  const beside = isBox ? (caption ?? wordsAfter(element)) : undefined;
  const told = aria_label || placeholder ? undefined : (title_attr ?? beside);
  if (!known && told) return { ...kind, ...called(shortName(told)) };
  const isSaidLater = !label && !kind.spoken_kind;
  if (known || aria_label || placeholder)
    return { ...kind, ...called(known ?? (isSaidLater ? undefined : aria_label)) };
  // Another field shows a date or a sum beside it.
  const inCell = membersOf(element).closest(kindsWithWords.cell) ?? undefined;
  // Sheets keep a field beside their cells to write in, and drawings one over them.
  const isBesideCells = caption && !membersOf(element).closest(cells) && standsBeside(cells, element);
  if (isBesideCells || standsBeside('svg', element)) return { spoken_kind: 'text field' };
  const isCaption = id && /\p{L}/u.test(caption ?? '');
  const head = membersOf(element).closest('th, [role=columnheader]');
  const found =
    (head ? shownName(head) : undefined) ??
    nameOfPart(element) ??
    (isCaption ? caption : inCell && headBeside(element, 'top'));
  if (found) return { ...kind, ...called(found) };
  if (kind.spoken_kind) return kind;
  const part = parentElementOf(element) ?? element;
  const isSearch = [element, part].flatMap(wordsOfMakers).some(word => ['search', 'filter'].includes(word));
  return isSearch
    ? { spoken_kind: 'search field' }
    : called(caption ? undefined : plainName(membersOf(element).getAttribute('name')));
}

/** "Please enter" names none of the fields that say so. */
const isSharedHint = (hint: string | undefined): boolean =>
  hint !== undefined && document.querySelectorAll(`[placeholder="${CSS.escape(hint)}"]`).length > 1;

const lettersOf = (text: string | null | undefined): string =>
  (text ?? '').replace(/[^\p{L}\p{N}]/gu, '').toLowerCase();

/** What stands before a field is its label where its makers call it so, too. */
function wordsOfItsName(field: Element): string | undefined {
  const text = getTextsBeside(field, document.body).before?.data;
  const names = ['name', 'id'].map(name => lettersOf(membersOf(field).getAttribute(name)));
  return lettersOf(text) && names.includes(lettersOf(text)) ? shortName(text) : undefined;
}

function standsBeside(parts: string, element: Element): boolean {
  const { before, after } = getTextsBeside(element, document.body);
  const text = before ?? after;
  return text?.parentElement?.closest(parts) != null;
}

/** What it is for people, whatever the page makes it of. */
function nameOfKind(element: Element, text: string | undefined): SpokenNames | undefined {
  const own = membersOf(element as HTMLElement);
  const as = (spoken_kind: string, name: string | undefined) => ({ spoken_kind, ...called(name) });
  if (own.matches('[role=spinbutton]')) return as('text field', toldName(element) ?? labelBefore(element));
  if (own.isContentEditable) return nameInEditor(element, text);
  if (isLikeMap(element) && isLikePage(element)) return as(kindOfWhole(element) ?? 'page', toldName(element));
  if (own.matches(`${sliders}, ${knobs}`) || (!hasWords(text) && own.querySelector(sliders)))
    return as('slider', nameOfControl(element, 'slider') ?? lineBefore(element));
  // Its own words say whether it is on.
  const switched =
    own.matches('[role=switch]') && (shortName(labelsOf(element).join(' ')) ?? labelBefore(element));
  if (switched) return as('switch', switched);
  if (own.matches('[role=checkbox]'))
    return as('checkbox', hasWords(text) ? shownName(element) : givenName(element));
  const chosen = own.matches('[aria-haspopup=listbox]:not(input)') && nameOfField(element);
  if (chosen) return as('list', chosen);
  const drawnList = isDrawnList(element) && labelBefore(element);
  if (drawnList) return as('list', drawnList);
  const label = own.closest('label');
  // Components draw a list in a label, with a box that only takes the keys.
  if (label?.querySelector('select') && label.control?.matches('[type=checkbox]')) {
    const isEntry = own.closest('li') !== null;
    return isEntry ? called(shownName(element)) : as('list', labelBefore(label));
  }
  const box = label?.control ?? (hasWords(text) ? undefined : boxDrawnBy(element));
  const toggled = label && box && nameOfSwitch(label, box);
  if (toggled) return as('switch', toggled);
  if (box?.matches('[type=radio]'))
    return (hasWords(text) ? undefined : nameOfStar(element)) ?? called(nameOfChoice(element, box, text));
  if (box?.matches('[type=checkbox]'))
    return as('checkbox', hasWords(text) ? shownName(element) : (nameOfField(box) ?? wordsOfHost(element)));
  const list = own.closest('[role=combobox]');
  const isEntry = own.closest('[role=option]') !== null && own.closest('[role=listbox]') !== null;
  const showsChoice =
    list && !isEntry && (list === element || (hasWords(text) && shortName(wordsIn(list)) === text));
  const field = showsChoice ? list : hasWords(text) ? undefined : onlyFieldIn(element);
  const name = field && nameOfField(field);
  return name ? as(membersOf(field).matches('[role=combobox]') ? 'list' : 'text field', name) : undefined;
}

/** Tools of a drawing may show only the number that is the key for them. */
function nameOfChoice(element: Element, box: Element, text: string | undefined): string | undefined {
  const shown = hasWords(text) ? shownName(element) : nameOfField(box);
  const told = [box, membersOf(element).closest('label')].map(each => each && toldName(each));
  return [shown, ...told].find(name => /\p{L}/u.test(name ?? '')) ?? shown;
}

/** What stands on either side of the box in its label says what can be chosen: "no" and "yes". */
function nameOfSwitch(label: Element, box: Element): string | undefined {
  const states = label.contains(box) ? getTextsBeside(box, label) : {};
  if (!states.before || !states.after || !membersOf(box).matches('[type=checkbox]')) return undefined;
  let part = parentElementOf(label);
  for (
    let level = 0;
    part && part !== document.documentElement && level < mostBoxes;
    level++, part = parentElementOf(part)
  ) {
    const { before } = getTextsBeside(label, part);
    if (before) return shortName(before.data);
  }
  return labelBefore(label);
}

/** What has no words there yet is a place to write. */
function nameInEditor(element: Element, text: string | undefined): SpokenNames | undefined {
  const editor = editorAround(element as HTMLElement);
  if (editor !== element && hasWords(text)) return undefined;
  if (editor !== element && membersOf(element).closest('td, th')) return { spoken_kind: 'cell' };
  const field = editor ?? element;
  const name = toldName(field) ?? labelBefore(field);
  const place = name || hasWords(text) ? undefined : placeAmongBlocks(field);
  return place
    ? { spoken_kind: 'paragraph', spoken_place: place }
    : { spoken_kind: 'text field', ...called(name) };
}

/** Of a tick or a dot that takes the place of the browser's own. */
function boxDrawnBy(element: Element): Element | undefined {
  const box = fieldAround(element);
  if (!box?.matches('[type=checkbox], [type=radio]')) return undefined;
  const [own, drawn] = [box, element].map(each => membersOf(each).getBoundingClientRect());
  const isApart = own!.right <= drawn!.left || own!.left >= drawn!.right;
  return isApart && own!.width > 1 && getComputedStyle(box).opacity !== '0' ? undefined : box;
}

/** Whose it is, of many that say the same. */
function ownerOf(element: Element, recorded: ElementSelector, name: string | undefined) {
  const { text, namesakes = '' } = recorded;
  const isOneOfSeveral = Number(namesakes.split('/')[1]) > 1;
  // Others are called by nobody but their makers.
  const isTold = recorded.label ?? recorded.aria_label ?? recorded.placeholder ?? name;
  if (membersOf(element).matches(fields))
    return isOneOfSeveral || !isTold ? choiceBeside(element) : undefined;
  const month = /^\d{1,2}$/.test(text ?? name ?? '') ? monthOf(element) : undefined;
  if (month) return month;
  const field = hasWords(text)
    ? openerOf(element)
    : fieldAround(element, /^(?:plus|minus)$/.test(name ?? ''));
  if (field) return readWithoutSigns(field, () => nameOfField(field));
  const isSortMark = membersOf(element).closest('th, [role=columnheader]') !== null;
  if (!hasWords(text) && !name && !isSortMark) return headOfDialog(element);
  // What is written in the label of a choice is that choice.
  const isChoice = membersOf(element).closest('label')?.control?.matches('[type=radio]');
  const beside = hasWords(text) || isChoice ? undefined : wordsBeside(element, isOneOfSeveral);
  return beside ?? (isOneOfSeveral ? (choiceBeside(element) ?? nameOfCard(element, recorded)) : undefined);
}

function headOfDialog(element: Element): string | undefined {
  const dialog = membersOf(element).closest('dialog, [role=dialog], [role=alertdialog], [aria-modal]');
  const heading = dialog && membersOf(dialog).querySelector('h1, h2, h3, h4, h5, h6, [role=heading]');
  return dialog ? (toldName(dialog) ?? (heading ? shownName(heading) : undefined)) : undefined;
}

/** A number in a calendar says less than what the page calls the day. */
function dayOf(element: Element, text: string): string | undefined {
  const [number = ''] = /^\d{1,2}(?!\S)/.exec(text) ?? [];
  if (!number) return undefined;
  const saysMore = (name: string | undefined) =>
    name !== text && name?.match(/\d+/g)?.some(each => Number(each) === Number(number));
  let part: Element | null = number === text ? element : null;
  for (let level = 0; part && level < mostBoxes; level++, part = parentElementOf(part)) {
    const name = toldName(part);
    if (saysMore(name)) return name;
  }
  // With what there is on that day.
  const cell = membersOf(element).closest(`${cells}, [data-date]`);
  const head = [...(cell?.querySelectorAll('[aria-label]') ?? [])].find(
    each => each.textContent?.trim() === number,
  );
  const day = [head && toldName(head), dateOf(element)].find(saysMore);
  return day;
}
