import { RollbarUtil } from '../../model/page/index.ts';
import { RazarevoViewActions } from '../../shell/channels/local-pages.ts';
import { hasChrome } from '../../shell/config/chrome-check.ts';
import { sleep } from '../../shell/config/retries.ts';
import { desktop } from '../../shell/desktop.ts';
import {
  createLoadingAnimation,
  destroyLoadingAnimation,
  updateLoadingAnimationText,
} from '../../shell/main/loading-window.ts';
import { getMainWindow } from '../../shell/main/state.ts';
import { translate } from '../../shell/texts/translate.ts';
import {
  EventChannelMessageType,
  TrainingSessionMessageType,
  vornEventEmitter,
} from '../../shell/training-events.ts';
import {
  reasonOf,
  showChromeNeededWarning,
  showErrorMessageBoxToUser,
  showQuestion,
} from '../../shell/windows/dialogs.ts';
import { endTraining, finishTraining } from '../../trainer/save/close-training.ts';
import { beginActiveTraining } from '../../trainer/session/active-training.ts';
import { hasWorkToSave } from '../../trainer/store/selectors.ts';
import { dispatch, getState } from '../../trainer/store/store.ts';
import {
  WalkthroughFailureComponentVariant,
  WalkthroughMessage,
} from '../../trainer/store/walkthrough-messages.ts';
import { closeTestBrowser, launchNewTestBrowser } from '../control/launch.ts';
import { getCurrentBrowser, testBrowser } from '../control/test-browser.ts';
import { recordHeldNavigations } from '../pages/navigation-listener.ts';
import { setTourAgain } from '../walkthrough/events.ts';
import { tellOfFailure } from '../walkthrough/guided-tour.ts';
import { checkPendoStatusInLoadingAnimation } from '../walkthrough/loading-check.ts';
import { continueWalkthrough, startWalkthrough } from '../walkthrough/start-walkthrough.ts';
import { recordInitialViewportAndUrlSteps } from './first-steps.ts';
import { offerToReopen, openAgain } from './lost-browser.ts';
import { type SessionParts, setUpTrainingState } from './session-state.ts';
import { type TrainingSessionPayload, TrainingSessionType } from './test-payload.ts';
import {
  createTrainerWindow,
  getTrainingWindow,
  isFormOpen,
  isTrainingWindowActive,
} from './training-window.ts';

const walkthroughEndMs = 1000;

let forgetWalkthrough: (() => void) | undefined;
/** A guided tour ends with its trainer window. Once, when that has opened. */
export function endWithTrainer(tour: { handleWalkthroughTrainerWindowClosed(): void }): void {
  forgetWalkthrough = getTrainingWindow()?.on('closed', () => tour.handleWalkthroughTrainerWindowClosed());
}

export const tellOfSession = (type: Exclude<TrainingSessionMessageType, TrainingSessionMessageType.saved>) =>
  vornEventEmitter.output.emit(EventChannelMessageType.coreAction, { type });

/** One start after the other: each meets the session that the one before it has begun. */
let starting: Promise<unknown> = Promise.resolve();
export function inTurn<Result>(start: () => Promise<Result>): Promise<Result> {
  const turn = starting.then(start);
  // Whoever asked for it hears of its failure; the next one starts all the same.
  starting = turn.catch(() => {});
  return turn;
}

export const createBrowserTest = (payload: TrainingSessionPayload): Promise<void> =>
  inTurn(() => startBrowserTrainingSession(payload, starts.new));
export const editBrowserTest = (payload: TrainingSessionPayload): Promise<void> =>
  inTurn(() => startBrowserTrainingSession(payload, starts.edit));

interface Start {
  sessionType: TrainingSessionType;
  text: string;
  problem: string;
}

const starts: Record<TrainingSessionType, Start> = {
  new: {
    sessionType: TrainingSessionType.new,
    text: 'trainer:trainer.initialize.training.session',
    problem: 'Create browser test training session startup error',
  },
  edit: {
    sessionType: TrainingSessionType.edit,
    text: 'trainer:trainer.initialize.edit.session',
    problem: 'Edit browser test training session startup error',
  },
};

async function startBrowserTrainingSession(
  payload: TrainingSessionPayload,
  { sessionType, text, problem }: Start,
): Promise<void> {
  if (!(await confirmDiscardOfActiveSession(true))) {
    tellOfSession(TrainingSessionMessageType.canceled);
    return;
  }
  if (payload.guidedWalkthroughConfig) setTourAgain(() => createBrowserTest(payload));
  try {
    if (!(await hasWhatItNeeds(payload))) return;
    tellOfSession(TrainingSessionMessageType.initializing);
    const loading = payload.quickEditMode ? undefined : createLoadingAnimation(translate(text));
    if (payload.guidedWalkthroughConfig) await loading;
    if (payload.guidedWalkthroughConfig && !(await checkPendoStatusInLoadingAnimation())) {
      tellOfFailure(WalkthroughFailureComponentVariant.PENDO_AGENT);
      tellOfSession(TrainingSessionMessageType.error);
      return;
    }
    const parts = await setUpTrainingState(payload, sessionType);
    if (!payload.quickEditMode) void updateLoadingAnimationText(translate('trainer:trainer.launch.browser'));
    await launchBrowserTrainingSession(payload, parts);
    if (sessionType === TrainingSessionType.new && !payload.unsaved) {
      await recordInitialViewportAndUrlSteps(payload.width, payload.height, payload.url);
    }
    if (!payload.quickEditMode) await beginRecording();
    tellOfSession(TrainingSessionMessageType.started);
  } catch (error) {
    console.error(problem, error);
    await cleanUpFailedSessionStart(error);
  } finally {
    destroyLoadingAnimation();
  }
}

async function hasWhatItNeeds({ quickEditMode }: TrainingSessionPayload): Promise<boolean> {
  if (quickEditMode || hasChrome()) return true;
  showChromeNeededWarning();
  destroyLoadingAnimation();
  tellOfSession(TrainingSessionMessageType.error);
  return false;
}

/** False: the user keeps the session that runs. */
export async function confirmDiscardOfActiveSession(cleanUpWalkthrough: boolean): Promise<boolean> {
  if (isTrainingWindowActive()) {
    const isWorkLost = hasWorkToSave(getState()) || isFormOpen();
    // Once that test is closed there is nothing to decide, and what was asked for has been given up.
    const over = new AbortController();
    const stop = getTrainingWindow()?.on('closed', () => over.abort());
    const answer = await showQuestion(getMainWindow(), {
      signal: over.signal,
      message: translate('trainer:session.running.title'),
      detail: translate(isWorkLost ? 'trainer:session.running.unsaved' : 'trainer:session.running.saved'),
      buttons: [translate('common:button.cancel'), translate('trainer:session.running.discard')],
      // Whoever presses Enter once more than needed loses nothing.
      defaultId: isWorkLost ? 0 : 1,
      cancelId: 0,
    });
    stop?.();
    if (over.signal.aborted) return false;
    if (answer !== 1) {
      desktop().channels.emit(RazarevoViewActions.FOCUS_VORN_TRAINER);
      return false;
    }
  }
  if (cleanUpWalkthrough && getState().walkthrough.isInProgress) {
    desktop().channels.emit(WalkthroughMessage.CLEANUP_WALKTHROUGH);
    forgetWalkthrough?.();
    await sleep(walkthroughEndMs);
  }
  await dispatch(finishTraining());
  return true;
}

async function launchBrowserTrainingSession(
  payload: TrainingSessionPayload,
  parts: SessionParts,
): Promise<void> {
  const { quickEditMode, guidedWalkthroughConfig: guide } = payload;
  if (!quickEditMode) {
    await launchFor(payload, parts);
    void updateLoadingAnimationText(translate('trainer:trainer.launch.trainer'));
  }
  const [page] = (await getCurrentBrowser()?.pages()) ?? [];
  const walkthrough =
    guide && startWalkthrough(guide, page, () => openAgain(() => launchAgain(payload, parts)));
  createTrainerWindow(quickEditMode, guide !== undefined);
  if (walkthrough) endWithTrainer(walkthrough);
  getTrainingWindow()?.on('closed', () => void endWithWindow());
  if (!quickEditMode) await testBrowser.windowLocationPoller?.relocateTrainingWindow(undefined, true);
}

async function beginRecording(): Promise<void> {
  await beginActiveTraining('initial');
  recordHeldNavigations();
}

/** Also when its browser has gone: the session's steps are in the trainer. */
async function launchFor(payload: TrainingSessionPayload, parts: SessionParts): Promise<void> {
  const { journey, credentials, deviceEmulation, url } = parts;
  await launchNewTestBrowser({
    startUrl: url,
    journey,
    height: payload.height,
    width: payload.width,
    deviceEmulation,
    credentials,
    environmentId: payload.environmentId,
    onLost: () => void offerToReopen(() => launchAgain(payload, parts)),
  });
}

async function launchAgain(payload: TrainingSessionPayload, parts: SessionParts): Promise<void> {
  if (getCurrentBrowser()) await closeTestBrowser();
  await launchFor(payload, parts);
  await beginRecording();
  await continueWalkthrough();
  await testBrowser.windowLocationPoller?.relocateTrainingWindow(undefined, true);
}

/** The session ends with its window, however that was closed. */
export async function endWithWindow(): Promise<void> {
  if (isTrainingWindowActive()) return;
  await dispatch(endTraining());
}

export async function cleanUpFailedSessionStart(error: unknown, isTold = false): Promise<void> {
  destroyLoadingAnimation();
  await Promise.resolve(dispatch(endTraining())).catch(problem =>
    RollbarUtil.error('What a failed session had begun could not be ended', problem),
  );
  tellOfSession(TrainingSessionMessageType.error);
  if (!isTold) showErrorMessageBoxToUser(translate('trainer:session.failed.title'), reasonOf(error));
}
