import type { RecordingState } from '../recording-state.ts';
import { editable, withNewStateVersion } from './edit.ts';
import { updateFlow } from './flow-edits.ts';

/**
 * Undo and redo bring back the steps, the cursor and the selection. What the session has become since stays: that
 * recording is on, what has been saved, and under which ids and versions the service holds the flows.
 */
export function carryOver(restored: RecordingState, left: RecordingState): RecordingState {
  const { nextStepIndex, bulkEditSteps, pendingUpload } = restored;
  const { flowSteps } = editable(restored);
  // Elements that have been recorded once keep their identity.
  flowSteps.flowSelectors = left.flowSteps.flowSelectors;
  const known = new Set(Object.values(flowSteps.importedFlowInfo).map(({ flow }) => flow));
  for (const { flow, flowId, stored } of Object.values(left.flowSteps.importedFlowInfo)) {
    if (!known.has(flow)) updateFlow(flowSteps, flow, flowId, stored);
  }
  return withNewStateVersion({ ...left, flowSteps, nextStepIndex, bulkEditSteps, pendingUpload });
}
