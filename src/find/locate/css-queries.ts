import { membersOf } from '../../model/page/dom/index.ts';
import {
  type ElementSelector,
  getComparator,
  getEffectiveSelectorValue,
  PropertyComparator,
} from '../../model/page/index.ts';
import { getSelectorContextNode, SELECTOR_CONTEXT_NODE_PROPERTY } from '../match/selector-variants.ts';
import type { PropertyBy } from '../types.ts';

const PROPERTY_COMPARATOR_TO_CSS_COMPARATOR: Record<PropertyComparator, string> = {
  [PropertyComparator.EQUALS]: '=',
  [PropertyComparator.CONTAINS]: '*=',
};

/** For example `[name='email']`. Recorded values may hold quotes and anything else. */
export function createCssForAttribute(name: string, value: string, comparator: PropertyComparator): string {
  const operator = PROPERTY_COMPARATOR_TO_CSS_COMPARATOR[comparator];
  return `[${CSS.escape(name)}${operator}'${CSS.escape(value)}']`;
}

/** The recorded tag, or any. */
export function createCssForTag(selector: ElementSelector, limitByTag: boolean): string {
  return limitByTag && selector.tag_name ? CSS.escape(selector.tag_name) : '*';
}

/** Every match beneath the selector's context node, in document order. */
export function queryAll(selector: ElementSelector, css: string): NodeListOf<Element> {
  return membersOf(getSelectorContextNode(selector) as ParentNode).querySelectorAll(css);
}

/** No query gives no verdict. */
export function cssBy(selector: ElementSelector, css: string | undefined): Element[] | undefined {
  return css ? [...queryAll(selector, css)] : undefined;
}

/** The commonest query of all uses the document's own look-up, which does not ask for the tag. */
export const idBy: PropertyBy = (selector, _logger, preferences, limitByTag = true) => {
  const id = getEffectiveSelectorValue('id', selector, preferences);
  if (!id) return undefined;
  const comparator = getComparator('id', preferences);
  if (comparator === PropertyComparator.EQUALS && !selector[SELECTOR_CONTEXT_NODE_PROPERTY]) {
    const element = document.getElementById(id);
    return element ? [element] : undefined;
  }
  return cssBy(selector, createCssForTag(selector, limitByTag) + createCssForAttribute('id', id, comparator));
};
