/*
 * Signs in one built-in user through the authorization-code flow and hands out tokens. A browser
 * first has to prove that it knows the log-in key, by a ticket in the address or by typing the
 * key, and only then can it allow or refuse the log-in. Allowing leaves a one-time code in
 * `codes`, which the token route exchanges once the client shows the matching verifier. Both
 * authorize routes run the same checks on the query, because the form is posted with the request
 * still in its address.
 */
import { createHash, randomBytes, timingSafeEqual } from 'node:crypto';
import { Hono } from 'hono';
import { logInTicket } from '../../shell/channels/log-in-ticket.ts';
import { refuse } from '../answers.ts';
import { builtInUser } from '../first-records.ts';
import type { LogInKey } from './log-in-key.ts';
import { keyPage, signInPage } from './sign-in-page.ts';
import type { Tokens } from './tokens.ts';

/**
 * One minute, enough for the application to exchange the code right after the redirect.
 */
const codeLifetimeMs = 60_000;

/**
 * What the token request must match later; it is kept under the code.
 */
interface PendingLogin {
  codeChallenge: string;
  redirectUri: string;
  clientId: string;
  expires: number;
}

interface IdentityOptions {
  tokens: Tokens;
  clientId: string;
  /** Every account of the machine reaches the service: only log-ins with a ticket of this key are served. */
  logInKey: LogInKey;
  /** Addresses to which a finished log-in may go back. */
  redirectUris: string[];
}

/** The authorization-code flow with PKCE for the one person that this service knows. */
export function identityProvider({ tokens, clientId, logInKey, redirectUris }: IdentityOptions): Hono {
  // Held in memory only: a restart forgets pending log-ins, and the user has to begin again.
  const codes = new Map<string, PendingLogin>();
  const app = new Hono();

  async function checkedRequest(query: Partial<Record<string, string>>) {
    if (query.client_id !== clientId) refuse(400, 'This application is not known here.');
    // Comes before anything redirects, since the answer with the code goes to this address.
    if (!redirectUris.includes(query.redirect_uri ?? '')) refuse(400, 'This return address is not allowed.');
    if (query.response_type !== 'code' || query.code_challenge_method !== 'S256' || !query.code_challenge) {
      refuse(400, 'Only the code flow with an S256 challenge is served.');
    }
    // The ticket is made from the key and this request's challenge, so one from another log-in
    // does not fit. The steps from here on rely on `refuse` not returning.
    const ticket = await logInTicket(logInKey.text, query.code_challenge!);
    const request = query as Record<'client_id' | 'redirect_uri' | 'code_challenge', string> & {
      state?: string;
      ui_locales?: string;
    };
    return { request, ticket, isOurs: isSame(query.ticket ?? '', ticket) };
  }

  app.get('/authorize', async context => {
    const { isOurs } = await checkedRequest(context.req.query());
    // The query string and the language, spread as the last arguments of either page.
    const page = [new URL(context.req.url).search, context.req.query('ui_locales')] as const;
    return isOurs
      ? context.html(signInPage(builtInUser, ...page))
      : context.html(keyPage(logInKey.file, false, ...page), 403);
  });

  app.post('/authorize', async context => {
    const { request, ticket, isOurs } = await checkedRequest(context.req.query());
    const { decision, key } = (await context.req.parseBody()) as Record<string, string>;
    // Without a ticket the post can only be an attempt to enter the key. The right key leads back
    // to the same address with the ticket added; 303 makes the browser fetch it with GET, which
    // shows the sign-in page. No decision is read on this way.
    if (!isOurs) {
      const address = new URL(context.req.url);
      if (!isSame(key ?? '', logInKey.text))
        return context.html(
          keyPage(logInKey.file, true, address.search, context.req.query('ui_locales')),
          403,
        );
      address.searchParams.set('ticket', ticket);
      return context.redirect(address.href, 303);
    }
    const back = new URL(request.redirect_uri);
    // The page that the browser goes on to speaks the same language.
    for (const name of ['state', 'ui_locales'] as const) {
      if (request[name]) back.searchParams.set(name, request[name]);
    }
    // Anything but "allow" counts as a refusal, including a missing decision.
    if (decision === 'allow') {
      const code = randomBytes(24).toString('base64url');
      codes.set(code, {
        codeChallenge: request.code_challenge,
        redirectUri: request.redirect_uri,
        clientId: request.client_id,
        expires: Date.now() + codeLifetimeMs,
      });
      back.searchParams.set('code', code);
    } else {
      back.searchParams.set('error', 'access_denied');
      back.searchParams.set('error_description', 'The log-in was refused.');
    }
    return context.redirect(back.href, 303);
  });

  app.post('/token', async context => {
    const body = (await context.req.parseBody()) as Record<string, string>;
    const refused = (description: string) =>
      context.json({ error: 'invalid_grant', error_description: description }, 400);
    if (body.client_id !== clientId) return refused('This application is not known here.');
    if (body.grant_type === 'refresh_token') {
      const answer = await tokens.refresh(body.refresh_token ?? '');
      return answer ? context.json(answer) : refused('The refresh token has expired or was used before.');
    }
    if (body.grant_type !== 'authorization_code') {
      return context.json({ error: 'unsupported_grant_type', error_description: 'Unknown grant type.' }, 400);
    }
    const pending = codes.get(body.code ?? '');
    // Removed before the checks, so a code is used up even by an attempt that fails. A second
    // request with it finds nothing.
    codes.delete(body.code ?? '');
    if (!pending || pending.expires < Date.now()) return refused('The code has expired or was used before.');
    // The code is bound to the return address with which the log-in began, though several may be
    // allowed.
    if (pending.redirectUri !== body.redirect_uri) return refused('The return address differs.');
    if (!answersChallenge(body.code_verifier ?? '', pending.codeChallenge)) {
      return refused('The code verifier does not fit.');
    }
    return context.json(await tokens.issue(builtInUser.id));
  });

  // As everywhere, who revokes a token that is not known learns nothing of it.
  app.post('/revoke', async context => {
    const { token = '' } = (await context.req.parseBody()) as Record<string, string>;
    tokens.revoke(token);
    return context.body(null, 200);
  });

  return app;
}

/**
 * The S256 rule of PKCE: the challenge is the SHA-256 of the verifier in base64url. Only the
 * client that began the log-in knows the verifier, so a code alone is not enough.
 */
function answersChallenge(verifier: string, challenge: string): boolean {
  return isSame(createHash('sha256').update(verifier).digest('base64url'), challenge);
}

function isSame(given: string, expected: string): boolean {
  // Lengths are compared in bytes, since `timingSafeEqual` throws when they differ. Characters
  // would not do: "é" is one character but two bytes.
  const [one, other] = [Buffer.from(given), Buffer.from(expected)];
  return one.length === other.length && timingSafeEqual(one, other);
}
