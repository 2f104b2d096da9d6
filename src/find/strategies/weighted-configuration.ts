import { type FindDescriptor, getEffectiveSelectorValue } from '../../model/page/index.ts';
import type { ElementLocator, LocatorDecorator, WeightedConfiguration, WeightedLocator } from '../types.ts';

/** The locators and matchers of a weight table. Each is built for the first element that has a value for it. */
export class WeightedLocators {
  private readonly locators = new Map<WeightedLocator, ElementLocator>();

  constructor(
    private readonly table: readonly WeightedLocator[],
    private readonly decorators?: LocatorDecorator[],
    private readonly limitByTag = true,
  ) {}

  configurationFor(descriptor: FindDescriptor): WeightedConfiguration {
    const configuration: WeightedConfiguration = { locators: [], matchers: [], matcherWeights: {} };
    for (const row of withValues(this.table, descriptor)) {
      const locator = this.locatorOf(row);
      if (!row.canOnlyMatch) configuration.locators.push(locator);
      configuration.matchers.push(locator.matcher);
      configuration.matcherWeights[locator.matcher.getMatcherId()] = row.weight;
    }
    return configuration;
  }

  private locatorOf(row: WeightedLocator): ElementLocator {
    let locator = this.locators.get(row);
    if (!locator) {
      locator = row.locatorCreator(this.decorators, this.limitByTag);
      this.locators.set(row, locator);
    }
    return locator;
  }
}

/** Most elements have a value for a few rows of the table only. The others could neither locate nor match. */
function withValues(
  weightedLocators: readonly WeightedLocator[],
  { selector, configuration }: FindDescriptor,
): WeightedLocator[] {
  const preferences = configuration?.propertyPreferences;
  return weightedLocators.filter(
    ({ selectorKey }) => !selectorKey || getEffectiveSelectorValue(selectorKey, selector, preferences),
  );
}
