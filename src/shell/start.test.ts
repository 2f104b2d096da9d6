import { SignJWT } from 'jose';
import { expect, test, vi } from 'vitest';
import { openFakeShell } from '../../test/fake-shell.ts';
import { VornAppAction } from './channels/web-application.ts';
import { BASE_WEB_APP_URL } from './config/constants.ts';
import { getVornAppView, setMainWindow, setVornAppView, shell as state } from './main/state.ts';
import { setAuthSession } from './settings/secret-settings.ts';
import { startShell } from './start.ts';
import type { TestBrowserSessions } from './surroundings.ts';

test('a link that comes between the log-in and the end of a slow start is acted on', async () => {
  for (const name of ['log', 'warn', 'error'] as const) vi.spyOn(console, name).mockImplementation(() => {});
  const startSession = vi.fn(async () => {});
  const testBrowser = { startSession, isTrainingWindowActive: () => false, enableTrainingWindow: () => {} };
  const { desktop, surroundings } = openFakeShell({
    testBrowser: testBrowser as unknown as TestBrowserSessions,
  });
  desktop.choose = ({ buttons }) => buttons.length - 1;
  setMainWindow(undefined);
  setVornAppView(undefined);
  const exp = Math.floor(Date.now() / 1000) + 600;
  const accessToken = await new SignJWT({ iat: 1, exp, sub: 'ann' })
    .setProtectedHeader({ alg: 'HS256' })
    .sign(new Uint8Array(32));
  setAuthSession({
    accessToken,
    isLoginRefresh: false,
    accessTokenIssuedAtSeconds: 1,
    accessTokenExpiresAtSeconds: exp,
  });
  const answer = Promise.withResolvers<never>();
  desktop.session().fetch = () => answer.promise;

  const started = startShell(desktop, surroundings);
  await vi.waitFor(() => expect(state.vornToken).toBe(accessToken));
  const { page } = desktop.views.find(view => view === getVornAppView())!;
  await page.load(BASE_WEB_APP_URL);
  page.bridge.send(VornAppAction.LOGIN_USER, { accessToken });
  await new Promise(resolve => setImmediate(resolve));
  desktop.openUrl.emit('vorn-app://createTest?url=https://shop.example/');
  expect(startSession).not.toHaveBeenCalled();
  answer.reject(new Error('no network'));
  await started;
  await vi.waitFor(() => expect(startSession).toHaveBeenCalledWith('new', { url: 'https://shop.example/' }));
});
