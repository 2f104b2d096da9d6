import type {
  ApiConfiguration,
  ApiTestFileVornFile,
  ExecutableSnippet,
  FileReference,
  Flow,
  FlowConfiguration,
  Test,
  UserDefinedInputVariable,
} from '../../api/models/index.ts';
import type { AssertionTarget, AssertionType, BodyMode } from './vocabulary.ts';

/** The whole API test while its editor is open. Every screen reads and writes it by path. */
export interface ApiTestFormValues {
  test: ApiTest;
  /** By `flowKey`. A flow that runs more than once stands here once. */
  flows: Record<string, ApiFlow>;
  /** One for each position of `test.flows`, in the same order. */
  flowInstances: ApiFlowInstance[];
  /** Never saved, and no change of the document. */
  ephemeralState?: Record<string, unknown>;
}

export interface ApiTest extends Test {
  /** `api_configuration` as the forms edit it; saving turns it back. */
  form_api_configuration?: FormApiConfiguration;
}

export interface FormApiConfiguration {
  authentication: VornAuth;
  /** Runs before every request of the test. */
  pre_request_snippets: PostmanEvent;
  /** Runs after every request of the test. */
  post_request_snippets: PostmanEvent;
}

export interface ApiFlowInstance {
  /** Of the position, not of the flow: stays while the position exists. */
  id: string;
  /** The `flowKey` of the flow that runs here. */
  flowReferenceId: string;
  /** `parameters` holds this position's overrides of the flow's parameters by name. */
  flowConfiguration?: FlowConfiguration;
}

export interface ApiFlow extends Omit<Flow, 'api_steps'> {
  api_steps?: PostmanCollection;
}

/** A document of the collection format, version 2.1. What the format has beyond these fields is kept as it is. */
export interface PostmanCollection {
  info?: { name?: string; schema?: string; [more: string]: unknown };
  /** Each is one request: the editor has no folders. */
  item?: PostmanItem[];
  auth?: PostmanAuth | null;
  event?: PostmanEvent[];
  variable?: PostmanVariable[];
  /** Only while it is edited. */
  vornTemporaryStorage?: { vornAuth?: VornAuth; [more: string]: unknown };
  [more: string]: unknown;
}

export interface PostmanItem {
  id?: string;
  name?: string;
  request?: PostmanRequest;
  event?: PostmanEvent[];
  /** The request's settings, such as `followRedirects`. */
  protocolProfileBehavior?: Record<string, unknown>;
  /** Only while it is edited. */
  vornTemporaryStorage?: {
    vornAuth?: VornAuth;
    vornProtocolProfileBehavior?: { key?: string; value?: string }[];
    [more: string]: unknown;
  };
  /** Where an imported request came from, the outermost first: an exported one goes back there. */
  vornFolders?: { name?: string; description?: unknown }[];
  [more: string]: unknown;
}

export interface PostmanRequest {
  url?: PostmanUrl;
  method?: string;
  header?: KeyValueRow[];
  body?: PostmanBody;
  auth?: PostmanAuth | null;
  [more: string]: unknown;
}

export interface PostmanUrl {
  /** What the user types. */
  raw?: string;
  protocol?: string;
  auth?: { user?: string; password?: string };
  host?: string[];
  port?: string;
  path?: string[];
  query?: KeyValueRow[];
  hash?: string;
  /** Values of the path's ":name" segments. */
  variable?: PostmanVariable[];
  [more: string]: unknown;
}

export interface KeyValueRow {
  key?: string | null;
  value?: string | null;
  description?: string;
  disabled?: boolean;
  [more: string]: unknown;
}

export interface PostmanVariable {
  key?: string;
  id?: string;
  value?: unknown;
  type?: string;
  description?: string;
  disabled?: boolean;
  [more: string]: unknown;
}

export interface PostmanBody {
  mode?: BodyMode;
  raw?: string;
  file?: RequestFile;
  formdata?: FormDataRow[];
  urlencoded?: KeyValueRow[];
  graphql?: { query?: string; variables?: string; [more: string]: unknown };
  options?: { raw?: { language?: string }; [more: string]: unknown };
  [more: string]: unknown;
}

/** With `vornFile.id` it is in the service's file store; with `src` alone it still has to be uploaded. */
export interface RequestFile {
  /** Path on this machine, or the file's name. */
  src?: string | null;
  vornFile?: VornFile;
  [more: string]: unknown;
}

type VornFile = ApiTestFileVornFile;

export interface FormDataRow extends KeyValueRow, RequestFile {
  type?: 'text' | 'file';
}

export type Listen = 'prerequest' | 'test';

export interface PostmanEvent {
  id?: string;
  listen: Listen;
  /** The user's own lines. */
  script?: { id?: string; type?: string; exec?: string[]; [more: string]: unknown };
  /** On the first event that listens to "test". */
  vornAssertions?: Assertion[];
  /** On the first event that listens to "test". */
  vornVariables?: VariableAssignment[];
  vornSnippets?: SnippetEntry[];
  [more: string]: unknown;
}

/** Where in an answer to look. */
export interface ResponseTarget {
  assertTarget?: AssertionTarget;
  /** For "JSONBody": dotted names and bracketed indices. */
  bodyPath?: string;
  /** For "Header". */
  headerName?: string;
}

export interface Assertion extends ResponseTarget {
  id: string;
  description?: string;
  assertType?: AssertionType;
  /** May hold references to variables. */
  value?: string;
  /** Absent means true. */
  caseSensitive?: boolean;
}

/** After the request, the variable takes the value found at the target. */
export interface VariableAssignment extends ResponseTarget {
  id: string;
  description?: string;
  variableName?: string;
}

/** A snippet of the workspace, by its invariant id, or one that stands in the test itself. */
export type SnippetEntry = { reusable: true; invariantId: string; id?: string } | OwnSnippetEntry;

export interface OwnSnippetEntry extends Omit<ExecutableSnippet, 'reusable' | 'invariant_id'> {
  reusable?: false;
  invariantId?: undefined;
  id?: string;
  /**
   * Its names and its early end are no business of the other scripts. So is the script of a folder that the request was
   * imported from, under the folder's name.
   */
  runsAlone?: true;
}

/** How the format writes a way to log in: under the type's own name stand its attributes. */
export interface PostmanAuth {
  type?: string;
  [type: string]: PostmanAuthAttribute[] | string | undefined;
}

interface PostmanAuthAttribute {
  key: string;
  value?: unknown;
  type?: string;
}

/** A way to log in as the forms edit it. */
export interface VornAuth {
  /** One of `VornSupportedPostmanAuthTypes`, `NO_AUTH`, or on a request `INHERIT_AUTH_FROM_PARENT_VALUE`. */
  type: string;
  apikey?: { key?: string; value?: string; in?: string };
  basic?: { username?: string; password?: string };
  bearer?: { token?: string };
  oauth1?: OAuth1Form;
}

export interface OAuth1Form {
  addParamsToHeader?: boolean;
  addEmptyParamsToSign?: boolean;
  callback?: string;
  consumerKey?: string;
  consumerSecret?: string;
  includeBodyHash?: boolean;
  nonce?: string;
  realm?: string;
  signatureMethod?: string;
  timestamp?: string;
  token?: string;
  tokenSecret?: string;
  verifier?: string;
  version?: string;
}

// What is selected

export interface StepLocation {
  /** The flow's key. */
  flowId: string;
  /** Position in `flowInstances`. */
  flowIndex: number;
  stepId: string;
  /** Position in the flow's `api_steps.item`. */
  stepIndex: number;
}

export type SelectedStep = { stepSelected: false } | ({ stepSelected: true } & StepLocation);

export type MultiSelectedStep = Pick<StepLocation, 'flowId' | 'stepId' | 'stepIndex'>;

export interface MultiSelection {
  selectedSteps: MultiSelectedStep[];
  lastSelectedStep?: StepLocation | undefined;
}

// What a run gives

export interface StepExecutionResult {
  /** As sent, variables replaced. */
  request?: PostmanRequest;
  response?: ApiResponse;
  assertions: AssertionResult[];
  /** In the editor: what `checksAsText` gave when the step ran. */
  checks?: string;
  /** Why there was no response. */
  requestError?: { code?: string; message?: string; [more: string]: unknown };
  /** What ended one of the step's scripts. */
  scriptErrors?: StepFailure[];
  /** What the step's scripts wrote to the console. */
  vornConsoleEvents: ConsoleEvent[];
  /** Variables without a value: their names were sent in their place. */
  unsetVariables?: string[];
  /** The user has stopped the run before there was an answer. */
  wasStopped?: true;
  /** Of a flow that runs several times; `number` counts from 1. */
  iteration?: { number: number; of: number };
}

export interface ApiResponse {
  code: number;
  status: string;
  header: { key: string; value: string }[];
  stream: { data: Uint8Array };
  /** Bytes of the body. */
  responseSize: number;
  /** Milliseconds. */
  responseTime?: number;
}

/** A check that held has no `error`. */
export interface AssertionResult {
  /** The check's name. */
  assertion: string;
  error?: { name: string; message: string; test: string };
}

export interface StepFailure {
  /** Where it happened, for example the line of a script. */
  at?: string;
  error: { name: string; message: string };
}

export interface ConsoleEvent {
  level: 'log' | 'debug' | 'info' | 'warn' | 'error';
  messages: unknown[];
}

/** A failure of the whole run. */
export interface ApiTestError {
  code?: string;
  message?: string;
  stack?: string;
}

export type {
  ApiConfiguration,
  ExecutableSnippet,
  FileReference,
  FlowConfiguration,
  UserDefinedInputVariable,
};
