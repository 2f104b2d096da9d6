import type { JourneyFlows, StepIndex } from '../../../model/steps/index.ts';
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

export const recordingState: Slice<RecordingState> = {
  initial: () => ({}) as RecordingState,
  cases: {},
};
