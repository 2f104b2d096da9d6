/*
 * Tells from tags, classes and roles whether an element belongs to a menu or a table. isInNav and
 * isInTable run their test over the element and a limited number of ancestors, which
 * elementAndAncestors collects from the inside out.
 */
import {
  getTagNameFromElement,
  isHtmlElement,
  membersOf,
  parentElementOf,
} from '../../../model/page/dom/index.ts';

/** How many ancestors are looked at, besides the element. */
const MAXIMUM_NAV_DEPTH = 3;
const MAXIMUM_TABLE_DEPTH = 10;

/** In menus and tabs an entry is what it says, not where it stands. */
export function isInNav(element: Element): boolean {
  return elementAndAncestors(element, MAXIMUM_NAV_DEPTH).some(isNavElement);
}

export function isInTable(element: Element): boolean {
  return elementAndAncestors(element, MAXIMUM_TABLE_DEPTH).some(
    ancestor => isTableRow(ancestor) || getTagNameFromElement(ancestor) === 'table',
  );
}

/** Also finds menus by their classes, such as "navbar" or "nav-item". */
function isNavElement(element: Element): boolean {
  if (!isHtmlElement(element)) return false;
  return (
    ['select', 'nav'].includes(getTagNameFromElement(element)!) ||
    classText(element).includes('nav') ||
    ['tab', 'tab-list'].includes(attributeText(element, 'role'))
  );
}

export function isTableRow(element: Element): boolean {
  if (!isHtmlElement(element)) return false;
  // "row" has to be a whole class name, so "arrow" and "row-item" do not match, while "table-row"
  // may stand anywhere in the class text, as in "my-table-row-2".
  return (
    getTagNameFromElement(element) === 'tr' ||
    classNames(element).includes('row') ||
    classNames(element).includes('MuiTableRow-root') ||
    classText(element).includes('table-row') ||
    attributeText(element, 'role') === 'row'
  );
}

const attributeText = (element: Element, name: string): string => membersOf(element).getAttribute(name) ?? '';

const classText = (element: Element): string => attributeText(element, 'class');

const classNames = (element: Element): string[] => classText(element).split(/\s+/);

function elementAndAncestors(element: Element, depth: number): Element[] {
  const elements: Element[] = [];
  let current: Element | null = element;
  // With a depth of 3 up to four elements are collected, the element and three ancestors. The walk
  // ends before the body, so a class on the body cannot turn the whole page into a menu.
  while (current && elements.length <= depth && getTagNameFromElement(current) !== 'body') {
    elements.push(current);
    current = parentElementOf(current);
  }
  return elements;
}
