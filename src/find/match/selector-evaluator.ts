import type { ElementSelector, FindDescriptor } from '../../model/page/index.ts';
import { queryAll } from '../locate/css-queries.ts';
import { sum } from '../selectors/numbers.ts';
import type { CandidateSet, ElementLocator, FindLog, Matcher, PropertyPreferences } from '../types.ts';
import { elementToSelector } from './element-to-selector.ts';
import { SELECTOR_CONTEXT_NODE_PROPERTY } from './selector-variants.ts';

/** Selectors read from elements; whoever evaluates several times while the page stands still shares one. */
export type SelectorCache = Map<Element, ElementSelector>;

type Target = Pick<FindDescriptor, 'selector'>;

/** Keeps a value that nobody carries from dividing by zero. */
const smallestSum = 0.00000001;
/** Up to here all elements of the target's tag are compared; beyond, a value that finds nobody counts as shared. */
const mostComparedElements = 30;

/** The elements that resemble a target. */
export interface Resemblance {
  candidates: CandidateSet;
  /** What too many elements carry, or what the page cannot be asked for: it tells the target from nobody. */
  sharedValues: ReadonlySet<Matcher>;
}

function logistic(x: number, center = 0, limit = 1, k = 1): number {
  return limit / (1 + Math.exp(-k * (x - center)));
}

/** One row for each element, one column for each matcher that can judge the target: how well they match. */
function getSelectorProfileMatrixByMatchers(
  elements: Iterable<Element>,
  target: Target,
  matchers: readonly Matcher[],
  selectorCache: SelectorCache,
): number[][] {
  const usable = matchersFor(target, matchers);
  return Array.from(elements, element => {
    const selector = selectorCache.get(element) ?? elementToSelector(element, undefined, undefined, false);
    selectorCache.set(element, selector);
    return usable.map(matcher => matcher.matchWeight(target, selector).weight);
  });
}

function matchersFor({ selector }: Target, matchers: readonly Matcher[]): Matcher[] {
  return matchers.filter(matcher => matcher.canMatchBy(selector));
}

/**
 * Tells how reliably a selector will find its element again, from 0.5 (it does not stand out) to 1: the lead of the
 * best of all elements that resemble it over the second best.
 */
export class BaseSelectorEvaluator {
  /** Names the evaluator in the log. */
  protected readonly name: string = 'BaseSelectorEvaluator';

  constructor(
    readonly availableLocators: readonly ElementLocator[],
    readonly availableMatchers: readonly Matcher[],
  ) {}

  evaluateFindability(
    target: Target,
    contextNode: Node,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): number {
    const { candidates, sharedValues } = this.findCandidates(target, logger, contextNode, preferences);
    return this.calculateFindability(candidates, target, contextNode, logger, undefined, sharedValues);
  }

  calculateFindability(
    candidates: CandidateSet,
    target: Target,
    contextNode: Node,
    logger: FindLog,
    selectorCache: SelectorCache = new Map(),
    sharedValues: ReadonlySet<Matcher> = new Set(),
  ): number {
    const inContext = withContextNode(target, contextNode);
    const { availableMatchers } = this;
    const profile = getSelectorProfileMatrixByMatchers(
      candidates,
      inContext,
      availableMatchers,
      selectorCache,
    );
    const columns = profile[0]?.length ?? 0;
    if (columns === 0) {
      const message = 'Invalid selector profile matrix (';
      logger.logTrace(this.name, message, profile, ') for target selector: ', target.selector);
      return logistic(0);
    }
    this.logMismatches(profile, columns, target, logger);
    const isShared = matchersFor(inContext, availableMatchers).map(matcher => sharedValues.has(matcher));
    const [best, runnerUp = 0] = scoreByRarity(profile, isShared).toSorted((a, b) => b - a);
    return logistic(best! - runnerUp);
  }

  private logMismatches(profile: number[][], columns: number, { selector }: Target, logger: FindLog): void {
    const matches = profile.map(sum);
    if (Math.max(...matches) !== columns) {
      const message = 'Max (presumed target element) does not match all matchers for target selector';
      logger.logTrace(this.name, message, selector);
    }
    if (Math.min(...matches) < 1) {
      const message = 'At least one candidate element does not match any matchers for target selector';
      logger.logTrace(this.name, message, selector);
    }
  }

  /** What the selector would reach if it alone carried each of its values. */
  maxPossibleFindability(selector: ElementSelector): number {
    return logistic(this.availableMatchers.filter(matcher => matcher.canMatchBy(selector)).length);
  }

  /** All that share a value with the target, also one that is too common to tell it from others. */
  findAllAlike(target: Target, logger: FindLog, contextNode: Node = document): CandidateSet {
    const { selector } = withContextNode(target, contextNode);
    const usable = this.availableLocators.filter(locator => locator.canLocateBy(selector));
    return new Set(usable.flatMap(locator => [...(locator.locateBase(selector, logger) ?? [])]));
  }

  findCandidates(
    target: Target,
    logger: FindLog,
    contextNode: Node = document,
    preferences?: PropertyPreferences,
  ): Resemblance {
    const { selector } = withContextNode(target, contextNode);
    const candidates = new Set<Element>();
    const sharedValues = new Set<Matcher>();
    for (const locator of this.availableLocators) {
      if (!locator.canLocateBy(selector, preferences)) continue;
      const located = locator.locateNoWait(selector, logger, preferences);
      for (const element of located ?? []) candidates.add(element);
      if (!located && this.availableMatchers.includes(locator.matcher)) sharedValues.add(locator.matcher);
    }
    if (sharedValues.size === 0 || !selector.tag_name) return { candidates, sharedValues };
    const ofTag = queryAll(selector, CSS.escape(selector.tag_name));
    if (ofTag.length > mostComparedElements) return { candidates, sharedValues };
    return { candidates: new Set([...candidates, ...ofTag]), sharedValues: new Set() };
  }
}

function withContextNode({ selector }: Target, contextNode: Node): Target {
  return { selector: { ...selector, [SELECTOR_CONTEXT_NODE_PROPERTY]: contextNode } };
}

/** A value that only one element carries counts whole; one that four share, a quarter for each. */
function scoreByRarity(profile: number[][], isShared: readonly boolean[]): number[] {
  const weights = isShared.map((shared, at) => {
    const carriers = sum(profile.map(row => row[at]!));
    return 1 / (shared ? Math.max(carriers, mostComparedElements) : carriers + smallestSum);
  });
  return profile.map(row => sum(row.map((match, at) => match * weights[at]!)));
}
