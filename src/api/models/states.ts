/*
 * Describes what was observed about an application during test runs: state attributes, detections,
 * insights and visual changes. AppStateAttribute is a base shape whose value_type selects a number
 * or string subtype, and the subtypes in turn are built from the base. StateDetection is a flat
 * record that locates an observation by plan, run, journey, flow, step and action. The query
 * results wrap lists of detections and insights with a cursor.
 */
import {
  answer,
  dateTime,
  flag,
  freeForm,
  listOf,
  model,
  moment,
  number,
  one,
  oneOf,
  record,
  required,
  type Subtypes,
  subtype,
  text,
  texts,
  type ValueOf,
  value,
} from './define.ts';
import { stamps } from './fields.ts';
import { Tag, TestTypeEnum } from './shared.ts';

/**
 * The base holds what both kinds share; found_value and target_value exist only on the subtypes,
 * so check value_type before reading them.
 */
export type AppStateAttribute = ValueOf<typeof AppStateAttribute>;
export const AppStateAttribute = model(
  {
    attribute_id: required(text),
    value_type: required(oneOf('string', 'number')),
    did_match_target: flag,
    target_match_similarity: number,
  },
  {
    by: 'value_type',
    // The map sits in a function because both subtypes are declared further down and themselves
    // need this base. Reading them directly at this point would throw, as their constants are not
    // yet initialised. Its keys must match the values allowed for value_type.
    subtypes: (): Subtypes => ({ number: AppStateNumberAttribute, string: AppStateStringAttribute }),
  },
);

/**
 * Also has a value_type, but without subtypes: expected_value is untyped, and recent_values are
 * texts even when the type is 'number', so numbers there need converting.
 */
export type AppStateModelAttribute = ValueOf<typeof AppStateModelAttribute>;
export const AppStateModelAttribute = model({
  attribute_id: required(text),
  is_expected: required(flag),
  stability: required(number),
  value_type: required(oneOf('string', 'number')),
  recent_values: texts,
  expected_value: value,
  standard_deviation: number,
  is_value_truncated: flag,
  average_target_match_similarity: number,
});

/**
 * Uses the same field names as the string subtype with another type, so a comparison such as
 * found_value less than target_value is numeric here but would be alphabetical there.
 */
export type AppStateNumberAttribute = ValueOf<typeof AppStateNumberAttribute>;
export const AppStateNumberAttribute = subtype(AppStateAttribute, {
  found_value: number,
  target_value: number,
});

/**
 * When is_found_value_truncated is set, found_value is not the full text, so an equality test with
 * target_value can fail for that reason alone.
 */
export type AppStateStringAttribute = ValueOf<typeof AppStateStringAttribute>;
export const AppStateStringAttribute = subtype(AppStateAttribute, {
  found_value: text,
  target_value: text,
  is_found_value_truncated: flag,
});

export type StateDetectionUserMetadata = ValueOf<typeof StateDetectionUserMetadata>;
export const StateDetectionUserMetadata = model({
  review_status: text,
});

/**
 * Positions come in two families, source indexes and run indexes, and should not be mixed when
 * locating an action. Plan and run ids also appear under two names each, such as run_policy_id and
 * plan_id, with no rule here that both are filled.
 */
export type StateDetection = ValueOf<typeof StateDetection>;
export const StateDetection = model({
  id: text,
  organization_id: text,
  workspace_id: text,
  environment_id: text,
  application_id: text,
  deployment_id: text,
  credentials_id: text,
  run_policy_id: text,
  plan_id: text,
  ...stamps,
  expire_datetime: dateTime,
  run_policy_execution_id: text,
  plan_run_id: text,
  test_type: one(TestTypeEnum),
  journey_run_id: text,
  test_script_id: text,
  journey_id: text,
  journey_invariant_id: text,
  operation_id: text,
  flow_id: text,
  flow_invariant_id: text,
  action_code: text,
  action_index: number,
  flow_step_index: number,
  flow_source_index_in_journey: number,
  step_source_index_in_flow: number,
  action_source_index_in_step: number,
  cumulative_action_source_index_in_flow: number,
  flow_run_index_in_journey: number,
  step_run_index_in_flow: number,
  action_run_index_in_step: number,
  cumulative_action_run_index_in_flow: number,
  step_id_in_journey: text,
  step_id_in_flow: text,
  step_run_id: text,
  group_id: text,
  model_id: text,
  model_version: value,
  resource: value,
  category: text,
  current_state: value,
  properties: value,
  features_used: value,
  grouping_fields: value,
  is_ad_hoc_run: flag,
  is_transient: flag,
  is_indeterminate: flag,
  should_retry: flag,
  branch_name: text,
  browser: text,
  browser_version: text,
  execution_runner_version: text,
  emulation_mode: text,
  device_emulation_id: text,
  device_emulation_preset_type: text,
  window_start_time: moment,
  tags: listOf(Tag),
  useful: flag,
  correct: flag,
  user_metadata: one(StateDetectionUserMetadata),
});

/**
 * The list key is stateDetections in camel case, although the fields inside each item use snake
 * case.
 */
export type StateDetectionQueryResult = ValueOf<typeof StateDetectionQueryResult>;
export const StateDetectionQueryResult = answer({
  stateDetections: listOf(StateDetection),
  cursor: text,
});

/**
 * Properties are declared as a record, narrower than the plain value used for properties in
 * StateDetection, and their content is not tied to insight_type.
 */
export type Insight = ValueOf<typeof Insight>;
export const Insight = freeForm({
  id: text,
  workspace_id: text,
  insight_type: text,
  test_run_id: text,
  plan_run_id: text,
  journey_id: text,
  message: text,
  properties: record,
  created_time: moment,
  created_by_id: text,
});

export type InsightQueryResult = ValueOf<typeof InsightQueryResult>;
export const InsightQueryResult = answer({
  insights: listOf(Insight),
  cursor: text,
});

export type VisualChangeResults = ValueOf<typeof VisualChangeResults>;
export const VisualChangeResults = model({
  visual_change_bounding_boxes: value,
  dynamic_content_bounding_boxes: value,
});
