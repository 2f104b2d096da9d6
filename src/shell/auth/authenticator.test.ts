/*
 * Checks how a log-in is stored, renewed, taken over from the web application and ended. The clock
 * is fake, and so are the shell and the exchange of refresh tokens. A test chooses what the
 * exchange answers by assigning to one variable, while a spy around it counts the calls. The
 * keeper is new for each test and starts with nothing stored, so a test stores a session or hands
 * tokens to the keeper before it asks.
 */
import { SignJWT } from 'jose';
import { beforeEach, expect, test, vi } from 'vitest';
import { openFakeShell } from '../../../test/fake-shell.ts';
import { TrainerMessageToUiAction } from '../channels/web-application.ts';
import { HttpClient } from '../http/http-client.ts';
import { type AuthSession, getAuthSession, setAuthSession } from '../settings/secret-settings.ts';
import { Authenticator } from './authenticator.ts';
import { OktaClient, type RefusedTokens, type TokenAnswer } from './identity-client.ts';

/**
 * In seconds, as in the claims of a token. The clock takes milliseconds, hence the factor of 1000
 * wherever it is set.
 */
const now = 1_800_000_000;
/**
 * A negative endsIn gives a token that has already run out. The same user and end give the same
 * string, so tests that have to tell tokens apart vary the end, such as 1200 and 1300.
 */
const token = (user: string, endsIn: number) =>
  new SignJWT({ iat: now, exp: now + endsIn, sub: user })
    .setProtectedHeader({ alg: 'HS256' })
    .sign(new Uint8Array(32));

let shell: ReturnType<typeof openFakeShell>;
let keeper: Authenticator;
let exchange: (refreshToken: string) => Promise<TokenAnswer | RefusedTokens>;
/**
 * Looks up exchange at each call, so a later assignment takes effect without a new spy.
 */
const exchanged = vi.fn((refreshToken: string) => exchange(refreshToken));
const changed = vi.fn(async (_session: AuthSession, _isNewLogin: boolean) => {});
const disabled = vi.fn();
const told = vi.fn();

/**
 * Writes to the settings and not to the keeper, which has to find the session there itself. By
 * default the access token lasts 600 s and the refresh token 5000 s.
 */
async function stored(more: Partial<AuthSession> = {}): Promise<AuthSession> {
  const session = {
    accessToken: await token('ann', 600),
    isLoginRefresh: false,
    accessTokenIssuedAtSeconds: now,
    accessTokenExpiresAtSeconds: now + 600,
    refreshToken: 'first',
    refreshTokenExpiresAtSeconds: now + 5000,
    ...more,
  };
  setAuthSession(session);
  return session;
}

beforeEach(() => {
  for (const name of ['log', 'warn', 'error'] as const) vi.spyOn(console, name).mockImplementation(() => {});
  vi.clearAllMocks();
  vi.useFakeTimers({ now: now * 1000 });
  shell = openFakeShell();
  setAuthSession(undefined);
  exchange = async () => ({
    access_token: await token('ann', 600),
    refresh_token: 'next',
    refresh_token_expires_in: 5000,
  });
  const view = () => shell.view;
  keeper = new Authenticator(
    10,
    300,
    changed,
    async () => {},
    vi.fn(),
    view,
    disabled,
    (_, message) => told(message.action),
  );
  // Replaces the client on this one instance, so renewals end in the spy and reach no provider.
  keeper.getAuthClient = () => ({ exchangeRefreshTokenForAccessToken: exchanged }) as unknown as OktaClient;
});

test('a stored session is renewed once, however many ask, and the web application logs in with it', async () => {
  await stored({ accessTokenExpiresAtSeconds: now - 1 });
  // Both calls begin before either has an answer. They must share one exchange, since the refresh
  // token "first" is to be used a single time.
  const tokens = await Promise.all([keeper.getAccessToken(), keeper.getAccessToken()]);
  expect(new Set(tokens).size).toBe(1);
  expect(exchanged.mock.calls).toEqual([['first']]);
  expect(told).toHaveBeenCalledWith(TrainerMessageToUiAction.AUTHENTICATE_WEB_APP);
  expect(changed).toHaveBeenCalledWith(expect.objectContaining({ refreshToken: 'next' }), true);
  expect(await getAuthSession()).toMatchObject({ refreshToken: 'next' });

  // This answer brings no refresh token. The one stored before must survive with its own end,
  // while the access token now lasts until now + 900.
  exchange = async () => ({ access_token: await token('ann', 900) });
  await keeper.maybeAttemptRefreshExchange();
  const lasting = { refreshToken: 'next', refreshTokenExpiresAtSeconds: now + 5000 };
  expect(await getAuthSession()).toMatchObject({ accessTokenExpiresAtSeconds: now + 900, ...lasting });
});

test('a stored session whose refresh token has run out is dropped; one without such a token is used as it is', async () => {
  await stored({ refreshTokenExpiresAtSeconds: now - 1 });
  expect(await keeper.getAuthSession()).toBeUndefined();
  // No script ran in the page, so the web application was not asked for a session in place of the
  // dropped one.
  expect(shell.view.page.scripts).toEqual([]);

  // Takes the two fields out by name, so that lasting is a session that cannot be renewed.
  const { refreshToken, refreshTokenExpiresAtSeconds, ...lasting } = await stored();
  setAuthSession(lasting);
  expect(await keeper.getAuthSession()).toEqual(lasting);
  expect(changed).toHaveBeenCalledWith(lasting, true);
  expect(exchanged).not.toHaveBeenCalled();
});

test('without a stored session the one of the web application is taken over', async () => {
  const accessToken = await token('ann', 600);
  shell.view.page.answer = () => ({ accessToken });
  expect(await keeper.getAccessToken()).toBe(accessToken);
  shell.view.page.answer = () => {
    throw new Error('loading');
  };
  keeper.clearAuthSession();
  // The promise is kept and not awaited yet, because the keeper waits on the fake clock. Awaiting
  // it before the time is advanced would never end.
  const none = keeper.getAccessToken();
  await vi.advanceTimersByTimeAsync(2000);
  expect(await none).toBeUndefined();
});

test('a log-in is a refresh when the same person was logged in before', async () => {
  // The person is the subject of the token. Nobody comes before the first "ann", the second
  // follows herself, and "bob" follows somebody else, which gives false, true, false.
  const logIn = async (user: string) =>
    keeper.processAuthTokens({ accessToken: await token(user, 600) }, true).isLoginRefresh;
  expect([await logIn('ann'), await logIn('ann'), await logIn('bob')]).toEqual([false, true, false]);
});

test('a refused renewal ends the session only for who needs the token; a log-out is not undone by a late one', async () => {
  exchange = async () => ({ error: 'invalid_grant', error_description: 'used before' });
  // The access token has 100 s left, so a refused renewal does no harm yet: the session stays and
  // the error is logged. At now + 101 the token has run out, and the same refusal ends the session
  // and empties the settings.
  await stored({ accessTokenExpiresAtSeconds: now + 100 });
  await keeper.getAuthSession();
  await keeper.checkAuthAndWarn();
  expect(console.error).toHaveBeenCalledWith('Could not refresh authentication due to error: used before');
  expect(keeper.authSession).toBeDefined();
  vi.setSystemTime((now + 101) * 1000);
  expect(await keeper.getAccessToken()).toBeUndefined();
  expect(await getAuthSession()).toBeUndefined();

  const late = Promise.withResolvers<TokenAnswer>();
  exchange = () => late.promise;
  await stored();
  const session = keeper.getAuthSession();
  // Three renewals were refused above, so the fourth call is the one that is held open. The
  // log-out must come after it has begun, or there would be no late answer to ignore.
  await vi.waitFor(() => expect(exchanged).toHaveBeenCalledTimes(4));
  keeper.clearAuthSession();
  late.resolve({ access_token: await token('ann', 600) });
  expect(await session).toBeUndefined();
  expect(await getAuthSession()).toBeUndefined();
});

test('a provider that does not answer logs nobody out; a token that the service refuses is renewed', async () => {
  await stored();
  const first = await keeper.getAccessToken();
  exchange = () => Promise.reject(new Error('net::ERR_CONNECTION_REFUSED'));
  // The token ended a second ago, yet it is still handed out. Unlike a refusal, a failed
  // connection says nothing about the session.
  vi.setSystemTime((now + 601) * 1000);
  expect(await keeper.getAccessToken()).toBe(first);
  exchange = async () => ({ access_token: await token('ann', 1200) });
  const second = await keeper.getAccessToken();
  expect(second).not.toBe(first);
  exchange = async () => ({ access_token: await token('ann', 1300) });
  // The argument is the token that the service refused. The first has been replaced already, so
  // the present one is given without a renewal; refusing the present one below does cause a
  // renewal.
  expect(await keeper.getAccessToken(first)).toBe(second);
  expect(await keeper.getAccessToken(second)).not.toBe(second);
});

test('a start without a network keeps the log-in, and the first renewal makes up for it', async () => {
  const { refreshToken, refreshTokenExpiresAtSeconds, ...lasting } = await stored();
  setAuthSession(lasting);
  // The listener fails once, as it would without a network. The start must get through this and
  // keep the token.
  changed.mockRejectedValueOnce(new Error('no network'));
  await keeper.startAuthChecker();
  expect(await keeper.getAccessToken()).toBe(lasting.accessToken);

  // Forgets the session in memory only, so that the next question reads the settings again.
  keeper.authSession = undefined;
  await stored({ accessTokenExpiresAtSeconds: now - 1 });
  const answering = exchange;
  exchange = () => Promise.reject(new Error('no network'));
  await keeper.getAuthSession();
  // Drops the calls made so far, so that the list below begins with the first renewal that
  // succeeds.
  changed.mockClear();
  exchange = answering;
  for (let count = 0; count < 2; count++) await keeper.maybeAttemptRefreshExchange();
  // The first renewal that succeeds is reported as a new log-in, since the start could not do so.
  // The second is an ordinary one.
  expect(changed.mock.calls.map(([, isNewLogin]) => isNewLogin)).toEqual([true, false]);
});

// A refusal is returned as an answer with its error, and other failures are thrown with the status
// in the message. The keeper depends on the difference: the former may end a session, the latter
// must not.
test.each([
  [400, true],
  [429, false],
  [503, false],
])('an error with the status %i is a refusal: %s', async (status, isRefusal) => {
  const fetch = async () => Response.json({ error: 'x' }, { status });
  const renewal = new OktaClient(new HttpClient({ headers: {}, fetch })).exchangeRefreshTokenForAccessToken(
    'r',
  );
  if (isRefusal) expect(await renewal).toEqual({ error: 'x' });
  else await expect(renewal).rejects.toThrow(String(status));
});

test('the user is warned once while the session runs down, and again after it was longer', async () => {
  // The message box is answered with the button at index 1, which must not open anything, as the
  // last line of the test checks.
  shell.desktop.choose = () => 1;
  const logIn = async (endsIn: number) =>
    keeper.processAuthTokens({ accessToken: await token('ann', endsIn) }, true);
  await logIn(200);
  await keeper.checkAuthAndWarn();
  vi.setSystemTime((now + 50) * 1000);
  await keeper.checkAuthAndWarn();
  expect(shell.desktop.messageBoxes).toHaveLength(1);
  // At now + 50 the old token had 150 s left. This one ends at now + 280 and so has 230 s, which
  // is longer than before and makes a second warning due.
  await logIn(280);
  await keeper.checkAuthAndWarn();
  expect(shell.desktop.messageBoxes).toHaveLength(2);
  expect(shell.desktop.opened).toEqual([]);
});

test('a session that has run out ends at the first check; later the training stops, and the web application is told', async () => {
  // Nothing has been checked before, so the session ends quietly and no training is stopped.
  keeper.processAuthTokens({ accessToken: await token('ann', -1) });
  await keeper.checkAuthAndWarn();
  expect(keeper.authSession).toBeUndefined();
  expect(disabled).not.toHaveBeenCalled();

  // The access token itself would last 600 s more, but expiresAt has passed, and that is enough to
  // end the session.
  const tokens = { accessToken: await token('ann', 600), refreshToken: 'r', expiresAt: now - 1 };
  keeper.processAuthTokens(tokens);
  await keeper.checkAuthAndWarn();
  expect(disabled).toHaveBeenCalledOnce();
  expect(told).toHaveBeenCalledWith(TrainerMessageToUiAction.EXPIRE_AUTH_WEB_APP);
  expect(keeper.authSession).toBeUndefined();
  // No session is left by now, so a further check must not stop the training a second time.
  await keeper.checkAuthAndWarn();
  expect(disabled).toHaveBeenCalledOnce();
});
