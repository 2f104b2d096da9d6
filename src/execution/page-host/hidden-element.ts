import { normalizeWholeText } from '../../find/match/matching.ts';
import { hasName } from '../../find/recognition/element/names.ts';
import { findOnlyNamesakeEvenHidden } from '../../find/recognition/hidden.ts';
import { recogniseNow } from '../../find/recognition/latest.ts';
import { compareRows } from '../../find/recognition/rows/compare-rows.ts';
import {
  elementAtOwnPath,
  getElementByXpath,
  getIconFromElement,
  isDisplayed,
  parentElementOf,
  shownIn,
} from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { boxesOf } from './boxes.ts';
import type { Point } from './contract.ts';
import { pointsInView } from './points.ts';

/** Rows, cards and entries of menus show more of themselves under the pointer; what is larger is the page itself. */
const largestShare = 0.5;

/** The recorded element, if it stands where it stood. */
function elementInPlace({ xpath, shadow_path, text, tag_name }: ElementSelector): Element | undefined {
  const find = shadow_path ? findInComponents(shadow_path) : getElementByXpath;
  const element = xpath ? find(xpath) : undefined;
  if (!element || element.localName !== tag_name) return undefined;
  return text && lettersOf(element.textContent ?? '') !== lettersOf(text) ? undefined : element;
}

/** The letters of a text alone: where an element does not show, nothing tells which of its words stand apart. */
const lettersOf = (text: string): string => normalizeWholeText(text).replaceAll(' ', '');

/** `hosts`: the paths of the components around it, from the innermost outwards. */
function findInComponents(hosts: string): (xpath: string) => Element | undefined {
  let root: ParentNode | null | undefined = document;
  for (const path of hosts.split(' in ').reverse()) root = root && elementAtOwnPath(path, root)?.shadowRoot;
  return xpath => (root ? elementAtOwnPath(xpath, root) : undefined);
}

/** Some are shrunk to a point until the pointer comes. */
const hasRoom = ({ width, height }: DOMRect): boolean => Math.min(width, height) >= 1;

/** Many menus wait outside of the page until the pointer comes, and some signs have no size until then. */
function canBeSeen(element: Element): boolean {
  if (!isDisplayed(element) || isCutOff(element)) return false;
  // A drawing without room draws nothing, whatever its parts would take.
  const boxes = [element, ...(element instanceof SVGElement ? [] : element.children)]
    .flatMap(boxesOf)
    .filter(hasRoom);
  let [left, top] = [0, 0];
  for (let at: Element | null = element; at; at = parentElementOf(at)) {
    left += at.scrollLeft;
    top += at.scrollTop;
  }
  const isLeftOut = getComputedStyle(element).direction === 'ltr';
  return boxes.some(({ right, bottom }) => (right + left > 0 || !isLeftOut) && bottom + top > 0);
}

/** Whether a box around it has no room, as a place that opens under the pointer. */
function isCutOff(element: Element): boolean {
  for (let at: Element | null = element; at && at !== document.body; at = parentElementOf(at)) {
    const { overflow, position } = getComputedStyle(at);
    if (!hasRoom(at.getBoundingClientRect()) && /hidden|clip/.test(overflow) && at instanceof HTMLElement)
      return true;
    if (['absolute', 'fixed'].includes(position)) return false;
  }
  return false;
}

export function isShown(selector: ElementSelector): boolean {
  const element = elementInPlace(selector);
  return element !== undefined && canBeSeen(element) && hasSameIcon(selector, element);
}

export function isFloating(element: Element): boolean {
  for (let at: Element | null = element; at; at = parentElementOf(at))
    if (['absolute', 'fixed'].includes(getComputedStyle(at).position)) return true;
  return false;
}

/** Under the pointer a cross takes the place of an arrow. */
const hasSameIcon = ({ icon_id: icon, text }: ElementSelector, element: Element): boolean =>
  !icon || Boolean(text) || [getIconFromElement(element), element.getAttribute('icon-id')].includes(icon);

/** With another row on top, what stands in its place belongs to that one. */
function findElement(selector: ElementSelector): Element | undefined {
  const inPlace = elementInPlace(selector);
  if (inPlace && compareRows(selector, inPlace) === 'same') return inPlace;
  if (selector.shadow_path) return undefined;
  return (
    findHiddenByMark(selector) ?? recogniseNow(selector) ?? findOnlyNamesakeEvenHidden(selector, document)
  );
}

/** Without a name it looks like another one of its row that may show already: only what its makers call it is its own. */
function findHiddenByMark(selector: ElementSelector): Element | undefined {
  const { own_mark: mark, tag_name } = selector;
  if (!mark || hasName(selector)) return undefined;
  const hidden = [...document.querySelectorAll(mark)].filter(
    element => element.localName === tag_name && !canBeSeen(element),
  );
  const [only, another] = hidden.filter(element => compareRows(selector, element) === 'same');
  return another ? undefined : only;
}

/**
 * A place for the pointer, when the recorded element is there and does not show: many show only while the pointer is on
 * what they belong to.
 */
export function placeToShow(selector: ElementSelector): Point | undefined {
  const element = selector.visible === 'true' ? findElement(selector) : undefined;
  if (!element || canBeSeen(element)) return undefined;
  let owner = shownIn(element);
  while (owner && !canBeSeen(owner)) owner = shownIn(owner);
  if (!owner || owner === document.body || owner.clientHeight > innerHeight * largestShare) return undefined;
  owner.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: 'instant' });
  return pointsInView(owner)[0];
}
