/*
 * Holds the small shapes and enumerations that other model modules build on, such as tags, labels,
 * headers, versions and error bodies. Each constant is the single source for the type of the same
 * name. The modules for plans, plan runs and states import from here, so a change to a field or an
 * enumeration value reaches their shapes too. Nothing here imports those modules, which keeps the
 * loading order simple.
 */
import {
  as,
  enumeration,
  flag,
  listOf,
  model,
  moment,
  number,
  readOnly,
  required,
  text,
  type ValueOf,
  value,
} from './define.ts';
import { invariant, variant } from './fields.ts';

export type TestTypeEnum = ValueOf<typeof TestTypeEnum>;
export const TestTypeEnum = enumeration('api', 'browser', 'performance', 'mobile');

export type TestSource = ValueOf<typeof TestSource>;
export const TestSource = enumeration('vorn_cloud', 'external', 'vorn_local');

export type MobilePlatformEnum = ValueOf<typeof MobilePlatformEnum>;
export const MobilePlatformEnum = enumeration('ios', 'android');

export type SortDirectionEnum = ValueOf<typeof SortDirectionEnum>;
export const SortDirectionEnum = enumeration('ASC', 'DESC');

export type ComparatorEnum = ValueOf<typeof ComparatorEnum>;
export const ComparatorEnum = enumeration(
  'contains',
  'equal',
  'greater_than',
  'greater_than_or_equal',
  'less_than',
  'less_than_or_equal',
);

export type EntityTypeEnum = ValueOf<typeof EntityTypeEnum>;
export const EntityTypeEnum = enumeration(
  'application',
  'branch',
  'datatable',
  'deployment_event',
  'environment',
  'flow',
  'insight',
  'plan',
  'plan_run',
  'snippet',
  'test',
  'test_run',
);

export type ActionAttributeType = ValueOf<typeof ActionAttributeType>;
export const ActionAttributeType = enumeration('FINDS_BBOX', 'IS_MUTATING', 'NEEDS_BBOX', 'OBSERVABLE');

/**
 * Only the name is required. The values are untyped, so a reader must check what they hold before
 * treating them as a list.
 */
export type Tag = ValueOf<typeof Tag>;
export const Tag = model({
  name: required(text),
  values: value,
});

export type Label = ValueOf<typeof Label>;
export const Label = model({
  name: required(text),
  color: text,
});

/**
 * The value may be absent while the name may not, so a header with only a name fits the shape and
 * needs handling when headers are sent.
 */
export type HttpHeader = ValueOf<typeof HttpHeader>;
export const HttpHeader = model({
  name: required(text),
  value: text,
  log_header_value: flag,
});

export type LocalizationOptions = ValueOf<typeof LocalizationOptions>;
export const LocalizationOptions = model({
  locale: text,
  timezone_identifier: text,
});

/**
 * The whole field set comes from fields.ts, so fields are added there and not here.
 */
export type Invariant = ValueOf<typeof Invariant>;
export const Invariant = model(invariant);

/**
 * Keys after the spread take precedence over the same keys in variant, so created_by_id and
 * created_time keep the definitions given here. The id stands before it and would give way.
 */
export type Variant = ValueOf<typeof Variant>;
export const Variant = model({
  id: text,
  ...variant,
  created_by_id: text,
  created_time: moment,
});

/**
 * A version has one previous_version but a list of next_versions, so history can fork: version 3
 * may follow 2 and lead to both 4 and 5. Code walking forward must follow a list, not a single
 * link.
 */
export type VariantVersion = ValueOf<typeof VariantVersion>;
export const VariantVersion = model({
  variant_id: text,
  version: number,
  previous_version: number,
  merged_version: number,
  next_versions: as<number[]>(),
  created_on_branch: text,
  change_description: text,
  source_control_tags: value,
  created_time: moment,
  created_by_id: text,
});

/**
 * The invariant_id is given once for the whole list; the entries carry only a variant_id, so keep
 * the two together when passing entries on.
 */
export type VariantVersionQueryResult = ValueOf<typeof VariantVersionQueryResult>;
export const VariantVersionQueryResult = model({
  invariant_id: text,
  latest_version: number,
  versions: readOnly(listOf(VariantVersion)),
  cursor: readOnly(text),
});

/**
 * The id alone does not say which version is meant, and version may be absent, so callers need a
 * rule for that case.
 */
export type VersionedFlowId = ValueOf<typeof VersionedFlowId>;
export const VersionedFlowId = model({
  flow_id: text,
  version: number,
});

export type VersionedTestId = ValueOf<typeof VersionedTestId>;
export const VersionedTestId = model({
  journey_id: text,
  version: number,
});

export type PaginatedResponse = ValueOf<typeof PaginatedResponse>;
export const PaginatedResponse = model({
  count: required(number),
  limit: number,
  cursor: text,
});

/**
 * Uses camel case, as ImageUrls does, unlike the snake case of most shapes here; the key must be
 * written exactly so.
 */
export type RedirectResponse = ValueOf<typeof RedirectResponse>;
export const RedirectResponse = model({
  redirectUrl: text,
});

/**
 * The code is untyped, so compare it only after checking whether it is a number or a string.
 */
export type ErrorResponseGeneric = ValueOf<typeof ErrorResponseGeneric>;
export const ErrorResponseGeneric = model({
  id: text,
  code: value,
  message: text,
});

export type ImageUrls = ValueOf<typeof ImageUrls>;
export const ImageUrls = model({
  fullImageUrl: text,
  thumbnailImageUrl: text,
});

export type ArtifactUrls = ValueOf<typeof ArtifactUrls>;
export const ArtifactUrls = model({
  signed_download_url: text,
  signed_upload_url: text,
});

export type DeviceScreenDimensions = ValueOf<typeof DeviceScreenDimensions>;
export const DeviceScreenDimensions = model({
  height: required(number),
  width: required(number),
});

/**
 * Wraps a single flag in an object, so plan runs read it through ad_hoc_run_info, while
 * StateDetection in states.ts has is_ad_hoc_run directly.
 */
export type AdHocRunInfo = ValueOf<typeof AdHocRunInfo>;
export const AdHocRunInfo = model({
  is_ad_hoc_run: flag,
});

export type ValidationResult = ValueOf<typeof ValidationResult>;
export const ValidationResult = model({
  valid: flag,
});

export type DownloadableFileReference = ValueOf<typeof DownloadableFileReference>;
export const DownloadableFileReference = model({
  id: required(text),
  name: required(text),
  url: required(text),
});
