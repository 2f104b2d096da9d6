/*
 * Checks when quitting goes on after the user has answered the question about unsaved changes.
 * Each case acts out one answer on a fake trainer window and question window, and whether the
 * shell's main window ends up destroyed shows the outcome. All cases share one store, so the save
 * state has to be reset between them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openFakeShell } from '../../../test/fake-shell.ts';
import { startTrainerCore } from '../../trainer/main/start.ts';
import { RecordingActionTypes as Type } from '../../trainer/store/slices/recording-state/actions.ts';
import { fakeTrainerPorts } from '../../trainer/testing/fake-ports.ts';
import { RazarevoTrainingContext } from '../pages/razarevo-training-context.ts';
import { quitAfterAnswer } from './quit-after-answer.ts';

const store = startTrainerCore({ ports: fakeTrainerPorts({}), context: new RazarevoTrainingContext() });
const options = { width: 300, height: 200, title: '', bridge: 'local', processArgs: [] } as const;
/**
 * `setImmediate` fires after pending microtasks, so a trainer destroyed in a microtask is gone by
 * then.
 */
const nextTurn = () => new Promise(resolve => setImmediate(resolve));

beforeEach(() => {
  for (const kind of ['log', 'debug'] as const) vi.spyOn(console, kind).mockImplementation(() => {});
});

type Trainer = { destroy(): void };
const requestSave = () => void store.dispatch({ type: Type.TRAINING_SAVE_REQUESTED });
const endSave = () => void store.dispatch({ type: Type.TRAINING_SAVE_REQUESTED_EVENT });

// `give` acts before the question closes, `then` a turn later. With "Discard changes" the trainer
// is still there at the close and goes in the microtask after it; with "Cancel" it outlives the
// turn, so its later closing must not quit.
test.each<[answer: string, quits: boolean, give: (trainer: Trainer) => void, then?: () => void]>([
  ['"Cancel"', false, () => {}],
  ['"Discard changes"', true, trainer => queueMicrotask(() => trainer.destroy())],
  ['"Save"', true, requestSave],
  ['"Save", but the test can not be saved', false, requestSave, endSave],
])('after %s quitting goes on: %s', async (_, quits, give, then) => {
  const { desktop, window } = openFakeShell({ store: store as never });
  const [trainer, question] = [1, 2].map(() => desktop.createWindow({ ...options, processArgs: [] }));
  quitAfterAnswer(trainer!, question!);
  give(trainer!);
  question!.close();
  await nextTurn();
  // Ends the save while the trainer is still open, which is how a save that did not succeed looks
  // here.
  then?.();
  // At the latest now the person closes the trainer.
  trainer!.destroy();
  expect(window.isDestroyed()).toBe(quits);
  // The plain "Save" case leaves its request open, which would carry over into the next case.
  endSave();
});
