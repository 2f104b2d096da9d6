import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { handleContentMessage } from '../host/content-messages.ts';
import { setTrainerPorts } from '../host/ports.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { configureTrainer } from '../store/configuration.ts';
import { createTrainerStore } from '../store/create-store.ts';
import type { TabInfo } from '../store/slices/training-context.ts';
import { receiveUploadFileChromeDownloadId } from '../store/slices/uploads.ts';
import { bindStore, type TrainerStore } from '../store/store.ts';
import { fakeTrainerPorts } from '../testing/fake-ports.ts';
import { loginWithCredentials } from './log-in.ts';
import { checkAndRunOnboardFlow } from './onboarding.ts';
import { startExtensionMode } from './start.ts';

let store: TrainerStore;
beforeEach(() => {
  store = createTrainerStore();
  bindStore(store);
});
afterEach(() => {
  vi.restoreAllMocks();
  setTrainerPorts(undefined);
});

/** What a page gets that asks the trainer for something. */
const ask = (message: { action: string; [field: string]: unknown }) =>
  new Promise(resolve => handleContentMessage(message, {}, resolve));

test('a password goes to the identity provider alone', () => {
  const login = vi.fn();
  const createIdentityClient = vi.fn(() => ({ login, popupAuthorize: vi.fn() }));
  setTrainerPorts(fakeTrainerPorts({ createIdentityClient }));
  store.dispatch(loginWithCredentials({ username: 'ann', password: 'secret' }));
  expect(store.getState().auth.isLoggingIn).toBe(true);
  const [request, done] = login.mock.calls[0]!;
  expect(request).toEqual({
    realm: 'Username-Password-Authentication',
    username: 'ann',
    password: 'secret',
    scope: 'openid',
  });
  done({ code: 'invalid' });
  expect(store.getState().auth).toEqual({ authResult: {}, hasErrored: true, isLoggingIn: false });
  done(null, { idToken: 'token' });
  expect(store.getState().auth.authResult).toEqual({ idToken: 'token' });
  expect(JSON.stringify(store.getState())).not.toContain('secret');
});

test('after an installation the last page of the web application comes forward, the shop goes', () => {
  configureTrainer({ BASE_URL: 'https://app.test', CHROME_STORE_URL: 'https://shop.test/vorn' });
  const { tabs } = CoreTrainerApis;
  const shop = { url: 'https://shop.test/vorn/1' };
  let open: TabInfo[] = [
    { id: 1, url: 'https://app.test/a' },
    { id: 2, url: 'https://app.test/b' },
    { id: 3, ...shop, highlighted: true },
    { id: 4, ...shop, highlighted: false },
  ];
  vi.spyOn(tabs, 'query').mockImplementation((_, answer) => answer(open));
  const [update, create, remove] = (['update', 'create', 'remove'] as const).map(operation =>
    vi.spyOn(tabs, operation).mockImplementation(() => {}),
  );
  checkAndRunOnboardFlow({ reason: 'update' });
  expect(tabs.query).not.toHaveBeenCalled();
  checkAndRunOnboardFlow({ reason: 'install' });
  expect(update!.mock.calls).toEqual([[2, { url: 'https://app.test/b', active: true }]]);
  expect(remove!.mock.calls).toEqual([[3]]);
  open = [];
  checkAndRunOnboardFlow({ reason: 'install' });
  expect(create!.mock.calls).toEqual([[{ url: 'https://app.test' }]]);
});

test('a mail opens in a tab that steps can go to; a tab that is not there is refused', async () => {
  startExtensionMode();
  vi.spyOn(console, 'log').mockReturnValue();
  const { tabs } = CoreTrainerApis;
  const tab = { id: 5, title: 'Mail', url: 'https://mail.test/1' };
  vi.spyOn(tabs, 'create').mockImplementation((_, done) => {
    done?.({ id: 5 });
    setImmediate(() => tabs.onUpdated.dispatchEvent(5, { status: 'complete' }, tab));
  });
  const { tabSelector }: any = await ask({ action: 'open-email', emailUrl: tab.url, tabUuid: 'the-mail' });
  expect(tabSelector).toMatchObject({ uuid: 'the-mail', title: 'Mail', url: tab.url });
  const goTo = (selector: object) => ask({ action: 'switch-context-to', selectorType: 'tab', selector });
  expect(await goTo({ uuid: 'other', title: 'Other' })).toEqual({ switched: 'fail' });
  expect(await goTo(tabSelector)).toEqual({ switched: 'success' });
  expect(store.getState().trainingContext.currentTabId).toBe(5);
});

test('the debugger fills a file input, and what fails is shown', async () => {
  startExtensionMode();
  vi.spyOn(console, 'error').mockReturnValue();
  store.dispatch(receiveUploadFileChromeDownloadId('mine', 7));
  const commands: Record<string, object> = {
    'DOM.getDocument': { root: { nodeId: 1 } },
    'DOM.querySelectorAll': { nodeIds: [10, 11] },
    'DOM.setFileInputFiles': {},
  };
  const sendCommand = vi
    .spyOn(CoreTrainerApis.debugger, 'sendCommand')
    .mockImplementation((_, method, __, done) => done?.(commands[method]));
  vi.spyOn(CoreTrainerApis.downloads, 'search').mockImplementation((_, done) =>
    done?.([{ filename: '/downloads/a' }]),
  );
  const replay = async (...file_ids: string[]) => {
    expect(await ask({ action: 'set-files', target_index: 1, file_ids })).toEqual({ state: 'sent' });
    return store.getState().replay.replayResponse;
  };
  expect(await replay('mine')).toEqual({});
  const parameters = { files: ['/downloads/a'], nodeId: 11 };
  expect(sendCommand).toHaveBeenLastCalledWith(
    expect.anything(),
    'DOM.setFileInputFiles',
    parameters,
    expect.anything(),
  );
  expect(await replay('toString')).toMatchObject({ level: 'error', message: 'Failed to upload file' });
});
