/*
 * Describes test steps and the requests and responses used to generate them. Step is a base shape
 * that stepType resolves to a group, an assertion, a flow or an API step; groups hold further
 * steps, so the whole forms a tree. Generation responses return such trees, while the next-step
 * shapes at the end use a separate, flatter step form. Base shapes name their subtypes through
 * functions, since base and subtype refer to each other.
 */
import {
  ApiConfiguration,
  ApiTestAssertion,
  ApiTestStepRequestDefinition,
  ApiTestVariable,
} from './api-tests.ts';
import {
  enumeration,
  listOf,
  model,
  number,
  one,
  oneOf,
  type Subtypes,
  subtype,
  text,
  type ValueOf,
  value,
} from './define.ts';
import { FlowConfiguration } from './flows.ts';
import { TestCreationContext } from './generation.ts';

export type Step = ValueOf<typeof Step>;
export const Step = model(
  {
    intent: text,
    stepType: oneOf('step_group', 'assert_step', 'flow', 'api_test_step'),
  },
  {
    by: 'stepType',
    // Deferred because the four subtypes are built from Step and so cannot exist yet. The declared
    // return type also keeps the compiler from inferring Step through types that depend on Step. A
    // new kind needs both an entry here and a value in stepType.
    subtypes: (): Subtypes => ({
      api_test_step: ApiTestStep,
      assert_step: AssertStep,
      flow: FlowStep,
      step_group: StepGroup,
    }),
  },
);

/**
 * The children are Steps again, so groups can nest to any depth and code visiting them has to
 * recurse.
 */
export type StepGroup = ValueOf<typeof StepGroup>;
export const StepGroup = subtype(Step, {
  steps: listOf(Step),
});

/**
 * Extends StepGroup rather than Step, so a flow has child steps too. A walk that descends only
 * when stepType is 'step_group' would miss them.
 */
export type FlowStep = ValueOf<typeof FlowStep>;
export const FlowStep = subtype(StepGroup, {
  flow_id: text,
  flow_configuration: one(FlowConfiguration),
});

/**
 * There is one condition type at present, yet it still goes through the same lookup; adding
 * another means extending both the oneOf list and the map.
 */
export type AssertStepConditionDescriptor = ValueOf<typeof AssertStepConditionDescriptor>;
export const AssertStepConditionDescriptor = model(
  {
    conditionType: oneOf('ai_prompt'),
  },
  { by: 'conditionType', subtypes: (): Subtypes => ({ ai_prompt: AssertStepConditionDescriptorAi }) },
);

/**
 * The onFailure field is not required, so code acting on a failed assertion must also decide what
 * an absent value means.
 */
export type AssertStep = ValueOf<typeof AssertStep>;
export const AssertStep = subtype(Step, {
  onFailure: oneOf('continue_on_failure', 'fail_at_end', 'fail_immediately'),
  conditionDescriptor: one(AssertStepConditionDescriptor),
});

export type ApiTestStep = ValueOf<typeof ApiTestStep>;
export const ApiTestStep = subtype(Step, {
  name: text,
  request: one(ApiTestStepRequestDefinition),
  assertions: listOf(ApiTestAssertion),
  variables: listOf(ApiTestVariable),
});

/**
 * Reached through AssertStep's conditionDescriptor when conditionType is 'ai_prompt'; the prompt
 * fields do not exist on the base, so check the type first.
 */
export type AssertStepConditionDescriptorAi = ValueOf<typeof AssertStepConditionDescriptorAi>;
export const AssertStepConditionDescriptorAi = subtype(AssertStepConditionDescriptor, {
  userPrompt: text,
  criteria: text,
});

export type StepGenerationRequest = ValueOf<typeof StepGenerationRequest>;
export const StepGenerationRequest = model({
  intent: text,
  context: one(TestCreationContext),
});

export type StepGenerationResponse = ValueOf<typeof StepGenerationResponse>;
export const StepGenerationResponse = model({
  api_test_configuration: one(ApiConfiguration),
  steps: listOf(Step),
  prompt_id: text,
  session_id: text,
});

/**
 * Carries the same kinds of data as StepGenerationResponse under other names, test_configuration
 * and step_groups. Despite that name the list accepts any Step, not only groups.
 */
export type ApiTestGenerationResponse = ValueOf<typeof ApiTestGenerationResponse>;
export const ApiTestGenerationResponse = model({
  test_configuration: one(ApiConfiguration),
  step_groups: listOf(Step),
});

/**
 * Takes ApiTestStep and not the wider Step, so a mixed list has to be filtered by stepType first.
 */
export type ApiFlowMetadataGenerationRequest = ValueOf<typeof ApiFlowMetadataGenerationRequest>;
export const ApiFlowMetadataGenerationRequest = model({
  stepsList: listOf(ApiTestStep),
  variables: value,
});

export type ApiFlowMetadataGenerationResponse = ValueOf<typeof ApiFlowMetadataGenerationResponse>;
export const ApiFlowMetadataGenerationResponse = model({
  name: text,
});

export type MetadataFieldName = ValueOf<typeof MetadataFieldName>;
export const MetadataFieldName = enumeration('name', 'description');

/**
 * The fields list says which values are wanted, while the response has both as optional, so read
 * only what was asked for and allow for its absence.
 */
export type MetadataGenerationRequest = ValueOf<typeof MetadataGenerationRequest>;
export const MetadataGenerationRequest = model({
  fields: listOf(MetadataFieldName),
  entityType: oneOf('api_flow'),
  api_flow_generation_request: one(ApiFlowMetadataGenerationRequest),
});

export type MetadataGenerationResponse = ValueOf<typeof MetadataGenerationResponse>;
export const MetadataGenerationResponse = model({
  name: text,
  description: text,
});

/**
 * Unrelated to Step: stepType is free text here and stepParams untyped, so the subtype lookup
 * above does not apply.
 */
export type NextStepGenerationStep = ValueOf<typeof NextStepGenerationStep>;
export const NextStepGenerationStep = model({
  stepType: text,
  stepDescription: text,
  stepParams: value,
});

/**
 * The tasks are untyped, so nothing ties currentTaskIndex to their number; check the range before
 * using it as an index.
 */
export type NextStepGenerationContext = ValueOf<typeof NextStepGenerationContext>;
export const NextStepGenerationContext = model({
  currentTaskIndex: number,
  tasks: value,
  taskPreviousSteps: value,
  executedSteps: listOf(NextStepGenerationStep),
});

export type NextStepGenerationRequest = ValueOf<typeof NextStepGenerationRequest>;
export const NextStepGenerationRequest = model({
  screenshot: text,
  context: one(NextStepGenerationContext),
  state: text,
});

/**
 * Returned steps have the same shape as executedSteps in the context, so they can be added there
 * without conversion. Both request and response have a text state.
 */
export type NextStepGenerationResponse = ValueOf<typeof NextStepGenerationResponse>;
export const NextStepGenerationResponse = model({
  steps: listOf(NextStepGenerationStep),
  state: text,
});
