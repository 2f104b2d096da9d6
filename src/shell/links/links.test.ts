/*
 * Drives links from their text to their effect, with a fake shell in place of the desktop and a
 * mock in place of the test browser. Parsing is checked first by itself; later tests send links
 * through the deep-link functions and look at started sessions, dialogs and the view's address.
 * The deep-link module keeps its waiting and start links between tests, so a test that leaves
 * something behind there or in the page cache affects those after it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openFakeShell, useRealTexts } from '../../../test/fake-shell.ts';
import * as coding from '../channels/test-config-links.ts';
import { mainAuthenticator } from '../main/authenticator.ts';
import { getVornAppView, setVornAppView, shell as state } from '../main/state.ts';
import type { TestBrowserSessions } from '../surroundings.ts';
import * as links from './deep-links.ts';
import { getCachedOpenLinkOptions, setCachedOpenLinkOptions } from './open-link-cache.ts';
import { generateAppUrl, getUrlOptions } from './url-scheme.ts';

const startSession = vi.fn(async (_kind: string, _message: object) => {});
let shell: ReturnType<typeof openFakeShell>;

/**
 * Packs the address the way the application does, so that parsing has to undo the real encoding.
 */
const testLink = (url: string, action = 'createTest') =>
  `vorn-app://${action}?${coding.encodeTestConfigAsParamsForParsedUrlProtocol({ url }, coding.b64EncodeUnicodeNodeOrBrowser)}`;
const started = () => startSession.mock.calls.map(([kind, { url }]: any) => `${kind} ${url}`);

/** Somebody is logged in, for so long. */
function logInFor(seconds: number): void {
  // The expiry counts from now, so a negative number gives a session that has already run out.
  mainAuthenticator.authSession = {
    accessToken: 't',
    isLoginRefresh: false,
    accessTokenIssuedAtSeconds: 0,
    accessTokenExpiresAtSeconds: Date.now() / 1000 + seconds,
  };
}

beforeEach(() => {
  for (const name of ['warn', 'error'] as const) vi.spyOn(console, name).mockImplementation(() => {});
  startSession.mockClear();
  shell = openFakeShell({ testBrowser: { startSession } as unknown as TestBrowserSessions });
  mainAuthenticator.authSession = undefined;
  state.appIsReady = true;
  // Presses the last button, which in the session question is the one that agrees. Tests of a
  // refusal replace this.
  shell.desktop.choose = ({ buttons }) => buttons.length - 1;
});

test.each([
  ['vorn-app://openLink?appPath=%2Fa%3Fb%3D1&workspaceId=w', { appPath: '/a?b=1', workspaceId: 'w' }],
  ['vorn-app://openlink/?appPath=/a', { appPath: '/a' }],
  ['vorn-app://openLink?appPath=/a&code=1', { appPath: '/a' }],
  ['vorn-app://createTest', undefined],
  ['vorn-app://authCode?code=1&state=2', { code: '1', state: '2' }],
  [testLink('https://例え.example/'), { url: 'https://例え.example/' }],
  ['vorn-app://openLink?appPath=.evil.example/', undefined],
  ['vorn-app://openLink?appPath=@evil.example/', undefined],
  ['vorn-app://createTest?appPath=@evil.example/', undefined],
  ['vorn-app://authCode', undefined],
  ['vorn-app://createTest?scriptConfig=%7B', undefined],
  ['vorn-app://format?disk=c', undefined],
  ['https://app.vorn.example/', undefined],
])('%s', (link, params) => {
  // The flag in front shows that the link is searched for among the arguments, not expected first.
  expect(getUrlOptions(['--flag', link], 'vorn-app')?.params).toEqual(params);
});

test('the link of a page of the web application leads back to it', () => {
  // The path keeps its escapes, since it is loaded as an address, while the workspace id is
  // decoded: "w%201" becomes "w 1".
  const link = generateAppUrl('https://app.vorn.example/workspaces/w%201/train?branch=a%26b#x');
  expect(getUrlOptions(link, 'vorn-app')?.params).toEqual({
    appPath: '/workspaces/w%201/train?branch=a%26b#x',
    workspaceId: 'w 1',
  });
});

test('a configuration has room in a link up to 2000 letters; its plain values can be read alone', () => {
  const encode = (length: number) =>
    coding.encodeTestConfigAsParamsForParsedUrlProtocol({ a: 1, b: {} }, () => 'x'.repeat(length));
  // These 17 letters count towards the limit: 1983 more make exactly 2000 and pass, 1984 are
  // refused.
  const around = 'a=1&scriptConfig='.length;
  expect(encode(2000 - around)).toHaveLength(2000);
  expect(() => encode(2001 - around)).toThrow('Test parameters exceed size limit.');
  // With false as the last argument the packed part is left out, and the plain number comes back
  // as the text "1".
  expect(coding.decodeTestConfigAsParamsForParsedUrlProtocol(encode(9), text => text, false)).toEqual({
    a: '1',
  });
});

test('a link to a test waits for the log-in, and a later one takes its place', async () => {
  for (const name of ['one', 'two']) {
    await links.checkAuthAndMaybeCacheUrlProtocolRequest(testLink(`https://${name}.example/`));
  }
  expect(started()).toEqual([]);
  // Each link that comes without a log-in shows the expiry dialog, but only the later one is still
  // waiting.
  expect(shell.desktop.messageBoxes).toHaveLength(2);
  // A log-in that has already expired must not use up the waiting link.
  logInFor(-1);
  await links.maybeActOnCachedCreateEditSession();
  logInFor(60);
  // While the link is acted on, the web application may tell the log-in again, and another link may come.
  startSession.mockImplementationOnce(async () => {
    // The link is still marked as being acted on, so this nested call returns without starting a
    // second session.
    await links.maybeActOnCachedCreateEditSession();
    // With the application not ready the third link has to wait, although the log-in is valid. It
    // replaces the link in progress, whose clean-up must then leave it alone.
    state.appIsReady = false;
    await links.checkAuthAndMaybeCacheUrlProtocolRequest(testLink('https://three.example/', 'editTest'));
  });
  await links.maybeActOnCachedCreateEditSession();
  expect(started()).toEqual(['new https://two.example/']);
  // The first call starts the third link's session; the second finds nothing waiting.
  await links.maybeActOnCachedCreateEditSession();
  await links.maybeActOnCachedCreateEditSession();
  expect(started()).toEqual(['new https://two.example/', 'edit https://three.example/']);
});

test('the link that the application was started with is acted on once, though the view is built again', async () => {
  logInFor(60);
  // The start link is recognised by the identity of this array, not by its content. Passing the
  // same array twice yields the same parsed link, which is already marked as acted on; an equal
  // copy would be parsed anew and start again.
  shell.desktop.argv = [testLink('https://start.example/')];
  for (let count = 0; count < 2; count++) {
    await links.checkAuthAndMaybeCacheUrlProtocolRequest(shell.desktop.argv);
  }
  expect(started()).toEqual(['new https://start.example/']);
});

test('a link starts no session before the user has seen its address and agreed', async () => {
  logInFor(60);
  shell.desktop.choose = ({ cancelId }) => cancelId!;
  await links.checkAuthAndMaybeCacheUrlProtocolRequest(testLink('https://shop.example@evil.example/a'));
  // The user sees the whole address, including the misleading part before the @.
  expect(shell.desktop.messageBoxes).toMatchObject([{ detail: 'https://shop.example@evil.example/a' }]);
  expect(started()).toEqual([]);
  await useRealTexts();
  // Without an address the other question is asked, the one that names no site.
  await links.checkAuthAndMaybeCacheUrlProtocolRequest('vorn-app://editTest?testId=t');
  expect(shell.desktop.messageBoxes[1]!.title).toBe('Open a test in the test browser?');
});

test('a page is shown at once, or by the next view; a performance test opens on its branch', async () => {
  // Nobody is logged in here: links to a page are acted on all the same, and no question is asked.
  await links.checkAuthAndMaybeCacheUrlProtocolRequest('vorn-app://openLink?appPath=/a');
  expect(shell.view.page.url()).toBe('https://app.vorn.example/a');
  await links.editPerformanceTest({ testId: 't', workspaceId: 'w', branchName: 'feat/a&b' });
  // The slash of the branch name stays readable, but its "&" is escaped, as it would otherwise end
  // the parameter.
  expect(getVornAppView()!.page.url()).toBe(
    'https://app.vorn.example/workspaces/w/train/tests/t/edit?branch=feat/a%26b',
  );
  setVornAppView(undefined);
  await links.editPerformanceTest({ testId: 't', workspaceId: 'w' });
  expect(getCachedOpenLinkOptions()?.appPath).toMatch('branch=master');
  // The cache outlives the test, so it is emptied by hand.
  setCachedOpenLinkOptions(undefined);
});

test('a code is taken only as the answer to a log-in that was begun here, and once', async () => {
  const exchangeCodeForTokens = vi.fn(async () => ({ error: 'x', error_description: 'refused' }));
  const client = { ...mainAuthenticator.getAuthClient(), exchangeCodeForTokens };
  const { generateCodeChallenge, buildAuthorizationUrl } = mainAuthenticator.getAuthClient();
  // Only the exchange is replaced. Spreading copies just an object's own properties, so the two
  // functions that build the log-in address are carried over by name.
  vi.spyOn(mainAuthenticator, 'getAuthClient').mockReturnValue(
    Object.assign(client, { generateCodeChallenge, buildAuthorizationUrl }) as never,
  );
  const come = (state: string) =>
    links.checkAuthAndMaybeCacheUrlProtocolRequest(`vorn-app://authCode?code=c&state=${state}`);
  await come('unasked');
  await mainAuthenticator.openAuthenticationInBrowser();
  // The state is made up at random by the log-in, so it is read back from the address that was
  // opened.
  const asked = new URL(shell.desktop.opened[0]!).searchParams;
  expect(asked.get('redirect_uri')).toBe('https://app.vorn.example/desktop-app-code');
  await come('forged');
  expect(exchangeCodeForTokens).not.toHaveBeenCalled();
  await come(asked.get('state')!);
  await come(asked.get('state')!);
  expect(exchangeCodeForTokens).toHaveBeenCalledOnce();
  // All four arrivals fail: one before any log-in, one with a wrong state, one refused by the
  // exchange and one repeated. Only the third reaches the exchange, so even a refused code uses up
  // its state.
  expect(shell.desktop.errorBoxes).toHaveLength(4);
  expect(vi.mocked(console.error).mock.calls.flat().join()).not.toContain('code=c');
});
