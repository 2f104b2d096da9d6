import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openFakeShell } from '../../../test/fake-shell.ts';
import { safeName } from '../../model/page/index.ts';
import { NetworkSetting } from '../channels/settings.ts';
import { setCachedOpenLinkOptions } from '../links/open-link-cache.ts';
import { setProxyHost } from '../settings/secret-settings.ts';
import { setMainWindowConfig, setNetworkMode } from '../settings/settings.ts';
import {
  EventChannelMessageType,
  type TrainingSessionEvent,
  TrainingSessionMessageType,
  vornEventEmitter,
} from '../training-events.ts';
import { handleAccessTokenChanged } from './access-token-change.ts';
import { reloadWebApplication, webApplicationAddress } from './connection.ts';
import { updateLoadingAnimationText } from './loading-window.ts';
import { createMainWindow } from './main-window.ts';
import { getMainWindow, getVornAppView, setMainWindow, setVornAppView, shell as state } from './state.ts';
import { followTrainingSessions } from './training-messages.ts';
import { emitCustomEventToVornApp, getPathForSavedTest } from './web-app-messages.ts';
import { createVornWebAppView } from './web-application-view.ts';

const webApp = 'https://app.vorn.example';
const savedTest = { id: 't1', organization_id: 'o1', invariant_id: 'i1' };

let shell: ReturnType<typeof openFakeShell>;
const settle = () => new Promise<void>(resolve => setTimeout(resolve, 5));
const posted = () =>
  shell.view.page.scripts
    .filter(script => script.includes('postMessage'))
    .map(script => JSON.parse(/\)\((\{.*\}), "https/s.exec(script)![1]!));

beforeEach(() => {
  for (const name of ['log', 'info', 'warn', 'error'] as const) {
    vi.spyOn(console, name).mockImplementation(() => {});
  }
  shell = openFakeShell();
  shell.desktop.session().respond = url => ({
    headers: { 'content-type': 'application/json' },
    body: Buffer.from(JSON.stringify(url.includes('self') ? { id: 'u1', name: 'Ann' } : savedTest)),
  });
});
afterEach(() => {
  setProxyHost('');
  setNetworkMode();
});

test('the main window opens in its last size, with the web application below its bar', async () => {
  setMainWindowConfig({ width: 900, height: 700 });
  setMainWindow(undefined);
  setVornAppView(undefined);
  setCachedOpenLinkOptions({ appPath: '/workspaces/w1' });
  await createMainWindow();
  const window = shell.desktop.windows[1]!;
  expect(window.options).toMatchObject({
    width: 900,
    height: 700,
    minWidth: 800,
    minHeight: 450,
    title: 'vorn',
  });
  await settle();
  const [view] = window.views;
  expect(view!.page.url()).toBe(`${webApp}/workspaces/w1`);
  expect(view!.bounds).toEqual({ x: 0, y: 0, width: 900, height: 700 });
  state.notificationBarShown = true;
  state.notificationBarHeight = 44;
  window.setBounds({ width: 1000 });
  await settle();
  expect(view!.bounds).toEqual({ x: 0, y: 44, width: 1000, height: 656 });
  state.notificationBarShown = false;
  window.destroy();
  expect([getMainWindow(), getVornAppView()]).toEqual([undefined, undefined]);
});

test('a view whose process dies is built again where it was, and nothing listens twice', async () => {
  const first = (await createVornWebAppView(`${webApp}/a`)) as typeof shell.view;
  await settle();
  first.page.raise('renderer-gone', { reason: 'crashed' });
  await settle();
  const second = getVornAppView() as typeof shell.view;
  expect(second.page.url()).toBe(`${webApp}/a`);
  expect(first.isDestroyed).toBe(true);
  expect(shell.window.views).toEqual([second]);
  expect(second.page.session.downloads.size).toBe(1);

  setMainWindow(undefined);
  second.page.raise('renderer-gone', { reason: 'crashed' });
  await settle();
  expect(getVornAppView()).toBe(second);
  await expect(createVornWebAppView()).rejects.toThrow(
    'Could not initialize vorn web app view with no main Window',
  );
});

test('pages of other sites get no permissions, and only a lost page of the view itself is replaced', async () => {
  const { page } = (await createVornWebAppView()) as typeof shell.view;
  const { isPermitted } = page.session;
  expect(isPermitted(`${webApp}/x`, 'media')).toBe(true);
  expect(isPermitted(`${webApp}.evil.example/`, 'media')).toBe(false);
  page.raise('load-failed', { code: -2, description: '', url: 'https://frame.example/', isMainFrame: false });
  expect(page.url()).toBe(webApp);
  page.raise('load-failed', { code: -2, description: '', url: webApp, isMainFrame: true });
  expect(page.url()).toMatch('/notice/index.html');
  expect(webApplicationAddress()).toBe(webApp);
  reloadWebApplication();
  expect(page.url()).toBe(webApp);
});

test('the configured proxy carries the web application only in the mode for it, and only the proxy gets its password', async () => {
  setProxyHost('http://ann%40corp:50%25@proxy');
  setNetworkMode(NetworkSetting.browser);
  await createVornWebAppView();
  expect([...shell.desktop.sessions.keys()]).toEqual(['']);
  setNetworkMode(NetworkSetting.node);
  await createVornWebAppView();
  await createVornWebAppView();
  expect(shell.desktop.session('persist:configuredProxy').calls[0]).toBe(
    'setProxy http=proxy:80;https=proxy:80',
  );
  const ask = (isProxy: boolean, host: string) => {
    const answer = vi.fn();
    shell.desktop.login.emit({ isProxy, host, port: 80, scheme: 'basic', realm: '' }, answer);
    return answer.mock.calls;
  };
  expect(ask(true, 'proxy')).toEqual([['ann@corp', '50%']]);
  expect(ask(true, 'other')).toEqual([[]]);
  expect(ask(false, 'proxy')).toEqual([[]]);
});

test.each([
  ['report.pdf', 'report.pdf'],
  ['../../.bashrc', '.bashrc'],
  ['..\\..\\a:b?.txt', 'a_b_.txt'],
  ['..', 'download'],
  ['a/', 'download'],
])('a download that proposes %s is called %s', (proposed, name) => {
  expect(safeName(proposed)).toBe(name);
});

test('a new token reaches the store at once, and a new log-in also tells who it is', async () => {
  const session = { accessToken: 't', isLoginRefresh: false } as never;
  await handleAccessTokenChanged(session, false);
  expect(shell.dispatch).toHaveBeenCalledWith({
    type: 'handleLoginResult',
    args: [undefined, { idToken: 't' }, false],
  });
  expect(state.vornToken).toBe('t');
  await handleAccessTokenChanged(session, true);
  await expect(handleAccessTokenChanged({ accessToken: '' } as never, true)).rejects.toThrow('Invalid token');
  expect(shell.dispatch).toHaveBeenCalledTimes(2);
});

test('the web application hears of a training session, and goes to a saved test', async () => {
  followTrainingSessions();
  const tell = (event: TrainingSessionEvent) =>
    vornEventEmitter.output.emit(EventChannelMessageType.coreAction, event);
  tell({ type: TrainingSessionMessageType.started });
  tell({ type: TrainingSessionMessageType.saved, payload: { testId: 't1', branchName: 'a&b' } });
  await vi.waitFor(() => expect(posted()).toHaveLength(3));
  expect(posted()).toEqual([
    { action: 'TRAINER_STARTED_EVENT' },
    { action: 'TRAINER_SAVE_REFRESH', organizationId: 'o1', journeyVariantId: 't1', branchName: 'a&b' },
    { action: 'TRAINER_NAV_EVENT', pushPath: '/workspaces/o1/train/tests/i1/current' },
  ]);
  const path = getPathForSavedTest({ organization_id: 'o1', invariant_id: 'i1' }, 'a&b');
  expect(path).toMatch(/current\?branch=a%26b$/);
  expect(() => emitCustomEventToVornApp(undefined, { action: 'x' } as never)).toThrow(
    'No vorn web view available to send message to',
  );
});

test('a log-out does not overtake the log-in that the web application could not hear yet', async () => {
  const heard: string[] = [];
  vi.spyOn(shell.view.page, 'run')
    .mockRejectedValueOnce(new Error('The page is loading'))
    .mockImplementation(async script => void heard.push(/"action":"(\w+)"/.exec(script)![1]!));
  for (const action of ['AUTHENTICATE_WEB_APP', 'EXPIRE_AUTH_WEB_APP']) {
    emitCustomEventToVornApp(getVornAppView(), { action } as never);
  }
  await vi.waitFor(() => expect(heard).toEqual(['AUTHENTICATE_WEB_APP', 'EXPIRE_AUTH_WEB_APP']));
});

test('a text for a loading window that is not there is no failure', async () => {
  await expect(updateLoadingAnimationText('x')).resolves.toBeUndefined();
});
