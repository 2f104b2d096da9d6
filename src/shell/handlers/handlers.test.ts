import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseEnv } from 'node:util';
import { SignJWT } from 'jose';
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { openFakeShell } from '../../../test/fake-shell.ts';
import {
  RazarevoAuthActions,
  RazarevoConfigActions,
  RazarevoFileActions,
  RazarevoViewActions,
} from '../channels/local-pages.ts';
import { VornAppAction } from '../channels/web-application.ts';
import { BASE_WEB_APP_URL } from '../config/constants.ts';
import { mainAuthenticator } from '../main/authenticator.ts';
import { shell as state } from '../main/state.ts';
import { AutoUpdater } from '../main/updater.ts';
import type { ApiTestEditor, TestBrowserSessions } from '../surroundings.ts';
import { registerHandlers } from './register-handlers.ts';

/**
 * A real folder, since files are described from the disk and updates are written to it.
 */
const folder = mkdtempSync(join(tmpdir(), 'handlers-'));
/**
 * Times are in seconds. The default expiry is worked out anew at each call, ten minutes ahead, so
 * two tokens of one user can differ.
 */
const token = (sub: string, exp = Date.now() / 1000 + 600) =>
  new SignJWT({ sub, iat: 1, exp }).setProtectedHeader({ alg: 'HS256' }).sign(new Uint8Array(32));

const done: string[] = [];
const record = (name: string) => () => void done.push(name);
let shell: ReturnType<typeof openFakeShell>;
/** Nobody keeps an API test open that is not saved. */
let isWorkDone = true;

beforeEach(async () => {
  for (const name of ['log', 'warn', 'error'] as const) vi.spyOn(console, name).mockImplementation(() => {});
  // Emptied in place, because the recorders hold on to this very array.
  done.length = 0;
  shell = openFakeShell({
    testBrowser: {
      isTrainingWindowActive: () => true,
      enableTrainingWindow: record('enable'),
      getTrainingWindow: () => undefined,
    } as unknown as TestBrowserSessions,
    apiTestEditor: {
      closeAllApiTestWindows: record('close API tests'),
      // Reads the variable when asked, so a test can change the answer halfway.
      askToCloseApiTestWindows: async () => isWorkDone,
    } as unknown as ApiTestEditor,
    localRuns: { startLocalRun: async (run: any) => void done.push(`run ${run.testId}`), stopLocalRun() {} },
  });
  shell.dispatch.mockImplementation((action: any) => void done.push(action.type));
  // Unless a test sets another answer, requests of the session get the user "u1".
  shell.desktop.session().respond = () => ({
    headers: { 'content-type': 'application/json' },
    body: Buffer.from('{"id":"u1"}'),
  });
  registerHandlers();
  // The view has to show the web application's address, since messages from another site there
  // start nothing.
  await shell.view.page.load(BASE_WEB_APP_URL);
});
afterAll(() => rmSync(folder, { recursive: true }));

test('another person’s log-in ends the training, the same person’s goes on with it', async () => {
  // Empties the list, reports the token and waits for an entry that ends a log-in's work: "enable"
  // when training goes on, "close API tests" when it is reset. The copy keeps the result from
  // being emptied by the next call.
  const tell = async (accessToken: string) => {
    done.length = 0;
    shell.view.page.bridge.send(VornAppAction.LOGIN_USER, { accessToken });
    await vi.waitFor(() => expect(done.at(-1)).toMatch(/enable|API/));
    return [...done];
  };
  const logIn = async (user: string) => tell(await token(user));
  expect(await logIn('ann')).toEqual(['handleLoginResult', 'closeAndResetTraining', 'close API tests']);
  expect(await logIn('ann')).toEqual(['handleLoginResult', 'enable']);
  // A session that was stored and never renewed is somebody's, too.
  const stored = { ...mainAuthenticator.authSession!, accessToken: await token('eve') };
  // Puts a session for "eve" in place directly, as if it had been read from storage, without
  // passing through processAuthTokens.
  Object.assign(mainAuthenticator, { authSession: stored });
  state.vornToken = stored.accessToken;
  await tell(stored.accessToken);
  const exp = Date.now() / 1000 + 900;
  // A later expiry makes this another token of the same user, so nothing is closed.
  expect(await tell(await token('eve', exp))).toEqual(['handleLoginResult', 'enable']);
  expect(await logIn('bob')).toContain('closeAndResetTraining');
  // The web application's page was loaded anew, also after the token was renewed: it tells the same log-in again.
  expect(await tell(mainAuthenticator.authSession!.accessToken)).toEqual(['enable']);
  // Here the authenticator has the new token before the page reports it. The report still leads to
  // handleLoginResult, but the user is the same and training stays.
  const { accessToken } = mainAuthenticator.processAuthTokens({ accessToken: await token('bob') });
  expect(await tell(accessToken)).toEqual(['handleLoginResult', 'enable']);
  // It says back what was renewed a moment ago: those tokens serve no more.
  const renewed = mainAuthenticator.processAuthTokens({ accessToken: await token('bob', exp + 1) });
  expect(await tell(accessToken)).toEqual(['handleLoginResult', 'enable']);
  // The very same session object remains, and the page is sent the newer token in place of the one
  // it reported.
  expect(mainAuthenticator.authSession).toBe(renewed);
  expect(shell.view.page.scripts.at(-1)).toContain(renewed.accessToken);
  // A log-out that comes from the window's own page, not from the web application's view, leaves
  // the session alone.
  shell.window.page.bridge.send(VornAppAction.LOGOUT_USER, {});
  expect(mainAuthenticator.authSession).toBeDefined();
  // Someone keeps an unsaved API test open: the log-out is called off, and the web application,
  // which has already logged out on its side, is authenticated again.
  isWorkDone = false;
  shell.view.page.bridge.send(VornAppAction.LOGOUT_USER, {});
  await vi.waitFor(() => expect(shell.view.page.scripts.at(-1)).toContain('AUTHENTICATE_WEB_APP'));
  expect(mainAuthenticator.authSession).toBeDefined();
  isWorkDone = true;
  shell.view.page.bridge.send(VornAppAction.LOGOUT_USER, {});
  await vi.waitFor(() => expect(mainAuthenticator.authSession).toBeUndefined());
  expect(done.slice(-2)).toEqual(['closeAndResetTraining', 'close API tests']);
  // What the web application had still to say of the log-in that has ended.
  shell.view.page.bridge.send(VornAppAction.LOGIN_USER, { accessToken: renewed.accessToken });
  expect(mainAuthenticator.authSession).toBeUndefined();
});

test('a log-in that is told twice ends nothing that has begun since', async () => {
  const session = shell.desktop.session();
  // Bound before the spy replaces the method, so that the real answer can still be given.
  const answer = session.fetch.bind(session);
  const slow = Promise.withResolvers<void>();
  vi.spyOn(session, 'fetch').mockImplementation(async (...request) => {
    // Holds back each request until the test lets it go, which leaves time for the second message
    // to arrive while the first is being handled.
    await slow.promise;
    return answer(...request);
  });
  const accessToken = await token('zoe');
  for (let time = 0; time < 2; time++) shell.view.page.bridge.send(VornAppAction.LOGIN_USER, { accessToken });
  // Lets pending promise callbacks run, so both messages get as far as they can without an answer.
  await new Promise(setImmediate);
  expect(done).toEqual(['handleLoginResult']);
  slow.resolve();
  await vi.waitFor(() => expect(done.at(-1)).toBe('enable'));
  // Training and API tests are closed once and before "enable"; a second closing after it would
  // end the training that has just begun.
  expect(done.slice(1)).toEqual(['closeAndResetTraining', 'close API tests', 'enable']);
});

test('a web application whose token was refused is logged out by a refusal, not by a provider that is away', async () => {
  const exchange = vi.fn();
  const client = { exchangeRefreshTokenForAccessToken: exchange } as never;
  vi.spyOn(mainAuthenticator, 'getAuthClient').mockReturnValue(client);
  // Asks for a new token and waits until the latest script sent to the page carries the expected
  // action.
  const told = async (action: string) => {
    shell.view.page.bridge.send(VornAppAction.REFRESH_ACCESS_TOKEN, {});
    await vi.waitFor(() => expect(shell.view.page.scripts.at(-1)).toContain(action));
  };
  const tokens = { accessToken: await token('ann'), refreshToken: 'r', expiresAt: Date.now() / 1000 + 600 };
  const session = mainAuthenticator.processAuthTokens(tokens);
  // A connection that fails says nothing about the token: the session stays, and the page is given
  // it again.
  exchange.mockRejectedValueOnce(new Error('net::ERR_CONNECTION_REFUSED'));
  await told('REFRESH_AUTH_WEB_APP');
  expect(mainAuthenticator.authSession).toBe(session);
  // The provider did answer, and "invalid_grant" is the OAuth error for a refresh token that is no
  // longer accepted, so the session ends.
  exchange.mockResolvedValueOnce({ error: 'invalid_grant' });
  await told('EXPIRE_AUTH_WEB_APP');
  expect(mainAuthenticator.authSession).toBeUndefined();
});

test('a test runs on this machine for the web application and for the trainer', async () => {
  // Once from the web application's view and once from the trainer's window, which share this
  // channel.
  for (const { page } of [shell.view, shell.window]) {
    page.bridge.send(VornAppAction.START_LOCAL_RUN, { testId: 'a' });
  }
  expect(done).toEqual(['run a', 'run a']);
});

test('another site in the view of the web application can only ask for the web application', async () => {
  const { page } = shell.view;
  await page.load('https://elsewhere.example/');
  page.bridge.send(VornAppAction.START_LOCAL_RUN, { testId: 'a' });
  // The message is dropped, although the same one from the web application would record "run a".
  expect(done).toEqual([]);
  page.bridge.send(VornAppAction.RETRY_NAV_TO_WEB_APP, {});
  expect(page.url()).toBe(BASE_WEB_APP_URL);
});

test('only the application’s own pages are answered', async () => {
  const { page } = shell.window;
  const configuration = () => page.bridge.sendSync(RazarevoConfigActions.GET_ENV_CONFIG);
  expect(JSON.parse(configuration())).toMatchObject({ env: 'prod', version: '1.0.0' });
  page.bridge.send(RazarevoViewActions.FOCUS_VORN_TRAINER);
  await page.load('https://elsewhere.example/');
  // The window and its bridge are the same as before; the address alone has changed. Now a
  // synchronous request gets no configuration, and an invoked one is rejected.
  expect(configuration()).toBe('');
  await expect(page.bridge.invoke(RazarevoAuthActions.GET_ACCESS_TOKEN)).rejects.toThrow('Nothing answers');
});

test('a chosen file is described for its upload', async () => {
  const path = join(folder, '請求書.pdf');
  // Five ASCII characters, hence the size of 5 below.
  writeFileSync(path, '12345');
  const { invoke } = shell.window.page.bridge;
  // No path has been chosen yet, which the page sees as undefined and not as an error.
  expect(await invoke(RazarevoFileActions.SELECT_FILE_FOR_UPLOAD, { title: 'Upload File' })).toBeUndefined();
  shell.desktop.chosenPaths = [path];
  expect(await invoke(RazarevoFileActions.SELECT_FILE_FOR_UPLOAD, {})).toEqual({
    path,
    name: '請求書.pdf',
    type: 'application/pdf',
    size: 5,
    extension: 'pdf',
  });
  // The added "x" names a file that does not exist, and the error from the disk reaches the page.
  await expect(invoke(RazarevoFileActions.GET_FILE_METADATA, `${path}x`)).rejects.toThrow('ENOENT');
});

test('a released build looks for newer versions and tells of them', async () => {
  const newer = { version: '9.0.0', files: [], path: '', sha512: '', releaseDate: '' };
  const answer = {
    headers: { 'content-type': 'application/json' },
    body: Buffer.from(JSON.stringify(newer)),
  };
  // Gives back the same object each time, so a body changed later in the test counts for the next
  // request.
  shell.desktop.session().respond = () => answer;
  new AutoUpdater().configureCurrentUser({ id: 'u1' });
  // Unpackaged, the updater does not even ask.
  expect(shell.desktop.session().requests).toEqual([]);
  // Taken from the production settings themselves, so the test fails when they no longer mark a
  // build as packaged.
  const { VORN_PACKAGED } = parseEnv(readFileSync('resources/production.env', 'utf8'));
  shell.desktop.isPackaged = VORN_PACKAGED === '1';
  new AutoUpdater().configureCurrentUser({ id: 'u1' });
  const isTold = () => vi.waitFor(() => expect(done).toContain('updateAvailable'));
  await isTold();
  // Soon after that only what is urgent is told, also when another release has followed it.
  done.length = 0;
  // The urgent release is 2.0.0, between the running 1.0.0 and the newest 9.0.0, whose own notes
  // carry no priority. It has to be told all the same.
  const releaseNotes = JSON.stringify({ '9.0.0': {}, '2.0.0': { priority: 'High' } });
  answer.body = Buffer.from(JSON.stringify({ ...newer, releaseNotes }));
  new AutoUpdater().configureCurrentUser({ id: 'u1' });
  await isTold();
});

test('an update is installed only when it is the file that was released', async () => {
  const data = Buffer.from('program');
  // The sum is compared in base64, the form in which release metadata carries it.
  const sha512 = Buffer.from(await crypto.subtle.digest('SHA-512', data)).toString('base64');
  const release = (sum: string, url = 'https://updates.example/vorn.deb') => ({
    version: '9.0.0',
    files: [{ url, sha512: sum, size: data.length }],
    path: url,
    sha512: sum,
    releaseDate: '',
  });
  // Downloads go below the user data folder, here the temporary one.
  shell.desktop.paths.userData = folder;
  shell.desktop.session().respond = () => ({ body: data });
  const updater = new AutoUpdater();
  const install = async (metadata: ReturnType<typeof release>) => {
    await updater.announce(metadata);
    await updater.install();
  };
  await install(release('other'));
  // The sum is right this time, but the address is plain http, and that alone is enough to turn
  // the file down.
  await install(release(sha512, 'http://updates.example/vorn.deb'));
  expect(shell.desktop.errorBoxes).toHaveLength(2);
  // Neither refused file has left a folder behind.
  expect(readdirSync(folder)).not.toContain('updates');
  // A successful installation ends the application, which shows here as the error "exit 0"; the
  // downloaded file has been opened by then.
  await expect(install(release(sha512))).rejects.toThrow('exit 0');
  expect(shell.desktop.opened).toEqual([join(folder, 'updates', 'vorn.deb')]);
});
