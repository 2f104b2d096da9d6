import { createHash, randomBytes } from 'node:crypto';
import { OKTA_CLIENT_ID, OKTA_URL } from '../config/constants.ts';
import { type HttpClient, HttpError } from '../http/http-client.ts';

export interface TokenAnswer {
  access_token: string;
  refresh_token?: string;
  /** Seconds from now. */
  refresh_token_expires_in?: number;
  error?: undefined;
}

export interface RefusedTokens {
  error: string;
  error_description?: string;
}

const tooManyRequests = 429;
const formHeaders = { 'content-type': 'application/x-www-form-urlencoded' };

/** The identity provider: logs people in with the authorization-code flow and PKCE. */
export class OktaClient {
  constructor(private readonly http: HttpClient) {}

  generateCodeChallenge(): { codeChallenge: string; codeVerifier: string } {
    const codeVerifier = randomBytes(32).toString('base64url');
    return { codeVerifier, codeChallenge: createHash('sha256').update(codeVerifier).digest('base64url') };
  }

  /** The page on which a person logs in. `extra` holds further parameters of the request. */
  buildAuthorizationUrl(
    codeChallenge: string,
    redirectUrl: string,
    extra: Record<string, string> = {},
  ): string {
    const query = new URLSearchParams({
      response_type: 'code',
      client_id: OKTA_CLIENT_ID,
      redirect_uri: redirectUrl,
      code_challenge: codeChallenge,
      code_challenge_method: 'S256',
      scope: 'openid profile email offline_access',
      ...extra,
    });
    return `${OKTA_URL}/authorize?${query}`;
  }

  exchangeCodeForTokens(
    code: string,
    codeVerifier: string,
    redirectUrl: string,
  ): Promise<TokenAnswer | RefusedTokens> {
    return this.tokens({
      grant_type: 'authorization_code',
      code,
      code_verifier: codeVerifier,
      redirect_uri: redirectUrl,
    });
  }

  exchangeRefreshTokenForAccessToken(refreshToken: string): Promise<TokenAnswer | RefusedTokens> {
    return this.tokens({ grant_type: 'refresh_token', refresh_token: refreshToken });
  }

  /** The provider accepts nothing more of the log-in that the token comes from. */
  async revoke(refreshToken: string): Promise<void> {
    const body = String(new URLSearchParams({ token: refreshToken, client_id: OKTA_CLIENT_ID }));
    await this.http.post(`${OKTA_URL}/revoke`, body, { headers: formHeaders });
  }

  /** A refusal is an answer, too; a provider that can't be reached, or can't answer just now, is a failure. */
  private async tokens(grant: Record<string, string>): Promise<TokenAnswer | RefusedTokens> {
    const body = String(new URLSearchParams({ ...grant, client_id: OKTA_CLIENT_ID }));
    try {
      const { data } = await this.http.post<TokenAnswer>(`${OKTA_URL}/token`, body, { headers: formHeaders });
      return data;
    } catch (error) {
      const { status = 0, data } = (error instanceof HttpError && error.response) || {};
      const refusal = data as RefusedTokens | undefined;
      if (refusal?.error && status < 500 && status !== tooManyRequests) return refusal;
      throw error;
    }
  }
}
