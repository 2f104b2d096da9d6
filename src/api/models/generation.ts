/*
 * Holds the requests and results for generated code, queries and descriptions, and for judging or
 * searching a screenshot. The screenshot requests share one optional context record, and the two
 * generation results share one group of fields. Ids for the prompt and session come back with a
 * result and appear again in the feedback record, which links a rating to what it rates.
 */
import {
  answer,
  flag,
  listOf,
  model,
  moment,
  number,
  one,
  required,
  text,
  texts,
  type ValueOf,
  value,
} from './define.ts';
import { MobilePlatformEnum, TestTypeEnum } from './shared.ts';
import { SnippetParameter, SnippetTypeEnum } from './snippets.ts';

/**
 * The names mix camel case with `api_description`. They are the property names of the record
 * itself, so making them uniform would change the data and not just the style.
 */
export type TestCreationContext = ValueOf<typeof TestCreationContext>;
export const TestCreationContext = model({
  applicationId: text,
  environmentId: text,
  sessionId: text,
  testInvariantId: text,
  testRunId: text,
  url: text,
  testType: one(TestTypeEnum),
  mobilePlatform: one(MobilePlatformEnum),
  api_description: text,
  variables: value,
});

/**
 * Built with `answer`, although `GenerateCodeRequest` carries it as its `override`. Switching it
 * to `model` for the look of it may change how it is handled.
 */
export type GenAiOverrideOptions = ValueOf<typeof GenAiOverrideOptions>;
export const GenAiOverrideOptions = answer({
  model_id: text,
  meta_prompt: text,
  temperature: number,
});

/**
 * Only the workspace is required. A request without `prompt` or `snippet_type` fits the type, so
 * such gaps do not show up on compiling.
 */
export type GenerateCodeRequest = ValueOf<typeof GenerateCodeRequest>;
export const GenerateCodeRequest = model({
  workspace_id: required(text),
  snippet_type: one(SnippetTypeEnum),
  test_type: one(TestTypeEnum),
  name: text,
  prompt: text,
  additional_context: text,
  parameters: listOf(SnippetParameter),
  current_snippet: text,
  session_id: text,
  override: one(GenAiOverrideOptions),
});

/**
 * The fields that code and query results have in common. `success` is not marked required, so a
 * missing flag has to be told apart from `false`.
 */
const generated = {
  body: text,
  description: text,
  prompt_id: text,
  session_id: text,
  success: flag,
  title: text,
  user_id: text,
  workspace_id: text,
};

export type GenerateCodeResult = ValueOf<typeof GenerateCodeResult>;
export const GenerateCodeResult = model(generated);

export type GeneratedQueryParameter = ValueOf<typeof GeneratedQueryParameter>;
export const GeneratedQueryParameter = model({
  name: text,
  value: value,
});

/**
 * Adds two forms of query, `query` as text and `nosql_operation` as a free value. Neither is
 * required and nothing rules out both, so look at which one is set.
 */
export type GenerateQueryResult = ValueOf<typeof GenerateQueryResult>;
export const GenerateQueryResult = model({
  ...generated,
  query: text,
  nosql_operation: value,
  parameters: listOf(GeneratedQueryParameter),
});

export type GenerateAiDescriptionRequest = ValueOf<typeof GenerateAiDescriptionRequest>;
export const GenerateAiDescriptionRequest = model({
  screenshot: required(text),
  screenshot_mime_type: text,
  context: one(TestCreationContext),
});

export type GenerateAiDescriptionResponse = ValueOf<typeof GenerateAiDescriptionResponse>;
export const GenerateAiDescriptionResponse = model({
  description: required(text),
});

/**
 * The rating is kept as a number and as raw text, and either may be absent.
 */
export type PromptFeedback = ValueOf<typeof PromptFeedback>;
export const PromptFeedback = model({
  prompt_id: text,
  session_id: text,
  rating: number,
  rating_raw: text,
  timestamp: moment,
  user_id: text,
  workspace_id: required(text),
});

export type AnalysisEvaluateAssertionRequest = ValueOf<typeof AnalysisEvaluateAssertionRequest>;
export const AnalysisEvaluateAssertionRequest = model({
  workspace_id: required(text),
  screenshot: required(text),
  screenshot_mime_type: text,
  user_prompt: required(text),
  meta_prompt: text,
  criteria: texts,
  context: one(TestCreationContext),
});

/**
 * `success` and `explanation` are both required, so a reason comes with a positive verdict as well
 * as with a negative one.
 */
export type AnalysisEvaluateAssertionResponse = ValueOf<typeof AnalysisEvaluateAssertionResponse>;
export const AnalysisEvaluateAssertionResponse = model({
  workspace_id: required(text),
  success: required(flag),
  assertion_criteria: text,
  explanation: required(text),
  summary: text,
});

export type TextSimilarityCandidateEvaluation = ValueOf<typeof TextSimilarityCandidateEvaluation>;
export const TextSimilarityCandidateEvaluation = model({
  evaluated_text: text,
  is_relevant: flag,
});

export type FindElementImageRequest = ValueOf<typeof FindElementImageRequest>;
export const FindElementImageRequest = model({
  screenshot: required(text),
  screenshot_mime_type: text,
  description: required(text),
  context: one(TestCreationContext),
});

export type FindElementImageResponseBoundingBox = ValueOf<typeof FindElementImageResponseBoundingBox>;
export const FindElementImageResponseBoundingBox = model({
  x: number,
  y: number,
  height: number,
  width: number,
});

/**
 * Only `found` is required. The box is optional even when `found` is true, and so are its four
 * numbers, so check each before computing a position such as `x + width / 2`.
 */
export type FindElementImageResponse = ValueOf<typeof FindElementImageResponse>;
export const FindElementImageResponse = model({
  found: required(flag),
  bounding_box: one(FindElementImageResponseBoundingBox),
});
