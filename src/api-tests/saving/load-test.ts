import type { VornApiWrapper } from '../../api/client/index.ts';
import type { Credentials, Environment, Flow, Scenario, Test } from '../../api/models/index.ts';
import type { ApiFlowInstance, ApiTestFormValues } from '../document/types.ts';
import { unbuilt } from '../document/unbuilt.ts';

/** What the window was opened with, in place of the test's own. */
export interface RunContext {
  applicationIdOverride?: string | undefined;
  apiUrlOverride?: string | undefined;
  environmentOverride?: Environment | undefined;
  credentials?: Credentials | undefined;
  scenario?: Scenario | undefined;
}

/** The stored test with its flows, ready for the editor. Rejects with the service's answer. */
export async function loadApiTest(
  _api: VornApiWrapper,
  _request: RunContext & { testId: string; branch?: string | undefined },
): Promise<ApiTestFormValues> {
  return unbuilt('loadApiTest');
}

/** `flows` stand in the order of `test.flows`. Earlier instances keep their ids and configurations. */
export function buildEditorFormValues(
  _parts: RunContext & { test: Test; flows: Flow[]; flowInstances?: ApiFlowInstance[] },
): ApiTestFormValues {
  return unbuilt('buildEditorFormValues');
}

/** The document of a test that was never saved, with a flow to begin with. */
export function newApiTestFormValues(
  _context: RunContext & { test: Test; workspaceId: string },
): ApiTestFormValues {
  return unbuilt('newApiTestFormValues');
}

export interface SuppliedVariables {
  /** The first `variableCurrentValues` of the window: they are no part of the test and are never saved. */
  values: Record<string, string>;
  /** Names whose values come from credentials: shown masked, and never given to a generation. */
  secretNames: string[];
}

/** The values that credentials, environment and scenario give to variables. */
export function suppliedVariables(_context: RunContext): SuppliedVariables {
  return unbuilt('suppliedVariables');
}
