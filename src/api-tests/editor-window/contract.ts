import type { SaveUnderWay } from '../../api/client/save-under-way.ts';
import type { Credentials, Deployment, Environment, Plan, Scenario, Test } from '../../api/models/index.ts';
import type { FindSnippet } from '../document/snippets.ts';
import type {
  ApiFlow,
  ApiResponse,
  ApiTest,
  ApiTestError,
  ApiTestFormValues,
  PostmanCollection,
  StepExecutionResult,
} from '../document/types.ts';

/** What an editor window and the main process say to each other. Each name is followed by the window's channel id. */
export enum ApiTestEditorChannel {
  /** Blocking; the answer is the JSON text of `ApiTestEditorScriptConfig`. */
  GET_SCRIPT_CONFIG = 'get-script-config-',
  /** To the window: the user wants to close it. */
  REQUEST_CLOSE = 'request-close-',
  /** Asks with `SavedValues`; answered once the web application has been told. */
  REFRESH_MAIN_UI = 'refresh-main-ui-',
  /** Asks with `TestProperties`. */
  TEST_PROPERTIES_CHANGED = 'test-properties-changed-',
  /** With the `UnsavedApiTest`; without one everything is saved. */
  KEEP_UNSAVED = 'keep-unsaved-',
  /** With the `SaveUnderWay`, answered once it is kept; without one there is none. */
  KEEP_SAVE = 'keep-save-',
  CLOSE_WINDOW = 'close-window-',
  CANCEL_CLOSE_WINDOW = 'cancel-close-window-',
  /** Asks with `RunRequest`, answered with `RunEnd` when it has ended. */
  RUN = 'run-api-test-',
  STOP_RUN = 'stop-api-test-',
  /** To the window, before the step whose body it belongs to: a `BodyPiece`. */
  BODY_PIECE = 'api-test-body-piece-',
  /** To the window, as soon as a step has run: `SentStep`. */
  STEP_FINISHED = 'api-test-step-finished-',
}

/** What a window has that is not saved: it outlives the application. */
export interface UnsavedApiTest {
  document: ApiTestFormValues;
  /** As the service had it on the branch; none for a new test. */
  stored?: ApiTestFormValues | undefined;
  branchName: string;
}

export interface ApiTestEditorScriptConfig {
  /** The window goes on with it. */
  unsaved?: UnsavedApiTest;
  /** A test that was new when the window opened, and has been saved there. */
  savedTestId?: string;
  workspaceId: string;
  /** To load from and to save to. */
  branchName?: string;
  /** The new test as it begins. */
  test?: Test;
  /** A new test is added to it when it is first saved. */
  plan?: Plan;
  deployment?: Deployment;
  testGenerationInfo?: { testIntent?: string; apiDescription?: string };
  applicationIdOverride?: string;
  apiUrlOverride?: string;
  environmentOverride?: Environment;
  credentials?: Credentials;
  scenario?: Scenario;
  /** Milliseconds since the epoch. */
  editApiTestStartTime?: number;
}

/** The plan only for a new test that was added to one. */
export type SavedValues = [test: Test, branchName: string, plan?: Plan | undefined];

/** Shown outside the editor: in the window's title. */
export type TestProperties = Pick<Test, 'name' | 'description'>;

export interface RunTarget {
  flowIndex: number;
  /** Without it the whole flow runs. */
  stepIndex?: number;
}

export interface RunRequest {
  document: Pick<ApiTestFormValues, 'test' | 'flows' | 'flowInstances'>;
  /** The whole test when absent. */
  at?: RunTarget;
  variableCurrentValues: Record<string, string>;
  /** Variables that address, log-in, environment and scenario give: scripts find them in their environment. */
  suppliedNames?: string[];
  /** Paths on this machine that the person lets the requests send. */
  localFiles?: string[];
  branchName?: string;
}

/** Names a step's position for as long as it exists, however the test around it changes. */
export const stepExecutionKey = (flowInstanceId: string, stepId: string): string =>
  `${flowInstanceId} ${stepId}`;

export interface FinishedStep {
  /** Its `stepExecutionKey`. */
  step: string;
  result: StepExecutionResult;
}

/** On its way to the window; the body has travelled there in pieces. */
export interface SentStep {
  step: string;
  result: Omit<StepExecutionResult, 'response'> & { response?: Omit<ApiResponse, 'stream'> };
}

/** One message of ten megabytes would hold up the window. */
export interface BodyPiece {
  step: string;
  base64: string;
}

export interface RunEnd {
  /** What the run has given to variables, for `variableCurrentValues`: the next step then sees it when it runs alone. */
  variables: Record<string, string>;
  wasStopped?: boolean;
  apiTestError?: ApiTestError;
}

interface ApiTestRun extends RunEnd {
  /** By `stepExecutionKey`. */
  steps: Map<string, StepExecutionResult>;
}

/** The window's way to the main process. `openEditorWindow` gives it. */
export interface ApiTestEditorWindow {
  config: ApiTestEditorScriptConfig;
  /** The user wants to close the window: end with `handleClose` or `handleCancelClose`. */
  onCloseRequested(listener: () => void): void;
  /** Resolves when the web application shows what was saved. */
  afterSave(...saved: SavedValues): Promise<void>;
  /** Without values nothing was saved. The window closes even when the web application could not be told. */
  handleClose(...saved: SavedValues | []): Promise<void>;
  handleCancelClose(): void;
  onTestPropertiesChange(properties: TestProperties): Promise<void>;
  keepUnsaved(unsaved: UnsavedApiTest | undefined): void;
  /** What is written of the save is taken back if the window or the application ends now. */
  keepSave(save: SaveUnderWay | undefined): Promise<void>;
  /** `onSteps` hears the results as soon as they are there. Only one run at a time: a new one stops the one before. */
  runApiTest(request: RunRequest, onSteps?: (finished: FinishedStep[]) => void): Promise<ApiTestRun>;
  stopApiTest(): void;
  importPostmanCollection(test: Test): Promise<PostmanCollection | undefined>;
  /** Saves the flow's collection as a file; with its test and the workspace's snippets it also runs elsewhere. */
  exportPostmanCollection(flow: ApiFlow, test?: ApiTest, findSnippet?: FindSnippet): void;
}
