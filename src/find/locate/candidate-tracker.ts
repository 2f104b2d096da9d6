/*
 * Keeps the memory of a find: which elements were seen, how they looked first and last, when they
 * changed, and which locator reported them. A poll passes its elements to `getAndTrackCandidates`,
 * which reads each into a selector, compares it with the previous reading and returns unscored
 * candidates. Locators report separately through `trackCandidatesLocatedBy`, and the remaining
 * getters only read what these two have stored. XPaths are cached for the length of a batch, so
 * whoever starts a new reading has to clear them first.
 */
import { createXPathFromElement, membersOf } from '../../model/page/dom/index.ts';
import {
  areSelectorsEqual,
  computeRelativeXpath,
  type ElementSelector,
  type FindDescriptor,
  uuidV4,
} from '../../model/page/index.ts';
import { elementToSelector } from '../match/element-to-selector.ts';
import {
  getSelectorContextNode,
  isElementNode,
  SELECTOR_CONTEXT_NODE_PROPERTY,
} from '../match/selector-variants.ts';
import { getNowInMillis } from '../selectors/clock.ts';
import { TwoKeyMap } from '../selectors/two-key-map.ts';
import type { CandidateSet, FindStrategy, ScoredCandidate } from '../types.ts';

/** What the find has seen of one element. Times in milliseconds since the epoch. */
interface TrackedCandidate {
  /**
   * Made once at the first reading and kept from then on, so it outlives any change of the
   * attributes.
   */
  id: string;
  firstSelector: ElementSelector;
  currentSelector: ElementSelector;
  /**
   * Starts as the time of the first reading and moves only when a reading differs from the one
   * before it.
   */
  lastChangedTime: number;
  /**
   * This and the next are set by batches alone; an element known only through
   * `generateAndTrackSelector` has neither.
   */
  firstLocatedTime?: number;
  lastLocatedTime?: number;
}

interface Located {
  candidates: ReadonlySet<Element>;
  propertiesUsed: readonly string[];
}

/**
 * Remembers for a whole find which elements its polls came across. An element is the same candidate as long as it
 * is the same page node, however its attributes change.
 */
export class CandidateTracker {
  private readonly candidates = new Map<Element, TrackedCandidate>();
  /**
   * Every element in here also has an entry in `candidates`, since `trackSelector` writes both;
   * `getAllConnectedCandidates` relies on that.
   */
  private readonly candidatesByUuid = new Map<string, Set<Element>>();
  /** By selector uuid and context node: what each locator found last. */
  private readonly locatorCandidates = new TwoKeyMap<string, Node, Map<string, Located>>();
  /** Holds for one batch only: while a page loads, new siblings change the XPaths of known elements. */
  private readonly xpaths = new Map<Element, string>();

  /**
   * The copy can go on tracking without touching this tracker: records, sets and inner maps are
   * made anew. The `Located` entries are shared, which does no harm because they are replaced and
   * never altered. Cached XPaths stay behind, as they hold for one batch only.
   */
  copy(): CandidateTracker {
    const copy = new CandidateTracker();
    for (const [element, tracked] of this.candidates) copy.candidates.set(element, { ...tracked });
    for (const [uuid, elements] of this.candidatesByUuid) copy.candidatesByUuid.set(uuid, new Set(elements));
    for (const [uuid, contextNode, located] of this.locatorCandidates) {
      copy.locatorCandidates.set(uuid, contextNode, new Map(located));
    }
    return copy;
  }

  getAndTrackCandidates(
    located: Iterable<Element>,
    descriptor: FindDescriptor,
    findStrategy: FindStrategy,
  ): ScoredCandidate[] {
    // One time for the whole batch, so that elements of the same poll do not differ in when they
    // were seen.
    const now = getNowInMillis();
    this.xpaths.clear();
    return Array.from(located, candidate => {
      const attributes = this.trackSelector(candidate, descriptor.selector, now);
      // `trackSelector` has just made or updated the entry, so it is there.
      const tracked = this.candidates.get(candidate)!;
      // Only the first batch sets this; the line below is renewed by each.
      tracked.firstLocatedTime ??= now;
      tracked.lastLocatedTime = now;
      return {
        candidate,
        score: 0,
        xpath: attributes.xpath || this.getXPathWithCache(candidate),
        attributes,
        selectorVariantId: descriptor.selectorVariantId ?? descriptor.selector.uuid ?? '',
        findStrategy,
      };
    });
  }

  /** Reads the element anew, outside of a batch. */
  generateAndTrackSelector(element: Element, selector: ElementSelector, time?: number): ElementSelector {
    this.xpaths.clear();
    return this.trackSelector(element, selector, time ?? getNowInMillis());
  }

  /**
   * Reads the element, notes a change and files the element under the selector's uuid. It relies
   * on its callers to have emptied the XPath cache.
   */
  private trackSelector(element: Element, selector: ElementSelector, time: number): ElementSelector {
    const current = this.generateSelector(element, selector);
    const tracked = this.candidates.get(element);
    if (!tracked) {
      const id = uuidV4();
      this.candidates.set(element, {
        id,
        firstSelector: current,
        currentSelector: current,
        lastChangedTime: time,
      });
    } else {
      // The comparison has to come before the overwriting below. It looks at the previous reading,
      // not the first, so going back to an old text counts as a change too.
      if (!areSelectorsEqual(tracked.currentSelector, current)) tracked.lastChangedTime = time;
      tracked.currentSelector = current;
    }
    const uuid = selector.uuid ?? '';
    const evaluated = this.candidatesByUuid.get(uuid);
    if (evaluated) evaluated.add(element);
    else this.candidatesByUuid.set(uuid, new Set([element]));
    return current;
  }

  /**
   * Only reads and stores no candidate, but it takes XPaths from the cache as it stands, without
   * clearing it.
   */
  generateSelector(element: Element, selector?: ElementSelector): ElementSelector {
    const xpath = this.getXPathWithCache(element);
    const generated = elementToSelector(element, xpath, selector?.uuid, false);
    const contextNode = selector?.[SELECTOR_CONTEXT_NODE_PROPERTY];
    // The document as context node is no element and leaves the selector without a relative path,
    // as does a context for which none can be computed.
    if (isElementNode(contextNode)) {
      const relativeXpath = computeRelativeXpath(xpath, this.getXPathWithCache(contextNode));
      if (relativeXpath) generated.relative_xpath = relativeXpath;
    }
    return generated;
  }

  getXPathWithCache(element: Element): string {
    let xpath = this.xpaths.get(element);
    if (xpath === undefined) {
      // First tries to derive the path from the neighbour before; only without one is it worked
      // out from the element itself.
      xpath = this.continueXPath(element) ?? createXPathFromElement(element);
      this.xpaths.set(element, xpath);
    }
    return xpath;
  }

  /** The next row of a long list: nobody has to count from the first one again. */
  private continueXPath(element: Element): string | undefined {
    // Asked through `membersOf`, because a form with a field of this name would answer with the
    // field.
    const before = membersOf(element).previousElementSibling;
    // XPath counts among siblings of the same name, so only such a neighbour can be continued
    // from, and only if its own path was read in this batch.
    const path = before?.nodeName === element.nodeName ? this.xpaths.get(before) : undefined;
    const [last, position] = path?.match(/\[(\d+)\]$/) ?? [];
    // From `/ul[1]/li[9]` the match gives `[9]` and `9`; cutting off three characters and adding
    // `[10]` makes `/ul[1]/li[10]`. Without a match `last` is undefined, and so is the result.
    return last && `${path!.slice(0, -last.length)}[${Number(position) + 1}]`;
  }

  /** Replaces what the same locator reported for the selector and its context node before. */
  trackCandidatesLocatedBy(
    located: CandidateSet,
    selector: ElementSelector,
    locatorId: string,
    propertiesUsed: readonly string[],
  ): void {
    const uuid = selector.uuid ?? '';
    const contextNode = getSelectorContextNode(selector);
    // The inner map is taken up again if there is one, so that the reports of other locators stay.
    const byLocator = this.locatorCandidates.get(uuid, contextNode) ?? new Map<string, Located>();
    byLocator.set(locatorId, { candidates: located, propertiesUsed });
    this.locatorCandidates.set(uuid, contextNode, byLocator);
  }

  getCandidateWasLocatedBy(
    element: Element,
    selectorUuid: string,
    locatorId: string,
    contextNode: Node = document,
  ): boolean {
    // No report for this selector, context node or locator counts as not located.
    const located = this.locatorCandidates.get(selectorUuid, contextNode)?.get(locatorId);
    return located?.candidates.has(element) ?? false;
  }

  /** The properties with which the element was located, each once. */
  getCandidateLocatedBy(element: Element, selectorUuid: string, contextNode: Node = document): string[] {
    const located = [...(this.locatorCandidates.get(selectorUuid, contextNode)?.values() ?? [])];
    const holding = located.filter(({ candidates }) => candidates.has(element));
    // If two locators that hold the element used `id` and `id, name`, the answer is `id, name`.
    return [...new Set(holding.flatMap(({ propertiesUsed }) => propertiesUsed))];
  }

  /** By locator id. */
  getLocatorsCandidateCount(selectorUuid: string, contextNode: Node = document): Record<string, number> {
    // A locator that reported an empty set appears with 0, one that never reported does not appear
    // at all.
    const located = this.locatorCandidates.get(selectorUuid, contextNode) ?? [];
    return Object.fromEntries(Array.from(located, ([id, { candidates }]) => [id, candidates.size]));
  }

  /** The elements evaluated for the selector that are still in the page. */
  getAllConnectedCandidates(selectorUuid: string): { selector: ElementSelector; candidateId: string }[] {
    const connected = [...(this.candidatesByUuid.get(selectorUuid) ?? [])].filter(
      element => membersOf(element).isConnected,
    );
    return connected.map(element => {
      // The selector is the one from the last reading; the element is not read again here.
      const { id, currentSelector } = this.candidates.get(element)!;
      return { selector: currentSelector, candidateId: id };
    });
  }

  /**
   * Like the getters below, undefined for an element that was never tracked.
   */
  getFirstSelector(element: Element): ElementSelector | undefined {
    return this.candidates.get(element)?.firstSelector;
  }

  getFirstLocatedTime(element: Element): number | undefined {
    return this.candidates.get(element)?.firstLocatedTime;
  }

  getLastLocatedTime(element: Element): number | undefined {
    return this.candidates.get(element)?.lastLocatedTime;
  }

  getLastChangedTime(element: Element): number | undefined {
    return this.candidates.get(element)?.lastChangedTime;
  }

  getCandidateId(element: Element): string | undefined {
    return this.candidates.get(element)?.id;
  }
}
