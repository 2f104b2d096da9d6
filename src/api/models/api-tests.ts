/*
 * Describes API test steps: the request to send, how it authenticates, what to assert on the
 * response and which parts to keep as variables. A request definition nests headers, a body and an
 * authentication, and the body nests in turn the form parameters, file or GraphQL query it may
 * carry. In both the body and the authentication, a text field names the variant in use and
 * sibling fields hold the data for each variant. Form parameters instead use a discriminated base
 * model whose subtypes are looked up by the value of type.
 */
import {
  flag,
  freeForm,
  listOf,
  model,
  one,
  oneIn,
  oneOf,
  required,
  type Subtypes,
  subtype,
  text,
  type ValueOf,
} from './define.ts';
import { ExecutableSnippet } from './snippets.ts';

/**
 * The member JsonBody stands for the value 'JSONBody', so compare with the value and not the key.
 * The expected value is text for ordering checks too, and comparing code must convert it first: as
 * strings, '9' is greater than '10'.
 */
export type ApiTestAssertion = ValueOf<typeof ApiTestAssertion>;
export const ApiTestAssertion = model({
  description: text,
  assertTarget: oneIn({
    Header: 'Header',
    JsonBody: 'JSONBody',
    Size: 'Size',
    Status: 'Status',
    TextBody: 'TextBody',
  }),
  assertType: oneOf(
    'Contains',
    'DoesNotContain',
    'EndsWith',
    'Equals',
    'GreaterThan',
    'GreaterThanOrEqualTo',
    'LessThan',
    'LessThanOrEqualTo',
    'MatchesRegExp',
    'NotEquals',
    'NotPresent',
    'Present',
    'StartsWith',
  ),
  bodyPath: text,
  headerName: text,
  value: text,
  caseSensitive: flag,
});

export type ApiTestFileVornFile = ValueOf<typeof ApiTestFileVornFile>;
export const ApiTestFileVornFile = model({
  id: text,
  type: text,
  name: text,
});

export type ApiTestFile = ValueOf<typeof ApiTestFile>;
export const ApiTestFile = model({
  src: text,
  vornFile: one(ApiTestFileVornFile),
});

/**
 * The type field selects the subtype, so { type: 'file' } leads to ApiTestFileFormParam and its
 * src and vornFile. The keys of the subtypes map must match the values in oneOf. The map sits in a
 * function because both subtypes are consts initialised further down, and reading them at once
 * would throw.
 */
export type ApiTestFormParamWithType = ValueOf<typeof ApiTestFormParamWithType>;
export const ApiTestFormParamWithType = model(
  {
    key: text,
    value: text,
    description: text,
    disabled: flag,
    type: oneOf('file', 'text'),
  },
  { by: 'type', subtypes: (): Subtypes => ({ file: ApiTestFileFormParam, text: ApiTestTextFormParam }) },
);

/**
 * subtype() receives the base while the module loads, so this must stay below
 * ApiTestFormParamWithType.
 */
export type ApiTestFileFormParam = ValueOf<typeof ApiTestFileFormParam>;
export const ApiTestFileFormParam = subtype(ApiTestFormParamWithType, {
  src: text,
  vornFile: one(ApiTestFileVornFile),
});

export type ApiTestFormParam = ValueOf<typeof ApiTestFormParam>;
export const ApiTestFormParam = model({
  key: text,
  value: text,
  description: text,
  disabled: flag,
});

export type ApiTestStepHeaderDefinition = ValueOf<typeof ApiTestStepHeaderDefinition>;
export const ApiTestStepHeaderDefinition = model({
  key: text,
  value: text,
});

export type ApiTestStepRequestBodyDefinitionGraphql = ValueOf<typeof ApiTestStepRequestBodyDefinitionGraphql>;
export const ApiTestStepRequestBodyDefinitionGraphql = model({
  query: text,
  variables: text,
});

/**
 * Except for 'none', each mode has a field of the same name that holds its data. The model does
 * not stop several from being filled, so read the one that mode names. Form data uses the typed
 * parameters, which can be files, while urlencoded uses the plain ones.
 */
export type ApiTestStepRequestBodyDefinition = ValueOf<typeof ApiTestStepRequestBodyDefinition>;
export const ApiTestStepRequestBodyDefinition = model({
  mode: oneOf('file', 'formdata', 'graphql', 'none', 'raw', 'urlencoded'),
  raw: text,
  file: one(ApiTestFile),
  formdata: listOf(ApiTestFormParamWithType),
  urlencoded: listOf(ApiTestFormParam),
  graphql: one(ApiTestStepRequestBodyDefinitionGraphql),
});

export type ApiKeyAuthentication = ValueOf<typeof ApiKeyAuthentication>;
export const ApiKeyAuthentication = model({
  location: oneOf('header', 'query'),
  key: text,
  value: text,
});

export type BasicAuthentication = ValueOf<typeof BasicAuthentication>;
export const BasicAuthentication = model({
  username: text,
  password: text,
});

export type BearerAuthentication = ValueOf<typeof BearerAuthentication>;
export const BearerAuthentication = model({
  token: text,
});

/**
 * The nonce and timestamp are text like the keys, so a timestamp here is not one of the moment
 * fields used for times elsewhere.
 */
export type OAuth1Authentication = ValueOf<typeof OAuth1Authentication>;
export const OAuth1Authentication = freeForm({
  consumer_key: text,
  consumer_secret: text,
  token: text,
  token_secret: text,
  signature_method: text,
  nonce: text,
  timestamp: text,
  version: text,
  realm: text,
  add_parameters_to_header: flag,
  add_empty_parameters_to_signature: flag,
  callback_url: text,
  include_body_hash: flag,
  verifier: text,
});

/**
 * Only type is required. The value 'apikey' goes with the field api_key, so looking up the details
 * by type works for 'basic', 'bearer' and 'oauth1' but misses that one, and 'noauth' has no
 * details at all.
 */
export type ApiAuthentication = ValueOf<typeof ApiAuthentication>;
export const ApiAuthentication = model({
  type: required(oneOf('apikey', 'basic', 'bearer', 'noauth', 'oauth1')),
  api_key: one(ApiKeyAuthentication),
  basic: one(BasicAuthentication),
  bearer: one(BearerAuthentication),
  oauth1: one(OAuth1Authentication),
});

/**
 * Headers are a list of pairs rather than a record, so a name can occur twice and the order is
 * kept.
 */
export type ApiTestStepRequestDefinition = ValueOf<typeof ApiTestStepRequestDefinition>;
export const ApiTestStepRequestDefinition = model({
  url: text,
  method: text,
  header: listOf(ApiTestStepHeaderDefinition),
  body: one(ApiTestStepRequestBodyDefinition),
  auth: one(ApiAuthentication),
});

export type ApiTestTextFormParam = ValueOf<typeof ApiTestTextFormParam>;
export const ApiTestTextFormParam = freeForm({});

/**
 * Repeats the assertTarget table of ApiTestAssertion, so a new target has to be added in both
 * places.
 */
export type ApiTestVariable = ValueOf<typeof ApiTestVariable>;
export const ApiTestVariable = model({
  description: text,
  assertTarget: oneIn({
    Header: 'Header',
    JsonBody: 'JSONBody',
    Size: 'Size',
    Status: 'Status',
    TextBody: 'TextBody',
  }),
  bodyPath: text,
  headerName: text,
  variableName: text,
});

export type ApiConfiguration = ValueOf<typeof ApiConfiguration>;
export const ApiConfiguration = model({
  authentication: one(ApiAuthentication),
  pre_request_snippets: listOf(ExecutableSnippet),
  post_request_snippets: listOf(ExecutableSnippet),
});
