import { getAppState } from '../../model/page/dom/index.ts';
import {
  type AppStateAttribute,
  type ElementSelector,
  getComparatorForAttribute,
  getEffectiveValue,
} from '../../model/page/index.ts';
import type { ElementLocator, PropertyPreferences } from '../types.ts';
import type { Logger } from './logger.ts';

/**
 * The page as the digests of one find see it. It stands still while they are written, and an unchanged element has its
 * recorded values, so much is asked for more than once and read only once.
 */
export class PageReading {
  private readonly counts = new Map<string, number | undefined>();
  private capturedAppState: AppStateAttribute[] | undefined;

  constructor(private readonly logger: Logger) {}

  get appState(): AppStateAttribute[] {
    this.capturedAppState ??= getAppState();
    return this.capturedAppState;
  }

  /**
   * How many elements carry the value that the locator looks for. Absent where the page refuses the query: not every
   * attribute has a name that one can ask for.
   */
  count(
    locator: ElementLocator,
    selector: ElementSelector,
    limitByTag: boolean,
    preferences?: PropertyPreferences,
  ): number | undefined {
    const details = locator.getLocatorAttributeDetails();
    const key = JSON.stringify([
      details.attributeCanonicalId,
      getEffectiveValue(details, selector, preferences),
      getComparatorForAttribute(details, preferences),
      selector.tag_name,
      limitByTag,
    ]);
    if (!this.counts.has(key)) {
      let count: number | undefined;
      try {
        count = locator.countLocatedInDom(selector, limitByTag, this.logger, preferences);
      } catch {
        // A count that can't be had is left out of the report.
      }
      this.counts.set(key, count);
    }
    return this.counts.get(key);
  }
}
