/*
 * Gets a token without a browser, by the authorization code flow with PKCE. authorize sends a hash
 * of the verifier with the decision and returns the address of the redirect; logIn exchanges the
 * code in it for a token and shows the verifier itself, which has to match the hash.
 */
import { createHash } from 'node:crypto';
import type { ServiceAddresses } from '../src/service/addresses.ts';
import { logInTicket } from '../src/shell/channels/log-in-ticket.ts';

export const verifier = 'a-verifier-that-only-the-application-knows';
/**
 * Both requests have to name the same address.
 */
const redirectUri = (addresses: ServiceAddresses) => `${addresses.webApplication}/desktop-app-code`;

/** Decides as the person at the log-in page would, and gives the address that leads back. */
export async function authorize(
  addresses: ServiceAddresses,
  decision: string,
  language = 'en',
): Promise<URL> {
  const challenge = createHash('sha256').update(verifier).digest('base64url');
  const query = new URLSearchParams({
    response_type: 'code',
    client_id: addresses.clientId,
    redirect_uri: redirectUri(addresses),
    code_challenge: challenge,
    code_challenge_method: 'S256',
    state: 'mine',
    ui_locales: language,
    ticket: await logInTicket(addresses.logInKey, challenge),
  });
  // The redirect is not followed, as its address carries the code.
  const response = await fetch(`${addresses.identity}/authorize?${query}`, {
    method: 'POST',
    body: new URLSearchParams({ decision }),
    redirect: 'manual',
  });
  const back = response.headers.get('location');
  if (!back) throw new Error(`The log-in was refused with ${response.status}.`);
  return new URL(back);
}

/**
 * The status is not looked at: a refusal in JSON is returned like a token.
 */
export const askForToken = (addresses: ServiceAddresses, fields: Record<string, string>) =>
  fetch(`${addresses.identity}/token`, {
    method: 'POST',
    body: new URLSearchParams({ client_id: addresses.clientId, ...fields }),
  }).then(response => response.json());

export async function logIn(addresses: ServiceAddresses) {
  const back = await authorize(addresses, 'allow');
  return askForToken(addresses, {
    grant_type: 'authorization_code',
    code: back.searchParams.get('code')!,
    code_verifier: verifier,
    redirect_uri: redirectUri(addresses),
  });
}
