/*
 * Sends messages through the runtime's external event, as another page would, and checks who gets
 * an answer and what the session starter receives. The starter is a mock, so the test sees the
 * payload after its translation and can make a start fail.
 */
import { expect, test, vi } from 'vitest';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { configureTrainer } from '../store/configuration.ts';
import { createTrainerStore } from '../store/create-store.ts';
import { createExternalMessagingListener } from './external-messages.ts';

const startSession = vi.fn(async () => {});
const { runtime } = CoreTrainerApis;

test('only the web application may start a session from outside', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // The path is there on purpose: senders are compared by origin, so '/start' must not matter.
  configureTrainer({ BASE_URL: 'https://app.vorn.test/start' });
  createExternalMessagingListener(createTrainerStore(), startSession);
  const launch = (sender: object, more: object = {}) =>
    new Promise(answer => {
      const message = {
        action: 'launch-training-session',
        scriptName: 'Checkout',
        trainingSession: { url: 'https://shop.test/' },
        ...more,
      };
      runtime.onMessageExternal.dispatchEvent(message, sender, answer);
      // Silence can't be awaited, so after 20 ms this text stands for it. If an answer came
      // earlier, the late call has no effect, as a promise settles once.
      setTimeout(answer, 20, 'no answer');
    });
  expect(await launch({ origin: 'https://evil.test' })).toBe('no answer');
  expect(startSession).not.toHaveBeenCalled();
  const app = { origin: 'https://app.vorn.test', tab: { id: 7 } };
  expect(await launch(app)).toEqual({ sessionStatus: 'success' });
  // The script name has become the journey name, and the session is marked as started from the
  // application.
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
  // The sender has no tab, which a quick edit needs, so the message goes unanswered.
  expect(await launch({}, { action: 'launch-quick-edit-session' })).toBe('no answer');
});
