import { JourneyFlows, reviveJourneyFlows, type StepIndex } from '../../../model/steps/index.ts';
import { FlowActionTypes } from '../actions.ts';
import type { Slice } from '../slice.ts';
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
  pendingUpload: boolean;
  preRecording: boolean;
  saveInProgress: boolean;
  savePerformed: boolean;
  saveRequestParams: Record<string, unknown>;
  savedStateHashes: { currentStepsHash?: string; savedStepsHash?: string };
  sessionDescription: string;
  sessionName: string;
  showHovers: boolean;
  startingURL: string;
  /** The step tree equals the one last saved or loaded. */
  testPristine: boolean;
  trainerIsActive: boolean;
  trainingAction: string;
  wrapNextStepInConditional: boolean;
  wrapNextStepInConditionalType?: 'IF' | 'ELSEIF';
}

/** The edits that can be undone. Everything else changes the present without an undo step of its own. */
export const RECORDING_UNDO_FILTER: readonly string[] = [
  FlowActionTypes.BULK_CHANGE_ASSERT_ON_FAILURE,
  'BULK_DISABLE_SELECTED_STEPS',
  'BULK_ENABLE_SELECTED_STEPS',
  'BULK_DELETE_SELECTED_STEPS',
  FlowActionTypes.BULK_DUPLICATE_SELECTED_STEPS,
  FlowActionTypes.BULK_COPY_AND_PASTE_SELECTED_STEPS,
  FlowActionTypes.DELETE_FLOW,
  FlowActionTypes.DELETE_FLOW_ITEM,
  'DISABLE_FLOW_ITEM',
  'ENABLE_FLOW_ITEM',
  'DUPLICATE_FLOW_ITEM',
  FlowActionTypes.MOVE_FLOW_ITEM,
  FlowActionTypes.RECORD_FLOW,
  FlowActionTypes.RECORD_FLOW_ITEM,
  'SAVE_FLOW_CONFIGURATION',
  'SAVE_STEP_ANNOTATIONS',
  'SAVE_STEP_DESCRIPTION',
];

const MAX_UNDO_STEPS = 10;

export const recordingState: Slice<RecordingState> = {
  initial: () => ({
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
  }),
  cases: {},
  history: { undoSteps: MAX_UNDO_STEPS, startedBy: RECORDING_UNDO_FILTER },
  revive: state => ({ ...state, flowSteps: reviveJourneyFlows(state.flowSteps) }),
};
