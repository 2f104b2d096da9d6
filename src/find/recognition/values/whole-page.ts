import {
  isDisplayed,
  isLaidOut,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
} from '../../../model/page/dom/index.ts';

/** The page as people see it: what web components draw stands where they stand. */
export interface WholePage {
  root: Document;
  /** Absent for what the page does not show. */
  toCopy(element: Element): Element | undefined;
  toElement(copy: Element): Element;
}

/** Longer pages take too long to copy. */
const mostElements = 20_000;

/** A copy to read from, for as long as the page stands still. */
export function copyWholePage(): WholePage | undefined {
  const root = document.implementation.createHTMLDocument();
  const elements = new WeakMap<Element, Element>();
  const copies = new Map<Element, Element>();
  const classes = new Map<object, object>();
  /** Whoever asks a copy how it is drawn hears it of the element. */
  const asDrawn = (copy: Element) => {
    const own = Object.getPrototypeOf(copy) as object;
    const known =
      classes.get(own) ??
      Object.create(
        own,
        drawnAs(each => elements.get(each)!),
      );
    classes.set(own, known);
    Object.setPrototypeOf(copy, known);
  };
  const add = (node: Node, to: Element): void => {
    if (node instanceof HTMLSlotElement && maybeGetRootNode(node) instanceof ShadowRoot) {
      const shown = node.assignedNodes();
      for (const each of shown.length ? shown : node.childNodes) add(each, to);
      return;
    }
    if (node.nodeType !== Node.ELEMENT_NODE && node.nodeType !== Node.TEXT_NODE) return;
    const isElement = node instanceof Element;
    const { firstElementChild, shadowRoot } = membersOf(node as Element);
    const isWhole = isElement && !firstElementChild && !shadowRoot;
    const copy = root.importNode(node, isWhole);
    to.append(copy);
    if (isElement) fill(node, copy as Element, isWhole);
  };
  const fill = (element: Element, copy: Element, isWhole = false): void => {
    if (copies.size > mostElements) return;
    elements.set(copy, element);
    copies.set(element, copy);
    asDrawn(copy);
    if (isWhole) return;
    const { shadowRoot, childNodes } = membersOf(element);
    for (const child of shadowRoot ? shadowRoot.childNodes : childNodes) add(child, copy);
  };
  fill(document.body, root.body);
  if (copies.size > mostElements) return undefined;
  return { root, toCopy: element => copies.get(element), toElement: copy => elements.get(copy)! };
}

function drawnAs(elementOf: (copy: Element) => Element): PropertyDescriptorMap {
  const boxOf = (copy: Element) => membersOf(elementOf(copy) as HTMLElement);
  const isSeen = (copy: Element) => isDisplayed(elementOf(copy));
  return {
    checkVisibility: {
      value(this: Element, options?: CheckVisibilityOptions) {
        return isLaidOut(elementOf(this), options);
      },
    },
    getBoundingClientRect: {
      value(this: Element) {
        return boxOf(this).getBoundingClientRect();
      },
    },
    offsetWidth: {
      get(this: Element) {
        return isSeen(this) ? boxOf(this).offsetWidth || 1 : 0;
      },
    },
  };
}

/** So far around an element, a component may hold what names it. */
const mostLevels = 4;

/** Whether a web component holds the element, or shows something close to it. */
export function standsInComponents(element: Element): boolean {
  if (maybeGetRootNode(element) instanceof ShadowRoot) return true;
  let part = parentElementOf(element);
  for (let level = 0; part && level < mostLevels; level++, part = parentElementOf(part)) {
    if ([part, ...membersOf(part).children].some(each => membersOf(each).shadowRoot)) return true;
  }
  return false;
}
