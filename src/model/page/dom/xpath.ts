import type { ElementSelector } from '../index.ts';
import { isHtmlElement, isNotDefaultNamespace, nodeNameOf, parentElementOf } from './element-kinds.ts';
import { membersOf } from './members.ts';

/** The path from the page's root, or from the shadow root that the element lives in. */
export function createXPathFromElement(element: Element): string {
  const steps: string[] = [];
  let top = element;
  for (let parent = parentElementOf(top); parent; parent = parentElementOf(top)) {
    steps.unshift(xpathElement(top, parent));
    top = parent;
  }
  const root = membersOf(top).parentNode;
  const isInShadowRoot = root?.nodeName === '#document-fragment';
  steps.unshift(isInShadowRoot ? xpathElement(top, root as ShadowRoot) : 'html[1]');
  return sanitizeXPath(`//${steps.join('/')}`);
}

/** The element that has the path, from the root on. For long lists the browser's own search takes longer. */
export function elementAtOwnPath(xpath: string, root: ParentNode = document): Element | undefined {
  let element: Element | undefined;
  for (const step of xpath.slice('//'.length).split('/')) {
    const end = step.lastIndexOf('[');
    const test = step.slice(0, end);
    const name = test.startsWith('*') ? test.split("'")[1] : test;
    element = nthOfName(Number(step.slice(end + 1, -1)), name ?? '', element ?? root);
    if (!element) return undefined;
  }
  return element;
}

function nthOfName(position: number, name: string, parent: ParentNode): Element | undefined {
  const [lower, upper] = [name.toLowerCase(), name.toUpperCase()];
  let left = position;
  for (let child = membersOf(parent).firstElementChild; child; child = membersOf(child).nextElementSibling) {
    if (child.nodeName !== upper && nodeNameOf(child) !== lower) continue;
    if (--left === 0) return child;
  }
  return undefined;
}

/** The path of an event's innermost target; it runs through shadow roots and their hosts. */
export function createXpathFromPathArray(path: readonly EventTarget[]): string {
  const nodes = path as readonly Node[];
  const steps = nodes.flatMap((node, at) => {
    const parent = nodes[at + 1];
    const { nodeName, nodeType } = membersOf(node);
    const hasStep = parent && nodeName && nodeType !== Node.DOCUMENT_NODE;
    return hasStep ? [xpathElement(node, parent as ParentNode)] : [];
  });
  return sanitizeXPath(`//${steps.reverse().join('/')}`);
}

/** One step: what the node is, and its position among the parent's elements of that name. */
export function xpathElement(node: Node, parent: ParentNode): string {
  const name = nodeNameOf(node);
  if (!name) return '*';
  const position = positionAmongNamesakes(node, name, parent);
  return nodeTest(node, name) + (position ? `[${position}]` : '');
}

function nodeTest(node: Node, name: string): string {
  if (isHtmlElement(node)) return name.includes(':') ? anyNamespace(name) : name;
  // Such names keep their case, as in foreignObject, and XPath compares it.
  return anyNamespace((node as Element).localName ?? name);
}

function positionAmongNamesakes(node: Node, name: string, parent: ParentNode): number {
  let position = 0;
  for (let child = membersOf(parent).firstElementChild; child; child = membersOf(child).nextElementSibling) {
    if (child.nodeName !== node.nodeName && nodeNameOf(child) !== name) continue;
    position++;
    if (child === node) break;
  }
  return position;
}

function anyNamespace(name: string): string {
  return `*[local-name()='${name}']`;
}

function sanitizeXPath(xpath: string): string {
  return xpath
    .replace("*[local-name()='#document-fragment']/shadow[1]/body", 'body[1]')
    .replace('#document-fragment[0]/shadow[1]/body[0]', 'body[1]');
}

/** What a path to the recorded element says about its tag. For hosts that write such paths. */
export function getXPathTagExpression(selector: ElementSelector, useTagName = true): string {
  const tag = useTagName ? selector.tag_name : undefined;
  if (!tag) return '*';
  return tag.includes(':') || isNotDefaultNamespace(selector.namespace_uri) ? anyNamespace(tag) : tag;
}
