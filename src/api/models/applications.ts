/*
 * Describes the applications under test, the environments and credentials used with them, URL
 * validation requests and the device a browser should emulate. Applications, environments and
 * credentials are separate records that each carry their own organization and workspace ids, and
 * each has a query result pairing a list with a cursor. URL validation wraps a target and its
 * results in a request with a status. Emulation settings nest from the browser down to the screen
 * dimensions.
 */
import { DerivedResourceGroup } from './access.ts';
import {
  answer,
  as,
  flag,
  freeForm,
  listOf,
  model,
  moment,
  number,
  one,
  oneIn,
  oneOf,
  readOnly,
  required,
  text,
  type ValueOf,
} from './define.ts';
import { deviceOrientation, stamps } from './fields.ts';
import { DeviceScreenDimensions, HttpHeader } from './shared.ts';

/**
 * The keys drop the underscore that the values carry: TLSV12 stands for 'TLSv1_2'. Both bounds
 * spell out the same table, so a new version goes into both, and the model does not check that the
 * minimum is below the maximum.
 */
export type SslOptions = ValueOf<typeof SslOptions>;
export const SslOptions = model({
  min_version: oneIn({ TLSV1: 'TLSv1', TLSV11: 'TLSv1_1', TLSV12: 'TLSv1_2', TLSV13: 'TLSv1_3' }),
  max_version: oneIn({ TLSV1: 'TLSv1', TLSV11: 'TLSv1_1', TLSV12: 'TLSv1_2', TLSV13: 'TLSv1_3' }),
});

/**
 * The two times are read-only but the two user ids beside them are not. The stamps are written out
 * here instead of spread from fields.ts, so a change to the shared set does not reach this model.
 */
export type Application = ValueOf<typeof Application>;
export const Application = model({
  id: readOnly(text),
  created_time: readOnly(moment),
  created_by_id: text,
  last_updated_time: readOnly(moment),
  last_updated_by_id: text,
  organization_id: text,
  workspace_id: text,
  name: text,
  description: text,
  ssl_options: one(SslOptions),
  send_vorn_header: flag,
  execution_runner_size: text,
});

export type ApplicationQueryResult = ValueOf<typeof ApplicationQueryResult>;
export const ApplicationQueryResult = answer({
  applications: listOf(Application),
  cursor: text,
});

/**
 * Variables are typed as strings on both sides, so a port is '8080' and not 8080.
 */
export type Environment = ValueOf<typeof Environment>;
export const Environment = freeForm({
  id: text,
  organization_id: text,
  workspace_id: text,
  name: text,
  description: text,
  uri: text,
  variables: as<Record<string, string>>(),
  http_headers: listOf(HttpHeader),
  ...stamps,
});

export type EnvironmentQueryResult = ValueOf<typeof EnvironmentQueryResult>;
export const EnvironmentQueryResult = answer({
  environments: listOf(Environment),
  cursor: text,
});

/**
 * properties is an open map of strings whose keys are not tied to type, so the compiler will not
 * notice a key that a 'basic_with_totp' credential lacks.
 */
export type Credentials = ValueOf<typeof Credentials>;
export const Credentials = freeForm({
  id: text,
  organization_id: text,
  workspace_id: text,
  name: text,
  type: oneOf('basic', 'basic_with_totp'),
  properties: as<Record<string, string>>(),
  cloud_only: flag,
  resource_groups: listOf(DerivedResourceGroup),
  ...stamps,
});

export type CredentialsQueryResult = ValueOf<typeof CredentialsQueryResult>;
export const CredentialsQueryResult = answer({
  credentials: listOf(Credentials),
  cursor: text,
});

/**
 * Has the same two fields as CredentialsQueryResult, since Credentials itself already declares
 * resource_groups. A field added to one result does not appear in the other.
 */
export type CredentialsWithResourceGroupsQueryResult = ValueOf<
  typeof CredentialsWithResourceGroupsQueryResult
>;
export const CredentialsWithResourceGroupsQueryResult = answer({
  credentials: listOf(Credentials),
  cursor: text,
});

/**
 * The pin is text so that leading zeros survive: '012345' turned into a number would become 12345.
 * Only the start time is given, so how long the pin lasts has to be known elsewhere.
 */
export type ComputedTotpPin = ValueOf<typeof ComputedTotpPin>;
export const ComputedTotpPin = model({
  start_time: moment,
  pin: text,
});

export type ValidateUrlAllOfTarget = ValueOf<typeof ValidateUrlAllOfTarget>;
export const ValidateUrlAllOfTarget = model({
  url: required(text),
});

/**
 * The keys are the values without underscores, so NORESPONSE stands for 'NO_RESPONSE'. A result
 * does not name its URL, which is found in the target of the request that holds it.
 */
export type ValidateUrlResult = ValueOf<typeof ValidateUrlResult>;
export const ValidateUrlResult = model({
  valid: flag,
  error_code: oneIn({
    CERTHOSTNAMEMISMATCH: 'CERT_HOSTNAME_MISMATCH',
    HTTPVERSIONUNSUPPORTED: 'HTTP_VERSION_UNSUPPORTED',
    MALFORMEDURL: 'MALFORMED_URL',
    METHODUNSUPPORTED: 'METHOD_UNSUPPORTED',
    NORESPONSE: 'NO_RESPONSE',
    REDIRECTLIMIT: 'REDIRECT_LIMIT',
    SERVERERROR: 'SERVER_ERROR',
    SOCKETEXCEPTION: 'SOCKET_EXCEPTION',
    SSLERROR: 'SSL_ERROR',
    TIMEOUT: 'TIMEOUT',
    TUNNELREFUSED: 'TUNNEL_REFUSED',
    UNKNOWNHOST: 'UNKNOWN_HOST',
    UNKNOWN: 'UNKNOWN',
    UNREACHABLE: 'UNREACHABLE',
    BADREQUEST: 'BAD_REQUEST',
  }),
});

/**
 * Writes out the id, workspace, status and stamps of AsyncValidationRequest instead of deriving
 * from it, so a new status has to be added to both. Status describes the request, whereas valid
 * belongs to a single result.
 */
export type ValidateUrl = ValueOf<typeof ValidateUrl>;
export const ValidateUrl = model({
  id: text,
  workspace_id: required(text),
  status: oneOf('error', 'pending', 'running', 'success'),
  ...stamps,
  target: required(one(ValidateUrlAllOfTarget)),
  validation_results: listOf(ValidateUrlResult),
});

export type AsyncValidationRequest = ValueOf<typeof AsyncValidationRequest>;
export const AsyncValidationRequest = model({
  id: text,
  workspace_id: required(text),
  status: oneOf('error', 'pending', 'running', 'success'),
  ...stamps,
});

/**
 * One pixel ratio serves both orientations, and only the dimensions differ.
 */
export type DeviceEmulationConfigurationScreen = ValueOf<typeof DeviceEmulationConfigurationScreen>;
export const DeviceEmulationConfigurationScreen = model({
  device_pixel_ratio: number,
  horizontal: one(DeviceScreenDimensions),
  vertical: one(DeviceScreenDimensions),
});

export type DeviceEmulationConfiguration = ValueOf<typeof DeviceEmulationConfiguration>;
export const DeviceEmulationConfiguration = freeForm({
  id: text,
  name: text,
  preset_type: text,
  user_agent: text,
  has_touch: flag,
  screen: one(DeviceEmulationConfigurationScreen),
});

/**
 * The configuration and orientation are required, but the screen inside the configuration is not,
 * so code choosing dimensions by orientation must allow for a missing screen.
 */
export type DeviceEmulation = ValueOf<typeof DeviceEmulation>;
export const DeviceEmulation = model({
  device_config: required(one(DeviceEmulationConfiguration)),
  orientation: required(deviceOrientation),
});

export type WebEmulationConfiguration = ValueOf<typeof WebEmulationConfiguration>;
export const WebEmulationConfiguration = model({
  browser_type: required(oneOf('chrome')),
  device_emulation: required(one(DeviceEmulation)),
});
