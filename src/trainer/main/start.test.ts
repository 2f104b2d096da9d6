/*
 * Starts the trainer core once with fake ports and drives it from outside: through tab events,
 * store actions and messages as a content script sends them. The tests share that one store, so
 * what an earlier one dispatched still holds in the later ones, and their order matters.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { handleContentMessage } from '../host/content-messages.ts';
import { trainingContext } from '../host/training-context.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import type { TrainerStore } from '../store/store.ts';
import { fakeTrainerPorts } from '../testing/fake-ports.ts';
import { startTrainerCore } from './start.ts';

const { tabs, trainerEventChannel } = CoreTrainerApis;
let store: TrainerStore;

beforeAll(() => {
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  store = startTrainerCore({ ports: fakeTrainerPorts() });
  trainingContext.setCurrentTab('initial');
});

test('the tab that the user looks at is the active one', () => {
  tabs.onActivated.dispatchEvent({ tabId: 'initial' });
  expect(trainingContext.getActiveTab()).toBe('initial');
});

test('pages are told what changes for them, and ask for it when they start', () => {
  const pushed = vi.fn();
  trainerEventChannel.addEventListener('ReducerUpdate', pushed);
  store.dispatch({ type: 'SET_CAPTURE_HOVERS', captureHovers: true });
  // Setting the same value again must push nothing, whereas the walkthrough is pushed after its
  // own actions; hence two messages for three actions.
  store.dispatch({ type: 'SET_CAPTURE_HOVERS', captureHovers: true });
  store.dispatch({ type: 'UPDATE_IS_REPLAYING', payload: { isReplaying: true } });
  expect(pushed.mock.calls).toEqual([
    [{ updateType: 'captureHoversState', updateValue: true }],
    [{ updateType: 'walkthroughState', updateValue: '{"isInProgress":false,"isReplaying":true}' }],
  ]);
  const answer = vi.fn();
  // Comes after the check of the pushes, as it changes the recording state, which is pushed as
  // well.
  store.dispatch({ type: 'UNPAUSE_ACTIVE_RECORDING' });
  handleContentMessage({ action: 'check-training-status' }, { tab: { id: 'initial' } }, answer);
  expect(answer).toHaveBeenCalledWith({
    trainingStatusForTab: true,
    trainerIsActive: false,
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
  // Hovers become steps, and no step that reaches beyond the page may come from there.
  ask({ type: 'RECEIVE_HOVER', eventMessage: { listener: 'send-http-request', xPath: '/a' } });
  // Here the listener is harmless and the step type is what has to be refused; in the message
  // before, it was the listener.
  ask({ type: 'RECEIVE_HOVER', eventMessage: { listener: 'hover', stepType: 'send-http-request' } });
  // Comparing by identity shows that no reducer produced a new state for the refused messages.
  expect(store.getState()).toBe(before);
  ask({ type: 'RECEIVE_HOVER', eventMessage: { listener: 'hover' }, navigationRequest: { path: '/other' } });
  // The hover is taken without the route that came with it. No tab was given, so no frame
  // information is added to the event.
  expect(store.getState().hover.hoverSequence).toEqual([{ listener: 'hover' }]);
  expect(store.getState().mainUI).toBe(before.mainUI);
});
