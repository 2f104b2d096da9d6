import { beforeEach, expect, test, vi } from 'vitest';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { configureTrainer } from '../store/configuration.ts';
import { setIsOnRootPath } from '../store/slices/main-ui.ts';
import { bindStore, type TrainerStore } from '../store/store.ts';
import { handleContentMessage } from './content-messages.ts';
import { fakeTrainerPorts } from './fake-ports.ts';
import {
  activateBackgroundListeners,
  deactivateBackgroundDownloadListenerForUpload,
  deactivateBackgroundListeners,
} from './listeners/groups.ts';
import { startTrainerCore } from './start.ts';
import { trainingContext } from './training-context.ts';

const recordTrainedStep = vi.fn(async () => {});
const startSession = vi.fn(async () => {});
const { downloads, webNavigation, runtime, tabs, trainerEventChannel } = CoreTrainerApis;
let store: TrainerStore;

beforeEach(() => {
  vi.clearAllMocks();
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  configureTrainer({ BASE_URL: 'https://app.vorn.test/start' });
  if (store) {
    deactivateBackgroundListeners();
    store.dispatch({ type: 'RESET_TRAINING_STATE' });
  } else {
    store = startTrainerCore({ ports: fakeTrainerPorts(), recordTrainedStep, startSession });
    trainingContext.setCurrentTab('initial');
  }
  bindStore(store);
});

const record = (on: boolean) =>
  Object.assign(store.getState().recordingState.present, { activeRecording: on, trainerIsActive: true });

test('navigations: typed addresses and reloads of tracked tabs are recorded', () => {
  activateBackgroundListeners();
  activateBackgroundListeners();
  const commit = (transitionType: string, transitionQualifiers: string[] = [], tabId = 'initial') =>
    webNavigation.onCommitted.dispatchEvent({
      tabId,
      frameId: 0,
      url: 'https://a.test/',
      transitionType,
      transitionQualifiers,
    });
  commit('link');
  commit('reload', [], 'untracked');
  commit('typed', ['forward_back']);
  expect(recordTrainedStep).not.toHaveBeenCalled();
  commit('typed');
  commit('link', ['from_address_bar']);
  commit('reload');
  const item = { action: 'record', listener: 'navigation' };
  const typed = { ...item, type: 'typed_url', url: 'https://a.test/' };
  const context = { frameId: 0, tabId: 'initial' };
  expect(recordTrainedStep.mock.calls).toEqual([
    [typed, context],
    [typed, context],
    [{ ...item, type: 'reload' }, context],
  ]);
});

test('a download becomes one step once its file is there, and none during an upload', () => {
  record(true);
  activateBackgroundListeners();
  const complete = { state: { current: 'complete' } };
  downloads.onCreated.dispatchEvent({ id: 1, finalUrl: 'https://a.test/x', fileSize: 12 });
  downloads.onChanged.dispatchEvent({ id: 1, ...complete });
  expect(recordTrainedStep).not.toHaveBeenCalled();
  downloads.onChanged.dispatchEvent({ id: 1, filename: { current: '/downloads/report.csv' } });
  const download = {
    id: 1,
    state: 'complete',
    file_name: 'report.csv',
    file_path_local: '/downloads/report.csv',
    file_size_bytes: 12,
    final_url: 'https://a.test/x',
    create_time: expect.any(Number),
    mod_time: expect.any(Number),
  };
  expect(recordTrainedStep.mock.calls).toEqual([
    [
      { action: 'record', listener: 'download', detectedDownloadEvent: download },
      undefined,
      undefined,
      true,
      false,
    ],
  ]);
  deactivateBackgroundDownloadListenerForUpload();
  downloads.onChanged.dispatchEvent({ id: 2, ...complete, filename: { current: '/downloads/b' } });
  expect(recordTrainedStep).toHaveBeenCalledTimes(1);
});

test('a PDF is offered for testing where the workspace may test PDFs', () => {
  record(true);
  activateBackgroundListeners();
  const finish = (id: number) =>
    downloads.onChanged.dispatchEvent({
      id,
      state: { current: 'complete' },
      filename: { current: '/downloads/bill.pdf' },
    });
  finish(1);
  expect(recordTrainedStep).toHaveBeenCalledTimes(1);
  store.dispatch({ type: 'RECEIVE_ACCOUNT', account: { effective_features: [{ id: 'pdf_steps' }] } });
  finish(2);
  expect(recordTrainedStep).toHaveBeenCalledTimes(1);
  expect(store.getState().mainUI.isOnRootPath).toBe(false);
  store.dispatch(setIsOnRootPath(true));
});

test('the tab that the user looks at is the active one', () => {
  tabs.onActivated.dispatchEvent({ tabId: 'initial' });
  expect(trainingContext.getActiveTab()).toBe('initial');
});

test('pages are told what changes for them, and ask for it when they start', () => {
  const pushed = vi.fn();
  trainerEventChannel.addEventListener('ReducerUpdate', pushed);
  store.dispatch({ type: 'SET_CAPTURE_HOVERS', captureHovers: true });
  store.dispatch({ type: 'SET_CAPTURE_HOVERS', captureHovers: true });
  store.dispatch({ type: 'UPDATE_IS_REPLAYING', payload: { isReplaying: true } });
  expect(pushed.mock.calls).toEqual([
    [{ updateType: 'captureHoversState', updateValue: true }],
    [{ updateType: 'walkthroughState', updateValue: '{"isInProgress":false,"isReplaying":true}' }],
  ]);
  const answer = vi.fn();
  record(true);
  handleContentMessage({ action: 'check-training-status' }, { tab: { id: 'initial' } }, answer);
  expect(answer).toHaveBeenCalledWith({
    trainingStatusForTab: true,
    trainerIsActive: true,
    recordingStateActive: true,
    captureHovers: true,
    replayRunning: false,
    trackIframes: true,
  });
});

test('a tested page may dispatch what the content script needs, and nothing else', () => {
  const ask = (dispatchAction: object) => handleContentMessage({ action: 'DISPATCH_ACTION', dispatchAction });
  const before = store.getState();
  ask({ type: 'SET_WEB_AUTH_TOKEN', webAuthToken: 'stolen' });
  expect(store.getState()).toBe(before);
});

test('only the web application may start a session from outside', async () => {
  const launch = (sender: object, more: object = {}) =>
    new Promise(answer => {
      const message = {
        action: 'launch-training-session',
        scriptName: 'Checkout',
        trainingSession: { url: 'https://shop.test/' },
        ...more,
      };
      runtime.onMessageExternal.dispatchEvent(message, sender, answer);
      setTimeout(answer, 20, 'no answer');
    });
  expect(await launch({ origin: 'https://evil.test' })).toBe('no answer');
  expect(startSession).not.toHaveBeenCalled();
  const app = { origin: 'https://app.vorn.test', tab: { id: 7 } };
  expect(await launch(app)).toEqual({ sessionStatus: 'success' });
  expect(startSession.mock.calls).toEqual([
    [
      {
        action: 'launch-training-session',
        journeyName: 'Checkout',
        trainingSession: { url: 'https://shop.test/', trainFromApp: true },
      },
    ],
  ]);
  startSession.mockRejectedValueOnce(new Error('No Chrome'));
  expect(await launch({})).toEqual({ sessionStatus: 'fail', error: 'No Chrome' });
  expect(await launch({}, { action: 'launch-quick-edit-session' })).toBe('no answer');
});
