/*
 * Judges how well a page element fits a recorded selector over a fixed list of selector keys. The
 * answers all rest on similarity: areMatched holds it against the threshold, the candidate filters
 * call areMatched, and matchWeight turns it into a weight, so a subclass that overrides similarity
 * changes them together. When the recorded values miss, matchWeight tries the texts of the
 * descriptor's evaluation in place of the recorded one.
 */
import {
  type ElementSelector,
  type FindDescriptor,
  getComparator,
  getEffectiveSelectorValue,
  PropertyComparator,
} from '../../model/page/index.ts';
import type {
  AttributeDetails,
  FindCandidateTextSimilarity,
  Matcher,
  MatchWeight,
  PropertyPreferences,
  ScoredCandidate,
} from '../types.ts';
import { getPrimaryTextAttribute, getSelectorKeyFromAttributeId } from './attribute-details.ts';
import { areMatchedCaseSensitive } from './matching.ts';

/**
 * Sits just below 1, so that a similarity which rounding leaves at 0.9995 still counts as full.
 */
export const FULL_SIMILARITY_THRESHOLD = 0.999;

/** Compares its keys for equality, each as its comparator says. The other matchers change how they compare. */
export class BaseMatcher implements Matcher {
  constructor(
    readonly attributeDetails: AttributeDetails,
    readonly properties: readonly string[],
    readonly supportedComparators: readonly PropertyComparator[] = Object.values(PropertyComparator),
    readonly matchSimilarityThreshold = FULL_SIMILARITY_THRESHOLD,
  ) {}

  /**
   * One key without a value, or with a comparator that is not supported, rules out the whole
   * matcher.
   */
  canMatchBy(recorded: ElementSelector | undefined, preferences?: PropertyPreferences): boolean {
    if (!recorded) return false;
    return this.getPropertiesUsed().every(
      key =>
        Boolean(getEffectiveSelectorValue(key, recorded, preferences)) &&
        this.supportsComparator(key, preferences),
    );
  }

  adjustWeightBySpecificity(
    weight: number,
    candidates: readonly ScoredCandidate[],
    recorded: ElementSelector,
    preferences?: PropertyPreferences,
  ): number {
    // The candidates that match share the weight: 12 becomes 4 when three of them do. When none
    // does, the 1 stands in for the count and avoids a division by zero.
    return weight / (this.getMatchedCandidatesCount(recorded, candidates, preferences) || 1);
  }

  getMatchedCandidates(
    recorded: ElementSelector,
    candidates: readonly ScoredCandidate[],
    preferences?: PropertyPreferences,
  ): ScoredCandidate[] {
    return candidates.filter(({ attributes }) => this.areMatched(recorded, attributes, preferences));
  }

  getMatchedCandidatesCount(
    recorded: ElementSelector,
    candidates: readonly ScoredCandidate[],
    preferences?: PropertyPreferences,
  ): number {
    return this.getMatchedCandidates(recorded, candidates, preferences).length;
  }

  supportsComparator(key: string, preferences?: PropertyPreferences): boolean {
    return this.supportedComparators.includes(getComparator(key, preferences));
  }

  /**
   * The other methods ask for the keys here and not at the field, so an override reaches all of
   * them.
   */
  getPropertiesUsed(): readonly string[] {
    return this.properties;
  }

  /** A text that the service judged similar to the recorded one counts as that judgement says. */
  matchWeight(
    descriptor: FindDescriptor,
    candidate: ElementSelector,
    similarityAsWeight = false,
  ): MatchWeight {
    const preferences = descriptor.configuration?.propertyPreferences;
    const similarity = this.similarity(descriptor.selector, candidate, preferences);
    if (this.areMatchedBySimilarity(similarity)) {
      // With a threshold of 0.8, a similarity of 0.9 weighs 0.9 if similarityAsWeight is set, and
      // 1 otherwise.
      return { weight: similarityAsWeight ? similarity : 1, matchCategory: 'selector' };
    }
    const { evaluation, findModel } = descriptor;
    const similarTexts = getSimilarTexts(evaluation?.candidatesTextEvaluation?.candidate_text_matches);
    if (similarTexts.length > 0) {
      // The id in the evaluation goes first; the model's primary text attribute is asked for only
      // when there is none.
      const primaryId =
        evaluation?.primaryTextAttributeId ?? getPrimaryTextAttribute(findModel)?.attribute_id;
      const key = getSelectorKeyFromAttributeId(primaryId);
      // The judged texts can replace the primary text alone, so a matcher that does not compare
      // that key gains nothing from them.
      if (key !== undefined && this.getPropertiesUsed().includes(key)) {
        const { selector } = descriptor;
        const weight = this.maxMatchSimilarity(selector, candidate, key, similarTexts, preferences);
        if (weight > 0) return { weight, matchCategory: 'semantic' };
      }
    }
    return { weight: 0, matchCategory: 'none' };
  }

  areMatched(
    recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
    preferences?: PropertyPreferences,
  ): boolean {
    return this.areMatchedBySimilarity(this.similarity(recorded, candidate, preferences));
  }

  areMatchedBySimilarity(similarity: number): boolean {
    return similarity >= this.matchSimilarityThreshold;
  }

  similarity(
    recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
    preferences?: PropertyPreferences,
  ): number {
    // Only the recorded side has to pass canMatchBy here; what the candidate lacks is left to the
    // comparison.
    return this.canMatchBy(recorded, preferences) &&
      areMatchedCaseSensitive(recorded, candidate, this.getPropertiesUsed(), preferences)
      ? 1
      : 0;
  }

  /** The best similarity with one of the texts in the recorded value's place; no preference replaces them. */
  maxMatchSimilarity(
    recorded: ElementSelector,
    candidate: ElementSelector,
    key: string,
    similarTexts: readonly FindCandidateTextSimilarity[],
    preferences?: PropertyPreferences,
  ): number {
    const { [key]: _, ...others } = preferences ?? {};
    const similarities = similarTexts.map(({ text, similarity: judged = 1 }) => {
      const similarity = this.similarity({ ...recorded, [key]: text }, candidate, preferences && others);
      // A full match with a text judged 0.7 gives 0.7. Below the threshold it gives 0, so a near
      // miss cannot earn a small weight.
      return this.areMatchedBySimilarity(similarity) ? similarity * judged : 0;
    });
    // The leading 0 answers for an empty list, where Math.max alone would return -Infinity.
    return Math.max(0, ...similarities);
  }

  /** Matchers over the same keys share one id, and with it one weight. */
  getMatcherId(): string {
    // Sorting makes the order of the keys irrelevant, and the tag is dropped beside other keys:
    // "tag_name" with "text" gives "text" either way round. The tag alone has to be handled first,
    // or its id would be empty.
    const keys = this.getPropertiesUsed();
    if (keys.length === 1 && keys[0] === 'tag_name') return 'tag_name';
    return keys
      .filter(key => key !== 'tag_name')
      .toSorted()
      .join(':');
  }

  getAttributeDetails(): AttributeDetails {
    return this.attributeDetails;
  }
}

/** Counts near matches too, each for as much as it is similar. For hosts that add matchers. */
export class BaseSimilarityWeightMatcher extends BaseMatcher {
  constructor(
    attributeDetails: AttributeDetails,
    properties: readonly string[],
    supportedComparators?: readonly PropertyComparator[],
    matchSimilarityThreshold = 0.8,
  ) {
    super(attributeDetails, properties, supportedComparators, matchSimilarityThreshold);
  }

  /**
   * Passes the similarity on as the weight. The inherited similarity is still 0 or 1, so fractions
   * come only from a subclass that overrides it.
   */
  override matchWeight(descriptor: FindDescriptor, candidate: ElementSelector): MatchWeight {
    return super.matchWeight(descriptor, candidate, true);
  }
}

function getSimilarTexts(judgements: unknown): FindCandidateTextSimilarity[] {
  // Anything but an array, undefined included, means no judgements, and matchWeight then skips its
  // semantic step.
  if (!Array.isArray(judgements)) return [];
  return judgements.filter(({ match, similarity = 0 }) => match !== false && similarity > 0);
}
