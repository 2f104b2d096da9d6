import { membersOf } from '../../model/page/dom/index.ts';
import type { FindDescriptor, OrdinalPreference } from '../../model/page/index.ts';
import { FULL_SIMILARITY_THRESHOLD } from '../match/base-matcher.ts';
import { isDefaultModel } from '../match/default-model.ts';
import { compareNumber } from '../selectors/numbers.ts';
import type { FindModel, Matcher, ScoredCandidate, WeightedMatcher } from '../types.ts';

/** All of them say the same: where the element stands. */
const placeProperties = ['xpath', 'relative_xpath', 'bounding_x', 'bounding_y'];
/** As much as an id. Told four times over, the old place would outvote the id or label of an element that moved. */
export const MOST_THAT_PLACE_COUNTS = 100;

export function initializeWeightedMatchers(
  matchers: Matcher[],
  weights: Record<string, number>,
): WeightedMatcher[] {
  return matchers.map(matcher => ({ matcher, weight: weights[matcher.getMatcherId()] ?? 0 }));
}

/**
 * What tells the element apart counts more: as the learned model or an evaluation says, else by how few of the
 * candidates match.
 */
export function adjustWeightedMatchersByDifferentiationAndRelevance(
  descriptor: FindDescriptor,
  weightedMatchers: WeightedMatcher[],
  candidates: ScoredCandidate[],
): WeightedMatcher[] {
  const { evaluation, selector, configuration } = descriptor;
  const model: FindModel | undefined = descriptor.findModel;
  const learned = isDefaultModel(model) ? [] : (model?.attributes ?? []);
  const differentiation = new Map(learned.map(entry => [entry.attribute_id, entry.differentiation_weight]));
  const relevance = new Map(evaluation?.attributeEvaluation?.map(({ id, weight }) => [id, weight]));
  return weightedMatchers.map(({ matcher, weight }) => {
    const id = matcher.getAttributeDetails().attributeCanonicalId;
    const learnedWeight = differentiation.get(id);
    const evaluatedWeight = relevance.get(id);
    if (learnedWeight == null && evaluatedWeight == null) {
      const preferences = configuration?.propertyPreferences;
      return {
        matcher,
        weight: matcher.adjustWeightBySpecificity(weight, candidates, selector, preferences),
      };
    }
    return { matcher, weight: weight * (learnedWeight ?? 1) * (evaluatedWeight ?? 1) };
  });
}

/**
 * Copies of the candidates with their scores. Being visible counts only for a candidate that matches otherwise too, and
 * standing in the recorded place only once.
 */
export function scoreFindCandidates(
  descriptor: FindDescriptor,
  candidates: ScoredCandidate[],
  weightedMatchers: WeightedMatcher[],
  mostThatPlaceCounts: number,
): ScoredCandidate[] {
  const columns = weightedMatchers.map(({ matcher, weight }) => {
    const properties = matcher.getPropertiesUsed();
    return {
      matcher,
      weight,
      onlyVisibility: properties.every(property => property === 'visible'),
      onlyPlace: properties.every(property => placeProperties.includes(property)),
    };
  });
  return candidates.map(candidate => {
    let visible = 0;
    let place = 0;
    let other = 0;
    for (const { matcher, weight, onlyVisibility, onlyPlace } of columns) {
      const match = matcher.matchWeight(descriptor, candidate.attributes).weight;
      if (match <= 0) continue;
      if (onlyVisibility) visible += weight * match;
      else if (onlyPlace) place += weight * match;
      else other += weight * match;
    }
    const counted = Math.min(place, mostThatPlaceCounts);
    const score = other + counted;
    return { ...candidate, score: score > 0 ? score + visible : score, placeSurplus: place - counted };
  });
}

export function doesCandidateMeetRequirements(
  candidate: ScoredCandidate,
  descriptor: FindDescriptor,
  requiredMatchers: Matcher[],
): boolean {
  const preferences = descriptor.configuration?.propertyPreferences;
  return requiredMatchers.every(
    matcher =>
      matcher.similarity(descriptor.selector, candidate.attributes, preferences) >= FULL_SIMILARITY_THRESHOLD,
  );
}

/** The first of the candidates with the highest score. */
export function getBestScoreCandidate(candidates: ScoredCandidate[]): ScoredCandidate | undefined {
  return candidates.reduce<ScoredCandidate | undefined>(
    (best, candidate) => (best && best.score >= candidate.score ? best : candidate),
    undefined,
  );
}

/**
 * The best by score, or the one at the wanted position in the page. The list itself is brought into that order, so
 * that a result shows its candidates as they were weighed.
 */
export function choosePreferredFindCandidate(
  validCandidates: ScoredCandidate[],
  ordinal?: OrdinalPreference,
): ScoredCandidate | undefined {
  if (!ordinal) {
    validCandidates.sort((a, b) => compareNumber(b.score, a.score) || byDocumentPosition(a, b));
    return validCandidates[0];
  }
  validCandidates.splice(0, validCandidates.length, ...sortAsCounted(validCandidates, ordinal));
  return validCandidates[(ordinal.position ?? 1) - 1];
}

/** The one that is counted first stands first. */
export function sortAsCounted(
  candidates: readonly ScoredCandidate[],
  { ascending }: OrdinalPreference,
): ScoredCandidate[] {
  const sorted = candidates.toSorted(byDocumentPosition);
  return ascending ? sorted : sorted.reverse();
}

function byDocumentPosition(a: ScoredCandidate, b: ScoredCandidate): number {
  if (a.candidate === b.candidate) return 0;
  return membersOf(a.candidate).compareDocumentPosition(b.candidate) & Node.DOCUMENT_POSITION_FOLLOWING
    ? -1
    : 1;
}
