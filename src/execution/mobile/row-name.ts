import { isCaptionOfAny } from '../../find/recognition/rows/lone-names.ts';
import {
  areCounted,
  isNumberedSpot,
  mayBePlaces,
  mayBeSpot,
  mayHaveSeveral,
} from '../../find/recognition/rows/places.ts';
import { isPassing } from '../../find/recognition/words/conditions.ts';
import { isDayFromNow } from '../../find/recognition/words/dates.ts';
import { saysDeed } from '../../find/recognition/words/deeds.ts';
import {
  isOffer,
  isPlannedTime,
  isRecordNumber,
  nameOfRow,
} from '../../find/recognition/words/kinds-of-text.ts';
import { areFullNames, mayBeWrittenBy } from '../../find/recognition/words/writings.ts';
import { countEach } from '../../find/selectors/numbers.ts';
import { once } from '../../find/selectors/once.ts';
import type { PageSourceElement } from '../../model/page/page-source.ts';
import type { Item } from './items.ts';
import type { Saying, TextReader } from './row-texts.ts';
import { isDay, isLasting, isMeasure, isState, withoutWhen } from './states.ts';

/** The share of the rows that say something else in a column of names: kinds and states come again. */
const distinctInNames = 0.8;
/** So many rows, each with something else in a column, are told apart by it. */
const enoughToTell = 3;
/** A song may be called "Away", and a shop "Open". */
const mostNamesLikeStates = 0.5;
/** A name is written larger than what is said of it; a text of two lines is no larger. */
const [leastLarger, mostLarger] = [1.1, 1.7];
export const isLarger = (a: number, b: number): boolean => a > b * leastLarger && a < b * mostLarger;
export const isSmaller = (a = 0, b = 0): boolean => a * leastLarger < b || a > b * mostLarger;

/** Letters that count answers, or stand for the face of somebody whose name is there, too. */
const isMark = (text: string, others: readonly string[]): boolean =>
  /^\p{Script=Latin}$/u.test(text) ||
  others.some(other => {
    const initials = other.split(/\s+/).map(word => [...word][0]);
    return (
      [...other].length > [...text].length && [[...other][0], initials.slice(0, 2).join('')].includes(text)
    );
  });

/** "Bob" beside "Painter" may be the name; "On its way" or "Driver" beside "Kay Garland" is none. */
const mayBeInstead = (text: string, name: readonly string[]): boolean =>
  /^\p{Lu}\S*(?: \p{Lu}\S*)*$/u.test(text) && text.split(' ').length >= name.join(' ').split(' ').length;

/** The share of these texts that say something else. */
const distinctnessIn = (texts: readonly string[]): number => new Set(texts).size / Math.max(texts.length, 1);

/** Whether one stands in the other. */
const isInside = (inner: Item | undefined, { parts }: Item): boolean =>
  inner !== undefined && parts.some(({ xpath }) => inner.parts[0]!.xpath.startsWith(`${xpath}/`));

/** "Invitation" stands above whatever somebody is invited to. */
const isOverThing = ({ text, label }: Saying, { label: next }: Saying): boolean =>
  isSmaller(label?.height, next?.height) ||
  (label !== undefined && isCaptionOfAny(text) && !isSmaller(next?.height, label.height));

export interface RowName {
  /** What people call the row: no other row says that. Empty where rows say the same, or nothing. */
  name: readonly string[];
  /** What else only this row says: it may be the name as well. */
  others: readonly string[];
  /** They are written like the name: one of them has to be there still. */
  isAnyNeeded?: boolean;
  /** They are what somebody has written: a chat goes on, and is still the same. */
  isWritten?: boolean;
  /** It is called by the spot that the other has: all that are in the list. */
  taken?: readonly string[];
  /** What others called so say where it says what tells it from them. */
  namesakes?: readonly string[];
  /** What tells it from its namesakes is only how it is for the time being. */
  isToldByState?: boolean;
}

export function createNameReader(
  { sayingsIn, linesIn }: TextReader,
  itemsAround: (element: PageSourceElement) => readonly Item[],
) {
  const headingOf = ({ heading }: Item): string => (heading ? linesIn(heading).join() : '');
  /** What the things say that stand in it is not about itself, such as the cards of a board's column. */
  const allSayingsOf = once((item: Item): readonly Saying[] => {
    const all = sayingsIn(item.parts);
    const own = all.filter(({ element }) => !isInside(itemsAround(element)[0], item));
    return own.some(({ text, isPressed }) => !isPressed && !isMeasure(text)) ? own : all;
  });
  const haveNames = once((list: readonly Item[]) => {
    const words = list.flatMap(allSayingsOf).filter(({ text }) => !isMeasure(text) && !isState(text));
    // What is pressed in a row may be its name: then it says something else in each.
    const isInEach = (column: readonly Saying[]) =>
      list.length > 1 && new Set(column.map(({ text }) => text)).size === list.length;
    return (
      words.some(({ isPressed }) => !isPressed) ||
      [...Map.groupBy(words, ({ place }) => place).values()].some(isInEach)
    );
  });
  const sayingsOf = once((item: Item): readonly Saying[] => {
    const said = allSayingsOf(item);
    // Where there are no names, a number tells more than how something is.
    const numbers = haveNames(item.list) ? [] : said.filter(({ text }) => isMeasure(text));
    const all = numbers.length ? numbers : said;
    const texts = all.map(({ text }) => text);
    const words = all.filter(({ text }) => !isMark(text, texts));
    return words.length ? words : all;
  });

  /** What stands in the same place of each row, by that place. */
  const columnsOf = once((list: readonly Item[]) =>
    Map.groupBy(list.flatMap(sayingsOf), ({ place }) => place),
  );
  const columnOf = ({ place }: Saying, { list }: Item): string[] =>
    (columnsOf(list).get(place) ?? []).map(({ text }) => text);

  /** The rows that say all of these. */
  const sayersOf = (texts: readonly string[], list: readonly Item[]): Item[] =>
    list.filter(item => {
      const said = sayingsOf(item).map(({ text }) => text);
      return texts.every(text => said.includes(text));
    });

  /** How many rows say each text. */
  const countsOf = once((list: readonly Item[]) =>
    countEach(list.flatMap(item => [...new Set(sayingsOf(item).map(({ text }) => text))])),
  );

  const distinctnessOf = (saying: Saying, item: Item): number => distinctnessIn(columnOf(saying, item));
  /** But for their days the rows say the same there: "Comes Tuesday", "Comes Friday". */
  const isOnlyWhen = (saying: Saying, item: Item): boolean =>
    distinctnessIn(columnOf(saying, item).map(withoutWhen)) < distinctInNames;

  /** "Being packed" stands where others say "Delivered". */
  function isAmongStates(saying: Saying, item: Item): boolean {
    const texts = columnOf(saying, item);
    return texts.filter(isState).length > texts.length * mostNamesLikeStates;
  }

  /** Without states, though each row may have another one. */
  function namesAmong(words: readonly Saying[], item: Item): Saying[] {
    const labels = words.filter(({ isPressed }) => !isPressed);
    const names = (labels.length ? labels : words).filter(saying => !isAmongStates(saying, item));
    const shown = names.filter(({ isShown }) => isShown);
    return shown.length ? shown : names;
  }

  /** What is written as large as the first name may be the name as well, and where nothing tells, it may be, too. */
  function withRivals(
    name: readonly string[],
    { label: first }: Partial<Saying> = {},
    rivals: readonly Saying[],
  ): RowName {
    const [others, labelled] = [true, false].map(isUnclear =>
      rivals.filter(({ label }) => !(label?.height && first?.height) === isUnclear),
    );
    // A setting has its value beside its name.
    const isValue = ({ y, height }: PageSourceElement) =>
      y < first!.y + first!.height && first!.y < y + height;
    const equals = labelled!.filter(
      ({ label }) => !isSmaller(label!.height, first!.height) && !isValue(label!),
    );
    const rest = equals.length ? equals : others!;
    return {
      name,
      others: rest.map(({ text }) => text),
      isAnyNeeded: equals.some(each => mayBeInstead(each.text, name)),
    };
  }

  /** Who has the place that the row begins with. One word may as well be the last message, or the value of a setting. */
  function isOccupant(saying: Saying, place: Saying, said: readonly Saying[], item: Item): boolean {
    const [places, people] = [columnOf(place, item), columnOf(saying, item).map(withoutWhen)];
    // What can be pressed itself is no detail of "Room 12".
    if (saying.isPressed && places.length >= enoughToTell && areCounted(places) && !areCounted(people))
      return true;
    const isBooked = said.some(({ text, isPressed }) => isPressed && saysDeed('takes away', text));
    return (
      (isBooked || !isSmaller(saying.label?.height, place.label?.height)) &&
      !said.slice(said.indexOf(place), said.indexOf(saying)).some(({ text }) => isMeasure(text)) &&
      (withoutWhen(saying.text).includes(' ') || areCounted(places)) &&
      mayBePlaces(places, people)
    );
  }

  /** What the others that say all of these texts say where this row says what tells it from them. */
  function namesakesBy(teller: string, texts: readonly string[], item: Item): Partial<RowName> {
    const saying = sayingsOf(item).find(({ text }) => text === teller)!;
    const others = sayersOf(texts, item.list).filter(other => other !== item);
    const said = others.flatMap(sayingsOf).filter(({ place }) => place === saying.place);
    const column = columnOf(saying, item);
    return {
      namesakes: said.map(({ text }) => text).sort(),
      isToldByState:
        !isDayFromNow(teller) && column.filter(isPassing).length > column.length * mostNamesLikeStates,
    };
  }

  /** What people call the row: no other row says that. */
  return once((item: Item): RowName => {
    const { list } = item;
    const said = sayingsOf(item);
    const own = said.filter(({ text }) => countsOf(list).get(text)! < 2);
    const words = said.filter(({ text }) => !isMeasure(text));
    const names = namesAmong(words, item);
    const [first, ...others] = [...names, ...words.filter(each => !names.includes(each))];
    const isDistinct = (each: Saying) => own.includes(each) && distinctnessOf(each, item) >= distinctInNames;
    if (!first || isDistinct(first)) {
      // Who comes at ten may come at eleven tomorrow; a course at eleven is another one.
      const isSameLater =
        others.some(each => !each.isPressed && !isState(each.text)) &&
        !said.some(({ text }) => isOffer(text));
      const rest = own
        .filter(each => !others.includes(each) && !(isSameLater && isPlannedTime(each.text)))
        .map(({ text }) => text);
      const name = nameOfRow(rest, isMeasure);
      // "Seat 4A" is a detail of the train to Leeds.
      const isSpotOfIt = ({ text }: Saying) => mayBeSpot(text) && !mayBeSpot(first!.text);
      const rivals = others.filter(
        each => names.includes(each) && isDistinct(each) && !isSpotOfIt(each) && !isOnlyWhen(each, item),
      );
      const place = said.find(({ text }) => text === name[0]);
      // "102" before a guest, and not before what somebody has ordered.
      const isGuest = first && place !== first && isNumberedSpot(name[0] ?? '') && name[1] === first.text;
      if (isGuest && mayBePlaces(columnOf(place!, item), columnOf(first, item)))
        return {
          ...{ name: name.slice(0, 1), others: [first.text], isAnyNeeded: true },
          taken: [...countsOf(list).keys()].filter(isNumberedSpot),
        };
      const mayRecur = first && areCounted(columnOf(first, item));
      const mayOccupy = others.filter(
        each =>
          rivals.includes(each) ||
          (each.isPressed && isDistinct(each)) ||
          (mayRecur && !each.isPressed && mayHaveSeveral(columnOf(each, item))),
      );
      const occupant = first && mayOccupy.find(each => isOccupant(each, first, said, item));
      const isAtSpot = occupant && isNumberedSpot(first.text);
      const taken = isAtSpot && [...countsOf(list).keys()].filter(isNumberedSpot);
      if (occupant) return { name, others: [occupant.text], isAnyNeeded: true, ...(taken && { taken }) };
      const written = rivals.filter(({ text, isPressed }) => !isPressed && mayBeWrittenBy(first!.text, text));
      if (written.length)
        return { name, others: written.map(({ text }) => text), isAnyNeeded: true, isWritten: true };
      if (first && list.length >= enoughToTell && distinctnessOf(first, item) === 1)
        return { name, others: [] };
      const [next, ...further] = list.length > 1 ? [] : rivals;
      if (next && isOverThing(first!, next)) return withRivals([...name, next.text], next, further);
      return withRivals(name, first, rivals);
    }
    const only = (name: readonly string[]): RowName => ({ name, others: [] });
    // "Vaccination" stands above several patients.
    const who = others.find(each => names.includes(each) && isDistinct(each));
    if (who && areFullNames(columnOf(who, item)) && !areFullNames(columnOf(first, item)))
      return only([who.text]);
    const isToldByDay = list.length >= enoughToTell && !own.some(({ text }) => isPlannedTime(text));
    // "12" of a locker that is free, or in use.
    const isNumberFirst = (each: Saying) =>
      each === said[0] &&
      /^\p{Nd}+\p{Lu}?$/u.test(each.text) &&
      list.length >= enoughToTell &&
      distinctnessOf(each, item) === 1;
    const number = own.find(
      each =>
        isRecordNumber(each.text) ||
        isNumberFirst(each) ||
        (isToldByDay && !isMeasure(each.text) && isDay(each.text) && distinctnessOf(each, item) === 1),
    );
    if (number) return only([number.text]);
    // Several are called so, and anything may cost the same: whatever it takes to tell one is its name.
    const measures = said.filter(({ text }) => isMeasure(text));
    // Trains leave at any minute.
    const isWhen = (each: Saying) =>
      isPlannedTime(each.text) || (each === said[0] && /^\d{1,2}[:.]\d\d$/.test(each.text));
    // What can be done in each row tells none.
    const details = others.filter(each => !each.isPressed || own.includes(each));
    const order = [
      ...[first, ...others.filter(each => names.includes(each) && isDistinct(each))],
      ...[
        ...measures.filter(isWhen),
        ...details.filter(each => !isState(each.text) && !isAmongStates(each, item)),
        ...measures,
        ...details,
      ],
    ];
    const texts = [...new Set(order.map(({ text }) => text))];
    const enough = texts.findIndex((_, at) => at > 0 && sayersOf(texts.slice(0, at + 1), list).length < 2);
    const isToldByHeading = sayersOf(texts, list).every(
      other => other === item || headingOf(other) !== headingOf(item),
    );
    if (enough < 0 && isToldByHeading) return only([first.text]);
    if (enough < 0)
      return only(
        nameOfRow(
          own.map(({ text }) => text),
          isMeasure,
        ),
      );
    const teller = texts[enough]!;
    const name = texts.filter((text, at) => at <= enough || (isLasting(teller) && isLasting(text)));
    return { ...only(name), ...namesakesBy(teller, texts.slice(0, enough), item) };
  });
}
