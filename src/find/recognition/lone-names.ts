import { membersOf } from '../../model/page/dom/index.ts';
import { isCondition } from './conditions.ts';
import { isDate } from './dates.ts';
import { pictureOf, wordsOfDrawing } from './pictures.ts';
import type { Trait } from './traits.ts';
import { splitWords, wordsOfName } from './words.ts';

/** Who takes something away has to know what. */
const takesAway =
  /^(?:delete|remove|cancel|revoke|löschen|entfernen|stornieren|supprimer|retirer|annuler|eliminar|borrar|quitar|cancelar|elimina|rimuovi|annulla)$|削除|取り消|キャンセル/u;
/** Who only looks at something does nothing to it, whatever else looks like a row. */
const looksAt =
  /^(?:open|show|view|see|read|watch|play|pause|listen|details|more|öffnen|anzeigen|ansehen|lesen|mehr|ouvrir|afficher|voir|lire|abrir|ver|leer|más|apri|mostra|vedi|leggi|altro)$|[開見読]|再生|表示|詳細/u;
const cross = /^\s*[×✕✖✗⨯]\s*$/u;
const longestName = 5;
const longestCount = 3;
const shortest = 3;
/** What somebody writes there is about whatever is shown. */
export const toWrite =
  'textarea, [contenteditable], input:not([value], [type=hidden], [type=checkbox], [type=radio])';

/** "Permit" above the number of one */
const isCaption = ({ slot }: Trait): boolean => /^(?:dt|legend|th|label)\./.test(slot);
/** "Your branch:" */
const isLabel = (trait: Trait): boolean => isCaption(trait) || /[:：]$/.test(trait.text);
/** "Gym" is one, and "Go" is none. */
const isShort = (words: readonly string[]): boolean =>
  words.join('').length < shortest && !/\p{Script=Han}/u.test(words.join(''));
/** "Some systems are slow" */
const lowerCase = /^\S+(?: \p{Ll}\S*){3}/u;
const isSentence = (text: string): boolean =>
  wordsOfName(text).length > longestName || lowerCase.test(text) || /[.!?…。！？]$/u.test(text);

/** Without counts, days and how things are just now. */
export const lastingWords = (text: string, box: Element): string[] =>
  splitWords(text).filter(word =>
    /\p{L}/u.test(word) ? !isDate(word, box) && !isCondition(word) : word.length > longestCount,
  );

/** What names a box that may be no row: its foremost text, and what is written as large as that. */
export function lastingNames(said: readonly Trait[], box: Element): Trait[] {
  const mayBeName = (trait: Trait) =>
    trait.kind === 'name' && !isLabel(trait) && !isShort(lastingWords(trait.text, box));
  const all = said.filter(mayBeName);
  const [first, ...others] = all.filter(trait => !isTitleOfPage(trait)).toSorted((a, b) => b.rank - a.rank);
  if (!first) return said.filter(({ kind, text }) => kind === 'number' && longNumber.test(text));
  const title = all.filter(isTitleOfPage);
  return [...title, first, ...others.filter(({ rank }) => rank > 0 && rank === first.rank)];
}

const longNumber = /[#•*]|\d{5}|(?:\d[ ()/-]*){7}/;
export const isTitleOfPage = ({ slot }: Trait): boolean => slot.startsWith('h1.');

interface Renamed {
  name: Trait;
  now: readonly Trait[];
  before: string;
}

/** Whether a box with another name is about another thing, and no part of the page that says something else today. */
export function isOtherThing(element: Element, box: Element, { name, now, before }: Renamed): boolean {
  if (isSentence(name.text)) return false;
  if (isTakenAway(element) || name.slot.startsWith('input.')) return true;
  const isTitled = now.slice(0, now.indexOf(name)).some(isTitle) || name.slot.startsWith('h2.');
  if (isTitled || membersOf(box).querySelector(toWrite)) return false;
  if (wordsOfButton(element).some(word => looksAt.test(word))) return false;
  const details = now.filter(trait => trait !== name && (trait.kind !== 'name' || /\p{N}/u.test(trait.text)));
  return isThing(
    name.text,
    before,
    details.map(({ text }) => text),
  );
}

const isTitle = (trait: Trait): boolean => !isCaption(trait) && (trait.isTitle || isLabel(trait));

/** Things have short names, and beside them stands since when, how much or how they are. */
export const isThing = (name: string, before: string, details: readonly string[]): boolean =>
  (!isSentence(name) || endsAlike(before, name)) &&
  !beginsAlike(before, name) &&
  details.some(text => /^[\p{Sc}\p{N}]/u.test(text) || !isSentence(text)) &&
  !details.some(text => temperature.test(text));

/** "Good morning, Kay", "Next train to Leeds" */
const beginsAlike = (before: string, now: string): boolean => before.split(' ')[0] === now.split(' ')[0];
/** "Red bike, as new", "Blue bike, as new" */
const endsAlike = (before: string, now: string): boolean =>
  now.includes(' ') && before.replace(/^\S+/, '') === now.replace(/^\S+/, '');
/** The weather is of somewhere, and of nobody. */
const temperature = /\d\s?°/;

export const isTakenAway = (element: Element): boolean =>
  cross.test(membersOf(element).textContent ?? '') ||
  wordsOfButton(element).some(word => takesAway.test(word) || pictureOf(word) === 'times');

function wordsOfButton(element: Element): string[] {
  const { getAttribute, textContent } = membersOf(element);
  const names = ['aria-label', 'title'].map(name => getAttribute.call(element, name));
  return splitWords([textContent, ...names, wordsOfDrawing(element)].join(' '));
}
