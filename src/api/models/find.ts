/*
 * Holds the schemas for locating an element: what was looked for, which candidates turned up,
 * which was chosen and what was learned for later finds. Small records nest in larger ones, from
 * attribute to candidate to digest to the analytical data around a digest. The schemas are consts
 * evaluated from top to bottom, so each one has to stand below those it uses. Separate request and
 * response pairs cover the scoring of attributes and of text, and the query results at the end
 * wrap lists, mostly with a cursor.
 */
import {
  answer,
  as,
  enumeration,
  flag,
  freeForm,
  listOf,
  model,
  moment,
  number,
  one,
  oneOf,
  readOnly,
  required,
  text,
  texts,
  type ValueOf,
  value,
} from './define.ts';
import { AppStateAttribute, AppStateModelAttribute } from './states.ts';

export type FindAttributeMatchType = ValueOf<typeof FindAttributeMatchType>;
export const FindAttributeMatchType = enumeration('selector', 'semantic', 'none');

/**
 * Sets the value looked for beside the value found, with a parallel set of match counts for each:
 * in the DOM, in the DOM under any tag, and among the candidates. When `is_found_value_truncated`
 * is set, `found_value` is not the whole value, so a plain equality test against `target_value`
 * can mislead.
 */
export type FindCandidateAttribute = ValueOf<typeof FindCandidateAttribute>;
export const FindCandidateAttribute = freeForm({
  attribute_id: text,
  selector_key: text,
  attribute_name: text,
  target_value: value,
  target_comparator: text,
  is_user_intended: flag,
  total_target_matches_in_dom: number,
  total_target_matches_in_dom_any_tag: number,
  total_target_matches_in_candidates: number,
  found_value: value,
  is_found_value_truncated: flag,
  was_located_by: flag,
  did_change_from_first_found: flag,
  did_match_target: flag,
  target_match_similarity: number,
  target_match_weight: number,
  target_match_type: one(FindAttributeMatchType),
  total_found_matches_in_dom: number,
  total_found_matches_in_dom_any_tag: number,
  total_found_matches_in_candidates: number,
});

/**
 * The first time located and the last time changed are required, but `last_located_time` is not.
 * Code that orders candidates by it needs a fallback such as `first_located_time`.
 */
export type FindCandidate = ValueOf<typeof FindCandidate>;
export const FindCandidate = model({
  id: required(text),
  xpath: required(text),
  selector: required(text),
  first_located_time: required(moment),
  last_located_time: moment,
  last_changed_time: required(moment),
  score: required(number),
  evaluation_selector_variant_id: text,
  attributes: listOf(FindCandidateAttribute),
});

/**
 * `FindDigest` and the confidence factors refer to this enumeration, while `ZerezuzezoOverride`
 * spells out the same two values itself. A new selector type therefore has to be added in both
 * places.
 */
export type FindElementSelectorType = ValueOf<typeof FindElementSelectorType>;
export const FindElementSelectorType = enumeration('ancestor', 'target');

/**
 * `analytical_data` is a plain `value`. Naming `FindDigestAnalyticalData` there would read a const
 * declared further down, which fails on load, and since that schema contains a `FindDigest` the
 * derived types would refer to each other. The two score fields stand beside the candidates, which
 * carry a `score` of their own; nothing in the schema keeps them equal.
 */
export type FindDigest = ValueOf<typeof FindDigest>;
export const FindDigest = freeForm({
  id: text,
  selector_invariant_id: text,
  selector_variant_id: text,
  model_variant_id: text,
  success: flag,
  find_strategy_id: text,
  is_rejected: flag,
  is_model_exact_match: flag,
  is_model_consistent_match: flag,
  is_advanced_auto_heal: flag,
  selector_update_type: oneOf('heal', 'update', 'none'),
  selector_type: one(FindElementSelectorType),
  find_descriptor_type: oneOf('ancestor_target', 'target_only'),
  chosen_candidate: one(FindCandidate),
  top_alternative_candidates: listOf(FindCandidate),
  candidate_count: number,
  valid_candidate_count: number,
  find_start_time: moment,
  step_start_time: moment,
  find_end_time: moment,
  created_time: moment,
  last_updated_time: moment,
  chosen_candidate_score: number,
  next_best_candidate_score: number,
  app_state_attributes: listOf(AppStateAttribute),
  analytical_data: value,
});

/**
 * Used both in the attribute response and in the analytical data of a digest, so a change to
 * `weight` or `explanation` affects both.
 */
export type FindElementAttributeEvaluation = ValueOf<typeof FindElementAttributeEvaluation>;
export const FindElementAttributeEvaluation = model({
  id: required(text),
  explanation: text,
  weight: required(number),
});

/**
 * Repeats the `id` and `text` of a `FindCandidateText` and adds the outcome. The `id` lets a
 * result be paired with its candidate without relying on list order.
 */
export type FindCandidateTextSimilarity = ValueOf<typeof FindCandidateTextSimilarity>;
export const FindCandidateTextSimilarity = model({
  id: required(text),
  text: required(text),
  match: flag,
  similarity: number,
});

/**
 * The expected text, selector and attribute ids have the same names as in the request, so an
 * answer can be tied to its question. `test_run_id` is not among them. Only the workspace and the
 * matches are marked read-only, with `readOnly` as the outer wrapper around `required`.
 */
export type FindEvaluateTextSimilarityResponse = ValueOf<typeof FindEvaluateTextSimilarityResponse>;
export const FindEvaluateTextSimilarityResponse = model({
  workspace_id: readOnly(required(text)),
  candidate_text_matches: readOnly(required(listOf(FindCandidateTextSimilarity))),
  expected_text: required(text),
  selector_invariant_id: required(text),
  attribute_id: required(text),
});

/**
 * `original_find_digest` holds a whole digest, whose own `analytical_data` may hold further data.
 * Code that walks these records should not assume a fixed depth.
 */
export type FindDigestAnalyticalData = ValueOf<typeof FindDigestAnalyticalData>;
export const FindDigestAnalyticalData = model({
  observation_id: text,
  root_observation_id: text,
  action_code: text,
  target_selector: text,
  is_final_candidate_equal: flag,
  evaluated_attributes: listOf(FindElementAttributeEvaluation),
  evaluated_text_similarity: one(FindEvaluateTextSimilarityResponse),
  original_find_digest: one(FindDigest),
});

export type FindElementAttribute = ValueOf<typeof FindElementAttribute>;
export const FindElementAttribute = model({
  id: required(text),
  value: required(text),
});

/**
 * The list of attributes is required, and the primary text attribute is a separate optional field.
 * Nothing here says whether the primary one is repeated in the list, so a consumer should not
 * count on either.
 */
export type FindEvaluateAttributesRequest = ValueOf<typeof FindEvaluateAttributesRequest>;
export const FindEvaluateAttributesRequest = model({
  primary_text_attribute: one(FindElementAttribute),
  attributes: required(listOf(FindElementAttribute)),
  test_run_id: text,
  selector_invariant_id: text,
});

export type FindEvaluateAttributesResponse = ValueOf<typeof FindEvaluateAttributesResponse>;
export const FindEvaluateAttributesResponse = answer({
  workspace_id: required(text),
  evaluated_attributes: required(listOf(FindElementAttributeEvaluation)),
});

export type FindCandidateText = ValueOf<typeof FindCandidateText>;
export const FindCandidateText = model({
  id: required(text),
  text: required(text),
});

/**
 * Unlike the attribute request, this one requires the test run and selector ids, so it cannot be
 * built outside a run.
 */
export type FindEvaluateTextSimilarityRequest = ValueOf<typeof FindEvaluateTextSimilarityRequest>;
export const FindEvaluateTextSimilarityRequest = model({
  expected_text: required(text),
  candidate_text: required(listOf(FindCandidateText)),
  test_run_id: required(text),
  selector_invariant_id: required(text),
  attribute_id: required(text),
});

/**
 * The two phase flags are independent and both required: an attribute may be expected in the exact
 * phase, in the consistent phase, in both or in neither. The time limits of those phases are kept
 * once for the whole model, in `FindModel`.
 */
export type FindModelAttribute = ValueOf<typeof FindModelAttribute>;
export const FindModelAttribute = model({
  attribute_id: required(text),
  selector_key: text,
  attribute_name: text,
  is_expected_exact_phase: required(flag),
  is_expected_consistent_phase: required(flag),
  stability: required(number),
  differentiation_weight: required(number),
  percent_changes_from_first_found: number,
  average_target_match_similarity: number,
});

export type FindModel = ValueOf<typeof FindModel>;
export const FindModel = freeForm({
  workspace_id: text,
  selector_invariant_id: text,
  environment_id: text,
  model_variant_id: text,
  model_generation_version: number,
  digest_count: number,
  exact_phase_timeout_ms: number,
  consistent_phase_timeout_ms: number,
  created_time: moment,
  last_updated_time: moment,
  attributes: listOf(FindModelAttribute),
  app_state_attributes: listOf(AppStateModelAttribute),
});

/**
 * The same three ids stand flat in `FindModel`; here they are grouped so that `FindModelStatus`
 * can point to a model without carrying its attributes. A key with one id missing still fits the
 * type.
 */
export type FindModelKey = ValueOf<typeof FindModelKey>;
export const FindModelKey = model({
  workspace_id: text,
  selector_invariant_id: text,
  environment_id: text,
});

export type FindModelStatus = ValueOf<typeof FindModelStatus>;
export const FindModelStatus = model({
  key: one(FindModelKey),
  latest_digest_time: moment,
  created_time: moment,
  digest_count: number,
  model_generation_version: number,
});

export type FindModelQueryResult = ValueOf<typeof FindModelQueryResult>;
export const FindModelQueryResult = model({
  findModels: listOf(FindModel),
  cursor: readOnly(text),
});

/**
 * The counts and similarities are maps typed by `as`, whose type argument is erased on compiling.
 * The call receives no run-time description, so a wrong value in such a map is not caught by the
 * type. Most keys here are in camel case, unlike the neighbouring records.
 */
export type FindSummary = ValueOf<typeof FindSummary>;
export const FindSummary = freeForm({
  selectorUuid: text,
  locatedWithProperties: texts,
  locatorsCandidateCount: as<Record<string, number>>(),
  matcherMismatches: value,
  matcherCandidateCount: as<Record<string, number>>(),
  matcherSimilarity: as<Record<string, number>>(),
  selectorAttemptCount: number,
  candidateMatches: number,
  validMatches: number,
  firstFoundTime: moment,
});

export type FindSummarySelectorQueryResult = ValueOf<typeof FindSummarySelectorQueryResult>;
export const FindSummarySelectorQueryResult = model({
  selector_id: text,
  findsummaries: listOf(FindSummary),
  cursor: readOnly(text),
});

/**
 * Paging has two levels: this cursor moves through the selectors, while each entry has a cursor of
 * its own for the summaries of that selector. The two must not be swapped.
 */
export type FindSummaryQueryResult = ValueOf<typeof FindSummaryQueryResult>;
export const FindSummaryQueryResult = model({
  /** One word, as the service spells it. */
  findsummaries: listOf(FindSummarySelectorQueryResult),
  cursor: readOnly(text),
});

export type SelectorOverride = ValueOf<typeof SelectorOverride>;
export const SelectorOverride = freeForm({
  selector: value,
  selector_variant_id: text,
  accepted: flag,
  created_time: moment,
  journey_run_id: text,
  step_run_id: text,
});

/**
 * One record gathers the overrides of a selector in an environment. The list is required, so a
 * record with no overrides carries an empty list rather than leaving the field out.
 */
export type ZerezuzezoOverride = ValueOf<typeof ZerezuzezoOverride>;
export const ZerezuzezoOverride = model({
  id: required(text),
  environment_id: required(text),
  selector_id: required(text),
  selector_type: oneOf('ancestor', 'target'),
  find_type: oneOf('target_only', 'ancestor_target'),
  last_updated_time: required(moment),
  selector_overrides: required(listOf(SelectorOverride)),
});

export type ZerezuzezoOverrideQueryResult = ValueOf<typeof ZerezuzezoOverrideQueryResult>;
export const ZerezuzezoOverrideQueryResult = model({
  overrides: listOf(ZerezuzezoOverride),
});
