import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createCaptureHoversUpdateMessage } from './reducer-updates.ts';
import { StandaloneAppApis } from './standalone-app-apis.ts';

const { runtime, tabs, cookies, trainerEventChannel, downloads } = new StandaloneAppApis();
const log = vi.spyOn(console, 'log');
const error = vi.spyOn(console, 'error');

beforeEach(() => {
  for (const output of [log, error]) output.mockReset().mockImplementation(() => {});
});
afterEach(() => {
  delete window.__vornSendMessageToMain;
});

test('a sender hears at once, and again when the main process has answered', async () => {
  const heard = vi.fn();
  runtime.sendMessage({ action: 'a' }, heard);
  expect(error.mock.calls).toEqual([['Could not send message to main. No sending function attached.']]);
  expect(heard.mock.calls).toEqual([['']]);

  window.__vornSendMessageToMain = async message => ({ answerTo: message });
  runtime.sendMessage({ action: 'b' }, heard);
  await vi.waitFor(() => expect(heard).toHaveBeenCalledTimes(3));
  expect(heard.mock.calls.slice(1)).toEqual([[''], [{ answerTo: { action: 'b' } }]]);

  window.__vornSendMessageToMain = () => Promise.reject('gone');
  runtime.sendMessage({ action: 'c' });
  await vi.waitFor(() => expect(log.mock.calls).toEqual([['ERROR', 'gone']]));
});

test('messages reach the page’s own listeners as events, pushes as they are', () => {
  const heard = vi.fn();
  const removed = vi.fn();
  runtime.onMessage.addListener((event: CustomEvent) => heard(event.detail));
  trainerEventChannel.addEventListener('ReducerUpdate', heard);
  downloads.onChanged.addListener(removed);
  downloads.onChanged.removeListener(removed);
  runtime.sendMessage({ action: 'refresh' });
  trainerEventChannel.emitEvent(createCaptureHoversUpdateMessage(true));
  downloads.onChanged.dispatchEvent({ id: 1 });
  expect(heard.mock.calls).toEqual([
    [{ action: 'refresh' }],
    [{ updateType: 'captureHoversState', updateValue: true }],
  ]);
  expect(removed).not.toHaveBeenCalled();
});

test('what has nothing to do here says so, answers emptily and tells no secret', () => {
  const answer = vi.fn();
  tabs.query({ active: true }, answer);
  tabs.sendMessage(3, { action: 'INTERACT_WITH_CONTENT', metadata: { inputData: 'secret' } }, {}, answer);
  expect(cookies.set({ name: 'session', value: 'secret' })).toEqual({});
  expect(answer.mock.calls).toEqual([[[]], [{}]]);
  expect(log.mock.calls.flat()).toEqual([
    'tabs.query called but not fully implemented -> queryInfo: {"active":true}',
    'tabs.sendMessage called but not fully implemented -> tabId: 3 message: {"action":"INTERACT_WITH_CONTENT"}',
    'cookies.set called but not fully implemented -> {"name":"session"}',
  ]);
});
