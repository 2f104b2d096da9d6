/*
 * Holds the session in memory and in the settings, and keeps it alive by exchanging its refresh
 * token. Tokens from a browser log-in, a renewal or the web application go through
 * processAuthTokens, which makes them the session; a stored session is taken up as it is by the
 * first load. Renewals share one promise, and `turn` lets a renewal or load notice that the
 * session changed while it waited. A timer renews early, warns and ends the session, while
 * getAccessToken renews on demand. The web application and the constructor's handler are told of
 * new tokens.
 */
import { decodeJwt } from 'jose/jwt/decode';
import { RollbarUtil } from '../../model/page/reporting.ts';
import type { DesktopView } from '../../platform/index.ts';
import { logInTicket } from '../channels/log-in-ticket.ts';
import { type AuthTokens, DESKTOP_CODE_PATH, TrainerMessageToUiAction } from '../channels/web-application.ts';
import { BASE_WEB_APP_URL, LOG_IN_KEY } from '../config/constants.ts';
import { desktop } from '../desktop.ts';
import { getIdentityHttpClient } from '../http/service-client.ts';
import { shell } from '../main/state.ts';
import type { WebAppMessage } from '../main/web-app-messages.ts';
import { type AuthSession, getAuthSession, setAuthSession } from '../settings/secret-settings.ts';
import { getLanguage } from '../settings/settings.ts';
import { translate } from '../texts/translate.ts';
import { showDialogOnAppViewToUser } from '../windows/dialogs.ts';
import { warnOfExpiry } from './expiry-warning.ts';
import { OktaClient, type RefusedTokens, type TokenAnswer } from './identity-client.ts';
import { PendingLogin } from './pending-login.ts';
import { accessTokenTimeLeft, readableTime, refreshTokenTimeLeft, sessionTimeLeft } from './session-times.ts';
import { readWebAppTokens, sessionMessage } from './web-app-session.ts';

/**
 * Counted from the moment the loading window is up; an answer from the browser closes it sooner.
 */
const loadingWindowMs = 3000;
/** The session's state is logged at every tenth check, beginning with the second. */
const checksPerLogLine = 10;

/** The provider has answered, and gives no new token. */
export class RefusedRenewalError extends Error {
  /**
   * The class matters more than the text: renewOrEnd and renewEarly use it to tell a refusal from
   * a provider that could not be reached.
   */
  constructor({ error, error_description }: RefusedTokens) {
    super(`Could not refresh authentication due to error: ${error_description ?? error}`);
  }
}

/** Keeps the log-in of the whole main process. */
export class Authenticator {
  /**
   * Sent both with the authorization request and with the code exchange; OAuth requires the two to
   * be equal.
   */
  readonly redirectUrl = `${BASE_WEB_APP_URL}${DESKTOP_CODE_PATH}`;
  authSession: AuthSession | undefined;
  /**
   * Set while a renewal is under way. It also covers the telling of the new tokens, so the handler
   * must not wait for a renewal: it would wait for itself.
   */
  refreshExchangePromise: Promise<void> | undefined;
  /**
   * Outlives a log-out, so that the next log-in can be recognised as the same person's.
   */
  lastAuthTokenSubject: string | undefined;
  /**
   * The seconds that were left when the warning was shown, not a time of day; undefined means that
   * a warning may be shown.
   */
  warningWasShownAt: number | undefined;
  checkRunCount = 0;
  sentToToRollbar = false;
  private readonly pendingLogin = new PendingLogin();
  private authClient: OktaClient | undefined;
  private loading: Promise<void> | undefined;
  private loadingTimer: NodeJS.Timeout | undefined;
  private timer: NodeJS.Timeout | undefined;
  /**
   * The access token of the session that was last ended with clearAuthSession; the web
   * application's copy of it is not taken back.
   */
  private endedToken = '';
  /** Access tokens for which newer ones of the same person have come. */
  private readonly replaced = new Set<string>();
  /** A stored session that could not be renewed at the start logs in with its first renewal. */
  private isLoginDue = false;
  /** Grows with each log-in and log-out: a renewal or a read that began before has nothing to say any more. */
  private turn = 0;

  /**
   * Both times are in seconds. The handler's second argument is true for a log-in and false for a
   * mere renewal.
   */
  constructor(
    readonly checkIntervalSeconds: number,
    readonly timeLeftWarnAtSeconds: number,
    private readonly accessTokenChangedHandler: (session: AuthSession, isNewLogin: boolean) => Promise<void>,
    private readonly createLoadingAnimation: (text: string) => Promise<void>,
    private readonly destroyLoadingAnimation: () => void,
    private readonly getVornAppView: () => DesktopView | undefined,
    private readonly disableTrainingSession: () => void,
    private readonly emitCustomEventToVornApp: (
      view: DesktopView | undefined,
      message: WebAppMessage,
    ) => void,
  ) {}

  /** The first check needs to know the stored session, or every start would end it. */
  async startAuthChecker(): Promise<void> {
    await this.getAuthSession();
    // Tested after the wait, so that two calls at the same time still set up one interval.
    if (this.timer) return;
    this.timer = setInterval(this.checkAuthAndWarn, this.checkIntervalSeconds * 1000);
    // The timer alone must not keep the process running.
    this.timer.unref();
    // An interval first fires after its full length, so the first check is made by hand.
    await this.checkAuthAndWarn();
  }

  async openAuthenticationInBrowser(extra: Record<string, string> = {}): Promise<void> {
    const client = this.getAuthClient();
    const { codeChallenge, codeVerifier } = client.generateCodeChallenge();
    // Replaces a log-in begun earlier: an answer carrying the older state is then refused.
    const state = this.pendingLogin.begin(codeVerifier);
    // `extra` is spread last, so a caller's parameter wins over one of the same name.
    const url = client.buildAuthorizationUrl(codeChallenge, this.redirectUrl, {
      state,
      ui_locales: getLanguage(),
      ...(LOG_IN_KEY && { ticket: await logInTicket(LOG_IN_KEY, codeChallenge) }),
      ...extra,
    });
    await this.createLoadingAnimation(translate('login:browser.opening'));
    // A timer left from an earlier attempt would close this window too soon.
    clearTimeout(this.loadingTimer);
    this.loadingTimer = setTimeout(this.destroyLoadingAnimation, loadingWindowMs);
    await desktop().openExternal(url);
  }

  /** The identity provider's answer, which comes back with a link. */
  async completeAuthenticationInBrowser(answer: Record<string, string | undefined>): Promise<void> {
    // Comes first, since it throws for an answer that belongs to no log-in begun here. It also
    // uses the log-in up, so after a refusal the person has to begin again.
    const codeVerifier = this.pendingLogin.end(answer.state);
    // The next thing that takes time has the loading window to itself.
    clearTimeout(this.loadingTimer);
    this.destroyLoadingAnimation();
    // The person or the provider said no, which is told in a dialog and not raised as an error.
    if (answer.error === 'access_denied') {
      showDialogOnAppViewToUser(translate('login:refused.title'), translate('login:refused.text'), 'info');
      return;
    }
    if (!answer.code) throw new Error(answer.error_description ?? answer.error ?? translate('login:no.code'));
    const tokens = await this.getAuthClient().exchangeCodeForTokens(
      answer.code,
      codeVerifier,
      this.redirectUrl,
    );
    // The client returns a refusal as a value and does not throw it, so it has to be looked for
    // here.
    if (tokens.error !== undefined) throw new Error(tokens.error_description ?? tokens.error);
    await this.takeTokens(tokens, true);
  }

  /**
   * Joins a renewal that is already running, whose own `isLogin` then counts. It also resolves
   * when there was nothing to exchange, so callers must look at the session afterwards.
   */
  maybeAttemptRefreshExchange(isLogin = false): Promise<void> {
    return this.refreshExchangePromise ?? this.share(this.renewWhenPossible(isLogin));
  }

  async getAuthSession(): Promise<AuthSession | undefined> {
    if (!this.authSession) {
      // Callers that come during the load share it. An empty result is not remembered: the next
      // call looks again in the settings and the web application.
      this.loading ??= this.load().finally(() => {
        this.loading = undefined;
      });
      await this.loading;
    }
    return this.authSession;
  }

  /** Gives another one, if there is one, for a token that the service has refused: clocks can differ. */
  async getAccessToken(refused?: string): Promise<string | undefined> {
    const session = await this.getAuthSession();
    // renewOrEnd does not reject. Afterwards the session is renewed, gone, or still the expired
    // one if the provider gave no answer.
    if (session && this.getAccessTokenTimeLeftInSeconds() <= 0) await this.renewOrEnd();
    else if (session && session.accessToken === refused) {
      // Renews only if the refused token is still the current one; otherwise a newer one is
      // already here and is returned. After a failure the same token comes back, so the caller has
      // to compare.
      await this.maybeAttemptRefreshExchange().catch(error =>
        console.warn('[Authenticator] - a refused accessToken could not be renewed', error),
      );
    }
    return this.authSession?.accessToken;
  }

  processAuthTokens({ accessToken, refreshToken, expiresAt }: AuthTokens, isLogin = false): AuthSession {
    // Throws on a malformed token before anything has changed. A missing `exp` becomes 0, which
    // lies in the past, so such a token counts as expired.
    const { sub, iat = 0, exp = 0 } = decodeJwt(accessToken);
    // `isLoginRefresh` compares with the previous subject, so it must be worked out before that
    // field is overwritten below. An expiry without a refresh token is dropped.
    const session: AuthSession = {
      accessToken,
      isLoginRefresh: isLogin && sub === this.lastAuthTokenSubject,
      accessTokenIssuedAtSeconds: iat,
      accessTokenExpiresAtSeconds: exp,
      ...(refreshToken && { refreshToken, ...(expiresAt && { refreshTokenExpiresAtSeconds: expiresAt }) }),
    };
    this.turn++;
    const before = this.authSession?.accessToken;
    // After a renewal from A to B, A is remembered as outdated. Another person's token is not,
    // because it was not renewed but left behind.
    if (before && decodeJwt(before).sub === sub) this.replaced.add(before);
    // A token that becomes the session again must not count as outdated.
    this.replaced.delete(accessToken);
    if (isLogin) this.isLoginDue = false;
    this.lastAuthTokenSubject = sub;
    this.authSession = session;
    setAuthSession(session);
    return session;
  }

  clearAuthSession(): void {
    // Without a session the earlier value stays, so clearing twice does not forget which token was
    // ended.
    this.endedToken = this.authSession?.accessToken ?? this.endedToken;
    this.forgetSession();
  }

  /** Ends the session for good: whoever finds its tokens can do nothing with them. */
  async logOut(): Promise<void> {
    // Must be read before the session is cleared. The log-out holds here at once, whether or not
    // the provider can be told.
    const refreshToken = this.authSession?.refreshToken;
    this.clearAuthSession();
    if (refreshToken) await this.revoke(refreshToken);
  }

  private async revoke(refreshToken: string): Promise<void> {
    await this.getAuthClient()
      .revoke(refreshToken)
      .catch(error => console.warn('The identity provider was not told that a log-in has ended', error));
  }

  /** The web application may still have it, and can bring it back. */
  private forgetSession(): void {
    // Makes a renewal still under way drop its result, which would otherwise log the person in
    // again.
    this.turn++;
    this.authSession = undefined;
    shell.vornToken = undefined;
    setAuthSession(undefined);
  }

  /** A timer's callback; never rejects. */
  checkAuthAndWarn = async (): Promise<void> => {
    try {
      await this.check();
      // Counts only checks that went through: if the first one fails, the next still handles
      // credentials that had expired before the start.
      this.checkRunCount++;
    } catch (error) {
      // One report per process is enough; a lasting failure would otherwise be reported at every
      // interval.
      if (this.sentToToRollbar) return;
      this.sentToToRollbar = true;
      RollbarUtil.error(`[Auth Session Checker] - check failed: ${error}`, error);
    }
  };

  showWarningMessageBoxToUser(secondsLeft: number): void {
    // Runs from the dialog's answer and is not awaited there, so it handles its own failure.
    const logIn = () => {
      this.openAuthenticationInBrowser().catch(error =>
        RollbarUtil.error('Error opening browser to auth after session expiration warning message', error),
      );
    };
    // Not awaited: the check must not stand still until somebody answers the dialog.
    warnOfExpiry(secondsLeft, logIn).catch(error =>
      console.error('Could not show the warning before the session ends', error),
    );
  }

  getAuthClient(): OktaClient {
    this.authClient ??= new OktaClient(getIdentityHttpClient());
    return this.authClient;
  }

  getAccessTokenTimeLeftInSeconds = (): number => accessTokenTimeLeft(this.authSession);
  getRefreshTokenTimeLeftInSeconds = (): number => refreshTokenTimeLeft(this.authSession);
  /**
   * With a refresh token this is that token's time. If the access token has 120 seconds and the
   * refresh token 86400, this gives 86400 and the next one 120.
   */
  getAuthTimeLeftInSeconds = (): number => sessionTimeLeft(this.authSession);
  getAuthTimeLeftWithoutRenewalInSeconds = (): number => accessTokenTimeLeft(this.authSession);

  /** With `isLogin` the web application logs in with the tokens; otherwise it only keeps them. */
  notifyAuthChangeToWebApp(session: AuthSession, isLogin = false): void {
    const { AUTHENTICATE_WEB_APP, REFRESH_AUTH_WEB_APP } = TrainerMessageToUiAction;
    this.tellWebApp(sessionMessage(isLogin ? AUTHENTICATE_WEB_APP : REFRESH_AUTH_WEB_APP, session));
  }

  notifyAuthLogoutToWebApp(): void {
    this.tellWebApp({ action: TrainerMessageToUiAction.EXPIRE_AUTH_WEB_APP });
  }

  async getAuthSessionFromWebApp(): Promise<AuthTokens | undefined> {
    const tokens = await readWebAppTokens(this.getVornAppView());
    // Just after a log-out the page may still hold the ended tokens; taking them would undo the
    // log-out.
    return tokens && !this.hasEnded(tokens) ? tokens : undefined;
  }

  /** The web application hears a moment later that a log-in has ended, and may speak of it until then. */
  hasEnded({ accessToken }: AuthTokens): boolean {
    return accessToken === this.endedToken;
  }

  /** The web application may say tokens back that were renewed a moment ago: their refresh token serves no more. */
  isReplaced({ accessToken }: AuthTokens): boolean {
    const held = this.authSession?.accessToken;
    // False without a session, which also keeps decodeJwt from getting undefined, and false if
    // somebody else has logged in since.
    return (
      Boolean(held) && this.replaced.has(accessToken) && decodeJwt(held!).sub === decodeJwt(accessToken).sub
    );
  }

  private tellWebApp(message: WebAppMessage): void {
    // A page that can't be reached must not stop takeTokens before it calls the handler.
    try {
      this.emitCustomEventToVornApp(this.getVornAppView(), message);
    } catch (error) {
      console.warn('The web application was not told of the log-in', error);
    }
  }

  private async load(): Promise<void> {
    const { turn } = this;
    const stored = await getAuthSession();
    // Somebody logged in or out while the settings were read, and that counts for more than what
    // was stored.
    if (turn !== this.turn) return;
    if (stored?.refreshToken) {
      if (refreshTokenTimeLeft(stored) <= 0) return;
      // Set before the renewal, which takes its refresh token from this field.
      this.authSession = stored;
      await this.maybeAttemptRefreshExchange(true).catch(error => {
        console.warn('[Authenticator] - the stored session could not be renewed yet', error);
        // The web application may not have logged in yet, so the next renewal that succeeds is
        // announced as a log-in, not as a refresh.
        this.isLoginDue = true;
        // Until then the stored access token serves, if it still has time left and no other
        // session has taken its place.
        if (this.authSession === stored && accessTokenTimeLeft(stored) > 0) {
          this.notifyAuthChangeToWebApp(stored, true);
        }
      });
      return;
    }
    if (stored) {
      // Set before the handler is called: one that asks for the session would otherwise wait for
      // this load, which waits for the handler.
      this.authSession = stored;
      this.notifyAuthChangeToWebApp(stored, true);
      await this.announce(stored);
      return;
    }
    const tokens = await this.getAuthSessionFromWebApp();
    // Reading the page takes time as well, so the turn is compared once more.
    if (tokens && turn === this.turn) {
      await this.announce(this.processAuthTokens(tokens, true));
    }
  }

  /** The session holds, also when the service does not say just now whose it is. */
  private async announce(session: AuthSession): Promise<void> {
    await this.accessTokenChangedHandler(session, true).catch(error =>
      console.warn('[Authenticator] - the service did not answer to the log-in', error),
    );
  }

  private async renewOrEnd(): Promise<void> {
    console.log('[Authenticator] - accessToken expired');
    // 0 means that there is no refresh token, a negative number that it has ended. One without a
    // known end gives Infinity and is tried.
    if (this.getRefreshTokenTimeLeftInSeconds() <= 0) {
      console.log('[Authenticator] - no valid refreshToken to exchange, clearing session');
      this.forgetSession();
      return;
    }
    console.log('[Authenticator] - refreshToken valid, attempting exchange');
    const { turn } = this;
    await this.maybeAttemptRefreshExchange(false).catch(error => {
      console.log('[Authenticator] - error while attempting accessToken refresh', error);
      // Nobody is logged out by what fails after new tokens have come, or by a provider that does not answer just now.
      if (turn === this.turn && error instanceof RefusedRenewalError) this.forgetSession();
    });
  }

  private async renewWhenPossible(isLogin: boolean): Promise<void> {
    const refreshToken = this.authSession?.refreshToken;
    const timeLeft = this.getRefreshTokenTimeLeftInSeconds();
    if (!refreshToken || timeLeft <= 0) {
      console.log(
        `[Authenticator] - Conditions not met to exchange refreshToken: [exists: ${Boolean(refreshToken)}, timeLeft: ${timeLeft}]`,
      );
      return;
    }
    console.log('[Authenticator] - Exchanging a refreshToken for a new accessToken');
    if (await this.exchange(refreshToken, isLogin)) {
      console.log('[Authenticator] - refreshToken successfully exchanged');
    }
  }

  /** Refresh tokens may serve only once, so whoever needs a renewal meanwhile waits for this one. */
  private share(renewal: Promise<void>): Promise<void> {
    // The field is cleared on failure too, or every later caller would get the same old rejection.
    const shared = renewal.finally(() => {
      this.refreshExchangePromise = undefined;
    });
    this.refreshExchangePromise = shared;
    return shared;
  }

  /** False: somebody has logged in or out meanwhile, and the new tokens are dropped. */
  private async exchange(refreshToken: string, isLogin: boolean): Promise<boolean> {
    const { turn } = this;
    const answer = await this.getAuthClient().exchangeRefreshTokenForAccessToken(refreshToken);
    // Compared before the refusal below is looked at: a refused old token says nothing about a
    // session that has come since.
    if (turn !== this.turn) {
      const isLoggedOut = !this.authSession;
      // The log-out could revoke only the refresh token it knew, so the one just issued is revoked
      // here.
      if (isLoggedOut && answer.error === undefined && answer.refresh_token) {
        await this.revoke(answer.refresh_token);
      }
      return false;
    }
    if (answer.error !== undefined) throw new RefusedRenewalError(answer);
    // A refresh token that may serve again does not come anew with the answer.
    const present = {
      refresh_token: refreshToken,
      refresh_token_expires_in: this.getRefreshTokenTimeLeftInSeconds(),
    };
    // The time left becomes a moment again in processBearerAuthInfo, so the end does not move:
    // with 600 seconds left at 1000000, it is 1000600 as before.
    const tokens = answer.refresh_token ? answer : { ...answer, ...present };
    await this.takeTokens(tokens, isLogin || this.isLoginDue);
    return true;
  }

  private async takeTokens(answer: TokenAnswer, isLogin: boolean): Promise<void> {
    // First the session, then those who hear of it. If the handler fails, this rejects, but the
    // new session stays.
    const session = this.processBearerAuthInfo(answer, isLogin);
    this.notifyAuthChangeToWebApp(session, isLogin);
    await this.accessTokenChangedHandler(session, isLogin);
  }

  private processBearerAuthInfo(answer: TokenAnswer, isLogin: boolean): AuthSession {
    const { refresh_token, refresh_token_expires_in } = answer;
    // Made absolute because the session outlives the process: 3600 seconds from 1700000000.4 gives
    // 1700003600. If the provider names no time, no end is stored.
    const expiresAt = refresh_token_expires_in && Math.round(Date.now() / 1000 + refresh_token_expires_in);
    return this.processAuthTokens(
      {
        accessToken: answer.access_token,
        ...(refresh_token && { refreshToken: refresh_token }),
        ...(expiresAt && { expiresAt }),
      },
      isLogin,
    );
  }

  private maybeResetTracking(): void {
    if (!this.authSession) this.warningWasShownAt = undefined;
  }

  private async check(): Promise<void> {
    this.maybeResetTracking();
    const accessLeft = this.getAccessTokenTimeLeftInSeconds();
    const sessionLeft = this.getAuthTimeLeftInSeconds();
    const refreshLeft = this.getRefreshTokenTimeLeftInSeconds();
    // More time than at the warning means that the session was extended: warned at 290, now 3600,
    // so the next approach to the end warns again.
    if (this.warningWasShownAt !== undefined && sessionLeft > this.warningWasShownAt) {
      this.warningWasShownAt = undefined;
    }
    if (this.checkRunCount % checksPerLogLine === 1) this.logTimesLeft(sessionLeft);

    // The person left with a session that ended meanwhile. It is cleared without a message to the
    // web application, since the last test of this method then finds 0.
    if (this.checkRunCount === 0 && this.authSession && sessionLeft <= 0) {
      console.log('[Auth Session Checker] - App opened with expired credentials');
      this.clearAuthSession();
    } else if (sessionLeft < 0) {
      this.disableTrainingSession();
    } else {
      // Renewing helps only if the refresh token outlasts the access token. With a limit of 300,
      // 200 seconds of access and 5000 of refresh lead to a renewal; without a refresh token the
      // person is warned.
      const isRenewable = refreshLeft > 0 && refreshLeft > accessLeft;
      if (accessLeft < this.timeLeftWarnAtSeconds && isRenewable) await this.renewEarly();
      const isExpiring = sessionLeft > 0 && sessionLeft < this.timeLeftWarnAtSeconds;
      if (isExpiring && this.warningWasShownAt === undefined) {
        console.log('[Auth Session Checker] - Auth is expiring soon, showing warning');
        this.warningWasShownAt = sessionLeft;
        this.showWarningMessageBoxToUser(sessionLeft);
      }
    }

    // Asked anew, since the steps above may have changed the session. After clearing it gives 0,
    // so the log-out is told once.
    if (this.getRefreshTokenTimeLeftInSeconds() < 0) {
      console.log('[Auth Session Checker] - refreshToken expired, finishing user session.');
      this.clearAuthSession();
      this.notifyAuthLogoutToWebApp();
    }
  }

  private async renewEarly(): Promise<void> {
    const refreshToken = this.authSession?.refreshToken;
    if (this.refreshExchangePromise) {
      // Whoever began that renewal deals with its failure.
      await this.refreshExchangePromise.catch(() => {});
    } else if (refreshToken) {
      console.log('[Auth Session Checker] - Exchanging refreshToken for a new accessToken');
      await this.share(this.exchange(refreshToken, false).then(() => {})).catch(error => {
        // A refusal is only logged, as the access token may still have time left; getAccessToken
        // ends the session once it has none. Other failures go up to checkAuthAndWarn.
        if (!(error instanceof RefusedRenewalError)) throw error;
        console.error(error.message);
      });
    }
  }

  private logTimesLeft(sessionLeft: number): void {
    const told = (seconds: number) => `${Math.round(seconds)} seconds`;
    const readable = (seconds: number) => ` (${readableTime(seconds)})`;
    const withoutRenewal = this.getAuthTimeLeftWithoutRenewalInSeconds();
    // With a refresh token the line names both times, such as "86400 seconds left (1 day), 120
    // seconds without renewal (2 minutes)."
    const more = this.authSession?.refreshToken
      ? `, ${told(withoutRenewal)} without renewal${readable(withoutRenewal)}`
      : '';
    console.log(`[Auth Session Checker] - ${told(sessionLeft)} left${readable(sessionLeft)}${more}.`);
  }
}
