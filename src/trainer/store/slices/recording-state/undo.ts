import { type Flow, factsOfFlow, type ImportedFlowInfo } from '../../../../model/steps/index.ts';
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
    if (known.has(flow)) continue;
    const former = flowSteps.importedFlow(flow.invariant_id) ?? flowSteps.importedFlow(flowId);
    updateFlow(flowSteps, withFormerFacts(flow, former), flowId, stored);
  }
  return withNewStateVersion({ ...left, flowSteps, nextStepIndex, bulkEditSteps, pendingUpload });
}

/** The name and the parameters that the flow had are edits, too, whatever a save has made of them since. */
function withFormerFacts(flow: Flow, former: ImportedFlowInfo | undefined): Flow {
  if (!former || factsOfFlow(former.flow) === factsOfFlow(flow)) return flow;
  const { description = '', parameters = [] } = former.flow;
  return { ...flow, description, parameters };
}
