import { createHash } from 'node:crypto';
import type { ServiceAddresses } from '../src/service/service.ts';

export const verifier = 'a-verifier-that-only-the-application-knows';
const redirectUri = (addresses: ServiceAddresses) => `${addresses.webApplication}/desktop-app-code`;

/** Decides as the person at the log-in page would, and gives the address that leads back. */
export async function authorize(addresses: ServiceAddresses, decision: string): Promise<URL> {
  const query = new URLSearchParams({
    response_type: 'code',
    client_id: addresses.clientId,
    redirect_uri: redirectUri(addresses),
    code_challenge: createHash('sha256').update(verifier).digest('base64url'),
    code_challenge_method: 'S256',
    state: 'mine',
  });
  const response = await fetch(`${addresses.identity}/authorize?${query}`, {
    method: 'POST',
    body: new URLSearchParams({ decision }),
    redirect: 'manual',
  });
  return new URL(response.headers.get('location')!);
}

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
