import { formatText } from '../index.ts';
import { isNotDefaultNamespace, isSelect, nodeNameOf, parentElementOf } from './element-kinds.ts';
import { membersOf } from './members.ts';
import { isDisplayed } from './visibility.ts';

export function getTextFromElement(element: Element): string {
  return formatText(renderedText(element) ?? foreignText(element) ?? '');
}

const unsaid = ['script', 'style', 'noscript', 'template'];

/** All that stands in a part of the page, be it shown or not. What its scripts and styles hold is no text of the page. */
export function textIn(part: Node): string {
  const own = membersOf(part as Element);
  const text = own.textContent ?? '';
  if (!text || !own.firstElementChild) return unsaid.includes(own.localName) ? '' : text;
  const said: string[] = [];
  let from = 0;
  for (const { textContent: silent } of own.querySelectorAll(unsaid.join())) {
    const at = silent ? text.indexOf(silent, from) : -1;
    if (at < 0) continue;
    said.push(text.slice(from, at));
    from = at + silent!.length;
  }
  return from ? said.join('') + text.slice(from) : text;
}

export function isUnsaid(text: Node): boolean {
  const holder = parentElementOf(text);
  return holder !== null && unsaid.includes(membersOf(holder).localName);
}

/** SVG and MathML elements have no rendered text of their own. */
function foreignText(element: Element): string | null {
  const { namespaceURI, textContent } = membersOf(element);
  return isNotDefaultNamespace(namespaceURI) ? textContent : null;
}

/** What a component shows in its only slot. */
export function getSlotTextFromElement(element: Element): string | undefined {
  const [slot, another] = membersOf(element).getElementsByTagName('slot');
  if (!slot || another) return undefined;
  const text = slot.assignedNodes().find(node => node.nodeType === Node.TEXT_NODE);
  return text && formatText((text as Text).data);
}

/** What a list shows. For hosts that record elements themselves. */
export function getSelectedTextFromElement(element: Element): string | undefined {
  const selected = isSelect(element) ? element.selectedOptions[0] : undefined;
  return selected && renderedText(selected);
}

/** All of them, where a list takes several. */
export const getChosenText = (element: Element): string | undefined =>
  isSelect(element) ? [...element.selectedOptions].map(renderedText).join(', ') : undefined;

const listTags = ['select', 'option', 'optgroup'];

/** Lists and their options also give the texts of what they hold, which no rendering shows at once. */
export function getInnerText(node: Node): string {
  const name = nodeNameOf(node);
  if (!name || !listTags.includes(name)) return renderedText(node) ?? '';
  const element = node as HTMLElement;
  if (!isDisplayed(element)) return '';
  const own = renderedText(element) || (name === 'option' && (element as HTMLOptionElement).text);
  return [own, ...Array.from(element.childNodes, getInnerText)].filter(Boolean).join(' ');
}

/** What people see of a node's text; absent for nodes that are not rendered as HTML. */
export function renderedText(node: Node): string | undefined {
  // biome-ignore lint/performance/useDomNodeTextContent: hidden texts must stay out
  return membersOf(node as HTMLElement).innerText;
}
