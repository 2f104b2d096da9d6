/*
 * Holds the tokens of the logged-in user and sends requests with them. In the desktop, tokens
 * arrive as messages, and logging in, renewing and logging out are requests to it; in a plain
 * browser the class talks to the identity provider itself and stores the tokens in sessionStorage.
 * Either way each change goes through keep, which stores the tokens and tells the listeners. A
 * request answered with 401 leads to one renewal, shared by all that wait for it.
 */
import {
  type AuthTokens,
  TrainerMessageToUiAction,
  VornAppAction,
  WEB_APP_SESSION_KEY,
} from '../../shell/channels/web-application.ts';
import { isInDesktop, onDesktopMessage, tellDesktop } from './desktop.ts';

/**
 * Kept in sessionStorage because the page is left for the identity provider between logIn and
 * complete.
 */
const verifierKey = 'vorn.verifier';
const renewalWaitMs = 10_000;
/** Remembered where the page is loaded anew, and soon told of the log-in again. */
const knownKey = 'vorn.isLoggedIn';
const longestTellingMs = 3000;

interface Configuration {
  api: string;
  identity: string;
  clientId: string;
}

type Listener = (tokens: AuthTokens | undefined) => void;

/**
 * The log-in of this page. The desktop keeps and renews it for its pages, since a refresh token serves only once; in a
 * plain browser the page does so itself.
 */
export class Session {
  private listeners = new Set<Listener>();
  /**
   * Set only while a renewal is under way.
   */
  private renewal: Promise<boolean> | undefined;
  private configuration: Configuration | undefined;

  tokens: AuthTokens | undefined;
  /** Nobody needs to be asked to log in yet. */
  isAwaited = isInDesktop() && sessionStorage.getItem(knownKey) !== null;

  constructor() {
    if (isInDesktop()) {
      // A getter, so whoever reads this property of the window gets the current tokens. It cannot
      // be defined twice, which allows one Session per page in the desktop.
      Object.defineProperty(window, WEB_APP_SESSION_KEY, { get: () => this.tokens });
      // If the desktop stays silent for three seconds, the wait ends as logged out and the
      // listeners hear of it.
      setTimeout(() => this.isAwaited && this.keep(undefined), longestTellingMs);
    } else {
      this.tokens = JSON.parse(sessionStorage.getItem(WEB_APP_SESSION_KEY) ?? 'null') ?? undefined;
    }
    onDesktopMessage(message => {
      const tokens = message as unknown as AuthTokens;
      if (message.action === TrainerMessageToUiAction.AUTHENTICATE_WEB_APP) {
        // Must come before the answer to the desktop, which sends the tokens as keep has reduced
        // them, without the action of the message.
        this.keep(tokens);
        tellDesktop(VornAppAction.LOGIN_USER, this.tokens);
      }
      if (message.action === TrainerMessageToUiAction.REFRESH_AUTH_WEB_APP) this.keep(tokens);
      if (message.action === TrainerMessageToUiAction.EXPIRE_AUTH_WEB_APP) this.keep(undefined);
    });
  }

  /**
   * Returns the function that removes the listener again.
   */
  onChange(listener: Listener): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  async logIn() {
    if (isInDesktop()) return tellDesktop(VornAppAction.START_BROWSER_AUTH_LOGIN);
    const { identity, clientId } = await this.configured();
    // The 32 random bytes become 43 characters. Only their hash goes along to the log-in page;
    // complete sends the verifier itself when it trades the code for tokens.
    const verifier = base64Url(crypto.getRandomValues(new Uint8Array(32)));
    sessionStorage.setItem(verifierKey, verifier);
    const challenge = base64Url(
      new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier))),
    );
    const query = new URLSearchParams({
      response_type: 'code',
      client_id: clientId,
      redirect_uri: loggedInAddress(),
      code_challenge: challenge,
      code_challenge_method: 'S256',
      ui_locales: document.documentElement.lang,
    });
    window.location.assign(`${identity}/authorize?${query}`);
  }

  /** Completes a log-in in a plain browser, at the address to which the identity provider came back. */
  async complete(answer: URLSearchParams): Promise<boolean> {
    const verifier = sessionStorage.getItem(verifierKey);
    // Removed before anything can fail, so each verifier serves one attempt. Loading the address
    // again finds none and returns false.
    sessionStorage.removeItem(verifierKey);
    const code = answer.get('code');
    if (!code || !verifier) return false;
    return this.exchange({
      grant_type: 'authorization_code',
      code,
      code_verifier: verifier,
      redirect_uri: loggedInAddress(),
    });
  }

  /** The identity provider forgets the log-in, too. */
  async logOut() {
    // Read first, because keep clears the tokens. The page is thus logged out at once, even if the
    // provider cannot be reached.
    const token = this.tokens?.refreshToken;
    this.keep(undefined);
    if (isInDesktop()) return tellDesktop(VornAppAction.LOGOUT_USER);
    if (!token) return;
    const { identity, clientId } = await this.configured();
    await fetch(`${identity}/revoke`, {
      method: 'POST',
      body: new URLSearchParams({ token, client_id: clientId }),
    });
  }

  /** A request to the REST API; an access token that has run out is renewed once. */
  async request(path: string, init: RequestInit = {}): Promise<Response> {
    const { api } = await this.configured();
    // A function, so that the second call reads the renewed access token. The authorization header
    // takes the place of any headers in init.
    const send = () =>
      fetch(`${api}${path}`, { ...init, headers: { authorization: `Bearer ${this.tokens?.accessToken}` } });
    const response = await send();
    if (response.status !== 401) return response;
    // The second answer is returned whatever its status, so a request is sent twice at most.
    if (await this.renew()) return send();
    this.keep(undefined);
    return response;
  }

  private renew(): Promise<boolean> {
    // Requests that fail together share this promise. Separate renewals would spend the same
    // refresh token twice, and it serves only once.
    this.renewal ??= (isInDesktop() ? this.awaitDesktop() : this.renewHere()).finally(() => {
      this.renewal = undefined;
    });
    return this.renewal;
  }

  private awaitDesktop(): Promise<boolean> {
    return new Promise(resolve => {
      const settle = (renewed: boolean) => {
        clearTimeout(timer);
        off();
        resolve(renewed);
      };
      // Listens before it asks, so the answer cannot be missed. Any change settles the wait:
      // tokens count as renewed, their loss as failed, and so do ten seconds without news.
      const off = this.onChange(tokens => settle(tokens !== undefined));
      const timer = setTimeout(() => settle(false), renewalWaitMs);
      tellDesktop(VornAppAction.REFRESH_ACCESS_TOKEN);
    });
  }

  private async renewHere(): Promise<boolean> {
    const refreshToken = this.tokens?.refreshToken;
    return refreshToken ? this.exchange({ grant_type: 'refresh_token', refresh_token: refreshToken }) : false;
  }

  /**
   * Trades a code or a refresh token for new tokens. A refusal gives false and leaves the present
   * tokens as they are.
   */
  private async exchange(grant: Record<string, string>): Promise<boolean> {
    const { identity, clientId } = await this.configured();
    const response = await fetch(`${identity}/token`, {
      method: 'POST',
      body: new URLSearchParams({ ...grant, client_id: clientId }),
    });
    if (!response.ok) return false;
    const answer = await response.json();
    // The expiry is that of the refresh token, in whole seconds since 1970: at 1000 with a
    // lifetime of 600 it is 1600.
    this.keep({
      accessToken: answer.access_token,
      refreshToken: answer.refresh_token,
      expiresAt: Math.floor(Date.now() / 1000) + answer.refresh_token_expires_in,
    });
    return true;
  }

  private keep(tokens: AuthTokens | undefined) {
    // Copies the three known fields. Without an access token the result is logged out.
    this.tokens = tokens?.accessToken
      ? { accessToken: tokens.accessToken, refreshToken: tokens.refreshToken, expiresAt: tokens.expiresAt }
      : undefined;
    this.isAwaited = false;
    // A plain browser stores the tokens themselves, the desktop's page just a mark that there were
    // some.
    if (!isInDesktop()) sessionStorage.setItem(WEB_APP_SESSION_KEY, JSON.stringify(this.tokens ?? null));
    else if (this.tokens) sessionStorage.setItem(knownKey, 'true');
    else sessionStorage.removeItem(knownKey);
    // Goes through a copy, since a listener may remove itself while it is called, as the one in
    // awaitDesktop does.
    for (const listener of [...this.listeners]) listener(this.tokens);
  }

  private async configured(): Promise<Configuration> {
    // Read once and then kept. A failed read leaves the field empty, so the next call tries again.
    this.configuration ??= (await (await fetch('/configuration.json')).json()) as Configuration;
    return this.configuration;
  }
}

/**
 * Must be the same in logIn and complete, since the provider compares the two.
 */
const loggedInAddress = () => `${window.location.origin}/logged-in`;

/**
 * Base64 for use in addresses, without padding: the bytes 251 and 255 give "+/8=" and end as
 * "-_8".
 */
function base64Url(bytes: Uint8Array): string {
  return btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace(/=+$/, '');
}
