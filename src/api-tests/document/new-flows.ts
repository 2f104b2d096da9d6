import { uuidV4 } from '../../model/page/index.ts';
import { createEmptyRequest } from './items.ts';
import type { ApiFlow, ApiFlowInstance } from './types.ts';
import { SUPPORTED_COLLECTION_SCHEMA } from './vocabulary.ts';

/** Without steps. */
export function createEmptyApiFlow(workspaceId: string | undefined): ApiFlow {
  return {
    id: uuidV4(),
    flow_type: 'api',
    reusable: false,
    ...(workspaceId && { workspace_id: workspaceId, organization_id: workspaceId }),
    description: '',
    api_steps: { info: { name: '', schema: SUPPORTED_COLLECTION_SCHEMA }, item: [] },
  };
}

/** With one empty request, and a name made from the test's. */
export function createNewApiFlow(workspaceId: string | undefined, testName?: string): ApiFlow {
  const flow = createEmptyApiFlow(workspaceId);
  flow.description = testName ? `${testName} flow` : 'New flow';
  flow.api_steps!.item = [createEmptyRequest()];
  return flow;
}

/** A position that runs the flow. */
export function createFlowInstance(flowReferenceId: string): ApiFlowInstance {
  return { id: uuidV4(), flowReferenceId };
}
