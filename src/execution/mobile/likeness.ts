import type { MobilePlatformEnum } from '../../api/models/index.ts';
import { isMeasure as isAmount, isSeat } from '../../find/recognition/words/kinds-of-text.ts';
import type { OtherName } from '../../find/selectors/index.ts';
import type { MobileElementAttributes } from '../../model/page/index.ts';
import { isSwitch, type PageSourceElement } from '../../model/page/page-source.ts';
import {
  compareRow,
  isBoxToTick,
  isRow,
  type RowComparison,
  type Screen as RowScreen,
} from './compare-row.ts';
import { attributesOf } from './element-selector.ts';
import type { Label } from './labels.ts';
import { isRenamed, isSaidAlike, isSameButForCount } from './other-words.ts';
import { wordsOf } from './row-texts.ts';
import { formOf } from './states.ts';

/** What each attribute says of who the element is. */
const weights: Readonly<Record<string, number>> = {
  text: 6,
  contentDesc: 6,
  label: 6,
  labelledBy: 6,
  form: 6,
  inner: 6,
  resourceId: 2,
  name: 2,
  ancestor: 6,
  content: 6,
  row: 6,
  hint: 3,
  xpath: 3,
  class: 2,
  type: 2,
  value: 1,
  password: 1,
};

/** What an id says that no other element on the screen has. */
const uniqueIdWeight = 8;

/** Less than this share of what was recorded is another element. */
export const leastLikeness = 0.5;
/** Attributes by which somebody would know the element; without any of them only its place is left. */
export const names = ['text', 'contentDesc', 'label', 'hint', 'labelledBy'];
/** Ids name an element only where no other has the same: all rows of a list share them. */
const ids = ['resourceId', 'name'];

/** "12B" is no "12C". */
const isMeasure = (text: string): boolean => isAmount(text) && !isSeat(text);

export const isField = ({ class: android, type = android }: MobileElementAttributes): boolean =>
  /(EditText|CompleteTextView|TextField|SearchField|TypeTextView)$/.test(String(type));

const isButton = ({ class: android, type = android }: MobileElementAttributes): boolean =>
  String(type).endsWith('Button');

/** What somebody has typed says little of who a field is: the next time it may be something else. */
const holdsTypedText = ({ class: kind, text, hint }: MobileElementAttributes): boolean =>
  /(EditText|CompleteTextView)$/.test(String(kind)) && text !== hint;

/** The attributes by which it says who it is. */
export const namesOf = (recorded: MobileElementAttributes): string[] =>
  names.filter(
    name => recorded[name] && !((holdsTypedText(recorded) || isSwitch(recorded.class)) && name === 'text'),
  );

/** "5" is the fifth of any month, where its description says which. */
function wordsIn(recorded: MobileElementAttributes): string[] {
  const all = namesOf(recorded);
  const words = all.filter(name => !isMeasure(String(recorded[name])));
  return words.length ? words : all;
}

export interface Screen extends RowScreen {
  platform: MobilePlatformEnum;
  /** How many elements have each of the recorded ids. */
  idCounts: ReadonlyMap<string, number>;
  /** What the element says is the value of that: in its own text, and beside it. */
  labelsOf(element: PageSourceElement): readonly Label[];
}

/** How many elements have each of the recorded ids. */
export const countIds = (
  wanted: MobileElementAttributes,
  all: readonly PageSourceElement[],
  platform: MobilePlatformEnum,
): ReadonlyMap<string, number> =>
  new Map(
    ids
      .filter(id => wanted[id])
      .map(id => [
        id,
        all.filter(element => sameText(attributesOf(element, platform)[id], wanted[id])).length,
      ]),
  );

/** How much of what was recorded an element has, from 0 to 1. */
export interface Likeness {
  score: number;
  rival?: PageSourceElement | undefined;
  otherName?: OtherName | undefined;
  isOnlyInPlace?: boolean;
}

export function likeness(
  wanted: MobileElementAttributes,
  element: PageSourceElement,
  screen: Screen,
): Likeness {
  const present: MobileElementAttributes = {
    ...attributesOf(element, screen.platform),
    ...(wanted.labelledBy !== undefined &&
      screen.labelsOf(element).some(({ text }) => text === wanted.labelledBy) && {
        labelledBy: wanted.labelledBy,
      }),
    ...(wanted.form !== undefined && { form: formOf(wordsOf(element)) }),
  };
  const isSame = (key: string) =>
    Boolean(wanted[key]) &&
    (sameText(wanted[key], present[key]) ||
      (names.includes(key) && isSameButForCount(String(wanted[key]), String(present[key] ?? ''))));
  const uniqueIds = ids.filter(id => screen.idCounts.get(id) === 1);
  const isTyped = holdsTypedText(wanted);
  // What somebody has typed is no label.
  if (isField(present) !== isField(wanted)) return { score: 0 };
  // A tab may be called like the title above it.
  if (isButton(wanted) && screen.rows.isOnlyText(element)) return { score: 0 };
  const button = screen.rows.buttonAround(element);
  // A list shows what was chosen there last.
  const isChoice = String(wanted.class).endsWith('Spinner');
  if (wanted.inner && !isChoice && !saysInside(wanted.inner as string[], button)) return { score: 0 };
  const words = wordsIn(wanted);
  // How many like it is no name of a button that says what it does.
  const isSameButton = wanted.inner !== undefined && words.every(name => isMeasure(String(wanted[name])));
  const saysTheSame = isSameButton || words.some(isSame);
  const isOfKind = ['class', 'type'].every(kind => !wanted[kind] || isSame(kind));
  // What it is the value of tells it, also where others like it have come.
  const isLabelled = isSame('labelledBy') && !isRow(wanted) && !wanted.ancestor;
  const inPlace: RowComparison = { isNamed: false, likeness: 1, isInPlace: wanted.xpath === element.xpath };
  const row =
    saysTheSame || isOfKind
      ? (compareRow(wanted, element, screen) ?? (isLabelled ? inPlace : undefined))
      : undefined;
  if (!row || !(saysTheSame || mayHaveChanged(row))) return { score: 0 };

  /** Whether it is the recorded one although it says something else, or nothing. */
  function mayHaveChanged({ isNamed, isInPlace }: RowComparison): boolean {
    if (isRow(wanted)) return isNamed || (isInPlace && !words.length);
    // What had a name is no box without one.
    const isBox = !button && element.vornMetadata.childrenIds.length > 0;
    if (words.length && isBox && !screen.rows.saysMoreThanItsParts(element)) return false;
    // With other words a button does something else, and so does a row.
    const isPressed = Boolean(button) || element.clickable === 'true';
    const isOtherButton = isPressed && words.some(name => !isMeasure(String(wanted[name])));
    const recordedIds = ids.filter(id => wanted[id] && wanted[id] !== wanted.label);
    const [word = ''] = words;
    const says = (attributes: MobileElementAttributes) => String(attributes[word] ?? '');
    const isRenamedBy = (id: string) => isRenamed(says(wanted), says(present), id);
    const isRenamedButton = () =>
      !isRole(wanted.resourceId) &&
      (recordedIds.length ? recordedIds.some(id => isRenamedBy(String(wanted[id]))) : isRenamedBy(''));
    if (isNamed)
      return (
        (!isOtherButton || isRenamedButton()) &&
        (recordedIds.some(id => words.length || screen.idCounts.get(id)) && !isBoxToTick(element)
          ? recordedIds.some(isSame)
          : isInPlace && (!wanted.labelledBy || screen.rows.listedAround(element).length > 0))
      );
    if (wanted.ancestor && !isInPlace) return false;
    if (isOtherButton && !isRenamedButton()) return false;
    return uniqueIds.some(isSame) || (!words.length && isInPlace);
  }

  let sum = 0;
  let most = 0;
  for (const [key, usualWeight] of Object.entries(weights)) {
    // An empty field shows its hint as its text.
    if (!wanted[key] || (key === 'text' && wanted.text === wanted.hint)) continue;
    const ownWeight = isTyped && key === 'text' ? weights.value! : usualWeight;
    const weight = uniqueIds.includes(key) ? uniqueIdWeight : ownWeight;
    most += weight;
    if (['ancestor', 'content', 'row'].includes(key)) sum += weight * row.likeness;
    else if (key === 'xpath' ? row.isInPlace : key === 'inner' || isSame(key)) sum += weight;
  }
  const share = most ? sum / most : 0;
  // Whatever else has changed in a row that still has its name, it is that row.
  const score = row.isNamed ? leastLikeness + share * (1 - leastLikeness) : share;
  const isOnlyInPlace = !saysTheSame && !row.isNamed && !uniqueIds.some(isSame);
  return { score, rival: row.rival, otherName: row.otherName, isOnlyInPlace };
}

/** The system gives these to whatever plays the part: the first button of each dialog is "android:id/button1". */
const isRole = (id: unknown): boolean => String(id).startsWith('android:id/');

/** What a button without words of its own says by the text in it. */
function saysInside(recorded: readonly string[], button: string | undefined): boolean {
  const before = recorded.filter(text => !isMeasure(text)).join(' ');
  return before === (button ?? '') || isSaidAlike(before, button ?? '');
}

export const sameText = (a: unknown, b: unknown): boolean =>
  String(a ?? '').trim() === String(b ?? '').trim();
