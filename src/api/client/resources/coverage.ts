import {
  type CoverageCurrentSources,
  type CoverageExclusion,
  type CoverageExclusionsResult,
  type CoveragePageGroup,
  type CoveragePageGroupsResult,
  type CoverageQueryResult,
  type CoverageRefresh,
  type CoverageSummaryQueryResult,
  membersOf,
} from '../../models/index.ts';
import { body, get, need, page, patch, post } from '../operation.ts';
import { resource } from '../resource.ts';

export const QueryCoverageSortByEnum = membersOf(
  'journey_count',
  'assertion_count',
  'interaction_count',
  'incoming_links_count',
  'depth_from_root_page',
  'dom_interactive_elements_count',
  'speed_index',
  'usage_unique_users',
  'usage_total_visits',
);
export const QueryCoverageSortOrderEnum = membersOf('asc', 'desc');

export const { CoverageApi, CoverageApiFactory, CoverageApiFetchParamCreator, CoverageApiFp } = resource(
  'CoverageApi',
  {
    createOrUpdateExclusion: post(
      '/test/coverage/workspace/{workspace_id}/exclusions',
      body<CoverageExclusion>('coverageExclusion'),
    ).answers<CoverageExclusion>(),
    createOrUpdatePageGroup: post(
      '/test/coverage/workspace/{workspace_id}/application/{application_id}/pageGroups',
      body<CoveragePageGroup>('coveragePageGroup'),
    ).answers<CoveragePageGroup>(),
    getAllExclusions: get(
      '/test/coverage/workspace/{workspace_id}/exclusions',
      ...page,
    ).answers<CoverageExclusionsResult>(),
    getExclusion: get('/test/coverage/workspace/{workspace_id}/exclusions/{id}').answers<CoverageExclusion>(),
    getPageGroup: get(
      '/test/coverage/workspace/{workspace_id}/application/{application_id}/pageGroups',
      ...page,
    ).answers<CoveragePageGroupsResult>(),
    queryCoverage: get(
      '/test/coverage',
      need('workspace_id'),
      'environment_id',
      'application_id',
      'url_host_filter',
      'url_path_filter',
      'coverage_days',
      'sort_by',
      'sort_order',
      'kms_unsupported',
      'use_cache',
      ...page,
    ).answers<CoverageQueryResult>(),
    queryCoverageByTest: get(
      '/test/coverage/journey/{journey_invariant_id}',
      ...page,
    ).answers<CoverageQueryResult>(),
    queryCoverageDetail: get(
      '/test/coverage/place',
      need('workspace_id'),
      need('path_pattern'),
      'host_pattern',
      'kms_unsupported',
    ).answers<CoverageQueryResult>(),
    queryCoverageSources: get(
      '/test/coverage/workspace/{workspace_id}/sources',
    ).answers<CoverageCurrentSources>(),
    queryCoverageSummary: get(
      '/test/coverage/workspace/{workspace_id}/summary',
      'application_id',
      'coverage_days',
      'use_cache',
    ).answers<CoverageSummaryQueryResult>(),
    refreshCoverage: post(
      '/test/coverage/refresh',
      body<CoverageRefresh>('coverageRefresh'),
    ).answers<CoverageRefresh>(),
    updateExclusion: patch(
      '/test/coverage/workspace/{workspace_id}/exclusions/{id}',
      body<CoverageExclusion>('coverageExclusion'),
    ).answers<CoverageExclusion>(),
  },
);
