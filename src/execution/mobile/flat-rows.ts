import { nameOfRow } from '../../find/recognition/row-names.ts';
import {
  ancestorsOf,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';
import { wordsOf } from './row-texts.ts';

/** What stands on one line with an element, in apps that draw their rows without a box around each. */
export interface FlatRow {
  /** What people call it. */
  called: readonly string[];
  /** Where in the line the element stands. */
  at: number;
  /** The next lines are made of the same parts. */
  isListed: boolean;
}

const labels = /(TextView|StaticText|\.View)$/;
/** A button may lie in a box of its own, and its words in another. */
const mostLevels = 3;

export const isLabel = (part: PageSourceElement) =>
  labels.test(part.type) &&
  wordsOf(part) !== '' &&
  !(part.type.endsWith('View') && part.clickable === 'true');
const kindsOf = (line: readonly PageSourceElement[]): string => line.map(({ type }) => type).join(' ');

/** From top to bottom: each holds what overlaps in height. */
function groupByLine(parts: readonly PageSourceElement[]): PageSourceElement[][] {
  const lines: PageSourceElement[][] = [];
  let end = Number.NEGATIVE_INFINITY;
  for (const part of parts.toSorted((a, b) => a.y - b.y)) {
    if (part.y < end) lines.at(-1)!.push(part);
    else lines.push([part]);
    end = Math.max(end, part.y + part.height);
  }
  return lines.map(line => line.toSorted((a, b) => a.x - b.x || a.y - b.y));
}

const distanceBetween = (a: PageSourceElement, b: PageSourceElement): number =>
  a.x < b.x ? b.x - a.x - a.width : a.x - b.x - b.width;

/** Of several boxes on a line, each belongs to the text next to it: the one after it, if in doubt. */
function labelsFor(part: PageSourceElement, line: readonly PageSourceElement[]): PageSourceElement[] {
  const all = line.filter(isLabel);
  const isTwin = (other: PageSourceElement) =>
    other !== part && other.type === part.type && wordsOf(other) === wordsOf(part);
  if (isLabel(part) || !line.some(isTwin)) return all;
  const nearest = all.toSorted(
    (a, b) =>
      distanceBetween(a, part) - distanceBetween(b, part) || Number(b.x > part.x) - Number(a.x > part.x),
  );
  return nearest.slice(0, 1);
}

/** The line that the element stands on, and the texts that are said of it there. */
function lineOf(element: PageSourceElement, elements: PageSourceElementsMap) {
  const levels = [element, ...ancestorsOf(element, elements)].slice(0, mostLevels);
  for (const part of levels) {
    const { parentId } = part.vornMetadata;
    const siblings = parentId === undefined ? [] : elements[parentId]!.vornMetadata.childrenIds;
    const lines = groupByLine(siblings.map(id => elements[id]!));
    const index = lines.findIndex(line => line.some(({ xpath }) => xpath === part.xpath));
    const line = lines[index] ?? [];
    const own = line.find(({ xpath }) => xpath === part.xpath);
    if (!own) continue;
    const beside = labelsFor(own, line);
    if (beside.some(label => label !== own)) return { line, lines, own, beside };
    // The name of a field stands above it, and that of a card above its buttons.
    const above = lines[index - 1]?.filter(isLabel) ?? [];
    const isBare = part === element && !wordsOf(own) && !own.vornMetadata.childrenIds.length;
    const isTwin = (other: PageSourceElement) =>
      other !== own && other.type === own.type && wordsOf(other) !== '' && wordsOf(other) === wordsOf(own);
    if ((isBare || lines.flat().some(isTwin)) && above.length === 1)
      return { line, lines, own, beside: above };
  }
  return undefined;
}

/** Nothing for one that says the name itself, or has no text beside it. */
export function flatRowOf(element: PageSourceElement, elements: PageSourceElementsMap): FlatRow | undefined {
  const found = lineOf(element, elements);
  if (!found) return undefined;
  const { line, lines, own, beside } = found;
  // Cells that are all of one kind are no parts of a row.
  if (line.length > 1 && line.every(({ type }) => type === own.type)) return undefined;
  const all = lines.flat().filter(isLabel).map(wordsOf);
  const texts = beside.map(wordsOf);
  const isOnly = (text: string) => all.filter(other => other === text).length === 1;
  const name = nameOfRow(texts.filter(isOnly));
  const called = name.length ? name : texts.slice(0, 1);
  if (isLabel(own) && called.includes(wordsOf(own))) return undefined;
  const isListed = lines.some(other => other !== line && kindsOf(other) === kindsOf(line));
  return { called, at: line.indexOf(own), isListed };
}

/** Whether the element is on the recorded line, and where it was there. */
export function compareFlatRow(
  { called, at }: FlatRow,
  element: PageSourceElement,
  elements: PageSourceElementsMap,
) {
  const found = lineOf(element, elements);
  const texts = found?.beside.map(wordsOf) ?? [];
  return {
    said: texts,
    isNamed: called.every(text => texts.includes(text)),
    isInPlace: found?.line.indexOf(found.own) === at,
  };
}
