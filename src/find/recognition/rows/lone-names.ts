import { membersOf, textIn } from '../../../model/page/dom/index.ts';
import { pictureOf, showsCross, wordsOfDrawing } from '../element/pictures.ts';
import { isCondition } from '../words/conditions.ts';
import { beforeDates, isDate, isDateInAny, isDayFromNow, languages } from '../words/dates.ts';
import { getsNew, saysDeed } from '../words/deeds.ts';
import { isPerson } from '../words/kinds-of-text.ts';
import { splitWords, wordsOfName } from '../words/words.ts';
import type { Trait } from './traits.ts';

/** "Report a problem": nothing there is one, unless that is "Scooter 4417". */
const ofNone = /(?:^|\s)(?:an?|eine?n?|un[aeo]?|een|uma?|ett)\s+\p{L}/iu;
/** They say how something is done, and not with what: "Give back", "Pay now". */
const adverbs = new Set(
  `a an the to of on in off out up down back away over now here again home through free for as with
  zu ab an aus ein auf jetzt sofort hier zurück weiter wieder à au de la le les en ici maintenant el los a ahora aquí ora subito qui`.split(
    /\s+/,
  ),
);
const pronouns = /^(?:it|this|that|these|them|him|her|es|ihn)$/;
/** In any language, makers warn of it by the looks of the button. */
const dangerous = /(?:^|[-_\s])(?:danger(?:ous)?|destructive|red)(?:$|[-_\s])|colorError/i;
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
/** "Some systems are slow", unlike "Lamp in the stairway" */
const lowerCase =
  /^\S+(?: (?!(?:in|on|at|of|for|with|from|to|by|and|im|am|an|auf|für|mit|von|und|à|au|de|du|des|pour|avec|et|en|del|con|para|y|di|da|per|e) )\p{Ll}\S*){2} \p{Ll}/u;
const isLong = (text: string): boolean =>
  wordsOfName(text).length > longestName || /[.!?…。！？]$/u.test(text);
/** "Tomorrow: paper", "Vrijdag: plastic" */
function saysWhen(text: string): boolean {
  const [when = '', ...what] = text.split(/\s*[:：]\s*/);
  return what.some(Boolean) && (isCondition(when) || isDayFromNow(when) || isDateInAny(when, languages));
}
const isSentence = (text: string): boolean => isLong(text) || lowerCase.test(text) || saysWhen(text);
/** Without a name of its own, it says yes to what stands beside it. */
const ticks = ':is([type=checkbox], [type=radio], [role=checkbox], [role=radio], [role=switch])';

/** "Table 4" */
const numbered = /^\p{L}+ \p{N}+$/u;

/** Without counts, days and how things are just now. */
export const lastingWords = (text: string, box: Element): string[] =>
  splitWords(text).filter(word =>
    /\p{L}/u.test(word)
      ? !isDate(word, box) && !isCondition(word)
      : word.length > longestCount || numbered.test(text),
  );

/** What names a box that may be no row: its foremost text, and what is written as large as that. */
export function lastingNames(said: readonly Trait[], box: Element): Trait[] {
  // "Ann Bell" beside what she has paid is no name of a field.
  const isOfThing = ({ slot }: Trait) =>
    slot.startsWith('label.') && said.some(({ text }) => amount.test(text));
  const mayBeName = (trait: Trait) =>
    trait.kind === 'name' && (!isLabel(trait) || isOfThing(trait)) && !isShort(lastingWords(trait.text, box));
  const all = said.filter(mayBeName);
  const [first, ...others] = all.filter(trait => !isTitleOfPage(trait)).toSorted((a, b) => b.rank - a.rank);
  if (!first) return said.filter(({ kind, text }) => kind === 'number' && longNumber.test(text));
  const title = all.filter(isTitleOfPage);
  const next = all.slice(all.indexOf(first) + 1).find(({ text }) => !isCaptionOfOne(text));
  // "Held back" says the same each day, and below it stands what is. "Northgym" is written larger than its plans.
  const isOverThing =
    /^h\d\./.test(first.slot) ||
    isCaptionOfOne(first.text) ||
    (isCaptionOfAny(first.text) && next?.rank === first.rank);
  const below = next && isOverThing ? [next] : [];
  const equals = others.filter(({ rank }) => rank > 0 && rank === first.rank);
  return [...new Set([...title, first, ...below, ...equals])];
}

/** They say whose it is, when or where, and not which: "Your next lesson", "On its way to you". */
const captions = new Set(
  `your my our this next last current upcoming at on in for with auf bei op bij ihr ihre dein deine mein meine unser unsere nächste nächster nächstes
  votre vos ton ta tes mon ma mes notre nos tu tus su sus mi mis próximo próxima prossimo prossima uw je jouw mijn ons onze
  volgende seu sua meu minha twój twoja twoje mój moja moje din ditt dina min mitt nästa næste neste`.split(
    /\s+/,
  ),
);
/** "Ton Bakker" is somebody. */
const alsoNames = /^(?:ton|mon|ma|mi|su|tu|min|din|je)$/;
function isCaptionOfOne(text: string): boolean {
  const [first = '', next] = text.split(/\s+/);
  const word = first.toLowerCase();
  return next !== undefined && captions.has(word) && !(alsoNames.test(word) && /^\p{Lu}/u.test(next));
}

/** "Invitation" would stand above any, "Italian for travellers" names one. */
export const isCaptionOfAny = (text: string): boolean => wordsOfName(text).length < 2 || isCaptionOfOne(text);

const amount = /\p{Sc}\s?\d|\d\s?\p{Sc}/u;
const longNumber = /[#•*]|\d{5}|(?:\d[ ()/-]*){7}/;
export const isTitleOfPage = ({ slot }: Trait): boolean => slot.startsWith('h1.');

interface Renamed {
  name: Trait;
  now: readonly Trait[];
  before: string;
}

/** Whether a box with another name is about another thing, and no part of the page that says something else today. */
export function isOtherThing(element: Element, box: Element, { name, now, before }: Renamed): boolean {
  const isSameAsked = saysSameOfOther(before, name.text);
  // "Tablet in the kitchen, since 2026" is a thing, and "Dark mode is here" is closed with the same cross.
  const isNotice = isCross(element) && !now.some(trait => trait !== name && /\p{N}/u.test(trait.text));
  const isSaid = isTakenAway(element) && !isNotice ? isLong(name.text) : isSentence(name.text);
  if ((isSaid || saysWhen(before)) && !isSameAsked) return false;
  const buttons = Array.from(membersOf(box).querySelectorAll('button, [role=button]'));
  const isAnswered = buttons.some(button => saysDeed('answers', wordsOfButton(button).join(' ')));
  if (isTakenAway(element) || /^(?:input|label)\./.test(name.slot)) return true;
  const isTick = membersOf(element).matches(ticks) && !wordsOfButton(element).some(Boolean);
  if ((isAnswered || isTick) && !beginsAlike(before, name.text)) return true;
  // "Today: Winter birds", unlike a thing that its title names first of all.
  const isTeaser = name.slot.startsWith('h2.') && now[0] !== name;
  if (isTeaser || membersOf(box).querySelector(toWrite)) return false;
  if (doesNothingTo(name.text, saidOn(element), wordsOfButton(element))) return false;
  if (isSameAsked && isSentence(name.text)) return true;
  const others = now.filter(trait => trait !== name);
  // "Warm coats and boots" below "New in autumn" tells nothing of a thing.
  /** "Due on Friday" */
  const isWhen = (text: string) =>
    text
      .split(' ')
      .every(word => beforeDates.has(word.toLowerCase()) || isCondition(word) || isDate(word, box));
  const isDetail = ({ kind, text }: Trait) =>
    others.length > 1 || !saidOn(element) || kind !== 'name' || /\p{N}/u.test(text) || isWhen(text);
  return isThing(
    name.text,
    before,
    others.filter(isDetail).map(({ text }) => text),
  );
}

/** "Good evening, Kay" is about whoever uses the page. */
const greeting =
  /^(?:hello|hi|hey|good (?:morning|afternoon|evening|day)|welcome|guten (?:morgen|tag|abend)|hallo|willkommen|moin|bonjour|bonsoir|salut|bienvenue|hola|buen[oa]s|bienvenid[oa]|buongiorno|buonasera|ciao|benvenut[oa]|olá|bo[am] (?:dia|tarde|noite)|goede(?:morgen|middag|avond)|dzień dobry|cześć)(?!\p{L})|^(?:こんにちは|おはよう|こんばんは|ようこそ)/iu;
export const isGreeting = (text: string): boolean => greeting.test(text);

/** Whether whoever presses what says so leaves alone what stands beside it. */
export const doesNothingTo = (
  name: string,
  said: string,
  words: readonly string[] = splitWords(said),
): boolean =>
  getsNew(said) ||
  (ofNone.test(said) && !numbered.test(name)) ||
  (saysDeed('looks at', words.join(' ')) && !pausesSomething.test(said));

/** "Pause membership", unlike what a player has. */
const pausesSomething = /^pause\s+\p{L}/iu;

/** Things have short names, and beside them stands since when, how much or how they are. */
export const isThing = (name: string, before: string, details: readonly string[]): boolean =>
  !isGreeting(name) &&
  (!isSentence(name) || endsAlike(before, name)) &&
  !beginsAlike(before, name) &&
  details.some(text => /^[\p{Sc}\p{N}]/u.test(text) || !isSentence(text)) &&
  !details.some(text => temperature.test(text));

/** "Good morning, Kay", "Next train to Leeds", and "Order 1052", which each run of a test places anew */
const beginsAlike = (before: string, now: string): boolean =>
  before.split(' ')[0] === now.split(' ')[0] && !isPerson(before);
/** "Red bike, as new", "Blue bike, as new" */
const endsAlike = (before: string, now: string): boolean =>
  now.includes(' ') && before.replace(/^\S+/, '') === now.replace(/^\S+/, '');
/** The weather is of somewhere, and of nobody. */
const temperature = /\d\s?(?:°|degr|grad)/i;

export const saysTakenAway = (word: string): boolean =>
  saysDeed('takes away', word) || pictureOf(word) === 'trash';

export const isTakenAway = (element: Element): boolean =>
  isCross(element) ||
  dangerous.test(String(membersOf(element).className)) ||
  wordsOfButton(element).some(saysTakenAway);

/** It takes something away, or closes what the page has to say. */
const isCross = (element: Element): boolean =>
  cross.test(textIn(element)) ||
  wordsOfButton(element).some(word => pictureOf(word) === 'times') ||
  showsCross(element);

/** "Close", unlike "Close ticket". */
export const isToClose = (element: Element): boolean =>
  isCross(element) || (saysDeed('closes', saidOn(element)) && !saysWithWhat(element));

function wordsOfButton(element: Element): string[] {
  const { getAttribute } = membersOf(element);
  const names = ['aria-label', 'title'].map(name => getAttribute.call(element, name));
  // An icon says the same in any language.
  const icons = Array.from(membersOf(element).querySelectorAll('svg, img, i'), wordsOfDrawing);
  const said = [textIn(element), ...names, wordsOfDrawing(element), ...icons].join(' ');
  // Where no blanks stand between words, each sign is one.
  return [...splitWords(said), ...said.split(/\s+/)];
}

const saidOn = (element: Element): string =>
  textIn(element).trim() || membersOf(element).getAttribute('aria-label') || '';

/** "Transfer money", whatever stands beside it, unlike "Let it go". */
export function saysWithWhat(element: Element): boolean {
  const words = wordsOfName(saidOn(element)).filter(
    word => /^\p{L}+$/u.test(word) && !/\p{Script=Han}/u.test(word),
  );
  return !words.some(word => pronouns.test(word)) && words.filter(word => !adverbs.has(word)).length > 1;
}

/** "Kay asks for your shift on Friday", "Hugo asks for your shift on Sunday" */
function saysSameOfOther(before: string, now: string): boolean {
  const [then, there] = [before, now].map(text => text.split(' '));
  const kept = then!.filter(word => there!.includes(word)).length;
  return then![0] !== there![0] && 2 * kept >= Math.max(then!.length, there!.length);
}
