/*
 * Describes the HTTP calls for tests, overrides, finds, find models and find summaries as five
 * tables handed to resource(). An entry pairs a method name with a verb and a path template,
 * followed by the request's inputs: names wrapped in need(), bare names, a body with its name, or
 * the spread page entries. The type given to answers<T>() exists only at compile time, so nothing
 * in these tables checks a reply against it.
 */
import type {
  EntityStepIds,
  FindDigest,
  FindModelQueryResult,
  FindSummaryQueryResult,
  FlowQueryResult,
  SelectorOverride,
  Test,
  TestQueryResult,
  TestRunBillingSummary,
  TestVariantVersionQueryResult,
  ZerezuzezoOverride,
  ZerezuzezoOverrideQueryResult,
} from '../../models/index.ts';
import { body, del, get, ifMatch, need, page, patch, post } from '../operation.ts';
import { resource } from '../resource.ts';

/**
 * Paths are written out per entry because they follow no single pattern: one test is under
 * /test/journey/{id}, the collection under /test/journeys, and metadata is patched through
 * /test/{id}/metadata or, for the legacy entry, /test/journey/{id}/metadata. The tag is
 * source_control_tag for the billing estimate but sourceControlTag in getTest and getFlowsInTest,
 * so don't copy one name to the other.
 */
export const { TestApi, TestApiFactory, TestApiFetchParamCreator, TestApiFp } = resource('TestApi', {
  addLabelsToTests: patch('/test/journeys/addLabels', need('ids'), body<string>('label')),
  createTest: post('/test/journeys', body<Test>('test'), 'branch').answers<Test>(),
  duplicateTestWithCustomLoginFlow: post(
    '/test/journey/{id}/duplicateCustomLogin',
    need('flow_id'),
  ).answers<Test>(),
  getEstimatedBillingSummary: get(
    '/test/journey/{id}/billingEstimate',
    'source_control_tag',
  ).answers<TestRunBillingSummary>(),
  getFlowsInTest: get('/test/journey/{id}/flows', 'sourceControlTag').answers<FlowQueryResult>(),
  getStepIdsInTestByFlow: get(
    '/test/journey/{journey_invariant_id}/stepIdsByFlow',
    need('flow_variant_ids'),
  ).answers<EntityStepIds>(),
  getStepIdsInTestByTestRun: get(
    '/test/journey/{journey_invariant_id}/stepIds',
    need('journey_run_ids'),
  ).answers<EntityStepIds>(),
  getTest: get('/test/journey/{id}', 'sourceControlTag').answers<Test>(),
  getTestMetadata: get('/test/{id}/metadata'),
  listTestVersions: get('/test/journey/{id}/version').answers<TestVariantVersionQueryResult>(),
  queryTests: get(
    '/test/journeys',
    need('organization_id'),
    'include_labels',
    'exclude_labels',
    'include_test_case_ids',
    'branch',
    'branch_changes_only',
    ...page,
  ).answers<TestQueryResult>(),
  queryTestsByType: get(
    '/test/journeysByType',
    need('organization_id'),
    need('test_type'),
    'branch',
    ...page,
  ).answers<TestQueryResult>(),
  recoverTest: post('/recover/test/{id}').response(),
  removeTest: del('/test/journey/{id}').response(),
  removeTests: post('/test/journeys/removeMultiple', body<string[]>('requestBody')).response(),
  updateTest: patch(
    '/test/journey/{id}',
    body<Test>('test'),
    'branch',
    ifMatch,
    'force',
    'field_mask',
  ).answers<Test>(),
  updateTestMetadata: patch('/test/{id}/metadata', body('testMetadata'), ifMatch, 'field_mask'),
  updateTestMetadataLegacy: patch('/test/journey/{id}/metadata', body('testMetadata'), ifMatch, 'field_mask'),
});

/**
 * Three entries end in answers<T>(), while the rollback for a whole test run ends in response()
 * and so states no result type. The list of overrides hangs below the test's path, not below
 * /zerezuzezoOverrides.
 */
export const {
  ZerezuzezoOverrideApi,
  ZerezuzezoOverrideApiFactory,
  ZerezuzezoOverrideApiFetchParamCreator,
  ZerezuzezoOverrideApiFp,
} = resource('ZerezuzezoOverrideApi', {
  createSelectorOverride: post(
    '/zerezuzezoOverrides/{selector_id}',
    body<SelectorOverride>('selectorOverride'),
  ).answers<ZerezuzezoOverride>(),
  getTestScriptOverrides: get(
    '/test/journey/{test_id}/overrides',
    need('environment_id'),
    'branch',
  ).answers<ZerezuzezoOverrideQueryResult>(),
  rollbackZerezuzezoOverride: post(
    '/zerezuzezoOverrides/{id}/rollback',
    'selector_variant_id',
  ).answers<ZerezuzezoOverride>(),
  rollbackZerezuzezoOverridesFromTestRun: post('/testRuns/{test_run_id}/rollbackOverrides').response(),
});

/**
 * FindDigest types both the payload and the result, so changing it alters both sides of the call.
 */
export const { FindApi, FindApiFactory, FindApiFetchParamCreator, FindApiFp } = resource('FindApi', {
  createFindDigest: post('/finds', body<FindDigest>('findDigest')).answers<FindDigest>(),
});

export const { FindModelApi, FindModelApiFactory, FindModelApiFetchParamCreator, FindModelApiFp } = resource(
  'FindModelApi',
  {
    getTestFindModels: get(
      '/findModel/test/{test_id}',
      need('environment_id'),
    ).answers<FindModelQueryResult>(),
  },
);

/**
 * Here test_id goes through need() on a fixed path; in getTestFindModels it is a placeholder in
 * the path.
 */
export const { FindSummaryApi, FindSummaryApiFactory, FindSummaryApiFetchParamCreator, FindSummaryApiFp } =
  resource('FindSummaryApi', {
    queryFindSummarys: get(
      '/findSummarys',
      need('test_id'),
      need('environment_id'),
      ...page,
    ).answers<FindSummaryQueryResult>(),
  });
