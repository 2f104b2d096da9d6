import { FlowSteps, type Snippet } from '../../../../model/steps/index.ts';
import type { ActionWith } from '../../action.ts';
import type { Reduction } from '../../slice.ts';
import type { RecordingState } from '../recording-state.ts';
import { SnippetActionTypes } from '../snippets.ts';
import { editable, withNewStateVersion } from './edit.ts';

/** Every step that runs the snippet runs its new version from now on. */
const updateSnippetReferences: Reduction<RecordingState> = (
  state,
  { snippet }: ActionWith<{ snippet: Snippet }>,
) => {
  const next = editable(state);
  const { flowSteps } = next;
  const own = new FlowSteps(flowSteps.steps);
  const lists = [own, ...Object.values(flowSteps.importedFlowInfo).map(info => info.flowSteps)];
  const before = lists.flatMap(({ steps }) => steps);
  for (const list of lists) list.updateSnippetReferences(snippet);
  flowSteps.steps = own.steps;
  const after = lists.flatMap(({ steps }) => steps);
  return after.every((step, at) => step === before[at]) ? state : withNewStateVersion(next);
};

export const snippetReferenceCases: Record<string, Reduction<RecordingState>> = {
  [SnippetActionTypes.RECEIVE_NEW_SNIPPET]: updateSnippetReferences,
};
