import {
  getTextAround,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
  textIn,
} from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { sum } from '../../selectors/numbers.ts';
import { once } from '../../selectors/once.ts';
import { hasName } from '../element/names.ts';
import { readNamesakes, toElement } from '../element/namesakes.ts';
import { findAlike, isNamesake, type Relative, type Root } from '../element/relatives.ts';
import { areNested, createSearchForOwnPart } from '../element/surroundings.ts';
import { isDateInAny, languages } from '../words/dates.ts';
import { isOffer, isPlannedTime, isRun, isSameAnyTime } from '../words/kinds-of-text.ts';
import { isMendedPhrase } from '../words/slips.ts';
import { findIn as findPhrase, holds, type Phrase, says as saysPhrase } from '../words/texts.ts';
import { isNumber, splitWords, toPlainLetters } from '../words/words.ts';
import { mayBeWrittenBy } from '../words/writings.ts';
import { rowsBeside } from './lists.ts';
import { isTakenAway } from './lone-names.ts';
import { someAround } from './neighbours.ts';
import { areCounted, hasOtherSpot, isNumberedSpot, mayBePlaces, mayHaveSeveral } from './places.ts';
import { createPartReader } from './split-rows.ts';
import { createSearchForAnyRow, createTraitReader, readRow, saysState, type Trait } from './traits.ts';
import type { RowComparison } from './verdict.ts';

/**
 * How telling the parts of a row are, from 0 to 1: how often one says something else in the same row some days later, and how
 * often two rows say the same by chance.
 */
const kinds = {
  /** The first name that no other row has, and a number of a record before it: an order has no other one. */
  name: { changes: 0.0002, shared: 0.05 },
  /** Of two such names, nobody knows which one lasts: of some people it is the first, and what is different in each row. */
  either: { changes: 0.04, shared: 0.22 },
  /** It may as well be the name, and has to be there, too. */
  rival: { changes: 0.0002, shared: 0.22 },
  /** Where no name tells the row, several parts do together. */
  joint: { changes: 0.013, shared: 0.1 },
  /** A number or a time before the name, other than in any other row: "1044 Log-in fails". */
  lead: { changes: 0.015, shared: 0.13 },
  /** Any other number of a thing: "Platform 4". */
  number: { changes: 0.1, shared: 0.17 },
  /** Whose it is, and where. */
  mention: { changes: 0.45, shared: 0.36 },
  /** When it is, and what its makers note. */
  detail: { changes: 0.45, shared: 0.36 },
  /** How much, how many, and how it is just now. */
  passing: { changes: 0.53, shared: 0.37 },
  /** What stands at the head of the column. */
  column: { changes: 0.001, shared: 0.01 },
  /** The spots that the others had, "a 3,b 1": that says nothing of this one. */
  taken: { changes: 1, shared: 1 },
} as const;
type Kind = keyof typeof kinds;
const mayName: readonly Kind[] = ['name', 'either', 'rival', 'joint', 'lead', 'mention'];

/** What is known of the kind counts as much as so many rows. */
const knownRows = 1.5;
/** So much has to speak for a row, and so much more than for the next one; in natural logarithms of the odds. */
const least = 0.4;
const clearLead = 1;
/** In a larger part of the page something else may be called nearly the same. */
const mostInRow = 20;
/** To read what each of more says takes long. */
const mostToRead = 40;

interface Sign {
  kind: Kind;
  words: string;
  /** How many other rows say the same. */
  count: number;
}

/**
 * What the row of the element says, and how many others say the same: "2: name 0 rocky; detail 1 dog". `owner`: the row it
 * belongs to, where it is the only one of its name.
 */
export function linkageOf(element: Element, alike: readonly Element[], owner?: string): string | undefined {
  const read = createTraitReader();
  const findRow = createSearchForAnyRow();
  const row = findRow(parentElementOf(element));
  const all = someAround(element, alike).filter(other => !areNested(other, element));
  const elsewhere = row ? all.filter(other => !membersOf(row).contains(other)) : all;
  const inRow = all.length - elsewhere.length + 1;
  // Both teams of a match have a field, and so in each row.
  const likes =
    inRow > 1 ? new Map(elsewhere.map(other => [findRow(parentElementOf(other)), other])).values() : all;
  const rowsOfLikes = [...likes].map(read);
  const isOnly = !rowsOfLikes.length;
  const partsOf = createPartReader();
  const others =
    isOnly && row
      ? someAround(row, rowsBeside(row).filter(isNoHead)).map(other => readRow(partsOf(other)))
      : rowsOfLikes;
  if (!others.length) return undefined;
  const own = read(element).filter(({ isInRow }) => isInRow || !isOnly);
  const signs: Sign[] = owner
    ? [{ kind: 'name', count: 0, words: owner }]
    : signsOf(
        joinNames(own, inRow),
        others.map(traits => joinNames(traits, inRow)),
        inRow,
        isTakenAway(element),
        lineAbove(element),
      );
  if (sum(signs.map(sign => toWeights(sign, others.length).gain)) < least + clearLead) return undefined;
  return `${others.length}: ${signs.map(({ kind, count, words }) => `${kind} ${count} ${words}`).join('; ')}`;
}

/** The nearest line of a table above it that has but one cell says what the lines below it are of. */
function lineAbove(element: Element): Phrase {
  let line = membersOf(element).closest('tr');
  while (line && membersOf(line).childElementCount !== 1)
    line = membersOf(line).previousElementSibling as HTMLTableRowElement | null;
  return line ? splitWords(textIn(line)) : [];
}

/** Those that may stand in the rows of one list: "Add another" stands below all that are called "Add". */
export function likesAmong(alike: readonly Relative[], recorded: ElementSelector, count = 1): Element[] {
  const namesakes = alike.filter(isNamesake);
  return (count > 1 || !hasName(recorded) ? namesakes : alike).map(toElement);
}

/** "b.", "span.team", unlike what stands in any cell. */
const dressed = /^(?:b|strong|h\d)\.|^(?!t[dh]\.)[\w-]+\.(?!\S*(?:cell|col))\S/i;

/** Where each of several names has an element of its own, as the teams of a match have, they name the row together. */
function joinNames(traits: readonly Trait[], count: number): readonly Trait[] {
  if (count < 2) return traits;
  const names = traits.filter(
    ({ kind, slot, isButton }) => kind === 'name' && !isButton && dressed.test(slot),
  );
  const alike = Map.groupBy(names, ({ slot }) => slot.replace(/\d+$/, ''));
  const read = traits.filter(({ isButton }) => !isButton);
  // Cards of a board have more to say between their names.
  const areTogether = (each: readonly Trait[]) => read.indexOf(each.at(-1)!) - read.indexOf(each[0]!) < count;
  const equals = [...alike.values()].find(each => each.length === count && areTogether(each)) ?? [];
  const join = (key: 'words' | 'text') => equals.map(each => each[key]).join(' ');
  return traits.flatMap(trait => {
    if (trait === equals[0]) return { ...trait, words: join('words'), text: join('text') };
    return equals.includes(trait) ? [] : trait;
  });
}

const isNoHead = (row: Element): boolean =>
  !membersOf(row).matches(':has(> th + th), :has([role=columnheader])');

/** So many of a column are words for how things are, or for kinds of them. */
const mostStates = 0.5;

/** "mail" is a name between "shop" and "api", and a kind between "call" and "note". Something has to name the row. */
function withNames(own: readonly Trait[], others: readonly (readonly Trait[])[]): readonly Trait[] {
  const columnOf = ({ slot }: Trait) => others.flatMap(traits => traits.filter(each => each.slot === slot));
  /** "goes to Logistics" where each goes elsewhere. */
  const saysAsOthers = (trait: Trait) => {
    const column = columnOf(trait).map(({ words }) => words.split(' '));
    const isInEach = (word: string) => column.length > 0 && column.every(words => words.includes(word));
    return !/\d/.test(trait.words) && trait.words.split(' ').some(isInEach);
  };
  const isNamed = own.some(
    trait =>
      trait.kind === 'name' && trait.isInRow && !trait.isButton && !trait.isOwn && !saysAsOthers(trait),
  );
  const mayBeName = (trait: Trait) => {
    const { kind, text, isOwn, isButton, isInRow } = trait;
    if (kind !== 'passing' || isOwn || isButton || !isInRow || !saysState(text)) return false;
    const column = columnOf(trait);
    const states = column.filter(each => saysState(each.text)).length + 1;
    const isDistinct = !column.some(each => each.text === text);
    return isDistinct && (!isNamed || states <= mostStates * (column.length + 1));
  };
  return own.map(trait => (mayBeName(trait) ? { ...trait, kind: 'name' } : trait));
}

function signsOf(
  given: readonly Trait[],
  others: readonly (readonly Trait[])[],
  inRow: number,
  isTakenAway: boolean,
  head: Phrase,
): Sign[] {
  const own = withNames(given, others);
  const said = others.map(traits => new Set(traits.map(({ words }) => words)));
  // Of several in each row, each stands in a column of its own.
  const countOf = once(({ words, kind }: Trait) =>
    kind === 'column' && inRow > 1
      ? Math.floor(others.length / inRow)
      : said.filter(each => each.has(words)).length,
  );
  const telling = own.filter(trait => !others.length || countOf(trait) < others.length);
  const wordsOfOthers = others.map(traits => new Set(traits.flatMap(({ words }) => words.split(' '))));
  const valuesIn = ({ slot }: Trait) =>
    [own, ...others].flatMap(traits => traits.filter(each => each.slot === slot));
  const isDistinct = (trait: Trait) => {
    const values = valuesIn(trait);
    return new Set(values.map(({ words }) => words)).size === values.length;
  };
  /** "Bed 2" where the second patient lies: it says where a row is, and the next patient has another name. */
  const countsRows = (trait: Trait) => {
    const numbers = valuesIn(trait).map(({ words }) => Number(words.split(' ').find(isNumber)));
    const isNamed = telling.some(
      each => each.kind === 'name' && each.isInRow && !/\d/.test(each.words) && isDistinct(each),
    );
    return isNamed && numbers.toSorted((a, b) => a - b).every((number, at) => number === at + 1);
  };
  /** "Platform 4" says no more than a number where each row has a platform, unless the row begins with it. */
  const isNumbered = once((trait: Trait) => {
    const words = trait.words.split(' ');
    const isCommon = (word: string) => wordsOfOthers.every(each => each.has(word));
    const isFirst = () => trait === telling.find(({ kind, isOwn }) => kind !== 'detail' && !isOwn);
    return (
      others.length > 0 &&
      words.some(isNumber) &&
      words.every(word => isNumber(word) || isCommon(word)) &&
      ((!trait.isTitle && !isFirst()) || countsRows(trait))
    );
  });
  /** "2 Cells" between "1 Welcome" and "3 Energy", unlike "2 slides" and "3 slides". */
  const isNumberedName = (trait: Trait) => {
    const units = valuesIn(trait).map(({ text }) => /^\d+\s(\p{L}{3,})$/u.exec(text)?.[1]);
    return (
      trait.isInRow && units.length > 2 && !units.includes(undefined) && new Set(units).size === units.length
    );
  };
  /** "by Kay Moore", "Assigned to Ann": they say of something else who or where it is. */
  const beginsAsAll = once((trait: Trait) => {
    const texts = valuesIn(trait).map(({ text }) => text.split(/\s+/));
    const [first = []] = texts;
    const count = first.findIndex((word, at) => !texts.every(each => each[at] === word));
    return texts.length > 2 && (count > 1 || (count === 1 && /^\p{Ll}/u.test(first[0]!)));
  });
  /** The only button of its name says nothing of its row. */
  const saysWhatIsDone = ({ isOwn, isButton }: Trait) => isOwn && isButton && inRow === 1;
  const names = telling
    .filter(trait => trait.kind === 'name' || isNumberedName(trait))
    .filter(trait => !countOf(trait) && !isNumbered(trait) && !saysWhatIsDone(trait))
    .toSorted((a, b) => Number(beginsAsAll(a)) - Number(beginsAsAll(b)) || b.rank - a.rank);
  /** Numbers of records are as long as each other: 180 nuts stand beside 90 washers. */
  const isAmount = (trait: Trait) => new Set(valuesIn(trait).map(({ words }) => words.length)).size > 1;
  const [first] = names;
  const distinct = names.find(isDistinct);
  const textsOver = (trait: Trait) => valuesIn(trait).map(({ text }) => text);
  /** Who has the place that the row begins with. What has a page of its own is no detail of "Room 12". */
  const isOccupant = (trait: Trait) => {
    const [places, people] = [textsOver(first!), textsOver(trait)];
    const isCounted = areCounted(places);
    if (!trait.isInRow || areCounted(people)) return false;
    return (
      (isCounted && trait.slot.startsWith('a.')) ||
      ((isCounted || isTakenAway || trait.rank === first!.rank || first!.slot.startsWith('dt.')) &&
        (isDistinct(trait) || (isCounted && mayHaveSeveral(people))) &&
        telling
          .slice(telling.indexOf(first!), telling.indexOf(trait))
          // Its address stands before a link.
          .every(({ kind }) => ['name', 'detail'].includes(kind)) &&
        mayBePlaces(places, people))
    );
  };
  const mayOccupy = telling.filter(trait => trait !== first && trait.kind === 'name');
  const occupant = first?.isInRow && first === distinct ? mayOccupy.find(isOccupant) : undefined;
  const hasSlotOf = (traits: readonly Trait[], { slot }: Trait) => traits.some(each => each.slot === slot);
  /** "Room 2" above all who have a bed there: it names none of them. */
  const isAbove = ({ words }: Trait) => holds(head, words.split(' '));
  const below = first && isAbove(first) ? names.find(trait => trait.isInRow && !isAbove(trait)) : undefined;
  const isAboveSeveral =
    below !== undefined && others.some(traits => hasSlotOf(traits, below) && !hasSlotOf(traits, first!));
  /** "CNAME" may be the only one of its kind today: it takes the next name, too. */
  const besideKind = first?.isUnderKind ? names[1] : undefined;
  const joint = first ? [] : tellTogether(telling, said, isNumbered);
  const start = telling.indexOf(first ?? telling.find(({ kind }) => kind === 'name')!);
  const isBeforeName = (trait: Trait) =>
    (start < 0 || telling.indexOf(trait) < start) &&
    !(trait.kind === 'moment' && first && isSameAnyTime(first.text));
  const isLead = (trait: Trait) => !countOf(trait) && isBeforeName(trait);
  const isRoom = (trait: Trait) =>
    /^\d{3}$/.test(trait.text) && first !== undefined && mayBePlaces(textsOver(trait), textsOver(first));
  /** "12A" of a seat, "1b" of a class, "102" before a guest */
  const isSpot = (trait: Trait) =>
    (/^\d{1,3}\p{L}$/u.test(trait.text) || isRoom(trait)) &&
    isLead(trait) &&
    isDistinct(trait) &&
    !first?.isUnderName;
  /** "CD 456" of the car that is parked there */
  const isCode = (trait: Trait) =>
    isTakenAway && trait.kind === 'name' && /\p{L}\P{L}*\d{3}/u.test(trait.text) && isDistinct(trait);
  /** A title names what it is about, and not who has written that. */
  const isWriting = (trait: Trait) =>
    first !== undefined &&
    !/^h\d\./.test(first.slot) &&
    mayBeWrittenBy(first.text, trait.text) &&
    trait.kind === 'name' &&
    trait.isInRow &&
    !trait.isButton &&
    !countOf(trait);
  const isPlanned = (trait: Trait) =>
    first && isPlannedTime(trait.text) && !countOf(trait) && telling.indexOf(trait) < start;
  const besideName = own.filter(trait => trait.isInRow && trait !== first && !trait.isButton);
  /** "Order 20418" */
  const isLabelledRecord = (trait: Trait) =>
    trait.kind === 'name' && isNumbered(trait) && trait.words.split(' ').some(word => orderNumber.test(word));
  const kindOfTime = (): Kind => {
    if (!isRun(first!.text) && besideName.some(({ text }) => isOffer(text))) return 'name';
    return besideName.some(({ kind }) => kind === 'name') || isSameAnyTime(first!.text) ? 'detail' : 'lead';
  };
  /** Whatever else a card says below its title may change, and nobody has to hear of it. */
  const isTitled = first !== undefined && first === distinct && /^h\d\./.test(first.slot);
  /** Whatever stands behind "Phone" today. */
  const isValue = (trait: Trait) => trait.kind !== 'name' && first?.slot.startsWith('dt.');
  const kindOf = (trait: Trait): Kind => {
    if (trait.kind === 'column') return 'column';
    if (isValue(trait)) return 'passing';
    if (isPlanned(trait)) return kindOfTime();
    if (joint.includes(trait)) return 'joint';
    if (isAboveSeveral && (trait === first || trait === below)) return trait === first ? 'mention' : 'name';
    if (trait === besideKind) return 'rival';
    const isRecord = (orderNumber.test(trait.text) || isLabelledRecord(trait)) && isLead(trait);
    if (isRecord || (markedNumber.test(trait.text) && !countOf(trait))) return 'name';
    if (trait === first && (first === distinct || first.rank > Math.max(0, distinct?.rank ?? 0)))
      return 'name';
    if (trait === first || (trait === distinct && first!.rank <= trait.rank)) return 'either';
    if (trait === occupant || isSpot(trait) || isCode(trait) || isWriting(trait)) return 'rival';
    if (trait.kind === 'name')
      return isNumbered(trait) ? 'number' : trait.isButton || isTitled ? 'detail' : 'mention';
    if (trait.kind === 'passing' || trait.kind === 'detail') return trait.kind;
    if (isLead(trait)) return first?.isUnderName ? 'mention' : 'lead';
    if (trait.kind === 'moment' && isBeforeName(trait)) return 'mention';
    return trait.kind !== 'number' ? 'detail' : isAmount(trait) ? 'passing' : 'number';
  };
  // "Select row 2" says where a row is, not which.
  const lasting = telling.filter(trait => !(trait.isOwn && isNumbered(trait)));
  const signs = lasting.map(trait => ({ kind: kindOf(trait), words: trait.words, count: countOf(trait) }));
  const isAtSpot = isAboveSeveral
    ? false
    : occupant
      ? isNumberedSpot(first!.text)
      : lasting.some(trait => isSpot(trait) && isNumberedSpot(trait.text));
  if (!isAtSpot) return signs;
  const taken = others.flatMap(traits =>
    traits.filter(({ text }) => isNumberedSpot(text)).map(({ words }) => words),
  );
  return [...signs, { kind: 'taken', words: taken.join(), count: 0 }];
}

/** "#1044", "20418", unlike the number of a room. */
const orderNumber = /^(?:#\d{2,}|#?\d[\d-]{3,}|\d{3,}\/\d+)$/;
/** Says so itself, wherever it stands. */
const markedNumber = /^#\d{2,}$/;

const ranks: readonly Trait['kind'][] = ['column', 'name', 'number', 'moment', 'detail', 'passing'];

/** The fewest that no other row says all of. */
function tellTogether(
  own: readonly Trait[],
  others: readonly ReadonlySet<string>[],
  isNumbered: (trait: Trait) => boolean,
): Trait[] {
  const rank = (trait: Trait) =>
    2 * ranks.indexOf(isNumbered(trait) ? 'detail' : trait.kind) - Number(trait.isTitle);
  const found: Trait[] = [];
  let left = others;
  for (const trait of own.toSorted((a, b) => rank(a) - rank(b))) {
    const fewer = left.filter(words => words.has(trait.words));
    if (fewer.length < left.length) found.push(trait);
    left = fewer;
  }
  return found;
}

/** What speaks for a row that says the same, and against one that does not. */
function toWeights({ kind, count }: Sign, others: number): { gain: number; loss: number } {
  const { changes, shared } = kinds[kind];
  const chance = Math.min(0.95, (count + shared * knownRows) / (others + knownRows));
  return {
    gain: Math.max(0, Math.log((1 - changes) / chance)),
    loss: Math.min(0, Math.log(changes / (1 - chance))),
  };
}

function readLinkage(linkage: string) {
  const [, others = '', said = ''] = /^(\d+): (.*)$/.exec(linkage) ?? [];
  return said.split('; ').map(sign => {
    const [name = '', count = '', ...phrase] = sign.split(' ');
    const kind = Object.hasOwn(kinds, name) ? (name as Kind) : 'detail';
    const words = phrase.join(' ');
    return { kind, words, phrase, ...toWeights({ kind, count: Number(count), words }, Number(others)) };
  });
}

const fewestDays = 20;
const isDayOrMonth = (words: string) => /^\d{1,4}(?: \d{1,4})+$/.test(words) || isDateInAny(words, languages);

/** A calendar opens at another month next time: of what stands over its days, these say nothing. */
export function withoutMonth(recorded: ElementSelector): ElementSelector {
  const { row_linkage: linkage = '', ...others } = recorded;
  const [count, said = ''] = linkage.split(/: (.*)/s);
  const signs = said.split('; ');
  if (signs.length < fewestDays) return recorded;
  const wordsOf = (sign: string) => sign.split(' ').slice(2).join(' ');
  const lasting = signs.filter(sign => !isDayOrMonth(wordsOf(sign)));
  if (signs.length - lasting.length < fewestDays) return recorded;
  for (const key of ['own_section', 'stands_by', 'text_before', 'text_after'] as const)
    if (isDayOrMonth(splitWords(others[key]?.split('/')[0] ?? '').join(' '))) delete others[key];
  return {
    ...others,
    ...(lasting.length && { row_linkage: `${count}: ${lasting.join('; ')}` }),
  };
}

/** Whether a row still holds all that may name it, be it a text or a picture. */
export function holdsNames(parts: readonly Element[], linkage: string): boolean {
  const named = parts.flatMap(part =>
    Array.from(membersOf(part).querySelectorAll('[alt], [title], [aria-label]')),
  );
  const said = named.flatMap(each => ['alt', 'title', 'aria-label'].map(key => each.getAttribute(key)));
  const letters = toPlainLetters([...parts.map(textIn), ...said].join(' '));
  const names = readLinkage(linkage).filter(({ kind }) => mayName.includes(kind));
  return names.every(({ phrase }) => phrase.every(word => letters.includes(word)));
}

/** Which of the rows of a page is the recorded one, told by all that they say. */
export function createLinkage(
  recorded: ElementSelector,
  linkage: string,
): (element: Element) => RowComparison {
  const all = readLinkage(linkage);
  const signs = all.filter(({ kind }) => kind !== 'taken');
  const taken = all.find(({ kind }) => kind === 'taken')?.words.split(',');
  /** A row may be read out as a whole, its name first: "Unread, Kay Garland, Keys for the office, 08:57". */
  const nameInSummary = once(({ phrase }: (typeof signs)[number]): Phrase | undefined => {
    const others = signs.filter(other => other.phrase !== phrase).map(other => other.phrase);
    const said = others.filter(other => holds(phrase, other));
    const placeOf = (other: Phrase) => findPhrase(phrase, other)[0]!;
    return said.toSorted((a, b) => placeOf(a) - placeOf(b))[0];
  });
  const read = createTraitReader();
  const rate = once((element: Element) => {
    // Buttons may stand between the names of a row.
    const traits = read(element).toSorted((a, b) => Number(a.isButton) - Number(b.isButton));
    const words = new Set(traits.map(trait => trait.words));
    const phrases = traits.filter(({ kind }) => kind !== 'column').map(trait => trait.words.split(' '));
    const texts = () => traits.flatMap(({ text }) => text.split(endOfName)).map(splitWords);
    const isSaid = ({ kind, phrase }: (typeof signs)[number]) =>
      kind !== 'column' && saysPhrase(phrases, phrase) && (kind !== 'name' || isWholeIn(texts(), phrase));
    const says = (sign: (typeof signs)[number]) => {
      if (words.has(sign.words) || isSaid(sign)) return true;
      const name = nameInSummary(sign);
      return name && saysPhrase(phrases, name) && phrases.some(other => isMostlySame(sign.phrase, other));
    };
    const kept = signs.filter(says);
    const mayBeMended = traits.length <= mostInRow;
    const mended = signs.filter(
      sign =>
        mayBeMended &&
        !kept.includes(sign) &&
        sign.gain >= least &&
        phrases.some(other => isMendedPhrase(sign.phrase, other)),
    );
    const weigh = (sign: (typeof signs)[number]) =>
      kept.includes(sign) ? sign.gain : mended.includes(sign) ? sign.gain / 2 : sign.loss;
    return {
      element,
      rating: sum(signs.map(weigh)),
      isWhole: kept.length === signs.length,
      // Of a name and another one that has changed, nobody knows which was meant.
      isMended: signs.some(sign => !kept.includes(sign) && mayName.includes(sign.kind)),
      isBare: !traits.some(({ isInRow }) => isInRow),
    };
  });
  const findRow = createSearchForAnyRow();
  /** Who had the place that somebody else has now, where one row alone tells of them, and of a place that nobody had. */
  const findMoved = (elements: readonly Element[]): Element | undefined => {
    const telling = taken ? signs.filter(({ kind }) => kind === 'name' || kind === 'rival') : [];
    const [place, who] = telling;
    const saying = (sign = who) =>
      elements.filter(each => read(each).some(({ words, isInRow }) => isInRow && words === sign?.words));
    const [found] = saying();
    const rows = new Set(saying().map(each => findRow(parentElementOf(each))));
    if (telling.length !== 2 || !found || rows.size > 1 || !saying(place).length) return undefined;
    const traits = read(found).filter(({ isInRow }) => isInRow);
    const { text, rank } = traits.find(({ words }) => words === who!.words)!;
    const hasMoved = traits.some(
      trait =>
        !taken!.includes(trait.words) &&
        hasOtherSpot(text, place!.words, trait.words, trait.rank > rank || isTakenAway(found)),
    );
    return hasMoved ? found : undefined;
  };
  const findIn = once((page: Root) => {
    const alike = likesAmong(findAlike(recorded, page), recorded, readNamesakes(recorded).count);
    const known = new Set(alike);
    const rated = toRead(alike).map(rate);
    const read = new Set(rated.map(each => each.element));
    const isRead = (element: Element) => read.has(element);
    const [first, ...more] = rated.toSorted((a, b) => b.rating - a.rating);
    const moved = first && first.rating < least ? findMoved(rated.map(each => each.element)) : undefined;
    const best = moved ? rate(moved) : first;
    if (!best || (!moved && best.rating < least))
      return { known, isRead, best: undefined, isInRow: () => false };
    const row = findRow(parentElementOf(best.element)) ?? best.element;
    const isInRow = (element: Element) =>
      membersOf(row).contains(element) || findRow(parentElementOf(element)) === row;
    const next = more.find(each => !isInRow(each.element));
    const isClear = moved || !next || best.rating - next.rating >= clearLead;
    return { known, isRead, best: isClear ? best : undefined, isInRow };
  });
  const keys = signs.filter(({ kind }) => !['mention', 'detail', 'passing', 'column'].includes(kind));
  /** Of many, those that say a part of what tells the row. */
  const toRead = (alike: readonly Element[]): readonly Element[] => {
    if (alike.length <= mostToRead) return alike;
    const ownPartOf = createSearchForOwnPart(alike);
    const partsOf = createPartReader();
    const isKeyIn = (texts: readonly string[]) => {
      const text = toPlainLetters(texts.join(' '));
      return keys.some(({ phrase }) => phrase.every(word => text.includes(word)));
    };
    const saysKey = (element: Element) => {
      const { before, after } = getTextAround(element);
      if (isKeyIn([textIn(ownPartOf(element)), before, after])) return true;
      const row = findRow(parentElementOf(element));
      return isKeyIn(row ? partsOf(row).map(textIn) : []);
    };
    const saying = alike.filter(saysKey);
    return saying.length ? saying.slice(0, mostToRead) : alike.slice(0, mostToRead);
  };
  let isSearched = false;
  return element => {
    // Nobody can say more, and long lists take long to read.
    if (!isSearched && rate(element).isWhole) return 'same';
    isSearched = true;
    const page = maybeGetRootNode(element) as Root;
    const { known, isRead, best, isInRow } = findIn(page);
    if (known.has(element) && !isRead(element)) return 'other';
    const { rating, isWhole, isMended, isBare } = rate(element);
    if (isWhole) return 'same';
    const isIt = best
      ? isInRow(element) && best.rating - rating < clearLead
      : rating >= least && !known.has(element);
    if (isIt) return isMended ? 'mended' : 'same';
    return !best && isBare ? 'unclear' : 'other';
  };
}

const endOfName = /[^\p{L}\p{N}\s'’.-]+|\s-\s/u;

/** "Nova 6 Pro" is no "Nova 6", as "Kay Garland, York" is Kay Garland. Names may be split, as into first and last name. */
const isWholeIn = (texts: readonly Phrase[], phrase: Phrase): boolean =>
  texts.some((_, start) => {
    let rest = phrase;
    for (let at = start; rest.length && texts[at]; at++) {
      if (!texts[at]!.every((word, place) => word === rest[place])) return false;
      rest = rest.slice(texts[at]!.length);
    }
    return !rest.length;
  });

const mostWords = 2 / 3;
const isMostlySame = (before: Phrase, now: Phrase): boolean =>
  before.filter(word => now.includes(word)).length >= mostWords * Math.max(before.length, now.length);
