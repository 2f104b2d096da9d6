import { beforeEach, expect, test, vi } from 'vitest';
import { setErrorReporter } from '../../model/page/index.ts';
import { setTrainerPorts } from '../host/ports.ts';
import { bindTrainingContext, TrainingContext } from '../host/training-context.ts';
import { createMainStore } from '../main/create-main-store.ts';
import {
  resetRecording,
  resetRecordingAfterAction,
  setRecording,
  setRecordingBeforeAction,
  switchRecording,
} from '../recording/recording-toggle.ts';
import type { Thunk } from '../store/action.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { isRecordingActive, isToggleRequested } from '../store/selectors.ts';
import { updateTrainingSession } from '../store/slices/training.ts';
import { bindStore, type TrainerStore } from '../store/store.ts';
import { fakeTrainerPorts } from '../testing/fake-ports.ts';
import { beginActiveEditing, beginActiveTraining } from './active-training.ts';

let store: TrainerStore;
const delivered = vi.fn();
const reported = vi.fn();

class TestContext extends TrainingContext {
  protected override async deliver(message: { action?: string }, tabId: unknown, frameId?: unknown) {
    delivered(message.action, tabId, frameId);
    return {};
  }
}

beforeEach(() => {
  vi.clearAllMocks();
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  setErrorReporter({ critical: reported, error: reported, warning: vi.fn(), info: vi.fn() });
  setTrainerPorts(fakeTrainerPorts());
  store = createMainStore();
  bindStore(store);
  bindTrainingContext(new TestContext());
});

const recording = () => [isRecordingActive(store.getState()), isToggleRequested(store.getState())];

test('recording is held over for a while, and given back as the user left it', () => {
  store.dispatch(resetRecording());
  store.dispatch(setRecording({ on: false }));
  expect(recording()).toEqual([false, false]);
  store.dispatch(switchRecording());
  expect(recording()).toEqual([true, false]);

  const seen: unknown[] = [];
  const run =
    (name: string): Thunk<string> =>
    () => {
      seen.push(recording());
      return name;
    };
  expect(store.dispatch(setRecordingBeforeAction(run, false)('paused'))).toBe('paused');
  expect(store.dispatch(resetRecordingAfterAction(run)('resumed'))).toBe('resumed');
  expect(seen).toEqual([
    [false, true],
    [false, true],
  ]);
  expect(recording()).toEqual([true, false]);
});

test('training begins in the session’s tab alone', async () => {
  const remove = vi.spyOn(CoreTrainerApis.tabs, 'remove').mockImplementation(() => {});
  const update = vi.spyOn(CoreTrainerApis.tabs, 'update').mockImplementation(() => {});
  store.dispatch({ type: 'SET_CURRENT_TAB', tabId: 'initial' });
  await beginActiveTraining('other');
  expect(recording()).toEqual([false, false]);
  expect(reported).toHaveBeenCalledOnce();
  expect([update.mock.calls[0]?.[0], remove.mock.calls[0]?.[0]]).toEqual(['initial', 'other']);

  await beginActiveTraining('initial');
  expect(recording()).toEqual([true, false]);
  expect(store.getState().mainUI.floatWindow.active).toBe(true);
  expect(delivered).toHaveBeenLastCalledWith('START_LISTENERS', 'initial', undefined);
});

test('on a device no tab counts; in the web application its own tab is told first', async () => {
  store.dispatch(updateTrainingSession({ type: 'mobile' }));
  await beginActiveTraining(undefined);
  expect(recording()).toEqual([true, false]);
  expect(delivered).not.toHaveBeenCalled();
  store.dispatch(switchRecording());
  await beginActiveEditing({ id: 7 });
  expect(delivered.mock.calls).toEqual([['INVALIDATE_TRAINING_STATUS', 7, 0]]);
  expect(recording()).toEqual([true, false]);
});
