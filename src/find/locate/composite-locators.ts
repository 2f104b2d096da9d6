/*
 * Combines several locators into one that can be used like a single one. The shared base class
 * forwards settings to the members and picks those that can work with a given selector. One
 * subclass merges what all members find, the other is content with the first member that succeeds.
 * Both answer in three ways: at once through `locateNoWait`, without this class applying element
 * constraints through `locateBase`, and as a promise through `locate`. Undefined means that there
 * is no verdict, which differs from an empty set.
 */
import type { ElementSelector } from '../../model/page/index.ts';
import type {
  CandidateSet,
  ElementFilter,
  ElementLocator,
  FindLog,
  PropertyPreferences,
  ResultSetConstraint,
} from '../types.ts';
import type { CandidateTracker } from './candidate-tracker.ts';
import { Locator } from './locator.ts';

/** Locators that act as one. What is set on it reaches the members; only the members' results are limited. */
class AggregateLocator extends Locator {
  /**
   * Kept in the order of their ids, which is also the order in which `FastLocator` tries them.
   */
  protected locators: readonly ElementLocator[];

  /** Without copies, the members are shared with whoever made them. */
  constructor(locators: readonly ElementLocator[], copy = true) {
    // The aggregate has no queries of its own, hence the empty map; all searching is done by the
    // members.
    super({ attributeCanonicalId: 'AggregateLocator' }, new Map());
    this.locators = sortById(copy ? locators.map(locator => locator.copy()) : locators);
    this.setLocatorType('Aggregate');
  }

  /**
   * Names the members in sorted order, as in `Race(a, b)`, so the same members give the same id in
   * whatever order they were passed.
   */
  override getLocatorId(): string {
    return `${this.locatorType}(${this.locators.map(locator => locator.getLocatorId()).join(', ')})`;
  }

  /**
   * Properties belong to the members, and one answer for all of them would mislead; whoever needs
   * them has to ask the members.
   */
  override getPropertiesUsed(): never {
    throw new Error('This locator does not use properties directly');
  }

  /**
   * One member that can work with the selector is enough; the others are left out by
   * `usableLocators`.
   */
  override canLocateBy(selector: ElementSelector | undefined, preferences?: PropertyPreferences): boolean {
    return this.locators.some(locator => locator.canLocateBy(selector, preferences));
  }

  override setTracker(tracker: CandidateTracker): this {
    for (const locator of this.locators) locator.setTracker(tracker);
    return super.setTracker(tracker);
  }

  /**
   * Members and aggregate both hold the filter, so removing or clearing it has to reach both as
   * well.
   */
  override addElementFilter(key: string, filter: ElementFilter): this {
    for (const locator of this.locators) locator.addElementFilter(key, filter);
    return super.addElementFilter(key, filter);
  }

  override removeElementFilter(key: string): this {
    for (const locator of this.locators) locator.removeElementFilter(key);
    return super.removeElementFilter(key);
  }

  override clearElementFilter(): this {
    for (const locator of this.locators) locator.clearElementFilter();
    return super.clearElementFilter();
  }

  override addResultSetConstraint(key: string, constraint: ResultSetConstraint): this {
    for (const locator of this.locators) locator.addResultSetConstraint(key, constraint);
    return this;
  }

  override removeResultSetConstraint(key: string): this {
    for (const locator of this.locators) locator.removeResultSetConstraint(key);
    return this;
  }

  override clearResultSetConstraint(): this {
    for (const locator of this.locators) locator.clearResultSetConstraint();
    return this;
  }

  /**
   * Members are copied along, so that a filter or tracker set on the copy does not reach the
   * members of this one.
   */
  override copy(): this {
    const copy = super.copy();
    copy.locators = this.locators.map(locator => locator.copy());
    return copy;
  }

  protected usableLocators(selector: ElementSelector, preferences?: PropertyPreferences): ElementLocator[] {
    return this.locators.filter(locator => locator.canLocateBy(selector, preferences));
  }

  /** Elements in the order in which they first appear; nothing when no member gave a verdict. */
  static unionCandidateSets(sets: readonly (CandidateSet | undefined)[]): CandidateSet | undefined {
    // Sets {a, b} and {b, c} give a, b, c. An empty set beside an undefined one gives an empty
    // set; undefined alone gives undefined.
    const present = sets.filter(set => set !== undefined);
    return present.length > 0 ? new Set(present.flatMap(set => [...set])) : undefined;
  }
}

/** Alphabetical, without regard to case. */
function sortById(locators: readonly ElementLocator[]): ElementLocator[] {
  // Each id is built once up front instead of at every comparison, since the id of a nested
  // aggregate is put together from all its members.
  const ids = new Map(locators.map(locator => [locator, locator.getLocatorId().toLowerCase()]));
  // `toSorted` makes a new array, so the list of the caller keeps its order even when the members
  // are shared.
  return locators.toSorted((a, b) => (ids.get(a)! < ids.get(b)! ? -1 : 1));
}

/** Asks all its members and yields all that they find. */
export class CompleteLocator extends AggregateLocator {
  constructor(locators: readonly ElementLocator[], copy = true) {
    super(locators, copy);
    this.setLocatorType('Complete');
  }

  override locateNoWait(
    selector: ElementSelector,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): CandidateSet | undefined {
    const located = this.usableLocators(selector, preferences).map(locator =>
      locator.locateNoWait(selector, logger, preferences),
    );
    // The constraints of the aggregate are applied to the union, on top of what each member did by
    // itself.
    return this.applyElementConstraints(AggregateLocator.unionCandidateSets(located));
  }

  override locateBase(
    selector: ElementSelector,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): CandidateSet | undefined {
    const located = this.usableLocators(selector, preferences).map(locator =>
      locator.locateBase(selector, logger, preferences),
    );
    // Empty sets are dropped first, so if all members find nothing the answer is undefined and not
    // an empty set.
    return AggregateLocator.unionCandidateSets(located.filter(set => set?.size));
  }

  /** Without a wait of its own, each member waits as its decorators say; a member that fails found nothing. */
  override async locate(
    selector: ElementSelector,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): Promise<CandidateSet | undefined> {
    // With a wait set on the aggregate itself, the base class takes over and the members' own
    // `locate` is not called from here.
    if (this.hasWaitDecorator) return super.locate(selector, logger, preferences);
    // Waits for the slowest member. The results come in the order of the members, not of their
    // finishing, which keeps the order of the union stable.
    const located = await Promise.allSettled(
      this.usableLocators(selector, preferences).map(locator =>
        locator.locate(selector, logger, preferences),
      ),
    );
    return AggregateLocator.unionCandidateSets(
      located.map(result => (result.status === 'fulfilled' ? result.value : undefined)),
    );
  }
}

/** Yields what the first successful member finds. */
export class FastLocator extends AggregateLocator {
  constructor(locators: readonly ElementLocator[], copy = true) {
    super(locators, copy);
    this.setLocatorType('Race');
  }

  override locateNoWait(
    selector: ElementSelector,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): CandidateSet | undefined {
    // One after the other in the order of ids; once a member has given a set, the later ones are
    // not asked.
    for (const locator of this.usableLocators(selector, preferences)) {
      const located = this.applyElementConstraints(locator.locateNoWait(selector, logger, preferences));
      if (located) return located;
    }
    return undefined;
  }

  override locateBase(
    selector: ElementSelector,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): CandidateSet | undefined {
    for (const locator of this.usableLocators(selector, preferences)) {
      const located = locator.locateBase(selector, logger, preferences);
      // An empty set is passed over here, so the next member gets its turn.
      if (located?.size) return located;
    }
    return undefined;
  }

  /** Members that are still waiting when the race is decided are not stopped; nobody reads their results. */
  override async locate(
    selector: ElementSelector,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): Promise<CandidateSet | undefined> {
    if (this.hasWaitDecorator) return super.locate(selector, logger, preferences);
    // All members start at once, so here the quickest wins and not the first by id.
    const running = this.usableLocators(selector, preferences).map(async locator => {
      const located = await locator.locate(selector, logger, preferences);
      // `Promise.any` takes the first promise that is fulfilled. Finding nothing must therefore be
      // a rejection, or a quick member without a result would win the race.
      if (!located?.size) throw new Error('Located nothing');
      return located;
    });
    // Rejects only when every member has failed or there was none to ask; both become undefined.
    return Promise.any(running).catch(() => undefined);
  }
}
