/*
 * Declares the endpoints that analyse test runs, judge assertions and finds, and generate steps,
 * metadata and descriptions. Every operation is a POST with a typed body, even those that only ask
 * a question, because the input is a structured model too rich for a query string. No path has a
 * placeholder, and there is no paging or If-Match input. A call is therefore complete in itself:
 * what it works on comes from the body and, for the generate paths, a workspace.
 */
import type {
  AnalysisEvaluateAssertionRequest,
  AnalysisEvaluateAssertionResponse,
  ApiFlowMetadataGenerationRequest,
  ApiFlowMetadataGenerationResponse,
  FindElementImageRequest,
  FindElementImageResponse,
  FindEvaluateAttributesRequest,
  FindEvaluateAttributesResponse,
  FindEvaluateTextSimilarityRequest,
  FindEvaluateTextSimilarityResponse,
  GenerateAiDescriptionRequest,
  GenerateAiDescriptionResponse,
  NextStepGenerationRequest,
  NextStepGenerationResponse,
  PromptFeedback,
  StepGenerationRequest,
  StepGenerationResponse,
  TestRunAnalysisRequest,
  TestRunAnalysisResponse,
} from '../../models/index.ts';
import { body, need, post } from '../operation.ts';
import { resource } from '../resource.ts';

/**
 * Each entry has its own request and response pair, so the five can't share a body even where they
 * look alike, as with the two find evaluations. No workspace parameter is declared here, unlike
 * the generate entries below; whatever context is needed has to be in the body.
 */
export const { AnalysisApi, AnalysisApiFactory, AnalysisApiFetchParamCreator, AnalysisApiFp } = resource(
  'AnalysisApi',
  {
    analyzeTestRun: post(
      '/analysis/testRun',
      body<TestRunAnalysisRequest>('testRunAnalysisRequest'),
    ).answers<TestRunAnalysisResponse>(),
    evaluateAssertion: post(
      '/analysis/assertion',
      body<AnalysisEvaluateAssertionRequest>('analysisEvaluateAssertionRequest'),
    ).answers<AnalysisEvaluateAssertionResponse>(),
    evaluateFindAttributes: post(
      '/analysis/findAttributes',
      body<FindEvaluateAttributesRequest>('findEvaluateAttributesRequest'),
    ).answers<FindEvaluateAttributesResponse>(),
    evaluateFindTextSimilarity: post(
      '/analysis/findTextSimilarity',
      body<FindEvaluateTextSimilarityRequest>('findEvaluateTextSimilarityRequest'),
    ).answers<FindEvaluateTextSimilarityResponse>(),
    generateDescription: post(
      '/analysis/description',
      body<GenerateAiDescriptionRequest>('generateAiDescriptionRequest'),
    ).answers<GenerateAiDescriptionResponse>(),
  },
);

/**
 * The workspace goes beside the body as workspaceId. Other modules spell the same kind of
 * parameter workspace_id, and the two are different names on the wire.
 */
export const {
  MetadataGenerationApi,
  MetadataGenerationApiFactory,
  MetadataGenerationApiFetchParamCreator,
  MetadataGenerationApiFp,
} = resource('MetadataGenerationApi', {
  generateApiFlowMetadata: post(
    '/generate/metadata/apiFlow',
    need('workspaceId'),
    body<ApiFlowMetadataGenerationRequest>('apiFlowMetadataGenerationRequest'),
  ).answers<ApiFlowMetadataGenerationResponse>(),
});

/**
 * The only entry in this module that ends in response, so callers get no result model back from
 * submitting feedback.
 */
export const { PromptApi, PromptApiFactory, PromptApiFetchParamCreator, PromptApiFp } = resource(
  'PromptApi',
  {
    submitPromptFeedback: post('/prompts/feedback', body<PromptFeedback>('promptFeedback')).response(),
  },
);

/**
 * Both generators need workspaceId as well as a body, but the request and response models differ,
 * so a result from one isn't typed as input to the other.
 */
export const {
  TestGenerationApi,
  TestGenerationApiFactory,
  TestGenerationApiFetchParamCreator,
  TestGenerationApiFp,
} = resource('TestGenerationApi', {
  generateNextSteps: post(
    '/generate/nextSteps',
    need('workspaceId'),
    body<NextStepGenerationRequest>('nextStepGenerationRequest'),
  ).answers<NextStepGenerationResponse>(),
  generateSteps: post(
    '/generate/steps',
    need('workspaceId'),
    body<StepGenerationRequest>('stepGenerationRequest'),
  ).answers<StepGenerationResponse>(),
});

/**
 * A single POST to the collection path. The element to look for is described wholly by the body,
 * and the answer arrives in the same exchange, with no id to read back later.
 */
export const { VisualFindApi, VisualFindApiFactory, VisualFindApiFetchParamCreator, VisualFindApiFp } =
  resource('VisualFindApi', {
    findElementImage: post(
      '/visualFinds',
      body<FindElementImageRequest>('findElementImageRequest'),
    ).answers<FindElementImageResponse>(),
  });
