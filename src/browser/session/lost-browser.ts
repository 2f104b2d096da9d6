/*
 * Asks in the training window whether to open the test browser again. The two functions lead into
 * each other through `testBrowser.offerAgain`: putting the question off, or a reopening that
 * fails, leaves a callback there that asks again with the same `reopen`.
 */
import { RollbarUtil } from '../../model/page/index.ts';
import { translate } from '../../shell/texts/translate.ts';
import { reasonOf, showErrorMessageBoxToUser, showQuestion } from '../../shell/windows/dialogs.ts';
import { stopPlay } from '../../trainer/store/slices/replay.ts';
import { dispatch } from '../../trainer/store/store.ts';
import { testBrowser } from '../control/test-browser.ts';
import { getTrainingWindow } from './training-window.ts';

/** The browser was closed, or has crashed: the steps are still there, and the user decides how to go on. */
export async function offerToReopen(reopen: () => Promise<void>): Promise<void> {
  const trainer = getTrainingWindow();
  if (!trainer) return;
  // An offer left from an earlier round must not be taken up while this question is open.
  testBrowser.offerAgain = undefined;
  dispatch(stopPlay());
  // The answer is the index of a button: 0 puts it off, as does cancelling the box, and 1 reopens.
  const answer = await showQuestion(trainer, {
    message: translate('trainer:browser.closed.title'),
    detail: translate('trainer:browser.closed.detail'),
    buttons: [translate('trainer:browser.closed.later'), translate('trainer:browser.closed.reopen')],
    defaultId: 1,
    cancelId: 0,
  });
  // The window can be destroyed while the question waits, and then no new offer is left behind.
  if (trainer.isDestroyed()) return;
  if (answer === 1) await openAgain(reopen);
  else testBrowser.offerAgain = () => offerToReopen(reopen);
}

export async function openAgain(reopen: () => Promise<void>): Promise<void> {
  try {
    await reopen();
  } catch (error) {
    testBrowser.offerAgain = () => offerToReopen(reopen);
    RollbarUtil.error('The test browser could not be opened again', error);
    showErrorMessageBoxToUser(translate('trainer:session.failed.title'), reasonOf(error));
  }
}
