/*
 * Tests the bridge scripts in a real page: which posted messages reach the desktop's transport,
 * which stay with the page, and what a local page can read. The scripts are installed once with a
 * fake transport; `sent` and `heardByPage` record both sides and are reset before each test.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { BridgeTransport } from '../../platform/index.ts';
import { VORN_APP_MESSAGE_TYPE, VornAppAction } from '../channels/web-application.ts';
import { bridgeScripts } from './scripts.ts';

const sent = vi.fn();
const heardByPage = vi.fn();
/**
 * `language=x` only begins like the wanted argument, `lang=a=b` has a second equals sign in its
 * value, and `lang=en` comes too late to count.
 */
const transport: BridgeTransport = {
  processArgs: ['language=x', 'lang=a=b', '_vornDesktopTrainer', 'lang=en'],
  send: sent,
  // Echoes the channel's name, so that a test can see which one was asked.
  sendSync: channel => JSON.stringify({ env: channel }),
  invoke: async () => {},
  on: () => () => {},
};

beforeAll(() => {
  // As the desktop runs them: with the transport in scope, before the page's own listeners.
  const { webApp, local } = bridgeScripts(location.origin);
  // The function's parameter gives the scripts the transport under the name they use.
  new Function('desktopTransport', `${webApp};${local}`)(transport);
  // Added after the bridge's listeners, so it records what they let through.
  window.addEventListener('message', ({ data }) => data.messageType && heardByPage(data.action));
});
beforeEach(() => {
  sent.mockReset();
  heardByPage.mockReset();
});

const message = (action: string, more = {}) => ({ messageType: VORN_APP_MESSAGE_TYPE, action, more });
/** Settles when every listener has had its turn: messages arrive in their order. */
async function post(data: object): Promise<void> {
  window.postMessage(data, location.origin);
  // The end marker is posted last and therefore arrives after `data` has been handled.
  await new Promise<void>(resolve => {
    const end = ({ data }: MessageEvent) => data === 'end' && resolve();
    window.addEventListener('message', end);
    window.postMessage('end', location.origin);
  });
}

test.each([
  [VornAppAction.LOGIN_USER, 'LOGIN_USER', 'whole'],
  [VornAppAction.SELECT_MOBILE_APP, 'SELECT_MOBILE_APP_FILE', 'whole'],
  [VornAppAction.LOGOUT_USER, 'LOGOUT_USER', 'empty'],
  [VornAppAction.LOCAL_MOBILE_DEVICES_CHECK, 'LOCAL_MOBILE_DEVICES_CHECK', 'empty'],
])('%s goes on the channel %s with the %s message', async (action, channel, payload) => {
  const data = message(action, { secret: 1 });
  await post(data);
  // On the "empty" channels nothing of the page's message, here `secret`, may be passed on.
  expect(sent.mock.calls).toEqual([[channel, payload === 'whole' ? data : {}]]);
  expect(heardByPage).not.toHaveBeenCalled();
});

test('unknown actions end at the bridge, messages without the tag are the page’s own', async () => {
  await post(message('DELETE_EVERYTHING'));
  // A name that every plain object inherits, which a careless lookup would find.
  await post(message('toString'));
  await post({ action: VornAppAction.LOGIN_USER, messageType: 'other' });
  expect(sent).not.toHaveBeenCalled();
  expect(heardByPage.mock.calls).toEqual([[VornAppAction.LOGIN_USER]]);
});

test('another site can ask for nothing but the way back', async () => {
  const frame = document.createElement('iframe');
  const actions = JSON.stringify([VornAppAction.LOGIN_USER, VornAppAction.RETRY_NAV_TO_WEB_APP]);
  frame.srcdoc = `<script>for (const action of ${actions})
    parent.postMessage({ messageType: ${JSON.stringify(VORN_APP_MESSAGE_TYPE)}, action, more: 1 }, '*')</script>`;
  // Without `allow-same-origin` the frame has an opaque origin, so it counts as another site.
  frame.setAttribute('sandbox', 'allow-scripts');
  document.body.append(frame);
  // The log-in is posted first, so once the second action has arrived, its absence here is proven.
  await vi.waitFor(() => expect(sent.mock.calls).toEqual([[VornAppAction.RETRY_NAV_TO_WEB_APP, {}]]));
  expect(heardByPage.mock.calls).toEqual([[VornAppAction.LOGIN_USER]]);
});

test('a local page finds its language, its arguments and the configuration', () => {
  // The first matching argument wins, with its value whole.
  expect(window.desktopApi.initialAppLanguage).toBe('a=b');
  expect(window.desktopApi.processArgs).toContain('_vornDesktopTrainer');
  expect(window.__vorn_envConfig).toEqual({ env: 'GET_ENV_CONFIG' });
});
