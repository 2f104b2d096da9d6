import {
  getSlotTextFromElement,
  getTextFromElement,
  membersOf,
  removeParentElements,
  renderedText,
} from '../../model/page/dom/index.ts';
import {
  type ElementSelector,
  getComparator,
  getEffectiveSelectorValue,
  PropertyComparator,
} from '../../model/page/index.ts';
import { SELECTOR_TEXT_ATTRIBUTE_DETAILS, SLOT_TEXT_ATTRIBUTE_DETAILS } from '../match/attribute-details.ts';
import { NormalizedTextMatcher } from '../match/matchers.ts';
import { getSelectorContextNode, SELECTOR_CONTEXT_NODE_PROPERTY } from '../match/selector-variants.ts';
import type { FindLog, PropertyBy, PropertyPreferences } from '../types.ts';
import { ANY_COMPARATOR, byWrapper } from './attribute-locators.ts';
import { Locator } from './locator.ts';
import { withoutDomErrors } from './query-errors.ts';
import {
  getAllElementsByTextAcrossShadowDoms,
  isBeneath,
  isCurrentContextInShadowRoot,
} from './shadow-dom.ts';
import { countOccurrences, getElementsToSearch, searchShownText, searchText } from './text-search.ts';

/** An element with this many matching elements of the same tag inside is only a container of them. */
const tooManyMatchesInside = 5;

/** Finds elements by the text they show. One instance may serve short texts only, another long ones. */
export class TextAndTagTypeLocator extends Locator {
  private readonly minimumLength: number;
  private readonly maximumLength: number;

  constructor(limitByTag = true, minimumLength?: number, maximumLength?: number) {
    const details = SELECTOR_TEXT_ATTRIBUTE_DETAILS;
    super(
      details,
      new Map([['text', byWrapper(TextAndTagTypeLocator.by, limitByTag)]]),
      new NormalizedTextMatcher(details, 'text', minimumLength, maximumLength),
      ANY_COMPARATOR,
      limitByTag,
    );
    this.minimumLength = Math.max(minimumLength ?? 1, 1);
    this.maximumLength = maximumLength || Number.MAX_SAFE_INTEGER;
    this.setLocatorType('TextAndTagTypeLocator');
  }

  override canLocateBy(selector: ElementSelector | undefined, preferences?: PropertyPreferences): boolean {
    if (!super.canLocateBy(selector, preferences)) return false;
    const { length } = getEffectiveSelectorValue('text', selector!, preferences) ?? '';
    return length >= this.minimumLength && length <= this.maximumLength;
  }

  override getLocatorId(): string {
    return super.getLocatorId() + this.getTextLengthSuffix();
  }

  getTextLengthSuffix(): string {
    const maximum = this.maximumLength === Number.MAX_SAFE_INTEGER ? 'inf' : this.maximumLength;
    return `{${this.minimumLength}-${maximum}}`;
  }

  /**
   * A text counts once, for the innermost element that shows it. Looking at every element takes long, and is spared
   * where the page holds the text no more often than elements of the recorded tag show it.
   */
  override countLocatedInDom(
    selector: ElementSelector,
    limitByTag: boolean,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): number {
    if (!limitByTag && !selector[SELECTOR_CONTEXT_NODE_PROPERTY]) {
      const ofTag = this.countLocatedInDom(selector, true, logger, preferences);
      const text = getEffectiveSelectorValue('text', selector, preferences) ?? '';
      if (ofTag > 0 && ofTag === countOccurrences(text)) return ofTag;
    }
    return removeParentElements(this.getLocatedInDom(selector, limitByTag, logger, preferences)).length;
  }

  static readonly by: PropertyBy = (selector, logger, preferences, limitByTag = true) => {
    const text = getEffectiveSelectorValue('text', selector, preferences);
    if (!text) return [];
    const comparator = getComparator('text', preferences);
    const isContained = comparator === PropertyComparator.CONTAINS;
    if (isCurrentContextInShadowRoot(selector)) {
      return searchShadowTrees(selector, logger, {
        source: 'TextAndTagTypeLocator',
        text,
        comparator,
        extractText: isContained ? renderedText : getTextFromElement,
        tagName: limitByTag ? selector.tag_name : undefined,
      });
    }
    const contextNode = getSelectorContextNode(selector) as Document | Element;
    const elements = getElementsToSearch(contextNode, selector, limitByTag);
    const { found, foundWithoutSpaces } = searchText(elements, text, isContained);
    if (found.length > 0) return withoutContainers(found);
    const isAskedFor = foundWithoutSpaces.length === 0 && !isContained && preferences?.text?.intended;
    return withoutContainers(isAskedFor ? searchShownText(elements, text) : foundWithoutSpaces);
  };
}

/** The elements come in document order, so what an element holds follows it. */
function withoutContainers(elements: Element[]): Element[] {
  return elements.filter(
    (element, at) => !membersOf(element).contains(elements[at + tooManyMatchesInside] ?? document),
  );
}

/** Finds the components that show a text in their slot. Only inside shadow trees. */
export class SlotTextAndTagTypeLocator extends Locator {
  constructor(limitByTag = true) {
    const by = byWrapper(SlotTextAndTagTypeLocator.by, limitByTag);
    super(SLOT_TEXT_ATTRIBUTE_DETAILS, new Map([['slot_text', by]]), undefined, ANY_COMPARATOR, limitByTag);
    this.setLocatorType('SlotTextAndTagTypeLocator');
  }

  static readonly by: PropertyBy = (selector, logger, preferences, limitByTag = true) => {
    const text = getEffectiveSelectorValue('slot_text', selector, preferences);
    if (!text || !isCurrentContextInShadowRoot(selector)) return [];
    return searchShadowTrees(selector, logger, {
      source: 'SlotTextAndTagTypeLocator',
      text,
      comparator: getComparator('slot_text', preferences),
      extractText: getSlotTextFromElement,
      tagName: limitByTag ? selector.tag_name : undefined,
    });
  };
}

interface ShadowTreeSearch {
  /** Names the locator in the log. */
  source: string;
  text: string;
  comparator: PropertyComparator;
  extractText: (element: Element) => string | undefined;
  tagName?: string | undefined;
  /** What an element that shows the text leads to; itself, when not given. */
  toLocated?: (element: Element) => Element[];
}

/** Goes through the shadow trees of the page; only what lies beneath the selector's context node is located. */
export function searchShadowTrees(
  selector: ElementSelector,
  logger: FindLog,
  { source, text, comparator, extractText, tagName, toLocated = element => [element] }: ShadowTreeSearch,
): Element[] | undefined {
  const contextNode = getSelectorContextNode(selector);
  return withoutDomErrors(source, 'by shadow DOM querying', logger, () => {
    const showing = getAllElementsByTextAcrossShadowDoms(contextNode, text, extractText, tagName, comparator);
    const located = new Set([...new Set(showing)].flatMap(toLocated));
    return [...located].filter(element => isBeneath(element, contextNode));
  });
}
