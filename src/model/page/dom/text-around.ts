import { formatText, truncateText } from '../index.ts';
import { maybeGetRootNode, parentElementOf } from './element-kinds.ts';
import { insertedSelector } from './inserted-elements.ts';
import { isLeftOut, membersOf } from './members.ts';
import { isLaidOut } from './visibility.ts';

/** So much of a page's text tells where an element stands, on each side of it. */
const reach = 120;
const unread = `script, style, noscript, template, textarea, select, ${insertedSelector}`;

/** Of a character of two units, such as an emoji. */
const secondHalfAtStart = /^[\udc00-\udfff]/;

export interface TextAround {
  before: string;
  after: string;
}

/** What somebody who reads the page, or a part of it, comes across just before the element and just after it. */
export function getTextAround(
  element: Element,
  within?: Element,
  length = reach,
  isRead = (_: Element) => true,
): TextAround {
  const root = maybeGetRootNode(element) as Document | ShadowRoot;
  const whole = 'body' in root ? membersOf(root).body : root;
  const texts = document.createTreeWalker(within ?? whole, NodeFilter.SHOW_TEXT);
  const read = (from: Node, next: () => Node | null): string[] => {
    const read: string[] = [];
    let count = 0;
    texts.currentNode = from;
    for (let text = next(); text && count < length; text = next()) {
      const shown = formatText((text as Text).data);
      if (!shown || isUnread(text) || !isRead(parentElementOf(text) ?? element)) continue;
      read.push(shown);
      count += shown.length + 1;
    }
    return read;
  };
  const before = read(element, () => texts.previousNode());
  const after = read(lastInside(element), () => texts.nextNode());
  return {
    before: before.reverse().join(' ').slice(-length).replace(secondHalfAtStart, '').trimStart(),
    after: truncateText(after.join(' '), length).trimEnd(),
  };
}

/** The texts of a part of the page that stand just before and just after the element. */
export function getTextsBeside(
  element: Element,
  within: Element,
  isRead = (_: Element) => true,
): { before?: Text; after?: Text } {
  const texts = document.createTreeWalker(within, NodeFilter.SHOW_TEXT);
  const read = (from: Node, next: () => Node | null): Text | undefined => {
    texts.currentNode = from;
    for (let text = next(); text; text = next()) {
      const says = /[\p{L}\p{N}]/u.test((text as Text).data) && !isUnread(text);
      if (says && isRead(parentElementOf(text) ?? element)) return text as Text;
    }
    return undefined;
  };
  const before = read(element, () => texts.previousNode());
  const after = read(lastInside(element), () => texts.nextNode());
  return { ...(before && { before }), ...(after && { after }) };
}

const fields =
  'input:not([type=hidden]), select, textarea, [role=switch], [role=checkbox], [role=radio], [role=combobox]';
const longestCaption = 40;

/** What people take for the name of a field that has none: the text in the part of the page that is the field's alone. */
export function getCaption(field: Element): string | undefined {
  const isBox = membersOf(field).matches('[type=checkbox], [type=radio]');
  const isOther = (other: Element) => !membersOf(other).contains(field) && !membersOf(field).contains(other);
  for (let part = parentElementOf(field); part && parentElementOf(part); part = parentElementOf(part)) {
    if (Array.from(membersOf(part).querySelectorAll(fields)).some(isOther)) return undefined;
    const { before, after } = getTextAround(field, part, reach, isSeen);
    const caption = membersOf(part).getAttribute('aria-label') || (isBox ? after || before : before || after);
    if (caption) return caption.length > longestCaption ? undefined : caption;
  }
  return undefined;
}

/** Editors of code measure their letters with a text that they hide. */
const isSeen = (element: Element): boolean => isLaidOut(element, { visibilityProperty: true });

function isUnread(text: Node): boolean {
  const parent = parentElementOf(text);
  return parent !== null && (membersOf(parent).closest(unread) !== null || isLeftOut(parent));
}

function lastInside(element: Element): Node {
  let last: Node = element;
  for (let child = membersOf(last).lastChild; child; child = membersOf(last).lastChild) last = child;
  return last;
}
