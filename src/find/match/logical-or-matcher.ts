/*
 * Joins several matchers into one that holds when any of them does. Yes-or-no questions go to the
 * members in order until one says yes, while similarity and weight ask every member and keep the
 * highest.
 */
import type { ElementSelector, FindDescriptor } from '../../model/page/index.ts';
import type { AttributeDetails, Matcher, MatchWeight, PropertyPreferences } from '../types.ts';
import { BaseMatcher } from './base-matcher.ts';

const OR_ATTRIBUTE_DETAILS: AttributeDetails = { attributeCanonicalId: 'logical_or_matcher' };

/** Matches as well as the best of its members. */
export class LogicalOrMatcher extends BaseMatcher {
  constructor(readonly matchers: readonly Matcher[]) {
    // Members may use the same property; the Set lists it once, in order of first use.
    super(OR_ATTRIBUTE_DETAILS, [...new Set(matchers.flatMap(matcher => matcher.getPropertiesUsed()))]);
  }

  override canMatchBy(recorded: ElementSelector | undefined, preferences?: PropertyPreferences): boolean {
    return this.matchers.some(matcher => matcher.canMatchBy(recorded, preferences));
  }

  override areMatched(
    recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
    preferences?: PropertyPreferences,
  ): boolean {
    return this.matchers.some(matcher => matcher.areMatched(recorded, candidate, preferences));
  }

  override similarity(
    recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
    preferences?: PropertyPreferences,
  ): number {
    // The 0 also covers an empty list of members, for which Math.max alone would give -Infinity.
    return Math.max(0, ...this.matchers.map(matcher => matcher.similarity(recorded, candidate, preferences)));
  }

  /** Of equal weights, the earliest member's. */
  override matchWeight(
    descriptor: FindDescriptor,
    candidate: ElementSelector,
    similarityAsWeight?: boolean,
  ): MatchWeight {
    // A member has to exceed 0 to replace the start value, so if all weights are 0 the category is
    // 'none'.
    return this.matchers
      .map(matcher => matcher.matchWeight(descriptor, candidate, similarityAsWeight))
      .reduce((best, next) => (next.weight > best.weight ? next : best), {
        weight: 0,
        matchCategory: 'none',
      });
  }

  override getMatcherId(): string {
    // The order of the members is part of the id, so reordering them changes it.
    return this.matchers.map(matcher => matcher.getMatcherId()).join('__OR__');
  }
}
