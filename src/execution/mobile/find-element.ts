import type { MobilePlatformEnum } from '../../api/models/index.ts';
import type { MobileElementAttributes, MobileElementSelector } from '../../model/page/index.ts';
import {
  ancestorsOf,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';
import { attributesOf, contentOf } from './element-selector.ts';

/** What each attribute says of who the element is. */
const weights: Readonly<Record<string, number>> = {
  text: 6,
  contentDesc: 6,
  label: 6,
  resourceId: 2,
  name: 2,
  ancestor: 6,
  content: 6,
  hint: 3,
  xpath: 3,
  class: 2,
  type: 2,
  value: 1,
  password: 1,
};

/** What an id says that no other element on the screen has. */
const uniqueIdWeight = 8;

/** Where an element was recorded with its row, less than this share of the row is another one. */
const leastLikenessOfRow = 0.5;

/** Less than this share of what was recorded is another element. */
const leastLikeness = 0.5;
/** Attributes by which somebody would know the element; without any of them only its place is left. */
const names = ['text', 'contentDesc', 'label', 'hint'];
/** These name it only where no other element has the same: all rows of a list share them. */
const ids = ['resourceId', 'name'];

type ScreenFinding =
  /** `hasChanged`: nothing that people read of it is as it was. `count`: of all that fit as well, itself included. */
  | { element: PageSourceElement; hasChanged: boolean; count: number }
  | { missing: true; similar?: PageSourceElement }
  | { alike: number };

interface Candidate {
  element: PageSourceElement;
  score: number;
  /** How many of the elements around it are of the kinds that were around the recorded one. */
  kinship: number;
  distance: number;
}

/** What somebody has typed says little of who a field is: the next time it may be something else. */
const holdsTypedText = ({ class: kind, text, hint }: MobileElementAttributes): boolean =>
  /(EditText|CompleteTextView)$/.test(String(kind)) && text !== hint;

const platformSelector = ({ android, iOS }: MobileElementSelector): MobileElementAttributes =>
  android ?? iOS ?? {};

/** Finds a recorded element again on the screen as it is now, also where it has changed. */
export function findInSource(
  selector: MobileElementSelector,
  elements: PageSourceElementsMap,
  platform: MobilePlatformEnum,
  onlyFindByXPath = false,
): ScreenFinding {
  const wanted = platformSelector(selector);
  const all = Object.values(elements);
  const screen = { elements, platform, uniqueIds: uniqueIdsOf(wanted, all, platform) };
  if (onlyFindByXPath) {
    const element = all.find(({ xpath }) => xpath === wanted.xpath);
    return element ? { element, hasChanged: false, count: 1 } : { missing: true };
  }
  const candidates = all
    .map(
      (element): Candidate => ({
        element,
        score: likeness(wanted, element, screen),
        kinship: kinshipOf(wanted, element),
        distance: distanceOf(wanted, element),
      }),
    )
    .sort((a, b) => b.score - a.score || b.kinship - a.kinship || a.distance - b.distance);
  const [best] = candidates;
  if (!best || best.score < leastLikeness) return { missing: true, ...(best && { similar: best.element }) };
  const equal = candidates.filter(({ score }) => score === best.score);
  const alike = equal.filter(({ kinship }) => kinship === best.kinship);
  // One where the recorded one was is meant; of others nobody can tell which.
  const hasMoved = best.distance > Math.max(wanted.rect?.width ?? 0, wanted.rect?.height ?? 0) / 2;
  if (alike.length > 1 && hasMoved && alike.some(({ distance }) => distance !== best.distance)) {
    return { alike: alike.length };
  }
  const present = attributesOf(best.element, platform);
  const recordedNames = names.filter(name => wanted[name]);
  const hasChanged =
    recordedNames.length > 0 && !recordedNames.some(name => sameText(wanted[name], present[name]));
  return { element: best.element, hasChanged, count: equal.length };
}

interface Screen {
  elements: PageSourceElementsMap;
  platform: MobilePlatformEnum;
  /** Which of the recorded ids one element has alone. */
  uniqueIds: readonly string[];
}

const uniqueIdsOf = (
  wanted: MobileElementAttributes,
  all: readonly PageSourceElement[],
  platform: MobilePlatformEnum,
): string[] =>
  ids.filter(
    id =>
      wanted[id] &&
      all.filter(element => sameText(attributesOf(element, platform)[id], wanted[id])).length === 1,
  );

function likeness(wanted: MobileElementAttributes, element: PageSourceElement, screen: Screen): number {
  const present = attributesOf(element, screen.platform);
  const isSame = (key: string) => Boolean(wanted[key]) && sameText(wanted[key], present[key]);
  const isTyped = holdsTypedText(wanted);
  const isNamed = [...names, ...ids].some(key => wanted[key] && !(isTyped && key === 'text'));
  if (isNamed && ![...names, ...screen.uniqueIds].some(isSame)) return 0;
  /** Of what is known by its texts, and not by itself. */
  const shares: Record<string, number> = {};
  if (wanted.ancestor) shares.ancestor = likenessOfRow(wanted, element, screen.elements);
  if (wanted.content)
    shares.content = shareOf(wanted.content as string[], contentOf(element, screen.elements));
  if (Object.values(shares).some(share => share < leastLikenessOfRow)) return 0;
  let sum = 0;
  let most = 0;
  for (const [key, usualWeight] of Object.entries(weights)) {
    // An empty field shows its hint as its text.
    if (!wanted[key] || (key === 'text' && wanted.text === wanted.hint)) continue;
    const ownWeight = isTyped && key === 'text' ? weights.value! : usualWeight;
    const weight = screen.uniqueIds.includes(key) ? uniqueIdWeight : ownWeight;
    most += weight;
    if (key in shares) sum += weight * shares[key]!;
    else if (isSame(key)) sum += weight;
  }
  return most ? sum / most : 0;
}

const sameText = (a: unknown, b: unknown): boolean => String(a ?? '').trim() === String(b ?? '').trim();

/** How much of what stood around the element in its row or card stands around it now. */
function likenessOfRow(
  wanted: MobileElementAttributes,
  element: PageSourceElement,
  elements: PageSourceElementsMap,
): number {
  const recorded = (wanted.ancestor as { content?: string[] }).content ?? [];
  const around = without(recorded, wanted.text ?? wanted.label);
  if (!around.length) return 1;
  const shares = ancestorsOf(element, elements).map(ancestor => {
    return shareOf(around, without(contentOf(ancestor, elements), element.text ?? element.label));
  });
  return Math.max(0, ...shares);
}

/** All of a screen holds the texts of each row in it: what there is beside them counts, too. */
function shareOf(recorded: readonly string[], present: readonly string[]): number {
  const common = recorded.filter(text => present.includes(text)).length;
  return common / Math.max(recorded.length, present.length);
}

function without(texts: readonly string[], text: unknown): string[] {
  const at = texts.indexOf(String(text));
  return texts.filter((_, index) => index !== at);
}

const kindsIn = (xpath = ''): string[] =>
  xpath
    .replace(/\[\d+\]/g, '')
    .split('/')
    .reverse();

function kinshipOf({ xpath }: MobileElementAttributes, element: PageSourceElement): number {
  const present = kindsIn(element.xpath);
  const recorded = kindsIn(xpath);
  const other = recorded.findIndex((kind, at) => kind !== present[at]);
  return other < 0 ? recorded.length : other;
}

function distanceOf({ rect }: MobileElementAttributes, { x, y }: PageSourceElement): number {
  return rect ? Math.hypot(rect.x - x, rect.y - y) : 0;
}
