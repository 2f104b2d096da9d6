import type { MobilePlatformEnum } from '../../api/models/index.ts';
import type { Alike, Question } from '../../find/index.ts';
import type { OtherName } from '../../find/selectors/index.ts';
import type { MobileElementAttributes, MobileElementSelector } from '../../model/page/index.ts';
import {
  isSwitch,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';
import { findValue, withOwnWords } from './asked-for.ts';
import { isBoxToTick, isRow, knowsRow } from './compare-row.ts';
import { createEarlierRule } from './earlier-rule.ts';
import { attributesOf, contentOf, selectorFor } from './element-selector.ts';
import { createLabelReader } from './labels.ts';
import {
  countIds,
  isField,
  type Likeness,
  leastLikeness,
  likeness,
  names,
  namesOf,
  type Screen,
  sameText,
} from './likeness.ts';
import { atOtherSpot } from './other-spot.ts';
import { distanceOf, kinshipOf } from './place.ts';
import { createQuestionReader } from './questions.ts';
import { createRowReader } from './rows.ts';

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

/** An element that says the same, and stands in another row. */
export interface SimilarElement {
  selector: MobileElementSelector;
  row: string;
}

interface Candidate extends Likeness {
  element: PageSourceElement;
  /** How many of the elements around it are of the kinds that were around the recorded one. */
  kinship: number;
  distance: number;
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
    idCounts: countIds(wanted, all, platform),
    rows,
    questions: createQuestionReader(elements, rows),
    labelsOf: createLabelReader(elements, rows),
    hadRow: createEarlierRule(elements, platform),
  };
  const usual = search(wanted, screen);
  if (!question) return usual;
  const label = labelledBy as string | undefined;
  const finding = isRow(wanted)
    ? withOwnWords(wanted, usual, rows)
    : mayBeValue(wanted)
      ? findValue(wanted, label, screen, usual, by => search(by, screen, wanted))
      : usual;
  if (!('element' in finding)) return finding;
  // A value is still the same where only the text beside it is another one.
  const hasChanged = finding.hasChanged && (isRow(wanted) || !finding.otherName);
  // Whoever asks whether an element is there means that one, and nothing that it may have become.
  return hasChanged && question === 'presence' ? { missing: true } : { ...finding, hasChanged };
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
  // A button and what is drawn in it are one.
  const outermost = ({ element: { xpath } }: Candidate) =>
    equal
      .filter(({ element }) => `${xpath}/`.startsWith(`${element.xpath}/`))
      .toSorted((a, b) => a.element.xpath.length - b.element.xpath.length)[0]!;
  const alike = [...new Set(equal.filter(({ kinship }) => kinship === best.kinship).map(outermost))];
  // One where the recorded one was is meant; of others nobody can tell which.
  const hasMoved = best.distance > Math.max(wanted.rect?.width ?? 0, wanted.rect?.height ?? 0) / 2;
  if (alike.length > 1 && hasMoved && alike.some(({ distance }) => distance !== best.distance)) {
    return { alike: alike.length, ...between(best.element, alike[1]!.element, screen) };
  }
  if (best.rival) return { alike: 2, isDoubtful: true, ...between(best.element, best.rival, screen) };
  // Several rows of one name have each something else beside it by now.
  const namesake = best.otherName && isRow(wanted) && candidates.find(other => isApart(other, best));
  if (namesake && namesake.score >= leastLikeness)
    return { alike: 2, isDoubtful: true, ...between(best.element, namesake.element, screen) };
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

function isApart({ element: { xpath: one } }: Candidate, { element: { xpath: other } }: Candidate): boolean {
  return !`${one}/`.startsWith(`${other}/`) && !`${other}/`.startsWith(`${one}/`);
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
