import { type FindDescriptor, getEffectiveSelectorValue } from '../../model/page/index.ts';
import type { LocatorDecorator, WeightedConfiguration, WeightedLocator } from '../types.ts';

/** Builds the locators and matchers of a weight table; their new owner keeps them for all its finds. */
export function createLocatorsAndMatchers(
  weightedLocators: readonly WeightedLocator[],
  decorators?: LocatorDecorator[],
  limitByTag = true,
): WeightedConfiguration {
  const configuration: WeightedConfiguration = { locators: [], matchers: [], matcherWeights: {} };
  for (const { locatorCreator, canOnlyMatch, weight } of weightedLocators) {
    const locator = locatorCreator(decorators, limitByTag);
    if (!canOnlyMatch) configuration.locators.push(locator);
    configuration.matchers.push(locator.matcher);
    configuration.matcherWeights[locator.matcher.getMatcherId()] = weight;
  }
  return configuration;
}

/** Most elements have a value for a few rows of the table only. The others could neither locate nor match. */
export function withValues(
  weightedLocators: readonly WeightedLocator[],
  { selector, configuration }: FindDescriptor,
): WeightedLocator[] {
  const preferences = configuration?.propertyPreferences;
  return weightedLocators.filter(
    ({ selectorKey }) => !selectorKey || getEffectiveSelectorValue(selectorKey, selector, preferences),
  );
}
