/*
 * Describes flows, their versions, the steps and elements inside them, and the messages that query
 * or update them. `Flow` is the centre: it joins the shared field groups for an entity and its
 * version with the script, steps and variables, and the query and update records carry it whole.
 * Smaller records refer to a flow by id or to a step by its index. Each type is derived from the
 * schema const of the same name.
 */
import {
  answer,
  as,
  enumeration,
  flag,
  type Json,
  listOf,
  mapOf,
  model,
  number,
  one,
  oneOf,
  readOnly,
  record,
  required,
  text,
  texts,
  type ValueOf,
  value,
} from './define.ts';
import { invariant, mergedVariant, variant } from './fields.ts';
import { FileReference } from './files.ts';
import { MobileTrainingInfo } from './mobile.ts';
import { Label, MobilePlatformEnum, VariantVersion } from './shared.ts';
import { SnippetReference } from './snippets.ts';

export type FlowTypeEnum = ValueOf<typeof FlowTypeEnum>;
export const FlowTypeEnum = enumeration(
  'validate_page',
  'login',
  'verify_url',
  'zerezuzezo',
  'check_links',
  'visual_page_validation',
  'api',
  'mobile',
);

export type ImportSourceId = ValueOf<typeof ImportSourceId>;
export const ImportSourceId = enumeration('postman', 'selenium_node_proxy', 'selenium_java_agent');

export type FlowVersionAllOfStepAnnotations = ValueOf<typeof FlowVersionAllOfStepAnnotations>;
export const FlowVersionAllOfStepAnnotations = model({
  description: text,
  note: text,
});

export type UserDefinedInputVariable = ValueOf<typeof UserDefinedInputVariable>;
export const UserDefinedInputVariable = model({
  name: required(text),
  default_value: text,
});

export type UserDefinedOutputVariable = ValueOf<typeof UserDefinedOutputVariable>;
export const UserDefinedOutputVariable = model({
  name: required(text),
});

export type UserDefinedVariables = ValueOf<typeof UserDefinedVariables>;
export const UserDefinedVariables = model({
  inputs: listOf(UserDefinedInputVariable),
  outputs: listOf(UserDefinedOutputVariable),
});

/**
 * An entry links one step to one feature, so a step with two features needs two entries with the
 * same `step_index`.
 */
export type StepFeature = ValueOf<typeof StepFeature>;
export const StepFeature = model({
  step_index: number,
  feature_id: text,
});

/**
 * One flat record for the entity and one of its versions. `latest_version` comes from the entity
 * and `version` from the version: 5 and 3 together mean that this is an older version with newer
 * ones after it.
 */
export type Flow = ValueOf<typeof Flow>;
/**
 * In an object literal a later key replaces an earlier one without an error, so a new field must
 * not reuse a name from the three spread groups. `api_steps` names `item` as a list and lets other
 * keys hold JSON, while `json_steps` names `steps` alone; both shapes exist for the compiler only.
 */
export const Flow = model({
  ...invariant,
  flow_type: one(FlowTypeEnum),
  reusable: flag,
  description: text,
  labels: listOf(Label),
  source_control_tags: as<Record<string, number>>(),
  import_source_id: one(ImportSourceId),
  import_source_version: text,
  mobile_platform: one(MobilePlatformEnum),
  ...variant,
  variant_last_updated_by_app_version: text,
  script: text,
  script_description: text,
  step_annotations: mapOf(FlowVersionAllOfStepAnnotations),
  selectors: value,
  file_references: listOf(FileReference),
  snippet_references: listOf(SnippetReference),
  variables: one(UserDefinedVariables),
  parameters: listOf(UserDefinedInputVariable),
  step_features: listOf(StepFeature),
  page_urls: texts,
  api_steps: as<{ item?: Json[] } & Record<string, Json>>(),
  json_steps: as<{ steps?: Json[] }>(),
  mobile_training_info: one(MobileTrainingInfo),
  created_by_app_version: text,
  url: text,
  ...mergedVariant,
});

/**
 * Holds the invariant id but no version, so a summary can be matched to a flow but not to one
 * particular version of it.
 */
export type FlowSummary = ValueOf<typeof FlowSummary>;
export const FlowSummary = model({
  workspace_id: text,
  flow_invariant_id: text,
  flow_annotated_steps: value,
  flow_summary: text,
  flow_description: text,
  usage_count: number,
});

export type FlowQueryResult = ValueOf<typeof FlowQueryResult>;
export const FlowQueryResult = answer({
  flows: listOf(Flow),
  flow_summaries: listOf(FlowSummary),
  cursor: text,
});

export type FlowVariantVersionQueryResult = ValueOf<typeof FlowVariantVersionQueryResult>;
export const FlowVariantVersionQueryResult = model({
  invariant_id: text,
  latest_version: number,
  versions: readOnly(listOf(VariantVersion)),
  flows: readOnly(listOf(Flow)),
  cursor: readOnly(text),
});

/**
 * The update type is set per flow, so one `FlowUpdate` can mix new flows with changed ones. `flow`
 * is not marked required, and an entry without it still fits the type.
 */
export type FlowUpdateFlows = ValueOf<typeof FlowUpdateFlows>;
export const FlowUpdateFlows = model({
  update_type: oneOf('create', 'update'),
  e_tag: text,
  flow: one(Flow),
  tracking_id: text,
});

export type FlowUpdate = ValueOf<typeof FlowUpdate>;
export const FlowUpdate = model({
  flows: listOf(FlowUpdateFlows),
});

/**
 * The type and the value are not tied to each other: `fixed` with a string, or `none` with a
 * number, also fits. Code that reads the value has to check `iteration_type` and then whether it
 * got a number or a string.
 */
export type IterationConfiguration = ValueOf<typeof IterationConfiguration>;
export const IterationConfiguration = model({
  iteration_type: oneOf('fixed', 'variable', 'list', 'none'),
  iteration_value: as<number | string>(),
});

export type FlowConfiguration = ValueOf<typeof FlowConfiguration>;
export const FlowConfiguration = model({
  iterations: one(IterationConfiguration),
  parameters: record,
});

/**
 * Holds two lists of step ids, one for the flow and one for the journey. The schema does not
 * promise equal lengths, so check before pairing them by position.
 */
export type FlowStepIds = ValueOf<typeof FlowStepIds>;
export const FlowStepIds = model({
  flowInvariantId: text,
  flowId: text,
  flowSourceIndexInTest: number,
  flowReusable: flag,
  flowType: text,
  stepIdsInFlow: texts,
  stepIdsInJourney: texts,
});

export type EntityStepIds = ValueOf<typeof EntityStepIds>;
export const EntityStepIds = model({
  entityInvariantId: text,
  journeyRunId: text,
  entityId: text,
  stepIdsByFlow: listOf(FlowStepIds),
});

export type StepElementBoundingBox = ValueOf<typeof StepElementBoundingBox>;
export const StepElementBoundingBox = model({
  x: number,
  y: number,
  width: number,
  height: number,
});

/**
 * Describes a single element of a step. Several elements of one step share a `step_index`, so the
 * index alone is not a unique key.
 */
export type StepElement = ValueOf<typeof StepElement>;
export const StepElement = model({
  step_index: number,
  element_screenshot_uri: text,
  page_screenshot_uri: text,
  bounding_box: one(StepElementBoundingBox),
  selector_invariant_id: text,
  selector_is_target: flag,
});

export type StepElementQueryResult = ValueOf<typeof StepElementQueryResult>;
export const StepElementQueryResult = answer({
  elements: listOf(StepElement),
});

/**
 * Both the description and `limit` are required, so the caller has to choose a limit; the other
 * fields are optional.
 */
export type QueryEntityByTaskParameters = ValueOf<typeof QueryEntityByTaskParameters>;
export const QueryEntityByTaskParameters = model({
  task_description: required(text),
  limit: required(number),
  flow_type: one(FlowTypeEnum),
  mobile_platform: one(MobilePlatformEnum),
  application_id: text,
});

export type ReextractSelectorsResponse = ValueOf<typeof ReextractSelectorsResponse>;
export const ReextractSelectorsResponse = answer({
  modified: required(flag),
});
