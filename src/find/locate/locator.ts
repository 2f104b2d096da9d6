import {
  type ElementSelector,
  getComparator,
  getEffectiveSelectorValue,
  PropertyComparator,
} from '../../model/page/index.ts';
import { BaseMatcher } from '../match/base-matcher.ts';
import type {
  AttributeDetails,
  CandidateSet,
  ElementFilter,
  ElementLocator,
  FindLog,
  LocatorDecorator,
  LocatorWait,
  Matcher,
  PropertyBy,
  PropertyPreferences,
  ResultSetConstraint,
} from '../types.ts';
import type { CandidateTracker } from './candidate-tracker.ts';

/** Intersects what its queries find, filters it, and reports it to the tracker of the find. */
export class Locator implements ElementLocator {
  readonly matcher: Matcher;
  /** Sorted, since locator ids are made of it. A locator that asks for the recorded tag needs one to run. */
  protected readonly propertiesUsed: readonly string[];
  protected locatorType = 'Locator';
  protected elementFilters = new Map<string, ElementFilter>();
  protected resultSetConstraints = new Map<string, ResultSetConstraint>();
  protected wait: LocatorWait | undefined;
  protected tracker: CandidateTracker | undefined;

  /** Queries by selector key. The matcher compares their keys, never the tag. */
  constructor(
    readonly attributeDetails: AttributeDetails,
    protected readonly propertyBys: ReadonlyMap<string, PropertyBy>,
    matcher?: Matcher,
    readonly supportedComparators: readonly PropertyComparator[] = [PropertyComparator.EQUALS],
    needsTag = false,
  ) {
    const keys = [...propertyBys.keys()];
    this.matcher = matcher ?? new BaseMatcher(attributeDetails, keys);
    this.propertiesUsed = (needsTag ? [...keys, 'tag_name'] : keys).sort();
  }

  get hasWaitDecorator(): boolean {
    return this.wait !== undefined;
  }

  canLocateBy(selector: ElementSelector | undefined, preferences?: PropertyPreferences): boolean {
    if (!selector) return false;
    return this.propertiesUsed.every(
      key =>
        Boolean(getEffectiveSelectorValue(key, selector, preferences)) &&
        this.supportsComparator(key, preferences),
    );
  }

  supportsComparator(key: string, preferences?: PropertyPreferences): boolean {
    return this.supportedComparators.includes(getComparator(key, preferences));
  }

  async locate(
    selector: ElementSelector,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): Promise<CandidateSet | undefined> {
    const attempt = () => this.locateNoWait(selector, logger, preferences);
    return this.wait ? this.wait(attempt) : attempt();
  }

  locateNoWait(
    selector: ElementSelector,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): CandidateSet | undefined {
    return this.applyElementConstraints(this.locateBase(selector, logger, preferences));
  }

  locateBase(
    selector: ElementSelector,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): CandidateSet | undefined {
    if (!this.canLocateBy(selector, preferences)) return undefined;
    const queries = [...this.propertyBys.values()];
    const located = intersect(queries.map(query => query(selector, logger, preferences)));
    this.trackCandidates(selector, located);
    return located;
  }

  /** An empty set says that the page has no such element; no set, that nothing usable was located. */
  applyElementConstraints(candidates: CandidateSet | undefined): CandidateSet | undefined {
    if (!candidates) return undefined;
    const constraints = [...this.resultSetConstraints.values()];
    const filters = [...this.elementFilters.values()];
    const enough = constraints[0]?.maxResults ?? Number.POSITIVE_INFINITY;
    let remaining: CandidateSet = filterUpTo(candidates, filters, enough);
    for (const constraint of constraints) remaining = constraint(remaining);
    return remaining.size > 0 ? remaining : undefined;
  }

  getLocatedInDom(
    selector: ElementSelector,
    limitByTag: boolean,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): Element[] {
    if (!this.canLocateBy(selector, preferences)) return [];
    const isOnlyQuery = this.propertyBys.size === 1;
    const queries = [...this.propertyBys].filter(([key]) => isOnlyQuery || limitByTag || key !== 'tag_name');
    const results = queries.map(([, query]) => query(selector, logger, preferences, limitByTag));
    return [...(intersect(results) ?? [])];
  }

  countLocatedInDom(
    selector: ElementSelector,
    limitByTag: boolean,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): number {
    return this.getLocatedInDom(selector, limitByTag, logger, preferences).length;
  }

  /** Stored find summaries name locators by this id, so it never changes. */
  getLocatorId(): string {
    return `${this.locatorType}[${this.propertiesUsed.join(' ')}]`;
  }

  getPropertiesUsed(): readonly string[] {
    return this.propertiesUsed;
  }

  getLocatorAttributeDetails(): AttributeDetails {
    return this.attributeDetails;
  }

  setLocatorType(locatorType: string): this {
    this.locatorType = locatorType;
    return this;
  }

  setTracker(tracker: CandidateTracker): this {
    this.tracker = tracker;
    return this;
  }

  setWait(wait: LocatorWait): this {
    this.wait = wait;
    return this;
  }

  addElementFilter(key: string, filter: ElementFilter): this {
    this.elementFilters.set(key, filter);
    return this;
  }

  removeElementFilter(key: string): this {
    this.elementFilters.delete(key);
    return this;
  }

  clearElementFilter(): this {
    this.elementFilters.clear();
    return this;
  }

  addResultSetConstraint(key: string, constraint: ResultSetConstraint): this {
    this.resultSetConstraints.set(key, constraint);
    return this;
  }

  removeResultSetConstraint(key: string): this {
    this.resultSetConstraints.delete(key);
    return this;
  }

  clearResultSetConstraint(): this {
    this.resultSetConstraints.clear();
    return this;
  }

  /** Changes the locator itself, unless a copy is asked for. */
  decorate(decorators: readonly LocatorDecorator[], copy = false): ElementLocator {
    const start: ElementLocator = copy ? this.copy() : this;
    return decorators.reduce((locator, decorator) => decorator(locator), start);
  }

  /** Filters, constraints and waits of the copy can change without reaching the original. */
  copy(): this {
    return Object.assign(Object.create(Object.getPrototypeOf(this)), this, {
      elementFilters: new Map(this.elementFilters),
      resultSetConstraints: new Map(this.resultSetConstraints),
    });
  }

  trackCandidates(selector: ElementSelector, located: CandidateSet | undefined): void {
    if (!located) return;
    this.tracker?.trackCandidatesLocatedBy(located, selector, this.getLocatorId(), this.getPropertiesUsed());
  }
}

/** Queries without a verdict are skipped; the last one sets the order. */
function intersect(results: (Element[] | undefined)[]): CandidateSet | undefined {
  let common: CandidateSet | undefined;
  for (const elements of results) {
    if (!elements) continue;
    const known = common;
    common = new Set(known ? elements.filter(element => known.has(element)) : elements);
  }
  return common;
}

/** A result beyond its limit is thrown away whole, so one element too many is enough to know. */
function filterUpTo(candidates: CandidateSet, filters: ElementFilter[], enough: number): CandidateSet {
  const accepted = new Set<Element>();
  for (const element of candidates) {
    if (accepted.size > enough) break;
    if (filters.every(accepts => accepts(element))) accepted.add(element);
  }
  return accepted;
}
