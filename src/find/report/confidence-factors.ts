/*
 * Turns the outcome of a find into confidence factors, each with a level and, where one can be
 * given, a score from 0 to 100. For the page, calculateAppStateFactor rates the attributes the
 * model expects and reports the weakest. For elements, aggregateElementFactors runs one of the
 * exported factor functions on the target and on its ancestors and picks the one that speaks for
 * the whole. Missing data travels as undefined and ends as 'not_applicable', so it is kept apart
 * from a poor result.
 */
import { getAppChangeNormalized, isAppStateNumber, isAppStateString } from '../../model/page/dom/index.ts';
import {
  BOUNDING_HEIGHT_ATTRIBUTE_DETAILS,
  BOUNDING_WIDTH_ATTRIBUTE_DETAILS,
  BOUNDING_X_ATTRIBUTE_DETAILS,
  BOUNDING_Y_ATTRIBUTE_DETAILS,
  getPrimaryTextAttribute,
  VISIBLE_ATTRIBUTE_DETAILS,
  XPATH_ATTRIBUTE_DETAILS,
} from '../match/attribute-details.ts';
import { SELECTOR_TYPE_ANCESTOR, SELECTOR_TYPE_TARGET } from '../match/constants.ts';
import type { FindModel, FindModelAppStateAttribute, FindResult } from '../types.ts';
import type {
  DigestAppStateAttribute,
  FindConfidenceAttribute,
  FindConfidenceCategory,
  FindConfidenceElementFactor,
  FindConfidenceFactor,
  FindConfidenceLevel,
  FindDigest,
} from './types.ts';

const scale = 100;
const lowBelow = 0.4;
const mediumBelow = 0.8;
/** A difference of that many deviation units leaves nothing of the similarity. */
const maximumDeviations = 5;
/**
 * With five units as the maximum, a coordinate that is 500 away from the recorded one has no
 * similarity left.
 */
const locationDeviationUnit = 100;
/**
 * A share of the recorded size: a width of 200 gives a unit of 20, so a difference of 100 leaves
 * no similarity.
 */
const sizeDeviationShare = 0.1;
const attributeDeviationUnit = 1;
const minimumConsistentAttributes = 3;

const idOf = ({ attributeCanonicalId }: { attributeCanonicalId: string }) => attributeCanonicalId;
const locationIds = [BOUNDING_X_ATTRIBUTE_DETAILS, BOUNDING_Y_ATTRIBUTE_DETAILS].map(idOf);
const sizeIds = [BOUNDING_WIDTH_ATTRIBUTE_DETAILS, BOUNDING_HEIGHT_ATTRIBUTE_DETAILS].map(idOf);
/** Judged by factors of their own, or too easily changed to tell elements apart. */
const idsNotCounted = [
  ...locationIds,
  ...sizeIds,
  idOf(XPATH_ATTRIBUTE_DETAILS),
  idOf(VISIBLE_ATTRIBUTE_DETAILS),
];

/**
 * The limits belong to the higher level: 0.39 is low, 0.4 is medium, 0.79 is medium and 0.8 is
 * high.
 */
export function toConfidenceLevel(value: number | undefined): FindConfidenceLevel {
  if (value === undefined) return 'not_applicable';
  if (value < lowBelow) return 'low';
  return value < mediumBelow ? 'medium' : 'high';
}

/**
 * 0.876 becomes 88. Written as a negated range so that NaN fails it too. A value outside 0 to 1
 * gets no score but keeps its level, which is why a factor can apply and still lack a score.
 */
function toConfidenceScore(value: number | undefined): number | undefined {
  return value === undefined || !(value >= 0 && value <= 1) ? undefined : Math.round(scale * value);
}

/** The level and the score of a value, as factors carry them. */
const rated = (value: number | undefined) => ({
  level: toConfidenceLevel(value),
  score: toConfidenceScore(value),
});

// The page

/** The page is as sure as its least sure attribute. */
export function calculateAppStateFactor(
  digestAttributes: DigestAppStateAttribute[],
  modelAttributes: FindModelAppStateAttribute[],
  attributeIds: string[],
  category: FindConfidenceCategory,
  digestId: string | undefined,
): FindConfidenceFactor {
  const factors = digestAttributes
    .filter(attribute => attributeIds.includes(attribute.attribute_id))
    .filter(attribute => isAppStateNumber(attribute) || isAppStateString(attribute))
    .map(attribute => {
      const learned = modelAttributes.find(({ attribute_id }) => attribute_id === attribute.attribute_id);
      return { id: attribute.attribute_id, factor: toAppStateFactor(category, attribute, learned, digestId) };
    });
  // With scores of 90 and 35 the factor for 35 stands for the page, while both are listed under
  // attributes. If no attribute qualifies, an empty 'not_applicable' factor takes its place.
  const lowest = getLowestScoredFactor(factors.map(({ factor }) => factor)) ?? toAppStateFactor(category);
  return {
    ...lowest,
    attributes: factors.map(({ id, factor }) => ({ attribute_id: id, score: factor.score })),
  };
}

function toAppStateFactor(
  category: FindConfidenceCategory,
  attribute?: DigestAppStateAttribute,
  learned?: FindModelAppStateAttribute,
  digestId?: string,
): FindConfidenceFactor {
  // Compares with null loosely, so undefined and null are left out while 0 and an empty string
  // still become text.
  const asText = (value: string | number | undefined) => (value == null ? undefined : String(value));
  // An attribute the model does not expect, or does not know, is not rated, but its expected and
  // actual texts are still reported.
  return {
    category,
    ...rated(learned?.is_expected === true ? attribute?.target_match_similarity : undefined),
    expected_value_text: asText(attribute?.target_value),
    actual_value_text: asText(attribute?.found_value),
    find_digest_id: digestId,
  };
}

/** A factor without a score counts as better than any that has one. */
function getLowestScoredFactor<Factor extends { level: FindConfidenceLevel; score?: number }>(
  factors: Factor[],
): Factor | undefined {
  const applies = ({ level }: Factor) => level !== 'not_applicable';
  // A missing score counts as 101, just above the highest possible one, so 70, none and 40 yield
  // 40.
  const scoreOf = ({ score = scale + 1 }: Factor) => score;
  return factors.reduce<Factor | undefined>((kept, factor) => {
    if (!kept) return factor;
    // Whether a factor applies comes before its score: one that applies replaces one that does
    // not, even when it has no score itself. On a tie the earlier factor stays.
    if (applies(kept) !== applies(factor)) return applies(factor) ? factor : kept;
    return scoreOf(factor) < scoreOf(kept) ? factor : kept;
  }, undefined);
}

// The element and its ancestors

type ElementFactorOf = (result: FindResult, isTarget: boolean) => FindConfidenceElementFactor;

/** The target decides where it can be judged; else the least sure of the ancestors. */
export function aggregateElementFactors(result: FindResult, factorOf: ElementFactorOf): FindConfidenceFactor {
  // The target goes first, so the list is never empty and the category can be read from its first
  // entry.
  const factors = [
    factorOf(result, true),
    ...Object.values(result.auxiliaryFindResults ?? {}).map(ancestor => factorOf(ancestor, false)),
  ];
  const preferred = getPreferredTargetAncestorFactor(factors);
  return {
    category: factors[0]!.category,
    level: preferred?.level ?? 'not_applicable',
    score: preferred?.score,
    element_factors: factors,
    find_digest_id: preferred?.find_digest_id,
  };
}

function getPreferredTargetAncestorFactor(
  factors: FindConfidenceElementFactor[],
): FindConfidenceElementFactor | undefined {
  const target = factors.find(factor => factor.selector_type === SELECTOR_TYPE_TARGET);
  // A target at 85 wins over an ancestor at 20. If the target does not apply or has no score, the
  // lowest of the whole list is taken, here the 20.
  const isJudged = target && target.level !== 'not_applicable' && target.score !== undefined;
  return isJudged ? target : getLowestScoredFactor(factors);
}

function createBaseElementFactor(
  digest: FindDigest | undefined,
  isTarget: boolean,
  category: FindConfidenceCategory,
): FindConfidenceElementFactor {
  return {
    selector_type: isTarget ? SELECTOR_TYPE_TARGET : SELECTOR_TYPE_ANCESTOR,
    selector_invariant_id: digest?.selector_invariant_id ?? 'unknown',
    find_digest_id: digest?.id ?? 'unknown',
    category,
    level: 'not_applicable',
  };
}

/** How close the best of some measures of the element has stayed to its recorded value. */
function getMaxIndividualElementNumberFactor(
  { findDigest }: FindResult,
  attributeIds: string[],
  isTarget: boolean,
  category: FindConfidenceCategory,
  deviationUnit?: number,
): FindConfidenceElementFactor {
  const base = createBaseElementFactor(findDigest, isTarget, category);
  const attributes = findDigest?.chosen_candidate?.attributes;
  if (!attributes) return base;
  const measured = attributes.filter(({ attribute_id }) => attributeIds.includes(attribute_id));
  // Keeps an undefined entry where either side is not a number, so that the positions still agree
  // with measured when the scores are listed below.
  const similarities = measured.map(({ target_value, found_value }) => {
    const target = Number.parseFloat(target_value ?? '');
    const found = Number.parseFloat(found_value ?? '');
    if (Number.isNaN(target) || Number.isNaN(found)) return undefined;
    return similarityOf(found, target, deviationUnit ?? sizeDeviationShare * target);
  });
  // The best measure counts: an element that moved far down but kept its x is still rated by x.
  // The check for an empty list matters because Math.max without arguments gives -Infinity, which
  // would be rated low instead of not applicable.
  const present = similarities.filter(similarity => similarity !== undefined);
  const listed = (values: (string | undefined)[]) => `(${values.map(value => value ?? '').join(', ')})`;
  return {
    ...base,
    ...rated(present.length ? Math.max(...present) : undefined),
    expected_value_text: listed(measured.map(({ target_value }) => target_value)),
    actual_value_text: listed(measured.map(({ found_value }) => found_value)),
    attributes: measured.map<FindConfidenceAttribute>(({ attribute_id }, index) => ({
      attribute_id,
      score: toConfidenceScore(similarities[index]),
    })),
  };
}

function similarityOf(found: number, expected: number, deviationUnit: number): number {
  return getAppChangeNormalized(found, expected, deviationUnit, maximumDeviations).similarity;
}

export const getRenderingLocationFactor: ElementFactorOf = (result, isTarget) =>
  getMaxIndividualElementNumberFactor(
    result,
    locationIds,
    isTarget,
    'element_rendering_location',
    locationDeviationUnit,
  );

/**
 * Passes no deviation unit, so each measure is judged in proportion to its own recorded size and
 * not by a fixed distance.
 */
export const getRenderingSizeFactor: ElementFactorOf = (result, isTarget) =>
  getMaxIndividualElementNumberFactor(result, sizeIds, isTarget, 'element_rendering_size');

/** How many of the attributes match that the model expects to stay. */
export const getIndividualElementAttributeMatchFactor: ElementFactorOf = (result, isTarget) => {
  const base = createBaseElementFactor(result.findDigest, isTarget, 'element_attribute_matches');
  const attributes = result.findDigest?.chosen_candidate?.attributes;
  const model: FindModel | undefined = result.findDescriptor?.findModel;
  if (!attributes || !model?.attributes) return base;
  // The primary text is left out because getTextSimilarityFactor judges it; counted here as well,
  // one changed text would lower two factors.
  const notCounted = [...idsNotCounted, getPrimaryTextAttribute(model)?.attribute_id];
  const expected = model.attributes
    .filter(attribute => attribute.is_expected_consistent_phase)
    .map(attribute => attribute.attribute_id)
    .filter(id => !notCounted.includes(id));
  // With fewer than three attributes to go by, the factor stays 'not_applicable' instead of
  // resting on one or two matches.
  if (expected.length < minimumConsistentAttributes) return base;
  const matched = attributes.filter(
    attribute => attribute.did_match_target && expected.includes(attribute.attribute_id),
  );
  // The number of lost attributes counts, not their share: with 4 of 6 matched the difference is
  // two units, and five lost leave no similarity whether 6 or 20 were expected.
  return {
    ...base,
    ...rated(similarityOf(matched.length, expected.length, attributeDeviationUnit)),
    expected_value_text: String(expected.length),
    actual_value_text: String(matched.length),
  };
};

export const getTextSimilarityFactor: ElementFactorOf = (result, isTarget) => {
  const base = createBaseElementFactor(result.findDigest, isTarget, 'element_text_similarity');
  const primaryText = getPrimaryTextAttribute(result.findDescriptor?.findModel);
  const text = result.findDigest?.chosen_candidate?.attributes.find(
    ({ attribute_id }) => attribute_id === primaryText?.attribute_id,
  );
  if (!text) return base;
  // Rates the weight of the match, not its similarity: a weight of 0.65 gives medium and 65.
  const weight = text.target_match_weight;
  const attributes = [{ attribute_id: text.attribute_id, score: toConfidenceScore(weight) }];
  // A text the model does not expect to stay keeps its score in the attribute list for
  // information, but the factor itself remains 'not_applicable' and cannot lower the confidence.
  if (!primaryText?.is_expected_consistent_phase) return { ...base, attributes };
  return {
    ...base,
    ...rated(weight),
    expected_value_text: text.target_value,
    actual_value_text: text.found_value,
    attributes,
  };
};
