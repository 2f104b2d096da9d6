import { membersOf } from '../../../model/page/dom/index.ts';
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
  const hidden = membersOf(element).textContent ?? '';
  const told = `${read(telling).join(' ')} ${hidden.length > longestName ? '' : hidden}`;
  return [...new Set(splitNames(/\p{L}/u.test(told) ? told : read(naming).join(' ')))].join(' ');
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
  const [a, b] = [icon, other].map(each => splitWords(each).filter(word => /\p{L}/u.test(word)));
  const isPart = (some: string[], all: string[]) => some.every(word => all.includes(word));
  return !isPart(a!, b!) && !isPart(b!, a!);
}
