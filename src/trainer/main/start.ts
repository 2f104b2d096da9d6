/*
 * Assembles the trainer core in the main process and returns its store. The ports and the training
 * context come first, then the store with its channels to the windows and the features, and last
 * the listeners through which the browser's events and messages come in. Messages thus find the
 * store bound and the features registered.
 */
import { startExtensionMode } from '../extension/start.ts';
import { handleContentMessage } from '../host/content-messages.ts';
import {
  activatePersistentBackgroundListeners,
  createBackgroundListeners,
} from '../host/listeners/groups.ts';
import { setTrainerPorts, type TrainerPorts } from '../host/ports.ts';
import type { RecordTrainedStep } from '../host/recorder.ts';
import { bindTrainingContext, type TrainingContext, trainingContext } from '../host/training-context.ts';
import { tellOfFailedRecording } from '../recording/failed-recording.ts';
import { recordTrainedStep } from '../recording/record-trained-step.ts';
import { createNewTrainingSession } from '../session/new-session.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { TrainerRootPathOption, updateTrainerRootPath } from '../store/navigation.ts';
import { isEditingInApp, isMobileTrainingSession } from '../store/selectors.ts';
import { bindStore, type TrainerStore } from '../store/store.ts';
import { createMainStore } from './create-main-store.ts';
import { createExternalMessagingListener } from './external-messages.ts';
import { features } from './features.ts';
import { replayActionMain } from './sync.ts';

/**
 * 30 × 60 × 1000 is 1,800,000 ms, half an hour between two checks.
 */
const UPDATE_CHECK_PERIOD_MS = 30 * 60 * 1000;

interface TrainerStart {
  ports: TrainerPorts;
  /** The test-browser session's own; the plain one when absent. */
  context?: TrainingContext;
}

/** For what the browser tells of, where nobody waits for the step. */
const recordOrTell: RecordTrainedStep = (...happened) =>
  recordTrainedStep(...happened).catch(error => tellOfFailedRecording(error));

/** The trainer core of the main process: once, before any window loads. */
export function startTrainerCore({ ports, context }: TrainerStart): TrainerStore {
  // Has to come first: connecting the store to the windows below asks for the ports at once.
  setTrainerPorts(ports);
  // Must precede the listeners, which are handed the training context further down.
  if (context) bindTrainingContext(context);
  const store = createMainStore();
  // Features use the dispatch and getState of the store module rather than a store passed to them,
  // so the store is bound before they register.
  bindStore(store);
  replayActionMain(store);
  for (const register of features) register();
  followRootPath(store);

  const { runtime, isExtension } = CoreTrainerApis;
  if (isExtension) startExtensionMode();
  runtime.onMessage.addListener(handleContentMessage);
  runtime.onUpdateAvailable.addListener(() => runtime.reload());
  // Without unref this timer alone would keep the process from ending.
  setInterval(() => runtime.requestUpdateCheck(() => runtime.reload()), UPDATE_CHECK_PERIOD_MS).unref();
  createBackgroundListeners(recordOrTell);
  activatePersistentBackgroundListeners(trainingContext, store);
  createExternalMessagingListener(store, createNewTrainingSession);
  return store;
}

/** Paths that this process names begin where the trainer window of the session has its step list. */
function followRootPath(store: TrainerStore): void {
  // Runs after dispatches, not on subscribing: the root path stays as it was until the first
  // action.
  store.subscribe(() => {
    const state = store.getState();
    // A mobile session that is being edited in the app counts as a browser one: true and not true
    // gives the browser path.
    const isMobile = isMobileTrainingSession(state) && !isEditingInApp(state);
    updateTrainerRootPath(isMobile ? TrainerRootPathOption.mobile : TrainerRootPathOption.browser);
  });
}
