import type { Text } from '../../../shell/texts/use-text.ts';

/** What goes wrong on the way to a server, by the codes that the system and the secure connection have for it. */
const codes: Record<string, readonly string[]> = {
  refused: ['ECONNREFUSED'],
  name: ['ENOTFOUND', 'EAI_AGAIN', 'EAI_NODATA', 'EAI_NONAME'],
  broken: ['ECONNRESET', 'ECONNABORTED', 'EPIPE'],
  slow: ['ETIMEDOUT', 'ESOCKETTIMEDOUT'],
  unreachable: ['EHOSTUNREACH', 'ENETUNREACH', 'ENETDOWN', 'EADDRNOTAVAIL'],
  untrusted: [
    'DEPTH_ZERO_SELF_SIGNED_CERT',
    'SELF_SIGNED_CERT_IN_CHAIN',
    'UNABLE_TO_GET_ISSUER_CERT',
    'UNABLE_TO_GET_ISSUER_CERT_LOCALLY',
    'UNABLE_TO_VERIFY_LEAF_SIGNATURE',
  ],
  expired: ['CERT_HAS_EXPIRED', 'CERT_NOT_YET_VALID'],
  otherServer: ['ERR_TLS_CERT_ALTNAME_INVALID'],
  notSecure: ['EPROTO'],
};
const kindOfCode = new Map(Object.entries(codes).flatMap(([kind, list]) => list.map(code => [code, kind])));

const messages: readonly [RegExp, kind: string][] = [
  [/^runtime: request url is empty$/, 'none'],
  [/^Invalid URI "(?<address>.*)"$/, 'invalid'],
  [/^Exceeded maxRedirects/, 'circle'],
  [/^Maximum response size reached$/, 'long'],
  [/^A flow cannot run "(?<count>.*)" times, as the variable "(?<name>.*)" says\.$/s, 'count.variable'],
  [/^A flow cannot run "(?<count>.*)" times, as its settings say\.$/s, 'count.settings'],
];

/** Why there is no answer, in the user's language; nothing where only the message itself can say it. */
export function plainReason(error: { code?: string; message?: string }, text: Text): string | undefined {
  const { code = '', message = '' } = error;
  const missing = [...message.matchAll(/The variable "([^"]+)" has no value\./g)];
  if (missing.length) return missing.map(([, name]) => text('request.failed.variable', { name })).join(' ');
  const kind = kindOfCode.get(code);
  if (kind) return text(`request.failed.${kind}`);
  for (const [pattern, kindOfMessage] of messages) {
    const found = pattern.exec(message);
    if (found) return text(`request.failed.${kindOfMessage}`, { ...found.groups });
  }
  return undefined;
}
