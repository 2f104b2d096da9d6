/*
 * Describes how sure a find was and what that judgement rests on. The result holds an overall
 * level and score with a list of factors; a factor can break down into element factors, and both
 * can list scored attributes. The schemas are built while the module loads, so
 * `FindElementSelectorType` must already exist by then, and an import from `find.ts` back to here
 * would put that order at risk.
 */
import {
  enumeration,
  flag,
  freeForm,
  listOf,
  model,
  number,
  one,
  required,
  text,
  type ValueOf,
} from './define.ts';
import { FindElementSelectorType } from './find.ts';

export type FindConfidenceLevel = ValueOf<typeof FindConfidenceLevel>;
export const FindConfidenceLevel = enumeration('high', 'medium', 'low', 'not_applicable');

export type FindConfidenceCategory = ValueOf<typeof FindConfidenceCategory>;
export const FindConfidenceCategory = enumeration(
  'application_state_content',
  'application_state_element_types',
  'application_state_url',
  'element_attribute_matches',
  'element_rendering_location',
  'element_rendering_size',
  'element_text_similarity',
);

export type FindConfidenceAttribute = ValueOf<typeof FindConfidenceAttribute>;
export const FindConfidenceAttribute = model({
  score: number,
  attribute_id: required(text),
});

/**
 * The fields common to three schemas: two spread them and `FindConfidenceBaseFactor` takes the
 * object as it is. A change here reaches all three.
 */
const factor = {
  category: required(one(FindConfidenceCategory)),
  level: required(one(FindConfidenceLevel)),
  score: number,
  expected_value_text: text,
  actual_value_text: text,
};

/**
 * An element factor must name its selector and its digest. In `FindConfidenceFactor` the digest id
 * is optional.
 */
export type FindConfidenceElementFactor = ValueOf<typeof FindConfidenceElementFactor>;
export const FindConfidenceElementFactor = model({
  ...factor,
  selector_type: required(one(FindElementSelectorType)),
  selector_invariant_id: required(text),
  find_digest_id: required(text),
  attributes: listOf(FindConfidenceAttribute),
});

export type FindConfidenceFactor = ValueOf<typeof FindConfidenceFactor>;
export const FindConfidenceFactor = model({
  ...factor,
  element_factors: listOf(FindConfidenceElementFactor),
  attributes: listOf(FindConfidenceAttribute),
  find_digest_id: text,
});

export type RunDetails = ValueOf<typeof RunDetails>;
export const RunDetails = freeForm({
  test_run_id: text,
  step_run_id: text,
  flow_id: text,
  step_id: text,
});

/**
 * `should_fail` is required while `confidence_threshold` is not, so the verdict can be read
 * without comparing `score` with a threshold that may be absent.
 */
export type FindConfidence = ValueOf<typeof FindConfidence>;
export const FindConfidence = model({
  find_id: required(text),
  level: required(one(FindConfidenceLevel)),
  score: required(number),
  confidence_threshold: number,
  should_fail: required(flag),
  factors: required(listOf(FindConfidenceFactor)),
  run_details: one(RunDetails),
});

export type FindConfidenceBaseFactor = ValueOf<typeof FindConfidenceBaseFactor>;
export const FindConfidenceBaseFactor = model(factor);
