/** What an assertion looks at. */
export const AssertionTarget = {
  Header: 'Header',
  JSONBody: 'JSONBody',
  Size: 'Size',
  Status: 'Status',
  TextBody: 'TextBody',
} as const;
export type AssertionTarget = (typeof AssertionTarget)[keyof typeof AssertionTarget];

/** How what is found there is compared. */
export const AssertionType = {
  Contains: 'Contains',
  DoesNotContain: 'DoesNotContain',
  EndsWith: 'EndsWith',
  Equals: 'Equals',
  GreaterThan: 'GreaterThan',
  GreaterThanOrEqualTo: 'GreaterThanOrEqualTo',
  LessThan: 'LessThan',
  LessThanOrEqualTo: 'LessThanOrEqualTo',
  MatchesRegExp: 'MatchesRegExp',
  NotEquals: 'NotEquals',
  NotPresent: 'NotPresent',
  Present: 'Present',
  StartsWith: 'StartsWith',
} as const;
export type AssertionType = (typeof AssertionType)[keyof typeof AssertionType];

export const BodyMode = {
  file: 'file',
  formdata: 'formdata',
  graphql: 'graphql',
  none: 'none',
  raw: 'raw',
  urlencoded: 'urlencoded',
} as const;
export type BodyMode = (typeof BodyMode)[keyof typeof BodyMode];

export const NO_AUTH = 'noauth';
export const API_KEY_AUTH = 'apikey';
export const BASIC_AUTH = 'basic';
export const BEARER_TOKEN_AUTH = 'bearer';
export const OAUTH1_AUTH = 'oauth1';
export const VornSupportedPostmanAuthTypes = [
  API_KEY_AUTH,
  BASIC_AUTH,
  BEARER_TOKEN_AUTH,
  OAUTH1_AUTH,
] as const;
/** Only on a request: it logs in as the flow does, or the test. */
export const INHERIT_AUTH_FROM_PARENT_VALUE = 'inherit';

export const DEFAULT_API_KEY_LOCATION = 'header';
export const DEFAULT_ADD_OAUTH1_TO_HEADER_VALUE = true;
export const HMAC_SHA1_SIGNATURE = 'HMAC-SHA1';
export const DEFAULT_OAUTH1_VERSION = '1.0';

export const PREREQUEST_LISTEN = 'prerequest';
export const TEST_LISTEN = 'test';

/** Requests see the parameters of their flow under this prefix. */
export const FLOW_NAMESPACE = 'flow.';

export const SUPPORTED_COLLECTION_SCHEMA =
  'https://schema.getpostman.com/json/collection/v2.1.0/collection.json';
