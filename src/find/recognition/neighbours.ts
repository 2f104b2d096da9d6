import { maybeGetRootNode, membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import { isName, titles } from './listed-names.ts';
import { titleClass } from './listed-rows.ts';
import { once } from './row-lists.ts';
import { buttons, cells } from './row-texts.ts';
import { areNested, splitWords } from './surroundings.ts';

/** Headings stand no further out. */
const mostLevels = 12;
/** Longer parts of a page are no headings. */
const longestHeading = 300;
const mostTexts = 3;
const mouldLevels = 3;
const mostWords = 12;

const headings = 'h1, h2, h3, h4, h5, h6, [role=heading], legend, caption';
const rows = 'tr, [role=row]';
const namingAttributes = ['aria-label', 'title', 'alt', 'placeholder', 'value'] as const;
const secrets = '[type=password], [type=hidden]';

interface Saying {
  words: string;
  isTitle: boolean;
  isName: boolean;
}

/**
 * What only this element stands by of all that are called the same, the nearest first: "weather", or "head office/japan".
 * Not every list is made of rows: names stand above their buttons, in another part of a grid, in pictures and in fields.
 */
export function neighboursOf(element: Element, namesakes: readonly Element[]): string | undefined {
  const others = [...namesakes, ...likesInOtherHosts(element)].filter(other => !areNested(other, element));
  const made = buildOf(element);
  if (!others.some(other => buildOf(other) === made)) return undefined;
  const wordsBeside = once((other: Element) => new Set(readBeside(other).map(({ words }) => words)));
  const own = [...new Map(readBeside(element).map(each => [each.words, each])).values()];
  const foremost = [
    ...own.filter(each => each.isTitle && each.isName),
    ...own.filter(each => !each.isTitle && each.isName),
    ...own.filter(each => !each.isName),
  ].map(({ words }) => words);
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

const hostOf = (element: Element): Element | undefined => {
  const root = maybeGetRootNode(element);
  return root instanceof ShadowRoot ? root.host : undefined;
};

const insideHosts = (part: Element, host: string, tag: string): Element[] =>
  [part, ...membersOf(part).querySelectorAll(CSS.escape(host))].flatMap(each => [
    ...(membersOf(each).shadowRoot?.querySelectorAll(tag) ?? []),
  ]);

/** Each row may be a component of its own, which holds one of them. */
function likesInOtherHosts(element: Element): Element[] {
  const host = hostOf(element);
  const around = host && (maybeGetRootNode(host) as Document | ShadowRoot);
  if (!around) return [];
  const [{ localName }, name] = [membersOf(element), callOf(element)];
  const hosts = [...membersOf(around as Document).querySelectorAll(CSS.escape(membersOf(host).localName))];
  return hosts
    .filter(other => other !== host)
    .flatMap(other => [...(membersOf(other).shadowRoot?.querySelectorAll(CSS.escape(localName)) ?? [])])
    .filter(other => callOf(other) === name);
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

/** Whether the element still stands by what the recorded one stood by. */
export function standsBy(element: Element, neighbours: string): boolean {
  const beside = new Set(readBeside(element).map(({ words }) => words));
  return neighbours.split('/').every(words => beside.has(words));
}

/** From the element outwards, and no further than to the next one that is called the same. */
function readBeside(element: Element): Saying[] {
  const { localName } = membersOf(element);
  const name = callOf(element);
  const isLike = (other: Element) =>
    other !== element &&
    callOf(other) === name &&
    membersOf(other).checkVisibility({ visibilityProperty: true });
  const host = hostOf(element);
  const tag = CSS.escape(localName);
  const holdsLike = (part: Element): boolean =>
    (membersOf(part).localName === localName && isLike(part)) ||
    Array.from(membersOf(part).querySelectorAll(tag)).some(isLike) ||
    (host !== undefined && insideHosts(part, membersOf(host).localName, tag).some(isLike));
  const found: Saying[] = [];
  /** Beside others of its kind. */
  let row: Element | undefined;
  let part = element;
  for (let level = 0; level < mostLevels; level++) {
    const parent = parentElementOf(part) ?? hostOf(part);
    if (!parent || membersOf(parent).localName === 'body') break;
    const hasWords = found.length > 0;
    const isEnd = (node: Node) =>
      node instanceof Element && (holdsLike(node) || (hasWords && isNextRow(node, part, holdsLike)));
    const inside =
      membersOf(part).parentNode === parent ? [] : Array.from(membersOf(part).parentNode!.childNodes);
    const nodes = [...membersOf(parent).childNodes, ...inside];
    const at = nodes.indexOf(part as ChildNode);
    const [before, after] = [nodes.slice(0, at).reverse(), nodes.slice(at + 1)].map(side => {
      const end = side.findIndex((node, at) => isEnd(node) || (!row && endsRows(node, side.slice(0, at))));
      return { own: end < 0 ? side : side.slice(0, end), isCut: end >= 0 };
    });
    const isCut = before!.isCut || after!.isCut;
    const others = nodes.filter((node): node is Element => node instanceof Element && node !== part);
    const beside = row
      ? others.flatMap(other => readInLine(other, row!, holdsLike))
      : isCut
        ? readOnLine(others, element, holdsLike)
        : [];
    if (beside.length) {
      found.push(...beside);
    } else if (!row) {
      const texts = before!.own.toReversed().flatMap(node => [...sayingsIn(node)]);
      found.push(...(texts.length ? texts : after!.own.flatMap(node => [...sayingsIn(node)])));
    }
    if (row) found.push(...readAbove(before!.own, element));
    if (isCut) row ??= part;
    found.push(...attributesOf(parent));
    part = parent;
  }
  return found;
}

/** Of the rows before one that belongs to them, it is the nearest; and the title of a list is about all of it. */
const endsRows = (node: Node, nearer: readonly Node[]): boolean =>
  node instanceof Element &&
  membersOf(node).matches('tr, li, [role=row]') &&
  (titleClass.test(String(membersOf(node).className)) ||
    nearer.some(
      other => other instanceof Element && membersOf(other).localName === membersOf(node).localName,
    ));

/** Two rows may be one thing to people: then only each second one has such an element. */
function isNextRow(node: Element, part: Element, holdsLike: (part: Element) => boolean): boolean {
  const [its, own] = [membersOf(node), membersOf(part)];
  if (its.localName !== own.localName || its.className !== own.className) return false;
  const next = its.previousElementSibling;
  return next !== null && !holdsLike(next);
}

const callOf = (element: Element): string => {
  const { textContent } = membersOf(element);
  const attributes = ['aria-label', 'title', 'value'].map(key => membersOf(element).getAttribute(key));
  return [textContent?.trim(), ...attributes].join('|');
};

/** Boxes that stand in no rows: the eye goes along the line. */
function readOnLine(
  others: readonly Element[],
  element: Element,
  holdsLike: (part: Element) => boolean,
): Saying[] {
  const isOnLineOfIt = (other: Element) => isOnLine(other, element);
  return others
    .filter(other => isOnLineOfIt(other) && !holdsLike(other))
    .flatMap(other => [...sayingsIn(other, isOnLineOfIt)]);
}

/** A grid may keep some columns in a part of their own: there the row goes on at the same height. */
function readInLine(part: Element, row: Element, holdsLike: (part: Element) => boolean): Saying[] {
  const [its, own] = [part, row].map(each => membersOf(each).getBoundingClientRect());
  if (its!.height && (its!.bottom <= own!.top || its!.top >= own!.bottom)) return [];
  const isInLine = Math.abs(its!.top - own!.top) < 2 && Math.abs(its!.height - own!.height) < 2;
  if (isInLine) return holdsLike(part) ? [] : [...sayingsIn(part)];
  return Array.from(membersOf(part).children).flatMap(child => readInLine(child, row, holdsLike));
}

/** The nearest heading, or the cell over the element. */
function readAbove(before: readonly Node[], element: Element): Saying[] {
  const heading = before.findIndex(node => node instanceof Element && membersOf(node).matches(headings));
  const above = heading < 0 ? before : before.slice(0, heading + 1);
  return above.flatMap(node => {
    if (!(node instanceof Element)) return [...sayingsIn(node)];
    const { children, textContent } = membersOf(node);
    if (membersOf(node).matches(rows)) {
      const over = Array.from(children).filter(
        cell => membersOf(cell).matches(cells) && isOver(cell, element),
      );
      return over.flatMap(cell => [...sayingsIn(cell)]);
    }
    return (textContent ?? '').length > longestHeading || mayHoldLine(node, element)
      ? []
      : [...sayingsIn(node)];
  });
}

/** What is placed freely leaves the box around it flat. */
const mayHoldLine = (part: Element, element: Element): boolean =>
  membersOf(part).getBoundingClientRect().height === 0 || isOnLine(part, element);

function isOnLine(part: Element, element: Element): boolean {
  const [its, own] = [part, element].map(each => membersOf(each).getBoundingClientRect());
  const middle = (own!.top + own!.bottom) / 2;
  return its!.top <= middle && its!.bottom >= middle;
}

function isOver(part: Element, element: Element): boolean {
  const [its, own] = [part, element].map(each => membersOf(each).getBoundingClientRect());
  const middle = (own!.left + own!.right) / 2;
  return its!.left <= middle && its!.right >= middle;
}

function* sayingsIn(node: Node, isRead: (part: Element) => boolean = () => true): Generator<Saying> {
  if (node.nodeType === Node.TEXT_NODE) {
    yield* toSayings((node as Text).data, node.parentElement);
  } else if (node instanceof Element) {
    const read = membersOf(node);
    const isField = read.matches('input, textarea') && !read.matches(secrets);
    if (!read.checkVisibility() || (read.matches(buttons) && !isField)) return;
    if (isRead(node)) yield* attributesOf(node);
    for (const child of read.childNodes) {
      if (child instanceof Element || isRead(node)) yield* sayingsIn(child, isRead);
    }
  }
}

const attributesOf = (element: Element): Saying[] =>
  namingAttributes.flatMap(key => toSayings(membersOf(element).getAttribute(key) ?? '', element));

function toSayings(text: string, parent: Element | null): Saying[] {
  const words = splitWords(text).slice(0, mostWords).join(' ');
  if (!words) return [];
  const isTitle = parent !== null && membersOf(parent).closest(titles) !== null;
  return [{ words, isTitle, isName: isName({ text: text.trim() }) }];
}
