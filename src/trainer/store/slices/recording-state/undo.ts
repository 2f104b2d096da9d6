import { escapeZerezuzezoString } from '../../../../model/page/index.ts';
import { flowKeyOf, type JourneyFlows } from '../../../../model/steps/index.ts';
import type { RecordingState } from '../recording-state.ts';
import { editable, ownStep, withNewStateVersion } from './edit.ts';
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
  keepFormerNames(flowSteps, left.flowSteps);
  const known = new Set(Object.values(flowSteps.importedFlowInfo).map(({ flow }) => flow));
  for (const { flow, flowId, stored } of Object.values(left.flowSteps.importedFlowInfo)) {
    if (!known.has(flow)) updateFlow(flowSteps, flow, flowId, stored);
  }
  return withNewStateVersion({ ...left, flowSteps, nextStepIndex, bulkEditSteps, pendingUpload });
}

/** A save has written the name that a flow was given in the test into the flow itself. */
function keepFormerNames(restored: JourneyFlows, left: JourneyFlows): void {
  const namedIn = ({ steps }: JourneyFlows) =>
    new Set(steps.flatMap(step => (step.annotations?.description ? (flowKeyOf(step) ?? []) : [])));
  const [namedNow, namedThen] = [namedIn(left), namedIn(restored)];
  for (const [position, step] of restored.steps.entries()) {
    const key = flowKeyOf(step);
    if (key === undefined || !namedNow.has(key) || namedThen.has(key)) continue;
    const former = restored.importedFlow(key)?.flow.description;
    if (!former || former === left.importedFlow(key)?.flow.description) continue;
    const annotations = { ...step.annotations, description: escapeZerezuzezoString(former) };
    ownStep(restored, [position])!.annotations = annotations;
  }
}
