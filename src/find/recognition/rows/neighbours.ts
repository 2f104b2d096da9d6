import { maybeGetRootNode, membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';
import { once } from '../../selectors/once.ts';
import { isTextOfOthers } from '../element/own-values.ts';
import { areNested } from '../element/surroundings.ts';
import { holds, type Phrase } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import {
  areOnLine,
  partsOfGrid,
  readAbove,
  readOnLine,
  readOver,
  standsWith,
  withoutColumnsBeside,
} from './lines.ts';
import { isTakenAway } from './lone-names.ts';
import { hostOf, isInNextRow, isMadeLike } from './next-row.ts';
import { attributesOf, type Saying, sayingsIn, toSaying } from './sayings.ts';

/** Headings stand no further out. */
const mostLevels = 12;
const mostTexts = 3;
const mouldLevels = 3;
const mostLevelsToRow = 5;
/** Nothing that belongs to an element stands further from it; and of many rows, some tell what is different in each. */
const mostBeside = 40;
const mostToCompare = 24;

/**
 * What only this element stands by of all that are called the same, the nearest first: "weather", or "head office/japan".
 * Not every list is made of rows: names stand above their buttons, in another part of a grid, in pictures and in fields.
 */
export function neighboursOf(
  element: Element,
  namesakes: readonly Element[],
  beside = createNeighbourReader(),
): string | undefined {
  if (isEndOfRange(element)) return undefined;
  const all = [...namesakes, ...likesInOtherHosts(element)];
  const others = someAround(element, all).filter(other => !areNested(other, element));
  const made = buildOf(element);
  if (!others.some(other => buildOf(other) === made)) return undefined;
  const wordsBeside = once((other: Element) => new Set(beside(other).map(({ words }) => words)));
  const isInEach = once((holder: string) =>
    others.every(other => beside(other).some(saying => saying.holder === holder)),
  );
  const rank = ({ isTitle, isName, isCode, holder }: Saying) =>
    isCode ? 4 : !isName ? 3 : !isInEach(holder) || isOfControl(holder) ? 2 : isTitle ? 0 : 1;
  const foremost = [
    ...new Set(
      beside(element)
        .toSorted((a, b) => rank(a) - rank(b))
        .map(({ words }) => words),
    ),
  ];
  const only = foremost.find(words => !others.some(other => wordsBeside(other).has(words)));
  if (only) return only;
  const telling: string[] = [];
  let left = others;
  for (const words of foremost) {
    const fewer = left.filter(other => wordsBeside(other).has(words));
    if (fewer.length < left.length) telling.push(words);
    left = fewer;
    if (!left.length) return telling.length > mostTexts ? undefined : telling.join('/');
  }
  return undefined;
}

/** Both handles of a slider stand by the same things, and the number in one says nothing of the other. */
function isEndOfRange(element: Element): boolean {
  const track = membersOf(element).matches('[role=slider]') ? parentElementOf(element) : null;
  return track !== null && membersOf(track).querySelectorAll('[role=slider]').length > 1;
}

/** What another button or field of the row is for, such as "Select row 3". */
const isOfControl = (holder: string): boolean => /^(?:button|input)\..* aria-label$/.test(holder);

/** For many elements, as long as the page stands still. */
export const createNeighbourReader = (): ((element: Element) => Saying[]) => once(readBeside);

/** Those next to it, and some from all over the list. */
export function someAround(element: Element, all: readonly Element[]): Element[] {
  if (all.length <= mostToCompare) return [...all];
  const at = all.indexOf(element);
  const far = Math.ceil(all.length / (mostToCompare / 2));
  return all.filter((_, other) => Math.abs(other - at) <= mostToCompare / 4 || other % far === 0);
}

/**
 * The row that the only element of its name belongs to, such as the one that is open and shows its buttons: "order 18".
 * Those beside it are made like it, and have names of their own.
 */
export function ownerOf(element: Element, isInNamedRow: boolean): string | undefined {
  if (!membersOf(element).matches('button, [role=button]')) return undefined;
  let part: Element | null = element;
  for (let level = 0; part && level < mostLevelsToRow; level++, part = parentElementOf(part)) {
    const above: Element | null = membersOf(part).previousElementSibling;
    const isBelowRow = above !== null && !matesOf(part).length && isOpen(above, part, element);
    const row: Element | null = isBelowRow ? above : part;
    const mates = matesOf(row!);
    if (!mates.length) continue;
    if (isInNamedRow && !isBelowRow) return undefined;
    const [name] = sayingsIn(row!);
    const others = mates.map(mate => sayingsIn(mate).next().value);
    const isNamed = name?.isName && others.every(other => other?.isName && other.words !== name.words);
    return isNamed ? name.words : undefined;
  }
  return undefined;
}

/** What stands below the last row may as well be for all of them, such as "Load more", unless it takes something away. */
const isOpen = (row: Element, below: Element, element: Element): boolean =>
  matesOf(row).some(mate => isBefore(below, mate) || isTakenAway(element));

const isBefore = (a: Element, b: Element): boolean =>
  (membersOf(a).compareDocumentPosition(b) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;

/** What was made like it and stands beside it. */
const matesOf = (part: Element): Element[] =>
  Array.from(parentElementOf(part)?.children ?? []).filter(
    other => other !== part && isMadeLike(other, part),
  );

/** The components that it lies in, the innermost first. */
function hostsOf(element: Element): Element[] {
  const hosts: Element[] = [];
  for (let host = hostOf(element); host; host = hostOf(host)) hosts.push(host);
  return hosts;
}

/** All of the last tag that lie in components of the tags before it, from the outermost inwards. */
const insideHosts = (parts: readonly Element[], [tag, ...more]: readonly string[]): Element[] =>
  tag === undefined
    ? [...parts]
    : insideHosts(
        parts.flatMap(part => [...(membersOf(part).shadowRoot?.querySelectorAll(CSS.escape(tag)) ?? [])]),
        more,
      );

/** Each row may be a component of its own, which holds one of them, maybe in a further one. */
function likesInOtherHosts(element: Element): Element[] {
  const name = callOf(element);
  const inwards = [membersOf(element).localName];
  return hostsOf(element).flatMap(host => {
    const { localName } = membersOf(host);
    const around = maybeGetRootNode(host) as Document | ShadowRoot;
    const others = [...membersOf(around as Document).querySelectorAll(CSS.escape(localName))];
    const likes = insideHosts(
      others.filter(other => other !== host),
      inwards,
    );
    inwards.unshift(localName);
    return likes.filter(other => callOf(other) === name);
  });
}

/** What a page makes of a list comes out of one mould. */
function buildOf(element: Element): string {
  const parts: string[] = [];
  for (let part: Element | null = element; part && parts.length < mouldLevels; part = parentElementOf(part)) {
    const { localName, className } = membersOf(part);
    parts.push(`${localName}.${String(className)}`);
  }
  return parts.join(' ');
}

/**
 * Whether the element still stands by what the recorded one stood by, or says it itself now. One of several has a row to
 * itself.
 */
export function standsBy(element: Element, neighbours: string, isOneOfMany: boolean): boolean {
  const beside = readBeside(element);
  const isOwn = ({ part }: Saying) => !(isOneOfMany && part && isInNextRow(part, element));
  return neighbours.split('/').every(said => {
    const words = splitWords(said);
    const saying = toSaying(words);
    return beside.some(each => each.words === saying && isOwn(each)) || saysItself(element, [words]);
  });
}

/** "Delete" in the row of Kay Garland may be called "Delete Kay Garland" by now. */
export function saysItself(element: Element, phrases: readonly Phrase[]): boolean {
  const box = parentElementOf(element);
  const own = splitWords(`${callOf(element)} ${(box && membersOf(box).getAttribute('aria-label')) ?? ''}`);
  return phrases.length > 0 && phrases.every(phrase => holds(own, phrase));
}

/** From the element outwards, and no further than to the next one that is called the same. */
function readBeside(element: Element): Saying[] {
  const { localName } = membersOf(element);
  const name = callOf(element);
  const isLike = (other: Element) =>
    other !== element &&
    callOf(other) === name &&
    membersOf(other).checkVisibility({ visibilityProperty: true });
  const tags = [element, ...hostsOf(element)].map(each => membersOf(each).localName).toReversed();
  const tag = CSS.escape(localName);
  /** In components like those around it. */
  const likesInside = (part: Element) =>
    tags.slice(0, -1).flatMap((host, at) => {
      const hosts = [part, ...membersOf(part).querySelectorAll(CSS.escape(host))];
      return insideHosts(hosts, tags.slice(at + 1));
    });
  const holdsLike = (part: Element): boolean =>
    (membersOf(part).localName === localName && isLike(part)) ||
    Array.from(membersOf(part).querySelectorAll(tag)).some(isLike) ||
    likesInside(part).some(isLike);
  /** Several icons in a line are no rows. */
  const isMate = (node: Node) => node instanceof Element && isMadeLike(node, element);
  const isAlone = !holdsLike(membersOf(element).ownerDocument!.body);
  const found: Saying[] = [];
  /** Beside others of its kind. */
  let row: Element | undefined;
  let part = element;
  for (let level = 0; level < mostLevels; level++) {
    const parent = parentElementOf(part) ?? hostOf(part);
    if (!parent || membersOf(parent).localName === 'body') break;
    const hasWords = found.length > 0;
    const isEnd = (node: Node) =>
      node instanceof Element &&
      (holdsLike(node) || (hasWords && isNextRow(node, part, isAlone ? undefined : holdsLike)));
    const holder = membersOf(part).parentNode!;
    const slotted = holder === parent ? [] : Array.from(membersOf(parent).childNodes).slice(0, mostBeside);
    const [before, after] = [
      [...siblingsOf(part, 'previousSibling'), ...slotted.toReversed()],
      siblingsOf(part, 'nextSibling'),
    ].map(side => {
      const end = side.findIndex(
        (node, at) => isEnd(node) || (!row && !isMate(node) && endsRows(node, side.slice(0, at), isAlone)),
      );
      const own = (end < 0 ? side : side.slice(0, end)).filter(saysAnything);
      return { own: own.filter(node => !standsWith(side[end], node, element)), end: side[end] };
    });
    const ends = [before!.end, after!.end].filter(end => end !== undefined);
    const isCut = ends.length > 0;
    const others = partsOfGrid(parent).filter(other => other !== part);
    if (!row) {
      const above = withoutColumnsBeside(before!.own, element)
        .toReversed()
        .flatMap(node => [...sayingsIn(node)]);
      const own = above.length ? above : after!.own.flatMap(node => [...sayingsIn(node)]);
      const isLineShared = ends.some(end => areOnLine(end, element));
      // The texts between several buttons of a line are not for all of them.
      if (isCut && !(isLineShared && own.length)) found.push(...readOnLine(others, element, holdsLike));
      found.push(...own);
      if (isCut && !found.length) found.push(...readOver(others, element, holdsLike));
    }
    if (row) found.push(...readAbove(before!.own, element));
    if (isCut) row ??= part;
    found.push(...attributesOf(parent));
    part = parent;
  }
  return found;
}

const saysAnything = (node: Node): boolean => node instanceof Element || Boolean(node.nodeValue?.trim());

function siblingsOf(part: Element, direction: 'previousSibling' | 'nextSibling'): Node[] {
  const found: Node[] = [];
  let node = membersOf(part)[direction];
  for (; node && found.length < mostBeside; node = node[direction]) found.push(node);
  return found;
}

/** Of the rows before one that belongs to them, it is the nearest. */
const endsRows = (node: Node, nearer: readonly Node[], isAlone: boolean): boolean =>
  node instanceof Element &&
  isAlone &&
  nearer.some(other => other instanceof Element && isMadeLike(other, node));

/** Two rows may be one thing to people: then only each second one has such an element. */
function isNextRow(node: Element, part: Element, holdsLike?: (part: Element) => boolean): boolean {
  const [its, own] = [membersOf(node), membersOf(part)];
  if (its.localName !== own.localName || its.className !== own.className) return false;
  if (!holdsLike) return true;
  const next = its.previousElementSibling;
  return next !== null && !holdsLike(next);
}

/** What is written in a field is no name of it. */
const captioned = 'input[type=button], input[type=submit], input[type=reset]';

const callOf = (element: Element): string => {
  const { matches } = membersOf(element);
  const keys = ['aria-label', 'title', ...(matches.call(element, captioned) ? ['value'] : [])];
  const attributes = keys.map(key => membersOf(element).getAttribute(key));
  return [isTextOfOthers(element) ? '' : textIn(element).trim(), ...attributes].join('|');
};
