/*
 * Searches for up to one second by id, relative xpath and xpath, and is strict about what it
 * accepts. The base class does the locating and scoring; the override of isValidCandidate adds a
 * comparison with the recorded identifying properties, unless overrides or summaries of earlier
 * finds are there.
 */
import type { FindDescriptor } from '../../model/page/index.ts';
import { INVISIBLE_DECORATOR } from '../locate/decorators.ts';
import { DEFAULT_POLL_PERIOD } from '../match/constants.ts';
import {
  ID_LOCATOR_DETAILS,
  RELATIVE_XPATH_LOCATOR_DETAILS,
  XPATH_LOCATOR_DETAILS,
} from '../match/locator-details.ts';
import { areMatchedByHash } from '../match/matching.ts';
import { IDENTIFYING_PROPERTIES } from '../match/selector-variants.ts';
import type { Matcher, ScoredCandidate, WeightedLocator } from '../types.ts';
import { WeightedLocatorFindStrategy } from './weighted-locator-find-strategy.ts';

/**
 * The relative xpath outweighs the id alone, 110 to 100, but id and xpath together, 180, outweigh
 * the relative xpath.
 */
const WEIGHTED_LOCATORS: readonly WeightedLocator[] = [
  { ...ID_LOCATOR_DETAILS, weight: 100 },
  { ...RELATIVE_XPATH_LOCATOR_DETAILS, weight: 110 },
  { ...XPATH_LOCATOR_DETAILS, weight: 80 },
];

const waitTimeoutMs = 1_000;

/**
 * A short last attempt. With nothing learned about the element, only the recorded element itself will do.
 * For hosts that put a search of their own together.
 */
export class LastDitchStrategy extends WeightedLocatorFindStrategy {
  constructor() {
    const decorators = [INVISIBLE_DECORATOR];
    // The minimum score of 0 and the stable time of 0 ask neither for points nor for settling,
    // which leaves the refusing to isValidCandidate.
    super(WEIGHTED_LOCATORS, 0, waitTimeoutMs, 0, DEFAULT_POLL_PERIOD, decorators, 'LastDitchStrategy');
  }

  override isValidCandidate(
    descriptor: FindDescriptor,
    candidate: ScoredCandidate,
    requiredMatchers: Matcher[],
  ): boolean {
    if (!super.isValidCandidate(descriptor, candidate, requiredMatchers)) return false;
    // Either list is enough, and an empty one counts as nothing learned.
    if (descriptor.overrides?.length || descriptor.findSummaries?.length) return true;
    return areMatchedByHash(descriptor.selector, candidate.attributes, IDENTIFYING_PROPERTIES);
  }
}
