import type { IterationConfiguration } from '../../api/models/index.ts';
import type { ApiTestError, PostmanCollection, StepExecutionResult } from '../document/types.ts';

/** What the main process and the process that runs an API test say to each other. */

export interface RunPlan {
  /** One for each position of the test, in the order in which they run. */
  flows: FlowRun[];
  /** Of an earlier run, for a step that goes on where it ended. */
  cookies?: unknown;
  proxy?: RunProxy;
  /** Certificates are checked. */
  strictSSL: boolean;
}

export interface FlowRun {
  /** Ready to run: no snippets, files or settings of the editor left in it. */
  collection: PostmanCollection;
  /** Variables of the test and the flow. Scripts find them as the collection's. */
  variables: Record<string, string>;
  /** What comes from outside the test. Scripts find it in `pm.environment`, and it wins over the test's own. */
  environment?: Record<string, string>;
  /** How often the flow runs; once when absent. */
  iterations?: IterationConfiguration;
  /** The id of the position, which comes back with each step's result. */
  flowInstanceId: string;
  /** Files of this machine that the test's requests may send, whatever else they name. */
  files?: string[];
}

export interface RunProxy {
  host: string;
  port: number;
  username?: string;
  password?: string;
  /** Patterns of addresses that are reached without it. */
  bypass: string[];
}

export interface RunStep {
  flowInstanceId: string;
  stepId: string;
  result: StepExecutionResult;
}

/** Between the sandbox and the worker in which its scripts run; the main process only hands it on. */
interface ScriptMessage<Text> {
  type: 'script';
  text: Text;
}

export type RunOrder = ScriptMessage<string> | { type: 'run'; plan: RunPlan };

export type RunMessage =
  | ScriptMessage<string | Uint8Array>
  | { type: 'steps'; steps: RunStep[] }
  | { type: 'end'; variables: Record<string, string>; cookies: unknown; error?: ApiTestError };
