import type {
  Flow,
  FlowConfiguration,
  Snippet,
  StepAnnotations,
  StepIndex,
} from '../../../../model/steps/index.ts';
import { FlowActionTypes, LOAD_JOURNEY, type StoreAction, segmentEventPayload } from '../../action.ts';
import { getRootPath } from '../../navigation.ts';
import type { RecordingState } from '../recording-state.ts';
import type { TrainingSession } from '../training.ts';

/** What changes the recording state besides `FlowActionTypes`. */
export enum RecordingActionTypes {
  // Edits of the step list
  BULK_DISABLE_SELECTED_STEPS = 'BULK_DISABLE_SELECTED_STEPS',
  BULK_ENABLE_SELECTED_STEPS = 'BULK_ENABLE_SELECTED_STEPS',
  BULK_DELETE_SELECTED_STEPS = 'BULK_DELETE_SELECTED_STEPS',
  DISABLE_FLOW_ITEM = 'DISABLE_FLOW_ITEM',
  ENABLE_FLOW_ITEM = 'ENABLE_FLOW_ITEM',
  DUPLICATE_FLOW_ITEM = 'DUPLICATE_FLOW_ITEM',
  SAVE_FLOW_CONFIGURATION = 'SAVE_FLOW_CONFIGURATION',
  SAVE_STEP_ANNOTATIONS = 'SAVE_STEP_ANNOTATIONS',
  SAVE_STEP_DESCRIPTION = 'SAVE_STEP_DESCRIPTION',
  CHANGE_FLOW = 'CHANGE_FLOW',
  RECEIVE_FLOW = 'RECEIVE_FLOW',
  TAKE_OTHERS_VERSION = 'TAKE_OTHERS_VERSION',
  LEARN_ELEMENT = 'LEARN_ELEMENT',

  // How the list is shown and what is selected in it
  SELECT_STEP_FOR_BULK_ACTION = 'SELECT_STEP_FOR_BULK_ACTION',
  DESELECT_STEP_FOR_BULK_ACTION = 'DESELECT_STEP_FOR_BULK_ACTION',
  SELECT_ALL_STEPS = 'SELECT_ALL_STEPS',
  CLEAR_ALL_SELECTED_STEPS = 'CLEAR_ALL_SELECTED_STEPS',
  TOGGLE_FLOW = 'TOGGLE_FLOW',
  TOGGLE_STEP_EXPANSION = 'TOGGLE_STEP_EXPANSION',
  GO_TO_STEP = 'GO_TO_STEP',

  // Recording
  SET_TRAINING_ACTIVE_URL = 'SET_TRAINING_ACTIVE_URL',
  PAUSE_ACTIVE_RECORDING = 'PAUSE_ACTIVE_RECORDING',
  UNPAUSE_ACTIVE_RECORDING = 'UNPAUSE_ACTIVE_RECORDING',
  START_CONDITIONAL_RECORD = 'START_CONDITIONAL_RECORD',
  CANCEL_CONDITIONAL = 'CANCEL_CONDITIONAL',
  SAVE_CONDITIONAL_STEP = 'SAVE_CONDITIONAL_STEP',

  // Loading and saving the test
  SAVE_TEST_DETAILS = 'SAVE_TEST_DETAILS',
  LOAD_JOURNEY_FAILED = 'LOAD_JOURNEY_FAILED',
  TAKE_UP_UNSAVED_TEST = 'TAKE_UP_UNSAVED_TEST',
  TRAINING_SAVE_REQUESTED = 'TRAINING_SAVE_REQUESTED',
  TRAINING_SAVE_PERFORMED = 'TRAINING_SAVE_PERFORMED',
  TRAINING_SAVE_REQUESTED_EVENT = 'TRAINING_SAVE_REQUESTED_EVENT',
}
const Type = RecordingActionTypes;

/** The cursor goes to a step. */
export interface StepJump extends StoreAction {
  stepIndex: StepIndex;
  resetReplayResponse?: boolean;
  resetIterationContexts?: boolean;
}

/** What a session has of its test beside what the service gave it. */
export type UnsavedTest = Pick<RecordingState, 'flowSteps' | 'sessionName' | 'sessionDescription'>;

/** How a save ended. */
export interface SaveResult extends StoreAction {
  success: boolean;
}

const edit = <Fields extends object>(type: string, event: string, fields?: Fields) => ({
  type,
  ...(fields as Fields),
  meta: segmentEventPayload(event),
});

// One step
export const deleteStep = (stepIndex: StepIndex) =>
  edit(FlowActionTypes.DELETE_FLOW_ITEM, 'Razarevo Step Deleted', { stepIndex });
export const disableFlowItem = (stepIndex: StepIndex) =>
  edit(Type.DISABLE_FLOW_ITEM, 'Razarevo Step Disabled', { stepIndex });
export const enableFlowItem = (stepIndex: StepIndex) =>
  edit(Type.ENABLE_FLOW_ITEM, 'Razarevo Step Enabled', { stepIndex });
export const duplicateFlowItem = (stepIndex: StepIndex) =>
  edit(Type.DUPLICATE_FLOW_ITEM, 'Razarevo Step Duplicated', { stepIndex });
/** With a selected step the whole selection moves. */
export const moveFlowItem = ({
  sourceIndex,
  targetIndex,
}: {
  sourceIndex: StepIndex;
  targetIndex: StepIndex;
}) => edit(FlowActionTypes.MOVE_FLOW_ITEM, 'Razarevo Step Moved', { sourceIndex, targetIndex });
export const moveStep = (sourceIndex: StepIndex, targetIndex: StepIndex) =>
  moveFlowItem({ sourceIndex, targetIndex });
/** The form of the notes closes. */
export const saveStepAnnotations = (annotations: StepAnnotations, stepIndex: StepIndex): StoreAction => ({
  ...edit(Type.SAVE_STEP_ANNOTATIONS, 'Razarevo Step Annotations Saved', { annotations, stepIndex }),
  navigationRequest: { path: getRootPath() },
});
/** The form of the test's details closes. */
export const saveTestDetails = (name: string, description: string) => ({
  ...edit(Type.SAVE_TEST_DETAILS, 'Razarevo Test Details Saved', { name, description }),
  navigationRequest: { path: getRootPath() },
});
export const saveStepDescription = (description: string, stepIndex: StepIndex) =>
  edit(Type.SAVE_STEP_DESCRIPTION, 'Razarevo Step Description Saved', { description, stepIndex });
export const toggleStepExpansion = (stepIndex: StepIndex): StoreAction => ({
  type: Type.TOGGLE_STEP_EXPANSION,
  stepIndex,
});

// Flows
export const deleteFlow = (startStepIndex: StepIndex) =>
  edit(FlowActionTypes.DELETE_FLOW, 'Razarevo Flow Deleted', { startStepIndex });
/** Moves the start or the end of a flow, and with it steps into the flow or out of it. */
export const expandOrContractFlow = (
  startOrEnd: 'start' | 'end',
  flowIndex: StepIndex,
  targetIndex: StepIndex,
) =>
  edit(FlowActionTypes.EXPAND_CONTRACT_FLOW, 'Razarevo Flow Boundary Moved', {
    startOrEnd,
    flowIndex,
    targetIndex,
  });
export const saveFlowConfiguration = (stepIndex: StepIndex, flowConfiguration: FlowConfiguration) => ({
  type: Type.SAVE_FLOW_CONFIGURATION,
  stepIndex,
  flowConfiguration,
});
/** While a replay runs, its cursor stays where it is. */
export const toggleFlow = (stepIndex: StepIndex, collapsed: boolean, running = false) => ({
  type: Type.TOGGLE_FLOW,
  stepIndex,
  collapsed,
  running,
});
/** What a form has changed of a flow, and is still to be saved. */
export const changeFlow = (flow: Flow, stepIndex: StepIndex) => ({ type: Type.CHANGE_FLOW, flow, stepIndex });
/** The service's version of a flow, which the answer to a save names by its tracking id. */
export const receiveFlow = (flow: Flow, trackingId?: string) => ({
  type: Type.RECEIVE_FLOW,
  flow,
  trackingId,
});

/** What others have made of a test that is open, and that is stored by now. */
export interface OthersVersion {
  flows: readonly Flow[];
  /** The keys of flows that are not there any more. */
  missing: readonly string[];
  sessionName?: string;
  sessionDescription?: string;
  snippets: Record<string, Snippet>;
  trainingSession: TrainingSession;
}
export const takeOthersVersion = (version: OthersVersion) => ({ type: Type.TAKE_OTHERS_VERSION, version });

// The selected steps
export const selectStepForBulkAction = ({
  stepIndex,
  shiftKey = false,
}: {
  stepIndex: StepIndex;
  shiftKey?: boolean;
}) => ({ type: Type.SELECT_STEP_FOR_BULK_ACTION, stepIndex, shiftKey });
export const deSelectStepForBulkAction = ({ stepIndex }: { stepIndex: StepIndex }) => ({
  type: Type.DESELECT_STEP_FOR_BULK_ACTION,
  stepIndex,
});
export const selectAllSteps = (): StoreAction => ({ type: Type.SELECT_ALL_STEPS });
export const clearAllSelectedSteps = (): StoreAction => ({ type: Type.CLEAR_ALL_SELECTED_STEPS });
export const bulkChangeAssertOnFailure = (onFailure: string) =>
  edit(FlowActionTypes.BULK_CHANGE_ASSERT_ON_FAILURE, 'Razarevo Steps On Failure Changed', { onFailure });
export const bulkDisableSteps = () => edit(Type.BULK_DISABLE_SELECTED_STEPS, 'Razarevo Steps Disabled');
export const bulkEnableSteps = () => edit(Type.BULK_ENABLE_SELECTED_STEPS, 'Razarevo Steps Enabled');
export const bulkDeleteSteps = () => edit(Type.BULK_DELETE_SELECTED_STEPS, 'Razarevo Steps Deleted');
export const bulkDuplicateSelectedSteps = () =>
  edit(FlowActionTypes.BULK_DUPLICATE_SELECTED_STEPS, 'Razarevo Steps Duplicated');
export const bulkCopyAndPasteSelectedSteps = () =>
  edit(FlowActionTypes.BULK_COPY_AND_PASTE_SELECTED_STEPS, 'Razarevo Steps Pasted');

// The session
export const setTrainingActiveURL = (url: string) => ({
  type: Type.SET_TRAINING_ACTIVE_URL,
  url,
});
/** Fails when the test cannot be read; then the state is what it was. */
export const loadJourney = (trainingSession: TrainingSession, snippets: Record<string, Snippet> = {}) => ({
  type: LOAD_JOURNEY,
  trainingSession,
  snippets,
});
/** The test as it was when an earlier session ended without a save. */
export const takeUpUnsavedTest = (unsaved: UnsavedTest) => ({ type: Type.TAKE_UP_UNSAVED_TEST, unsaved });
/** The trainer window tells that the test cannot be edited. */
export const loadJourneyFailed = (): StoreAction => ({ type: Type.LOAD_JOURNEY_FAILED });
