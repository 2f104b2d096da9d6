/**
 * Shows the local identity provider that a log-in was begun by somebody who can read its key. A ticket serves for one
 * code challenge: who sees it in an address can do nothing with it, for the verifier stays where the log-in was begun.
 */
export async function logInTicket(key: string, codeChallenge: string): Promise<string> {
  const encode = (text: string) => new TextEncoder().encode(text);
  const algorithm = { name: 'HMAC', hash: 'SHA-256' };
  const signingKey = await crypto.subtle.importKey('raw', encode(key), algorithm, false, ['sign']);
  const signature = await crypto.subtle.sign('HMAC', signingKey, encode(codeChallenge));
  return Array.from(new Uint8Array(signature), byte => byte.toString(16).padStart(2, '0')).join('');
}
