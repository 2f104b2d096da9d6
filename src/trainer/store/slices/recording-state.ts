import { JourneyFlows, reviveJourneyFlows, type StepIndex } from '../../../model/steps/index.ts';
import { type ActionOf, FlowActionTypes, RESET_TRAINING_STATE, type StoreAction } from '../action.ts';
import type { Slice } from '../slice.ts';
import {
  type StepJump,
  type setTrainingActiveURL,
  RecordingActionTypes as Type,
} from './recording-state/actions.ts';
import { conditionalCases } from './recording-state/conditionals.ts';
import { flowEditCases } from './recording-state/flow-edits.ts';
import { moveCases } from './recording-state/moves.ts';
import { recordingCases } from './recording-state/recording.ts';
import { savingCases } from './recording-state/saving.ts';
import { selectionCases } from './recording-state/selection.ts';
import { sessionCases } from './recording-state/session.ts';
import { snippetReferenceCases } from './recording-state/snippet-references.ts';
import { stepEditCases } from './recording-state/step-edits.ts';
import { carryOver } from './recording-state/undo.ts';
import type { TrainedJourney } from './training.ts';

/** The test that is being trained. */
export interface RecordingState {
  activeAssertion: { status: boolean };
  activeOrgId: string;
  activeCloudSafeOrgId: string;
  /** Page events become steps. */
  activeRecording: boolean;
  /** The address last recorded of a root frame. */
  activeURL: string;
  bulkEditSteps: { selectedCount: number; lastSelected?: StepIndex };
  deploymentId: string;
  hasRecorded: boolean;
  flowSteps: JourneyFlows;
  journey: TrainedJourney;
  zerezuzezoLoadFailed: boolean;
  /** The cursor: the next recorded step goes before the step at this position. */
  nextStepIndex: StepIndex;
  /** The test was opened with the cursor at its start, or has gone back there, and nobody has moved it since. */
  isCursorAsOpened: boolean;
  pendingUpload: boolean;
  preRecording: boolean;
  saveInProgress: boolean;
  savePerformed: boolean;
  saveRequestParams: Record<string, unknown>;
  savedStateHashes: {
    currentStepsHash?: string;
    savedStepsHash?: string;
    /** Of the steps that the running save sends. */
    savingStepsHash?: string;
  };
  sessionDescription: string | undefined;
  sessionName: string;
  showHovers: boolean;
  startingURL: string;
  /** The test equals the one last saved or loaded. */
  testPristine: boolean;
  trainerIsActive: boolean;
  trainingAction: string;
  wrapNextStepInConditional: boolean;
  wrapNextStepInConditionalType?: 'IF' | 'ELSEIF';
}

/** The edits that can be undone. Everything else changes the present without an undo step of its own. */
const RECORDING_UNDO_FILTER: readonly string[] = [
  FlowActionTypes.BULK_CHANGE_ASSERT_ON_FAILURE,
  Type.BULK_DISABLE_SELECTED_STEPS,
  Type.BULK_ENABLE_SELECTED_STEPS,
  Type.BULK_DELETE_SELECTED_STEPS,
  FlowActionTypes.BULK_DUPLICATE_SELECTED_STEPS,
  FlowActionTypes.BULK_COPY_AND_PASTE_SELECTED_STEPS,
  FlowActionTypes.CREATE_FLOW,
  FlowActionTypes.DELETE_FLOW,
  FlowActionTypes.DELETE_FLOW_ITEM,
  Type.DISABLE_FLOW_ITEM,
  Type.ENABLE_FLOW_ITEM,
  Type.DUPLICATE_FLOW_ITEM,
  FlowActionTypes.EXPAND_CONTRACT_FLOW,
  FlowActionTypes.MOVE_FLOW_ITEM,
  FlowActionTypes.RECORD_FLOW,
  FlowActionTypes.RECORD_FLOW_ITEM,
  FlowActionTypes.RECORD_AI_GENERATED_STEP,
  Type.CHANGE_FLOW,
  Type.SAVE_FLOW_CONFIGURATION,
  Type.SAVE_STEP_ANNOTATIONS,
  Type.SAVE_STEP_DESCRIPTION,
];

export const beginsUndoStep = ({ type }: StoreAction): boolean => RECORDING_UNDO_FILTER.includes(type);

const MAX_UNDO_STEPS = 10;

const initial = (): RecordingState => ({
  activeAssertion: { status: false },
  activeOrgId: '',
  activeCloudSafeOrgId: '',
  activeRecording: false,
  activeURL: '',
  bulkEditSteps: { selectedCount: 0 },
  deploymentId: '',
  hasRecorded: false,
  flowSteps: new JourneyFlows(),
  journey: { autoLogin: false, flows: [], journeyFlows: [] },
  zerezuzezoLoadFailed: false,
  nextStepIndex: [0],
  isCursorAsOpened: true,
  pendingUpload: false,
  preRecording: false,
  saveInProgress: false,
  savePerformed: false,
  saveRequestParams: {},
  savedStateHashes: {},
  sessionDescription: '',
  sessionName: '',
  showHovers: true,
  startingURL: '',
  testPristine: true,
  trainerIsActive: false,
  trainingAction: '',
  wrapNextStepInConditional: false,
});

const setActiveRecordingState = (state: RecordingState, activeRecording: boolean): RecordingState => ({
  ...state,
  activeRecording,
});

export const recordingState: Slice<RecordingState> = {
  initial,
  cases: {
    [RESET_TRAINING_STATE]: initial,
    [Type.GO_TO_STEP]: (state, { stepIndex, resetIterationContexts = false }: StepJump) => ({
      ...state,
      nextStepIndex: stepIndex,
      isCursorAsOpened: resetIterationContexts,
    }),
    [Type.SET_TRAINING_ACTIVE_URL]: (state, { url }: ActionOf<typeof setTrainingActiveURL>) => ({
      ...state,
      activeURL: url,
    }),
    [Type.PAUSE_ACTIVE_RECORDING]: state => setActiveRecordingState(state, false),
    [Type.UNPAUSE_ACTIVE_RECORDING]: state => setActiveRecordingState(state, true),
    ...sessionCases,
    ...savingCases,
    ...recordingCases,
    ...conditionalCases,
    ...stepEditCases,
    ...flowEditCases,
    ...moveCases,
    ...selectionCases,
    ...snippetReferenceCases,
  },
  history: { undoSteps: MAX_UNDO_STEPS, startedBy: RECORDING_UNDO_FILTER, carryOver },
  revive: state => ({ ...state, flowSteps: reviveJourneyFlows(state.flowSteps) }),
};
