import { membersOf, textIn } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { splitWords } from '../words/words.ts';
import { isDrawnAtRandom } from './codes.ts';

/** What libraries of icons call the same picture. */
const pictures = new Map(
  [
    ['bars', 'list', 'menu', 'hamburger'],
    ['times', 'x', 'x-lg', 'close', 'cross', 'remove'],
    ['trash', 'trash3', 'bin', 'delete'],
    ['pencil', 'pencil-square', 'pen', 'edit'],
    ['cog', 'gear', 'settings'],
    ['search', 'magnifying-glass', 'magnifier'],
    ['refresh', 'sync', 'arrow-repeat', 'arrow-clockwise', 'rotate'],
    ['envelope', 'mail', 'email'],
    ['user', 'person', 'account'],
    ['home', 'house'],
    ['plus', 'plus-lg', 'add'],
    ['previous', 'prev'],
    ['facebook', 'facebook-f'],
    ['linkedin', 'linkedin-in'],
  ].flatMap(([picture, ...names]) => names.map(name => [name, picture!] as const)),
);

/** Each under the name of its picture: a pencil is to edit. */
export const pictureOf = (word: string): string => pictures.get(word) ?? word;

/** Tooltips that a script draws. */
const telling = /(?:title|label|tip)$/;
const naming = /^(?:class|src|alt|(?:xlink:)?href)$|(?:icon|action|testid)$/;
const mostParts = 8;
/** Whoever holds more is a part of the page, and no picture with a hidden name. */
const longestName = 200;

/**
 * How the makers of an element that shows no words call it: by what it hides or shows under the pointer, else by its classes
 * and what it is drawn with: "btn delete icon trash". Nobody reads that, and people see it all the same.
 */
export function wordsOfDrawing(element: Element): string {
  const parts = Array.from(membersOf(element).querySelectorAll('*')).slice(0, mostParts);
  const own = Array.from(membersOf(element).attributes).filter(({ name }) => !nameAttributes.includes(name));
  const all = [...own, ...parts.flatMap(part => [...membersOf(part).attributes])];
  const read = (kind: RegExp) => all.filter(({ name }) => kind.test(name)).map(({ value }) => nameIn(value));
  const hidden = textIn(element);
  const told = `${read(telling).join(' ')} ${hidden.length > longestName ? '' : hidden}`;
  const said = splitNames(/\p{L}/u.test(told) ? told : read(naming).join(' '));
  return [...new Set([...said, ...colourOf(element)])].join(' ');
}

/** As its makers have written it, such as those to choose from: "colour0000ff". */
function colourOf(element: Element): string[] {
  const { backgroundColor = '' } = (element as HTMLElement).style ?? {};
  const parts = backgroundColor && getComputedStyle(element).backgroundColor.match(/\d+/g)?.slice(0, 3);
  const toHex = (part: string) => Number(part).toString(16).padStart(2, '0');
  return parts ? [`colour${parts.map(toHex).join('')}`] : [];
}

const colour = /\bcolour[\da-f]{6}\b/;

/** By what they are painted with, where both are. */
export function areOtherColours(drawing: string, other: string): boolean {
  const [a, b] = [drawing, other].map(words => colour.exec(words)?.[0]);
  return a !== undefined && b !== undefined && a !== b;
}

/** People are told them, or where they lead. */
const nameAttributes = ['title', 'aria-label', 'alt', 'href'];

/** Of an address, its end: "trash" of "/icons.svg#trash" and of "/img/trash.png". What a page has made itself has none. */
const nameIn = (value: string): string =>
  /^(?:data|blob):/.test(value) || isDrawnAtRandom(value) ? '' : value.replace(/^.*[/#]|\.\w+$/g, '');

/** "GitHubIcon" is one name, and "BtnDelete" two. */
const splitNames = (names: string): string[] => [
  ...splitWords(names.replace(/(?<=[a-z])(?=[A-Z])/g, ' ')),
  ...splitWords(names.replace(/Icon\b/g, '')),
];

const pointsOfLine = 40;
/** How thick the lines of a cross may be, as a part of half its size. */
const thickness = 0.4;

/** Two lines from corner to corner, or an outline around them: nothing else says what such a button does. */
export function showsCross(element: Element): boolean {
  const lines = membersOf(element).querySelectorAll<SVGGeometryElement>(
    'svg :is(path, line, polygon, polyline)',
  );
  const points = lines.length > mostParts ? [] : Array.from(lines).filter(isInked).flatMap(pointsOn);
  const [across, down] = [points.map(({ x }) => x), points.map(({ y }) => y)].map(toSides);
  const sums = points.map((_, at) => across![at]! * down![at]!);
  return (
    points.every((_, at) => Math.abs(Math.abs(across![at]!) - Math.abs(down![at]!)) < thickness) &&
    [1, -1].every(side => sums.some(sum => sum * side > thickness))
  );
}

/** Some drawings begin with their ground, which nobody sees. */
function isInked(line: SVGGeometryElement): boolean {
  const { fill, stroke } = getComputedStyle(line);
  return (fill !== 'none' || stroke !== 'none') && line.getTotalLength() > 0;
}

function pointsOn(line: SVGGeometryElement): DOMPoint[] {
  const length = line.getTotalLength();
  return Array.from({ length: pointsOfLine + 1 }, (_, at) =>
    line.getPointAtLength((length * at) / pointsOfLine),
  );
}

/** From -1 at one side to 1 at the other. */
function toSides(all: readonly number[]): number[] {
  const [from, to] = [Math.min(...all), Math.max(...all)];
  return all.map(each => (2 * (each - from)) / (to - from) - 1);
}

/** Whether the makers of an element call it by these words, too. */
export function isDrawnAs(
  words: readonly string[],
  { class_name = '', drawn_words = '' }: ElementSelector,
): boolean {
  const said = splitNames(drawn_words || class_name).map(pictureOf);
  return words.length > 0 && words.every(word => said.includes(pictureOf(word)));
}

/** By their names, as far as both have one. */
export function areOtherIcons(icon: string, other: string): boolean {
  const [a, b] = [icon, other].map(each =>
    splitWords(each).filter(word => /\p{L}/u.test(word) && !colour.test(word)),
  );
  const isPart = (some: string[], all: string[]) => some.every(word => all.includes(word));
  return !isPart(a!, b!) && !isPart(b!, a!);
}
