import { type FindDescriptor, getEffectiveSelectorValue } from '../../model/page/index.ts';
import type { ElementLocator, LocatorDecorator, WeightedConfiguration, WeightedLocator } from '../types.ts';

/** The locators and matchers of a weight table. Its owner keeps them for all its finds. */
export class WeightTable {
  private readonly built = new Map<WeightedLocator, ElementLocator>();

  constructor(
    private readonly rows: readonly WeightedLocator[],
    private readonly decorators?: LocatorDecorator[],
    private readonly limitByTag = true,
  ) {}

  /** Only of values that the descriptor has. The others, which are most, are not even built. */
  configure({ selector, configuration: wishes }: FindDescriptor): WeightedConfiguration {
    const configuration: WeightedConfiguration = { locators: [], matchers: [], matcherWeights: {} };
    for (const row of this.rows) {
      const { selectorKey, canOnlyMatch, weight } = row;
      const hasValue =
        !selectorKey || getEffectiveSelectorValue(selectorKey, selector, wishes?.propertyPreferences);
      if (!hasValue) continue;
      const locator = this.build(row);
      if (!canOnlyMatch) configuration.locators.push(locator);
      configuration.matchers.push(locator.matcher);
      configuration.matcherWeights[locator.matcher.getMatcherId()] = weight;
    }
    return configuration;
  }

  private build(row: WeightedLocator): ElementLocator {
    const locator = this.built.get(row) ?? row.locatorCreator(this.decorators, this.limitByTag);
    this.built.set(row, locator);
    return locator;
  }
}
