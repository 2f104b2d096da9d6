import type { MobileStepResult } from '../../../execution/mobile/contract.ts';
import { runSingleStepForMobileDuringRecording } from '../../../execution/mobile/run-step.ts';
import { inEnglish, type Phrase, say } from '../../../model/page/index.ts';
import type { StepIndex } from '../../../model/steps/index.ts';
import { type MobileStep, VornStepAdapter } from '../../../model/steps/script/index.ts';
import { MobileTrainingStepRecordOptions } from '../../../shell/channels/settings.ts';
import { getMobileSettings } from '../../../shell/settings/settings.ts';
import { reasonOf } from '../../../shell/windows/dialogs.ts';
import { passOpeningSteps } from '../../../trainer/recording/opening-steps.ts';
import { recordVornMobileStep } from '../../../trainer/store/actions/mobile.ts';
import { getNextStepIndex, shouldListenForTrainedStep } from '../../../trainer/store/selectors.ts';
import { deleteStep } from '../../../trainer/store/slices/recording-state/actions.ts';
import { setReplayResponse } from '../../../trainer/store/slices/replay.ts';
import { dispatch, getState } from '../../../trainer/store/store.ts';
import {
  clearMobileElementInteractionInfo,
  stepInfoCaptureEndMessage,
  stepInfoCaptureStartMessage,
} from '../../shared/actions.ts';
import type { MobileTrainingMessageTypes } from '../../shared/messages.ts';
import { StepRecordProfiler } from './step-record-profiler.ts';

export interface Gesture {
  /** The overlay over the screen has the type of the message. */
  type: MobileTrainingMessageTypes;
  /** Without it, whoever sent the message has covered the screen. */
  overlayTextKey?: string;
  /** What the log says when it fails. */
  problem?: string;
}

/** What one gesture does while the screen is covered. */
export interface Work {
  /** Where the person records, the step goes in at the cursor. */
  record(step: MobileStep): Promise<void>;
  /** With `relay` the gesture itself may go to the device, which is quicker than finding its element first. */
  run(step: MobileStep, relay?: () => Promise<void>): Promise<MobileStepResult>;
}

/**
 * The way of every gesture: the screen is covered, the step recorded and then carried out, so that it is in the list at
 * once and stays when the device fails. However it ends, the screen is uncovered.
 */
export async function carryOut(gesture: Gesture, work: (tools: Work) => Promise<unknown>): Promise<void> {
  const { type, overlayTextKey, problem = 'Could not successfully record step' } = gesture;
  if (overlayTextKey) dispatch(stepInfoCaptureStartMessage({ overlayTextKey, showSpinner: true }, type));
  const profiler = new StepRecordProfiler(type);
  profiler.markStart();
  let recordedAt: StepIndex | undefined;
  const tools: Work = {
    async record(step) {
      if (shouldListenForTrainedStep(getState())) {
        dispatch(passOpeningSteps(true));
        await dispatch(recordVornMobileStep(step));
        const next = getNextStepIndex(getState());
        recordedAt = [...next.slice(0, -1), next.at(-1)! - 1];
      }
      profiler.markEvent('recorded');
    },
    async run(step, relay) {
      const result: MobileStepResult = await (relay && isRelaying()
        ? relay().then(() => ({ success: true, message: '' }))
        : runSingleStepForMobileDuringRecording(new VornStepAdapter(step)));
      profiler.markEvent('carried out');
      const { success, message, said = say`${message}`, isUnsupported } = result;
      // A step that can never pass on this device is none.
      if (isUnsupported && recordedAt) dispatch(deleteStep(recordedAt));
      if (!success) tellOfFailure(problem, say`${step.sentence()}: ${said}`);
      return result;
    },
  };
  try {
    await work(tools);
  } catch (error) {
    tellOfFailure(problem, say`${reasonOf(error)}`);
  } finally {
    dispatch(stepInfoCaptureEndMessage(type));
    if (overlayTextKey) dispatch(clearMobileElementInteractionInfo());
    profiler.markEndAndLog();
  }
}

const isRelaying = (): boolean =>
  getMobileSettings().trainedStepMode === MobileTrainingStepRecordOptions.DirectRelay;

function tellOfFailure(problem: string, said: Phrase): void {
  const message = inEnglish(said);
  console.error(problem, message);
  dispatch(setReplayResponse({ level: 'warning', message, said }));
}

export const recordAndRun =
  (step: MobileStep) =>
  async ({ record, run }: Work): Promise<MobileStepResult> => {
    await record(step);
    return run(step);
  };
