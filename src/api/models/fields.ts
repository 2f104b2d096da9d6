import { flag, moment, number, oneIn, oneOf, text, value } from './define.ts';

// Groups of fields, and enumerations of one field, that several records have.

/** Who made a record and who changed it last, and when. */
export const stamps = {
  created_time: moment,
  created_by_id: text,
  last_updated_time: moment,
  last_updated_by_id: text,
};

/** An entity across all its versions. */
export const invariant = {
  id: text,
  created_by_id: text,
  last_updated_time: moment,
  last_updated_by_id: text,
  created_time: moment,
  revision_history: value,
  version_tags: value,
  latest_version: number,
  organization_id: text,
  workspace_id: text,
};

/** One version of an entity. */
export const variant = {
  is_latest: flag,
  version: number,
  previous_version: number,
  merged_version: number,
  created_on_branch: text,
  change_description: text,
};

export const mergedVariant = {
  variant_last_updated_time: moment,
  variant_last_updated_by_id: text,
  cloud_safe_invariant_id: text,
  invariant_id: text,
};

/** The load that a performance test put on an application. */
export const loadRun = {
  load_start_time: moment,
  load_ramp_up_end_time: moment,
  load_end_time: moment,
  concurrency: number,
  functional_test_run_count: number,
  functional_failure_rate: number,
};

export const testRunStatus = oneOf(
  'awaiting_precondition',
  'skipped',
  'rate_limited',
  'queued',
  'running',
  'completed',
  'failed',
  'terminating',
  'terminated',
);

export const planRunStatus = oneOf(
  'queued',
  'pre_execution',
  'scheduling',
  'scheduled',
  'succeeded',
  'failed',
  'cancelled',
  'post_execution',
  'completed',
  'terminated',
);

export const cloudRunnerType = oneIn({ JavaV1: 'cloud_java_v1', NodejsV2: 'cloud_nodejs_v2' });

export const browserType = oneOf('chrome', 'edge', 'firefox', 'internet_explorer', 'safari', 'webkit');

export const deviceOrientation = oneOf(
  'portrait_primary',
  'portrait_secondary',
  'landscape_primary',
  'landscape_secondary',
);
