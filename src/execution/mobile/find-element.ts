import type { MobilePlatformEnum } from '../../api/models/index.ts';
import type { Alike, Question } from '../../find/index.ts';

import { isMeasure as isAmount, isSeat } from '../../find/recognition/words/kinds-of-text.ts';
import type { OtherName } from '../../find/selectors/index.ts';
import type { MobileElementAttributes, MobileElementSelector } from '../../model/page/index.ts';
import {
  isSwitch,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';
import { findValue, withOwnWords } from './asked-for.ts';
import {
  compareRow,
  isBoxToTick,
  isRow,
  knowsRow,
  type RowComparison,
  type Screen as RowScreen,
} from './compare-row.ts';
import { createEarlierRule } from './earlier-rule.ts';
import { attributesOf, contentOf, selectorFor } from './element-selector.ts';
import { createLabelReader, type Label } from './labels.ts';
import { atOtherSpot } from './other-spot.ts';
import { isRenamed, isSaidAlike, isSameButForCount } from './other-words.ts';
import { distanceOf, kinshipOf } from './place.ts';
import { createRowReader } from './rows.ts';

/** What each attribute says of who the element is. */
const weights: Readonly<Record<string, number>> = {
  text: 6,
  contentDesc: 6,
  label: 6,
  labelledBy: 6,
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
const leastLikeness = 0.5;
/** Attributes by which somebody would know the element; without any of them only its place is left. */
const names = ['text', 'contentDesc', 'label', 'hint', 'labelledBy'];
/** These name it only where no other element has the same: all rows of a list share them. */
const ids = ['resourceId', 'name'];

export type ScreenFinding =
  /**
   * `hasChanged`: nothing that people read of it is as it was, or its row says somebody else, too. `count`: of all that fit as well, itself included. `row`: where
   * it stands, which steps of earlier versions don't say. `isOnlyInPlace`: nothing but its place tells that it is the one.
   */
  | {
      element: PageSourceElement;
      hasChanged: boolean;
      otherName?: OtherName;
      count: number;
      row?: string;
      isOnlyInPlace?: boolean;
      among?: Alike;
    }
  | { missing: true; similar?: SimilarElement }
  /** `between`: what the rows of two of them say. `isDoubtful`: it may as well be none of them. */
  | { alike: number; between?: readonly [string, string]; isDoubtful?: boolean };

/** It says the same, and stands in another row. */
export interface SimilarElement {
  selector: MobileElementSelector;
  row: string;
}

interface Candidate {
  element: PageSourceElement;
  score: number;
  /** How many of the elements around it are of the kinds that were around the recorded one. */
  kinship: number;
  distance: number;
  rival?: PageSourceElement | undefined;
  otherName?: OtherName | undefined;
  isOnlyInPlace?: boolean;
}

/** "12B" is no "12C". */
const isMeasure = (text: string): boolean => isAmount(text) && !isSeat(text);

const isField = ({ class: android, type = android }: MobileElementAttributes): boolean =>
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

const platformSelector = ({ android, iOS }: MobileElementSelector): MobileElementAttributes =>
  android ?? iOS ?? {};

/** Finds a recorded element again on the screen as it is now, also where it has changed. */
export function findInSource(
  selector: MobileElementSelector,
  elements: PageSourceElementsMap,
  platform: MobilePlatformEnum,
  onlyFindByXPath = false,
  question?: Question,
): ScreenFinding {
  const { labelledBy, ...recorded } = platformSelector(selector);
  const all = Object.values(elements);
  if (onlyFindByXPath) {
    const element = all.find(({ xpath }) => xpath === recorded.xpath);
    return element ? { element, hasChanged: false, count: 1 } : { missing: true };
  }
  const rows = createRowReader(elements);
  const wanted = atOtherSpot(recorded, elements, rows);
  const screen = {
    elements,
    platform,
    uniqueIds: uniqueIdsOf(wanted, all, platform),
    rows,
    labelsOf: createLabelReader(elements, rows),
    hadRow: createEarlierRule(elements, platform),
  };
  const usual = search(wanted, screen);
  if (!question) return usual;
  if (isRow(wanted)) return withOwnWords(wanted, usual, rows);
  const label = labelledBy as string | undefined;
  const finding = mayBeValue(wanted)
    ? findValue(wanted, label, screen, usual, by => search(by, screen, wanted))
    : usual;
  // It is still the same where only the text beside it is another one.
  return 'element' in finding && finding.otherName ? { ...finding, hasChanged: false } : finding;
}

/** Fields, and boxes to tick, are called what is written on them. */
const mayBeValue = (wanted: MobileElementAttributes): boolean =>
  !isField(wanted) &&
  !isBoxToTick({ type: String(wanted.class ?? wanted.type) }) &&
  namesOf(wanted).length > 0;

function search(wanted: MobileElementAttributes, screen: Screen, recorded = wanted): ScreenFinding {
  const { elements, platform } = screen;
  const candidates = Object.values(elements)
    .map(
      (element): Candidate => ({
        element,
        ...likeness(wanted, element, screen),
        kinship: kinshipOf(wanted, element),
        distance: distanceOf(wanted, element),
      }),
    )
    .sort((a, b) => b.score - a.score || b.kinship - a.kinship || a.distance - b.distance);
  const [best] = candidates;
  if (!best || best.score < leastLikeness) return { missing: true, ...similarIn(candidates, wanted, screen) };
  const equal = candidates.filter(({ score }) => score === best.score);
  const alike = equal.filter(({ kinship }) => kinship === best.kinship);
  // One where the recorded one was is meant; of others nobody can tell which.
  const hasMoved = best.distance > Math.max(wanted.rect?.width ?? 0, wanted.rect?.height ?? 0) / 2;
  if (alike.length > 1 && hasMoved && alike.some(({ distance }) => distance !== best.distance)) {
    return { alike: alike.length, ...between(best.element, alike[1]!.element, screen) };
  }
  if (best.rival) return { alike: 2, isDoubtful: true, ...between(best.element, best.rival, screen) };
  const present = attributesOf(best.element, platform);
  const recordedNames = names.filter(
    name => recorded[name] && !(isSwitch(recorded.class) && name === 'text'),
  );
  const isRenamed =
    !isRow(wanted) &&
    recordedNames.length > 0 &&
    !recordedNames.some(name => sameText(recorded[name], present[name]));
  const otherName = isRenamed ? undefined : best.otherName;
  const hasChanged = isRenamed || otherName !== undefined;
  const row = screen.rows.rowOf(best.element);
  const said = row?.parts.flatMap(part => contentOf(part, elements)) ?? [];
  const isTold = row?.isListed && row.name.length > 0 && !knowsRow(wanted, said);
  return {
    ...{ element: best.element, hasChanged, count: equal.length },
    ...(otherName && { otherName }),
    ...(isTold && { row: row.name.join(' ') }),
    ...(best.isOnlyInPlace && { isOnlyInPlace: true }),
  };
}

function similarIn(
  candidates: readonly Candidate[],
  wanted: MobileElementAttributes,
  { platform, rows }: Screen,
): { similar?: SimilarElement } {
  const words = namesOf(wanted);
  for (const { element } of candidates) {
    const present = attributesOf(element, platform);
    const row = rows.rowOf(element)?.name.join(' ');
    if (row && words.some(name => wanted[name] === present[name]))
      return { similar: { selector: selectorFor(present, platform), row } };
  }
  return {};
}

function between(one: PageSourceElement, other: PageSourceElement, { elements, rows }: Screen) {
  const said = (element: PageSourceElement): string => {
    const { name = [], others = [] } = rows.rowOf(element) ?? {};
    return [...name, ...others].join(' ') || contentOf(element, elements).join(' ');
  };
  const both = [said(one), said(other)] as const;
  return both[0] && both[1] && both[0] !== both[1] ? { between: both } : {};
}

export interface Screen extends RowScreen {
  platform: MobilePlatformEnum;
  /** Which of the recorded ids one element has alone. */
  uniqueIds: readonly string[];
  /** What the element says is the value of that: in its own text, and beside it. */
  labelsOf(element: PageSourceElement): readonly Label[];
}

export const uniqueIdsOf = (
  wanted: MobileElementAttributes,
  all: readonly PageSourceElement[],
  platform: MobilePlatformEnum,
): string[] =>
  ids.filter(
    id =>
      wanted[id] &&
      all.filter(element => sameText(attributesOf(element, platform)[id], wanted[id])).length === 1,
  );

function likeness(
  wanted: MobileElementAttributes,
  element: PageSourceElement,
  screen: Screen,
): Pick<Candidate, 'score' | 'rival' | 'otherName' | 'isOnlyInPlace'> {
  const present: MobileElementAttributes = {
    ...attributesOf(element, screen.platform),
    ...(wanted.labelledBy !== undefined &&
      screen.labelsOf(element).some(({ text }) => text === wanted.labelledBy) && {
        labelledBy: wanted.labelledBy,
      }),
  };
  const isSame = (key: string) =>
    Boolean(wanted[key]) &&
    (sameText(wanted[key], present[key]) ||
      (names.includes(key) && isSameButForCount(String(wanted[key]), String(present[key] ?? ''))));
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
  const row = saysTheSame || isOfKind ? compareRow(wanted, element, screen) : undefined;
  if (!row || !(saysTheSame || mayHaveChanged(row))) return { score: 0 };

  /** Whether it is the recorded one although it says something else, or nothing. */
  function mayHaveChanged({ isNamed, isInPlace }: RowComparison): boolean {
    if (isRow(wanted)) return isNamed || isInPlace;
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
        (recordedIds.length && !isBoxToTick(element)
          ? recordedIds.some(isSame)
          : isInPlace && (!wanted.labelledBy || screen.rows.listedAround(element).length > 0))
      );
    if (wanted.ancestor && !isInPlace) return false;
    if (isOtherButton && !isRenamedButton()) return false;
    return screen.uniqueIds.some(isSame) || (!words.length && isInPlace);
  }

  let sum = 0;
  let most = 0;
  for (const [key, usualWeight] of Object.entries(weights)) {
    // An empty field shows its hint as its text.
    if (!wanted[key] || (key === 'text' && wanted.text === wanted.hint)) continue;
    const ownWeight = isTyped && key === 'text' ? weights.value! : usualWeight;
    const weight = screen.uniqueIds.includes(key) ? uniqueIdWeight : ownWeight;
    most += weight;
    if (['ancestor', 'content', 'row'].includes(key)) sum += weight * row.likeness;
    else if (key === 'xpath' ? row.isInPlace : key === 'inner' || isSame(key)) sum += weight;
  }
  const share = most ? sum / most : 0;
  // Whatever else has changed in a row that still has its name, it is that row.
  const score = row.isNamed ? leastLikeness + share * (1 - leastLikeness) : share;
  const isOnlyInPlace = !saysTheSame && !row.isNamed && !screen.uniqueIds.some(isSame);
  return { score, rival: row.rival, otherName: row.otherName, isOnlyInPlace };
}

/** The system gives these to whatever plays the part: the first button of each dialog is "android:id/button1". */
const isRole = (id: unknown): boolean => String(id).startsWith('android:id/');

/** What a button without words of its own says by the text in it. */
function saysInside(recorded: readonly string[], button: string | undefined): boolean {
  const before = recorded.filter(text => !isMeasure(text)).join(' ');
  return before === (button ?? '') || isSaidAlike(before, button ?? '');
}

const sameText = (a: unknown, b: unknown): boolean => String(a ?? '').trim() === String(b ?? '').trim();
