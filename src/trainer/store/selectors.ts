import { createSelector } from 'reselect';
import { humanizeVariablePatternsInObject, namespace } from '../../model/page/index.ts';
import {
  getLastStepForIndex,
  type JourneyFlows,
  type StepIndex,
  type TrainerStep,
} from '../../model/steps/index.ts';
import type { GetState } from './action.ts';
import { isInReach, parametersAround } from './flow-scope.ts';
import { getTrainingSessionState } from './session-kind.ts';
import type { RecordingState } from './slices/recording-state.ts';
import type { WorkspaceList } from './slices/training.ts';
import type { VariableRecord, VariableState } from './slices/variables.ts';
import type { RootState } from './state.ts';
import { byName, getUsableVariablesAsList, isEditableVariable, isInputVariable } from './variable-lists.ts';
import { withoutVariable } from './variables/session-variables.ts';

export {
  isCapturingHovers,
  isEditingStep,
  isRecordingActive,
  isReplayActive,
  isWaitingForAnswer,
  shouldListenForTrainedStep,
} from './apis/listening.ts';
export {
  getTrainingSessionState,
  getTrainingTestType,
  isEditingInApp,
  isMobileTrainingSession,
} from './session-kind.ts';
export { getTrainingSessionInitialState } from './slices/training.ts';

// The test being recorded
export const getPresentRecordingState = (state: RootState): RecordingState => state.recordingState.present;
export const getActiveRecording = (state: RootState): boolean =>
  getPresentRecordingState(state).activeRecording;
export const getFlowSteps = (state: RootState): JourneyFlows => getPresentRecordingState(state).flowSteps;
export const getRecordedSteps = (state: RootState): TrainerStep[] => getFlowSteps(state).steps;
export const getNextStepIndex = (state: RootState): StepIndex =>
  getPresentRecordingState(state).nextStepIndex;
/** For hosts that embed the trainer. */
export const getActiveCloudSafeOrgId = (state: RootState): string =>
  getPresentRecordingState(state).activeCloudSafeOrgId;

// The training session
const getTrainingSessionId = (state: RootState): string | undefined => getTrainingSessionState(state).id;
const MAILBOX_CONTEXT_LENGTH = 8;
/** Mailboxes that a session makes, by hand and in its steps, are known by the beginning of its id. */
export const getMailboxContextId = (state: RootState): string | undefined =>
  getTrainingSessionId(state)?.slice(0, MAILBOX_CONTEXT_LENGTH);
/** For what takes its time: tells later on whether the user has closed the session, or opened another one, meanwhile. */
export function watchSession(getState: GetState): () => boolean {
  const id = getTrainingSessionId(getState());
  return () => getTrainingSessionId(getState()) === id;
}
/** The session's log-in asks for one-time codes, and its credentials make them. */
export const hasOneTimeCodes = (state: RootState): boolean =>
  getTrainingSessionState(state).credentials?.type === 'basic_with_totp';
/** Nothing in a list that is missing does not mean that there is nothing. */
export const isListMissing = (state: RootState, list: WorkspaceList): boolean =>
  getTrainingSessionState(state).missingLists?.includes(list) ?? false;
export const getMobileDeviceDetails = (state: RootState) => state.training.mobile.deviceDetails;
/** For hosts that embed the trainer. */
export const getMobileTrainingInfo = (state: RootState) => state.training.mobile.trainingInfo;
export const getMobilePageSourceStringAndElementsMap = createSelector(
  [
    (state: RootState) => state.training.mobile.elementSelection?.pageSourceElementsMap,
    (state: RootState) => state.training.mobile.elementSelection?.pageSourceString,
  ],
  (pageSourceElementsMap, pageSourceString) => ({ pageSourceElementsMap, pageSourceString }),
);
/** For hosts that draw the device's screen themselves. */
export const isOverlayHighlightTypeWebViews = (state: RootState): boolean =>
  state.training.mobile.elementSelection?.overlayHighlightType === 'webviews';

export const isToggleRequested = (state: RootState): boolean => state.replay.toggleRequested;

// Variables
export const getPresentVariableState = (state: RootState): VariableState => state.variables.present;

/** By dotted name. */
export const getVariables = createSelector(
  [(state: RootState) => getPresentVariableState(state).variables],
  variables => namespace<VariableRecord>(variables),
);

/** The variables that the running step can read, as in a run of the whole test. */
export function getVariablesOfRunningStep(state: RootState): Record<string, VariableRecord> {
  const { runningStepIndex } = state.replay;
  if (!runningStepIndex) return getVariables(state);
  const parameters = parametersAround(getFlowSteps(state), runningStepIndex);
  const { variables } = getPresentVariableState(state);
  const strange = getUsableVariablesAsList(variables).filter(({ name }) => !isInReach(name, parameters));
  return namespace(strange.reduce((members, { name }) => withoutVariable(members, name), variables));
}

export const hasUnsavedChanges = (state: RootState): boolean =>
  !getPresentRecordingState(state).testPristine || !getPresentVariableState(state).variablesPristine;

/** What the end of the session would lose, also while a save still runs. A test without steps is not saved. */
export const hasWorkToSave = (state: RootState): boolean =>
  hasUnsavedChanges(state) && getRecordedSteps(state).length > 0;

export const saveShouldBeDisabled = (state: RootState): boolean =>
  getPresentRecordingState(state).saveInProgress || !hasWorkToSave(state);

/** The step as people read it; nothing past the end of a list. */
export function getStep(state: RootState, stepIndex: StepIndex | undefined): TrainerStep | undefined {
  return stepIndex && stepSelector(keyOf(stepIndex), () => selectStepAt(stepIndex))(state);
}

interface VariableCollections {
  editableVariablesAsList: VariableRecord[];
  inputVariablesAsList: VariableRecord[];
  usableVariablesAsList: VariableRecord[];
  usableVariablesAsMap: Record<string, VariableRecord>;
}

/** The variables for a step at the position; without one, for a step at the cursor. */
export function getVariableCollections(
  state: RootState,
  { flowStepIndex }: { flowStepIndex?: StepIndex | undefined } = {},
): VariableCollections {
  const index = flowStepIndex?.length ? flowStepIndex : undefined;
  return collectionsSelector(keyOf(index), () => selectCollectionsAt(index))(state);
}

const keyOf = (index: StepIndex | undefined): string => index?.join(',') ?? '';

const selectStepAt = (index: StepIndex) =>
  createSelector([getFlowSteps, getVariables], (flowSteps, variables) =>
    // A copy that keeps the operations of the step.
    humanizeVariablePatternsInObject(variables, getLastStepForIndex(flowSteps, index)),
  );

const selectCollectionsAt = (index: StepIndex | undefined) =>
  createSelector(
    [
      getVariables,
      index ? () => index : getNextStepIndex,
      state => parametersAround(getFlowSteps(state), index ?? getNextStepIndex(state)),
    ],
    (variables, position, parameters): VariableCollections => {
      const usable = getUsableVariablesAsList(variables, position).filter(({ name }) =>
        isInReach(name, parameters),
      );
      return {
        editableVariablesAsList: usable.filter(isEditableVariable),
        inputVariablesAsList: usable.filter(isInputVariable),
        usableVariablesAsList: usable,
        usableVariablesAsMap: byName(usable),
      };
    },
  );

const MAX_REMEMBERED_KEYS = 200;

/** One selector for each key, each with its own memory. */
function byKey<Selector>() {
  const selectors = new Map<string, Selector>();
  return (key: string, create: () => Selector): Selector => {
    const selector = selectors.get(key) ?? create();
    if (selectors.size >= MAX_REMEMBERED_KEYS) selectors.clear();
    selectors.set(key, selector);
    return selector;
  };
}

const stepSelector = byKey<ReturnType<typeof selectStepAt>>();
const collectionsSelector = byKey<ReturnType<typeof selectCollectionsAt>>();
