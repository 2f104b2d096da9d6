import { doesNothingTo, isGreeting, isThing } from '../../find/recognition/rows/lone-names.ts';
import { isName } from '../../find/recognition/rows/names-in-lists.ts';
import type { PageSourceElement } from '../../model/page/page-source.ts';
import { isSaidAlike, withoutCounts } from './other-words.ts';
import type { RowReader } from './rows.ts';
import { isMeasure, isState } from './states.ts';

/** What stood around an element that had no likes. */
interface RecordedBox {
  called?: readonly string[];
  texts: readonly string[];
}

const fields = /(EditText|TextField|CompleteTextView)$/;
const isTime = (text: string): boolean => /^-?(\d+:)?\d{1,2}:\d\d$/.test(text);

/**
 * Whether what is around an element that had no likes is still the same, though its name has gone. A page may greet somebody
 * else, and still has its titles and fields; a card that says something else is another one.
 */
export function isSamePage(
  { called = [], texts }: RecordedBox,
  element: PageSourceElement,
  rows: RowReader,
): boolean {
  const around = rows.cardAround(element);
  if (!around) {
    const own = rows.textsIn([element]);
    const others = texts.filter(text => !own.includes(text));
    return !others.length || others.some(rows.isShown);
  }
  const now = rows.textsIn([around]).filter(text => !rows.textsIn([element]).includes(text));
  const isSaidNow = (name: string) => now.some(text => isSaidAlike(withoutCounts(name), withoutCounts(text)));
  if (called.every(isSaidNow)) return true;
  const labels = rows.labelsIn([around]);
  // The buttons of a player are the same for each song.
  const isPlayer = rows.partsIn(around).some(({ type }) => /(SeekBar|Slider)$/.test(type));
  if (isPlayer && labels.filter(isTime).length > 1) return true;
  const isTitle = (text: string) =>
    !isMeasure(text) && !isState(text) && (labels.includes(text) || !rows.textsIn([around]).includes(text));
  const titles = texts.filter(isTitle);
  const kept = titles.filter(text => labels.includes(text)).length;
  return kept > 0 && kept * 2 >= titles.length && rows.partsIn(around).some(({ type }) => fields.test(type));
}

/** What its card is called by now, where it only says something else today, and is about no other thing. */
export function findOtherText(
  { called = [], texts }: RecordedBox,
  element: PageSourceElement,
  rows: RowReader,
) {
  const card = rows.cardAround(element);
  // "Picture of Bello" begins like that of any other.
  const labelsIn = (part: PageSourceElement) => {
    const sayings = rows.labelsOf([part]);
    const shown = sayings.filter(({ isShown }) => isShown);
    return (shown.length ? shown : sayings).map(({ text }) => text);
  };
  const all = card ? labelsIn(card) : [];
  const [title = ''] = all;
  // Steps recorded earlier know the title above the box, too, and a greeting is about all of it.
  const isWhole = !card || texts.includes(title) || isGreeting(title);
  const labels = isWhole ? all : labelsIn(rows.belowTitle(card));
  const mayName = (text: string) =>
    !isMeasure(text) && !isState(text) && isName({ text }) && !question.test(text);
  const now = labels.find(text => mayName(text) && !texts.includes(text));
  const before = [...called, ...texts].find(text => mayName(text) && !labels.includes(text));
  // What is still there has no other name.
  if (!now || !before || rows.isShown(before)) return undefined;
  const said = rows.textsIn([element]).join(' ');
  const others = labels.filter(text => text !== now);
  // An icon beside a single text has to do with that.
  const details = others.length || said ? others : [now];
  const isMenu = menu.test(said) && !rows.partsIn(element).some(({ text }) => text);
  if (isThing(now, before, details) && (isMenu || !doesNothingTo(now, said))) return undefined;
  return lastingWords(now) === lastingWords(before) ? {} : { otherName: { before, now } };
}

const question = /[?？]$/;
/** As three dots are called, which open what can be done with a thing. */
const menu =
  /^(?:more|options|menu|mehr|weitere|plus|más|altr[eo]|meer|mais|więcej|fler|mer|flere|lisää|více|další|ещё|еще|その他|更多|더보기)(?!\p{L}{3})/iu;
/** "You have 3 new messages", "Next delivery: Tuesday"; "Table 4" and "backup-05-06.zip" are each one of several. */
const lastingWords = (text: string): string =>
  (text.match(/[\p{L}\p{N}]+(?:[._-][\p{L}\p{N}]+)*/gu) ?? [])
    .filter((word, at, { length }) => !isState(word) && (at === length - 1 || !/^\p{N}+$/u.test(word)))
    .join(' ');
