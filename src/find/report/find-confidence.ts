/*
 * Turns a find result into a confidence score, a level and a verdict on whether a heal should be
 * failed. Four factors compare the chosen element with the model and three compare the page; those
 * that have a score are joined by a harmonic mean, which lets weak factors weigh more than strong
 * ones. The level is derived from that score, and the verdict in turn from the level, so the steps
 * must run in this order.
 */
import { uuidV4 } from '../../model/page/index.ts';
import { sum } from '../selectors/numbers.ts';
import type { FindModel, FindResult } from '../types.ts';
import {
  aggregateElementFactors,
  calculateAppStateFactor,
  getIndividualElementAttributeMatchFactor,
  getRenderingLocationFactor,
  getRenderingSizeFactor,
  getTextSimilarityFactor,
  toConfidenceLevel,
} from './confidence-factors.ts';
import type { FindConfidence, FindConfidenceFactor } from './types.ts';

/**
 * Reported along with the score; shouldFail goes by the level and does not compare against this
 * number.
 */
const FIND_CONFIDENCE_THRESHOLD = 40;
const MINIMUM_MODEL_DIGEST_COUNT_TO_FAIL = 5;
const defaultScore = 50;
/** One hopeless factor must not pull the whole mean to nothing. */
const scoreFloor = 20;
const minimumApplicableElementFactors = 3;
const minimumLowElementFactors = 2;

/** How well the found element and the page around it agree with what the model expects. */
export function calculateFindConfidence(result: FindResult): FindConfidence {
  const { findDigest, findDescriptor } = result;
  const model: FindModel | undefined = findDescriptor?.findModel;
  // A missing digest or model becomes an empty list here, so a find that failed early can still be
  // scored.
  const appStateFactor = (category: FindConfidenceFactor['category'], ...attributeIds: string[]) =>
    calculateAppStateFactor(
      findDigest?.app_state_attributes ?? [],
      model?.app_state_attributes ?? [],
      attributeIds,
      category,
      findDigest?.id,
    );
  const elementFactors = [
    getRenderingLocationFactor,
    getRenderingSizeFactor,
    getIndividualElementAttributeMatchFactor,
    getTextSimilarityFactor,
  ].map(factorOf => aggregateElementFactors(result, factorOf));
  const factors = [
    ...elementFactors,
    appStateFactor('application_state_content', 'innerTextLength', 'elementCount'),
    appStateFactor('application_state_element_types', 'inputCount', 'anchorCount', 'headingCount'),
    appStateFactor('application_state_url', 'urlPathname'),
  ];
  // Drops undefined scores but keeps 0, since ?? replaces only null and undefined. A factor that
  // cannot be judged thus leaves the mean alone, while a hopeless one lowers it.
  const scores = factors.flatMap(({ score }) => score ?? []);
  const score = Math.round(harmonicMean(scores, scoreFloor) ?? defaultScore);
  // Page factors are left out on purpose of this count: a familiar page alone cannot give the
  // result a level.
  const applicable = elementFactors.filter(({ level }) => level !== 'not_applicable');
  // With fewer than three applicable element factors the level is not_applicable, though the score
  // is still a number. Scores run to 100 while toConfidenceLevel is given a fraction, so 41 goes
  // in as 0.41.
  const confidence: FindConfidence = {
    find_id: uuidV4(),
    level:
      applicable.length >= minimumApplicableElementFactors
        ? toConfidenceLevel(score / 100)
        : 'not_applicable',
    score,
    confidence_threshold: FIND_CONFIDENCE_THRESHOLD,
    should_fail: false,
    factors,
  };
  return { ...confidence, should_fail: shouldFail(result, confidence, elementFactors) };
}

/** Condemns a heal only, and only where the model knows the element well. A second attempt may still find better. */
function shouldFail(
  result: FindResult,
  { level }: FindConfidence,
  elementFactors: FindConfidenceFactor[],
): boolean {
  const model: FindModel | undefined = result.findDescriptor?.findModel;
  // A missing digest count is taken as 0 and so never condemns. A not_applicable level is not low
  // either, so too few element factors also spare the heal.
  return (
    result.isHeal &&
    (model?.digest_count ?? 0) >= MINIMUM_MODEL_DIGEST_COUNT_TO_FAIL &&
    level === 'low' &&
    elementFactors.filter(factor => factor.level === 'low').length >= minimumLowElementFactors
  );
}

/** Values below the floor count as the floor. */
export function harmonicMean(values: number[], floor: number): number | undefined {
  // NaN has to go first, because Math.max with NaN gives NaN and would spoil the whole sum.
  const raised = values.filter(value => !Number.isNaN(value)).map(value => Math.max(value, floor));
  // A floor of zero or less could let a zero through to the division below.
  if (floor <= 0 || !raised.length) return undefined;
  // For 100 and 0 with a floor of 20 this gives 2 / (0.01 + 0.05), about 33, where the plain
  // average would be 50.
  return raised.length / sum(raised.map(value => 1 / value));
}
