import {
  cells,
  getCaption,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
} from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { isLikeMap } from '../press-place.ts';
import {
  called,
  columnOf,
  givenName,
  hasWords,
  pictureName,
  type SpokenNames,
  shortName,
  toldName,
  wordsIn,
} from './given-names.ts';
import { headBeside } from './spoken-grid.ts';
import { iconName, isNameOfMakers, makersWordsOf, wordsOfMakers } from './spoken-icons.ts';
import { fieldAround, labelBefore, wordsBeside } from './spoken-owners.ts';
import { edgeOf, nameBelow, wordsOnShape } from './spoken-parts.ts';
import { nameOnAxis } from './spoken-series.ts';
import { kindOfWhole } from './spoken-wholes.ts';

/** An icon may lie in some boxes that have no words either. */
const mostBoxes = 3;
/** Stars and dots come in rows of at least as many. */
const fewestAlike = 3;

const controls = ['slider', 'switch', 'checkbox'];
/** Others that slide are pictures, and have arrows. */
const sliderParts = /handle|thumb|track|rail|ticks|knob|bar/;
/** Tables may draw a mark, and tell only those who cannot see it that it can be set. */
const tickedCells = '[role=gridcell][aria-checked]';
const stars = ['star', 'stars', 'rate', 'rating'];
/** By which something is pulled. */
const handles = ['grip', 'grabber', 'handle', 'drag'];
const largestIconPixels = 48;
/** Typefaces draw icons where no alphabet has its letters. */
const drawnLetters = /[\p{Co}\s]+/gu;
/** In a cell it opens what can be chosen there. */
const opener = /^[▼▾⏷⌄]$/;
/** Of a calendar, or of a table in which nothing stands yet. */
const fewestCells = 7;
/** "Budget: 40 €" is called so until somebody moves it. */
export const shownValue = /:\s*\d.*$|[\s(]+[\d.,]+(?:\s*[-–]\s*[\d.,]+)?\s*\S{0,3}$/;

/** What people say of something without words. */
export function nameOfDrawing(element: Element, { namesakes = '', text = '' }: ElementSelector): SpokenNames {
  const own = membersOf(element);
  if (own.matches('iframe, frame'))
    return { spoken_kind: 'frame', ...called(toldName(element) ?? plainName(own.id)) };
  const said = makersWordsOf(element);
  // An entry that is chosen may have a tick.
  const isEntry = own.matches('[role=option], [role^=menuitem]');
  const drawn = (isEntry ? undefined : controlIn(element, said)) ?? nameOfStar(element, said);
  if (drawn) return drawn;
  const { width, height } = own.getBoundingClientRect();
  const isSmall = Math.max(width, height) <= largestIconPixels;
  const onShape = wordsOnShape(element);
  if (onShape) return called(onShape);
  const inBoxes = nameInBoxes(element);
  if (inBoxes.spoken_name) return inBoxes;
  const edge = edgeOf(element);
  if (edge) return edge;
  if (!isSmall && own.matches('path, line, polyline')) {
    const isFilled = !own.matches('line') && getComputedStyle(element).fill !== 'none';
    return { spoken_kind: isFilled ? 'shape' : 'line' };
  }
  const [cursor, around] = [element, parentElementOf(element)].map(
    each => each && getComputedStyle(each).cursor,
  );
  if (cursor?.endsWith('-resize') && cursor !== around) return { spoken_kind: 'divider' };
  const component = nameOfComponent(element);
  const sign = isSmall && component ? iconName(said) : undefined;
  // A field may be cleared, or counted up, by what is drawn in it.
  if (sign) return { ...called(sign), spoken_owner: component! };
  const name =
    (own.matches(cells) ? columnOf(element) : undefined) ??
    component ??
    nameOfCell(element) ??
    nameBelow(element) ??
    pictureName(element) ??
    arrowOf(element) ??
    colourOf(element) ??
    nameOnAxis(element);
  if (name) return called(name);
  const drawnSign = text.replace(drawnLetters, '');
  const opened = opener.test(drawnSign) ? columnOf(element) : undefined;
  if (opened) return { spoken_kind: 'list', ...called(opened) };
  if (drawnSign) return called(drawnSign);
  const isButton = own.matches('a, button');
  if (isSmall && handles.some(word => said.includes(word))) return { spoken_kind: 'handle' };
  const icon = isSmall || isButton ? iconName(said) : undefined;
  if (icon) return { ...(!isButton && { spoken_kind: 'icon' }), ...called(icon) };
  const plain = plainName(own.id);
  if (isSmall && !isButton) return { spoken_kind: 'icon', ...called(plain) };
  const part = nameOfPart(element) ?? plain;
  const alike = Number(namesakes.split('/')[1]);
  const column = !part && alike >= fewestCells ? headBeside(element, 'top') : undefined;
  const row = column && headBeside(element, 'left');
  if (column) return { ...called(column), ...(row && { spoken_row: row }) };
  // A piece of a palette has its name with it.
  const isWithName = alike > 1 && membersOf(parentElementOf(element) ?? element).childElementCount === 2;
  const found = part ?? (isWithName ? wordsBeside(element, true) : labelBefore(element));
  if (found) return called(found);
  const whole = isLikeMap(element) ? kindOfWhole(element) : undefined;
  const kind = whole ?? (own.matches('td') ? 'cell' : undefined);
  return kind ? { spoken_kind: kind } : {};
}

/** Some that have no label are for their makers only, who call them "amount". */
export const plainName = (name: string | null): string | undefined => /^[a-z]{3,}$/.exec(name ?? '')?.[0];

/** What can be set, of components that draw it themselves. */
function controlIn(element: Element, said: readonly string[]): SpokenNames | undefined {
  const isDrawn = (kind: string) =>
    said.includes(kind) && (kind !== 'slider' || sliderParts.test(said.join()));
  const kind =
    controls.find(each => isDrawn(each) || membersOf(element).closest(`[role=${each}]`)) ??
    (membersOf(element).closest(tickedCells) ? 'checkbox' : undefined);
  return kind ? { spoken_kind: kind, ...called(nameOfControl(element, kind)) } : undefined;
}

/** Some are called by what they are. */
export function nameOfControl(element: Element, kind: string): string | undefined {
  const names = [
    columnOf(element),
    labelBefore(element),
    nameInBoxes(element).spoken_name,
    getCaption(membersOf(element).closest(`[role=${kind}]`) ?? element),
  ];
  const name = names.find(each => /\p{L}/u.test(each ?? '') && each!.toLowerCase() !== kind);
  return kind === 'slider' ? name?.replace(shownValue, '') : name;
}

export function nameOfStar(element: Element, said = makersWordsOf(element)): SpokenNames | undefined {
  let part: Element | null = element;
  for (let level = 0; part && level < mostBoxes; level++, part = parentElementOf(part)) {
    const spoken_place = placeAmongAlike(part);
    const whole = parentElementOf(part);
    if (!spoken_place || !whole) continue;
    const isStar = [...said, ...makersWordsOf(part), ...wordsOfMakers(whole)].some(word =>
      stars.includes(word),
    );
    if (!isStar || hasWords(wordsIn(whole))) return undefined;
    const name = columnOf(whole) ?? labelBefore(whole) ?? toldName(whole) ?? shortName(getCaption(whole));
    return { spoken_kind: 'star', spoken_place, ...called(name) };
  }
  return undefined;
}

/** Of the part of the page in which there is nothing else, if its makers have given it one that can be read. */
export function nameOfPart(element: Element): string | undefined {
  const words = wordsIn(element);
  let part: Element | null = element;
  for (let level = 0; part && level <= mostBoxes && wordsIn(part) === words; level++) {
    const name = membersOf(part).getAttribute('data-testid');
    if (name && /^[a-z]+(?:[-_ ][a-z]+)?$/.test(name)) return name.replace(/[-_]/, ' ');
    part = parentElementOf(part);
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
  const isOneOfMany = [element, parentElementOf(element)].some(each => each && placeAmongAlike(each));
  if (childElementCount || !style?.backgroundColor || !isOneOfMany) return undefined;
  const parts = /^rgb\((\d+), (\d+), (\d+)\)$/.exec(getComputedStyle(element).backgroundColor)?.slice(1);
  return parts && `#${parts.map(part => Number(part).toString(16).padStart(2, '0')).join('')}`;
}

/** An icon is called as the box that holds nothing else. Of several in one box each has its place, as the stars of a rating. */
function nameInBoxes(element: Element): SpokenNames {
  let place: string | undefined;
  let part: Element | null = element;
  for (let level = 0; part && level <= mostBoxes; level++) {
    // Hidden words may belong to another tool.
    const given = level ? toldName(part) : givenName(part);
    const name = isNameOfMakers(given) ? undefined : given;
    // How many there are is no name for them.
    if (name && place) return { ...called(/\p{L}/u.test(name) ? name : columnOf(part)), spoken_place: place };
    if (name) return called(name);
    place ??= placeAmongAlike(part);
    part = parentElementOf(part);
    if (part && hasWords(wordsIn(part))) break;
  }
  return {};
}

/** A chosen one may have another class before that of them all. */
function placeAmongAlike(part: Element): string | undefined {
  const { classList } = membersOf(part);
  const isAlike = (other: Element) =>
    other.localName === part.localName &&
    (!classList.length || [...classList].some(name => membersOf(other).classList.contains(name)));
  const alike = Array.from(membersOf(parentElementOf(part) ?? document.body).children).filter(isAlike);
  return alike.length < fewestAlike ? undefined : String(alike.indexOf(part) + 1);
}

export function dateOf(element: Element): string | undefined {
  const day = membersOf(element).closest('[data-date]')?.getAttribute('data-date');
  const isDay = day && /^\d{4}-\d\d-\d\d$/.test(day);
  return isDay
    ? new Date(`${day}T12:00`).toLocaleDateString('en-GB', { day: 'numeric', month: 'long' })
    : undefined;
}

/** What has no words in a cell is told by it: a day of a calendar by its date. */
function nameOfCell(element: Element): string | undefined {
  const day = dateOf(element);
  if (day) return day;
  const cell = membersOf(element).closest(cells);
  return cell && cell !== element ? toldName(cell) : undefined;
}

/** What the page calls the component in whose shadow tree the element is, or the one around that. */
export function nameOfComponent(element: Element): string | undefined {
  const root = maybeGetRootNode(element);
  if (!(root instanceof ShadowRoot)) return undefined;
  const { host } = root;
  const given = givenName(host);
  return wordsGivenTo(element) ?? (isNameOfMakers(given) ? undefined : given) ?? nameOfComponent(host);
}

/** What the page has put into this part of the component. */
function wordsGivenTo(element: Element): string | undefined {
  const slots = [...membersOf(element).querySelectorAll('slot')];
  const given = slots.flatMap(slot => slot.assignedNodes({ flatten: true }));
  return shortName(given.map(node => node.textContent).join(' '));
}
