import {
  getInputLabelFromElement,
  getSlotTextFromElement,
  getTextFromElement,
  membersOf,
  parentElementOf,
} from '../../model/page/dom/index.ts';
import { getComparator, getEffectiveSelectorValue, PropertyComparator } from '../../model/page/index.ts';
import { INPUT_LABEL_ATTRIBUTE_DETAILS } from '../match/attribute-details.ts';
import { NormalizedTextMatcher } from '../match/matchers.ts';
import { getNextSiblings } from '../selectors/page-queries.ts';
import type { PropertyBy } from '../types.ts';
import { ANY_COMPARATOR } from './attribute-locators.ts';
import { queryAll } from './css-queries.ts';
import { Locator } from './locator.ts';
import { isCurrentContextInShadowRoot, maybeGetShadowRootAsDocumentFragment } from './shadow-dom.ts';
import { searchShadowTrees } from './text-locators.ts';
import { createTextTest, searchText } from './text-search.ts';

const source = 'InputByLabelLocator';

/** They have labels, too. One around them also holds what is written or offered in them, so it is read as when recording. */
const otherFields = ['textarea', 'select', 'button'];

const readLabel = (label: Element) => getTextFromElement(label) || getSlotTextFromElement(label);

/** Finds fields by the text of their label, however the page ties the two together. */
export class InputByLabelLocator extends Locator {
  constructor() {
    const details = INPUT_LABEL_ATTRIBUTE_DETAILS;
    const matcher = new NormalizedTextMatcher(details, 'label');
    super(details, new Map([['label', InputByLabelLocator.by]]), matcher, ANY_COMPARATOR, true);
    this.setLocatorType(source);
  }

  static readonly by: PropertyBy = (selector, logger, preferences) => {
    const text = getEffectiveSelectorValue('label', selector, preferences);
    if (!text) return [];
    const comparator = getComparator('label', preferences);
    const isAskedFor = preferences?.label?.intended;
    const tagName =
      otherFields.find(tag => tag === selector.tag_name?.toLowerCase()) ?? (isAskedFor && 'input');
    if (isCurrentContextInShadowRoot(selector)) {
      const search = tagName
        ? { tagName, extractText: getInputLabelFromElement }
        : { tagName: 'label', extractText: readLabel, toLocated: getInputsForLabelInShadowDom };
      return searchShadowTrees(selector, logger, { source, text, comparator, ...search });
    }
    if (tagName) {
      const isWanted = createTextTest(text, comparator);
      return [...queryAll(selector, tagName)].filter(field => isWanted(getInputLabelFromElement(field)));
    }
    const isContained = comparator === PropertyComparator.CONTAINS;
    const { found: labels } = searchText(membersOf(document).querySelectorAll('label'), text, isContained);
    if (labels.length === 0) return undefined;
    return findInputs(labels as HTMLLabelElement[], [...queryAll(selector, 'input')]);
  };
}

/**
 * The inputs inside the labels; else those that the labels name; else the first input that has a label among its
 * earlier siblings, or among those of its parent.
 */
function findInputs(labels: HTMLLabelElement[], inputs: Element[]): Element[] | undefined {
  const matching = new Set<Element>(labels);
  const inside = inputs.filter(input => hasAncestorAmong(input, matching));
  if (inside.length > 0) return inside;

  const ids = new Set(labels.map(label => label.htmlFor));
  const named = inputs.filter(input => input.id && ids.has(input.id));
  if (named.length > 0) return named;

  const hasLabelBefore = createTestForEarlierSibling(labels);
  const next = inputs.find(hasLabelBefore) ?? inputs.find(input => hasLabelBefore(parentElementOf(input)));
  return next && [next];
}

function hasAncestorAmong(element: Element, elements: ReadonlySet<Element>): boolean {
  for (let parent = parentElementOf(element); parent; parent = parentElementOf(parent)) {
    if (elements.has(parent)) return true;
  }
  return false;
}

/** Tells whether an earlier sibling is or holds one of the elements, which come in document order. */
function createTestForEarlierSibling(elements: readonly Element[]): (element: Element | null) => boolean {
  const firstHolders = new Map<Element, Element>();
  for (const element of elements) {
    let holder = element;
    for (
      let parent = parentElementOf(holder);
      parent && !firstHolders.has(parent);
      parent = parentElementOf(holder)
    ) {
      firstHolders.set(parent, holder);
      holder = parent;
    }
  }
  return element => {
    const parent = element && parentElementOf(element);
    const holder = parent && firstHolders.get(parent);
    return Boolean(
      holder && membersOf(holder).compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING,
    );
  };
}

/** The inputs inside the label; else the element it names; else the nearest inputs that follow it. */
function getInputsForLabelInShadowDom(label: Element): Element[] {
  const inside = [...label.querySelectorAll('input')];
  if (inside.length > 0) return inside;
  const id = label.getAttribute('for');
  const named = id && maybeGetShadowRootAsDocumentFragment(label)?.getElementById(id);
  if (named) return [named];
  for (let start: Element | null = label; start; start = parentElementOf(start)) {
    for (const sibling of getNextSiblings(start)) {
      if (sibling.matches('input')) return [sibling];
      const inputs = [...sibling.querySelectorAll('input')];
      if (inputs.length > 0) return inputs;
    }
  }
  return [];
}
