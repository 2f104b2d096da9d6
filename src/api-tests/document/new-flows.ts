import type { ApiFlow, ApiFlowInstance } from './types.ts';
import { unbuilt } from './unbuilt.ts';

/** Without steps. */
export function createEmptyApiFlow(_workspaceId: string | undefined): ApiFlow {
  return unbuilt('createEmptyApiFlow');
}

/** With one empty request, and a name made from the test's. */
export function createNewApiFlow(_workspaceId: string | undefined, _testName?: string): ApiFlow {
  return unbuilt('createNewApiFlow');
}

/** A position that runs the flow. */
export function createFlowInstance(_flowReferenceId: string): ApiFlowInstance {
  return unbuilt('createFlowInstance');
}
