/*
 * Describes how far tests cover the pages of an application and how much each page matters. A
 * detail record stands for one page, given by host and path, and joins coverage measures,
 * importance measures and the latest runs that touched it. Summary records count pages over a time
 * interval, and further models describe data sources, refreshes, exclusions and page groups.
 * Fields marked readOnly are not for callers to set.
 */
import {
  answer,
  flag,
  freeForm,
  listOf,
  model,
  moment,
  number,
  one,
  readOnly,
  text,
  texts,
  type ValueOf,
} from './define.ts';

export type CoverageDetailCoverageMeasures = ValueOf<typeof CoverageDetailCoverageMeasures>;
export const CoverageDetailCoverageMeasures = model({
  latest_observation_time: moment,
  earliest_observation_time: moment,
  journey_count: number,
  interaction_count: number,
  assertion_count: number,
});

/**
 * Has its own pair of observation times, separate from those in the coverage measures, so the two
 * sets of numbers on one page may come from different periods.
 */
export type CoverageDetailImportanceMeasures = ValueOf<typeof CoverageDetailImportanceMeasures>;
export const CoverageDetailImportanceMeasures = model({
  latest_observation_time: moment,
  earliest_observation_time: moment,
  incoming_links_count: number,
  depth_from_root_page: number,
  dom_interactive_elements_count: number,
  usage_unique_users: number,
  usage_total_visits: number,
  speed_index: number,
});

/**
 * The flow and step indexes are positions, so they only make sense together with the run named
 * beside them.
 */
export type CoverageDetailLatestRunsByTest = ValueOf<typeof CoverageDetailLatestRunsByTest>;
export const CoverageDetailLatestRunsByTest = model({
  journey_invariant_id: text,
  journey_run_id: text,
  flow_index: number,
  step_index: number,
  run_start_time: moment,
});

export type CoverageDetail = ValueOf<typeof CoverageDetail>;
export const CoverageDetail = freeForm({
  id: text,
  workspace_id: text,
  application_id: text,
  environment_id: text,
  host: text,
  path: text,
  coverage: one(CoverageDetailCoverageMeasures),
  importance: one(CoverageDetailImportanceMeasures),
  latest_runs_by_test: listOf(CoverageDetailLatestRunsByTest),
});

/**
 * Built with model and explicit readOnly marks, unlike the results here that use answer. The key
 * coverageDetails is in camel case while its neighbours use underscores, so it must be spelled as
 * it stands.
 */
export type CoverageQueryResult = ValueOf<typeof CoverageQueryResult>;
export const CoverageQueryResult = model({
  coverageDetails: readOnly(listOf(CoverageDetail)),
  cursor: readOnly(text),
  cache_used: readOnly(flag),
  cache_updated_time: moment,
});

/**
 * Holds counts and no ratio, which the reader has to work out: 30 covered of 120 known pages gives
 * 25 percent. Check for zero known pages first, since 0 / 0 is NaN.
 */
export type CoverageSummaryStats = ValueOf<typeof CoverageSummaryStats>;
export const CoverageSummaryStats = model({
  time_interval_start: moment,
  time_interval_end: moment,
  total_journey_covered_pages: number,
  total_known_pages: number,
});

/**
 * The current summary and the history share one model, so the same code can handle both.
 */
export type CoverageSummaryQueryResult = ValueOf<typeof CoverageSummaryQueryResult>;
export const CoverageSummaryQueryResult = model({
  coverageSummary: one(CoverageSummaryStats),
  coverageSummaryHistory: readOnly(listOf(CoverageSummaryStats)),
});

export type CoverageSource = ValueOf<typeof CoverageSource>;
export const CoverageSource = model({
  source: text,
  last_ingested_time: moment,
});

export type CoverageCurrentSources = ValueOf<typeof CoverageCurrentSources>;
export const CoverageCurrentSources = answer({
  sources: listOf(CoverageSource),
});

/**
 * workspace_id is the only field not marked read-only, so it is all a caller supplies when asking
 * for a refresh.
 */
export type CoverageRefresh = ValueOf<typeof CoverageRefresh>;
export const CoverageRefresh = model({
  id: readOnly(text),
  created_time: readOnly(moment),
  workspace_id: text,
  cloud_safe_id: readOnly(text),
});

/**
 * One host pattern goes with a list of path patterns, so excluding paths on hosts that need
 * different patterns takes several records. Besides these two, only is_enabled can be written; the
 * workspace is read-only.
 */
export type CoverageExclusion = ValueOf<typeof CoverageExclusion>;
export const CoverageExclusion = model({
  id: readOnly(text),
  workspace_id: readOnly(text),
  host_pattern: text,
  path_patterns: texts,
  is_enabled: flag,
  last_updated_time: readOnly(moment),
  last_updated_by_id: readOnly(text),
  created_time: readOnly(moment),
  created_by_id: readOnly(text),
});

export type CoverageExclusionsResult = ValueOf<typeof CoverageExclusionsResult>;
export const CoverageExclusionsResult = answer({
  exclusions: listOf(CoverageExclusion),
  cursor: text,
});

/**
 * Belongs to an application where an exclusion has a host pattern. application_id is read-only, so
 * only the path patterns and is_enabled can be changed through this model.
 */
export type CoveragePageGroup = ValueOf<typeof CoveragePageGroup>;
export const CoveragePageGroup = model({
  id: readOnly(text),
  workspace_id: readOnly(text),
  application_id: readOnly(text),
  path_patterns: texts,
  is_enabled: flag,
  last_updated_time: readOnly(moment),
  last_updated_by_id: readOnly(text),
  created_time: readOnly(moment),
  created_by_id: readOnly(text),
});

export type CoveragePageGroupsResult = ValueOf<typeof CoveragePageGroupsResult>;
export const CoveragePageGroupsResult = answer({
  page_groups: listOf(CoveragePageGroup),
  cursor: text,
});
