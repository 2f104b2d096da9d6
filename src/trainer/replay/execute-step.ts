import {
  isFindOneDescriptor,
  ownMember,
  type Phrase,
  say,
  validateAndSortSelectorOverrides,
} from '../../model/page/index.ts';
import {
  type ConditionalFields,
  deepCopy,
  describeIdleFlow,
  type ExecuteFlowStep,
  flowKeyOf,
  getStepsForFlow,
  isStepWithFind,
  isStepWithReusableFlow,
  runsOnlyInCloud,
  type TrainerStep,
} from '../../model/steps/index.ts';
import { currentRuntime } from '../host/current-runtime.ts';
import type { TrainingContext } from '../host/training-context.ts';
import type { GetState, Thunk } from '../store/action.ts';
import { getUnclearCount, runsNever } from '../store/iterations.ts';
import { type ReplayResponse, StepStatus, told } from '../store/replay-response.ts';
import { getFlowSteps, getNextStepIndex } from '../store/selectors.ts';
import type { RootState } from '../store/state.ts';
import { replayRollbarLog } from './report.ts';

/** What the service has learned of the step's element helps to find it. Changes the step's descriptors. */
function patchOverridesAndFindSummariesForStep(step: TrainerStep, state: RootState): void {
  const descriptor = isStepWithFind(step) ? step.findDescriptor : undefined;
  if (!isFindOneDescriptor(descriptor)) return;
  const { overrides } = state.selectorOverrides;
  const { summaries } = state.findSummaries;
  for (const each of [descriptor, ...(descriptor.auxiliaryDescriptors ?? [])]) {
    const uuid = each.selector?.uuid ?? '';
    each.overrides = validateAndSortSelectorOverrides(ownMember(overrides, uuid)?.selector_overrides ?? []);
    each.findSummaries = ownMember(summaries, uuid) ?? [];
  }
}

const failed = (said: Phrase): ReplayResponse => ({
  level: 'error',
  status: StepStatus.Failed,
  ...told(said),
});

/** The step of a flow does nothing by itself, and has no response when its steps can follow. */
function enterFlow(state: RootState, step: ExecuteFlowStep): { response?: ReplayResponse } {
  const index = getNextStepIndex(state);
  const unclear = getUnclearCount(state, index);
  if (unclear) return { response: failed(unclear) };
  const isNever = runsNever(state, index);
  const hasSteps = getStepsForFlow(getFlowSteps(state), flowKeyOf(step)).some(({ disabled }) => !disabled);
  if (hasSteps && !isNever) return {};
  const said = describeIdleFlow(isNever ? 0 : 1);
  return { response: { level: 'success', status: StepStatus.Skipped, said } };
}

/** Runs the step at the cursor. */
export const executeStep =
  (context: TrainingContext, step: TrainerStep): Thunk<Promise<{ response?: ReplayResponse }>> =>
  async (_, getState) => {
    if (isStepWithReusableFlow(step)) {
      if (step.flowError) return { response: failed(say`This flow does not exist any more.`) };
      // Passed over, it would be taken for checked.
      if (runsOnlyInCloud(step.flow)) return { response: failed(say`This flow runs only in the cloud.`) };
      return enterFlow(getState(), step);
    }
    const response = await runInTestBrowser(context, getState, step, false);
    // A run goes on after a condition that does not hold, so it has to know what is one.
    const { wrapInConditional } = step as ConditionalFields;
    return { response: wrapInConditional ? { ...response, isConditional: true } : response };
  };

/** Runs the step in the current page and frame, or only finds its element. */
export async function runInTestBrowser(
  context: TrainingContext,
  getState: GetState,
  given: TrainerStep,
  findOnly: boolean,
): Promise<ReplayResponse> {
  const { stepExecuteOverride: run } = currentRuntime;
  if (!run) {
    replayRollbarLog(context, getState, 'Expected stepExecuteOverride to be defined');
    return failed(say`There is no test browser in which the step could run.`);
  }
  // The steps of a state never change.
  const step = deepCopy(given);
  patchOverridesAndFindSummariesForStep(step, getState());
  const response = await run(step, findOnly);
  // Silence is no success.
  return response ?? failed(say`The test browser did not say how the step went.`);
}
