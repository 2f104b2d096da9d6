/*
 * Translates technical errors into sentences in the user's language. `plainReason` tries three
 * sources in turn: variables without a value, then the error code, then patterns for known
 * messages. The first source that fits decides, and the named groups of a pattern become the
 * values in the translated text. Callers have to cope with `undefined`, which means that no source
 * fitted.
 */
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
/**
 * Turns the table round, from code to kind: `ECONNREFUSED` leads to `refused`, and so to the text
 * `request.failed.refused`.
 */
const kindOfCode = new Map(Object.entries(codes).flatMap(([kind, list]) => list.map(code => [code, kind])));

/** What a comparison says, of a check or of a script. */
const compared = (words: string) => new RegExp(`^expected (?<found>.*) to ${words} (?<expected>.*)$`, 's');

/**
 * The first match wins, so order matters. "expected [] not to be empty" also fits the later
 * pattern for "to be empty", which would report the opposite. Group names have to agree with the
 * placeholders of the translated texts.
 */
const messages: readonly [RegExp, key: string][] = [
  [/^runtime: request url is empty$/, 'request.failed.none'],
  [/^Invalid URI "(?<address>.*)"$/, 'request.failed.invalid'],
  [/^Invalid protocol: (?<address>.*)$/, 'request.failed.invalid'],
  [/^Port should be .*\('(?<port>.*)'\)\.$/, 'request.failed.port'],
  [/^Exceeded maxRedirects/, 'request.failed.circle'],
  [/^Maximum response size reached$/, 'request.failed.long'],
  [
    /^A flow cannot run "(?<count>.*)" times, as the variable "(?<name>.*)" says\.$/s,
    'request.failed.count.variable',
  ],
  [/^A flow cannot run "(?<count>.*)" times, as its settings say\.$/s, 'request.failed.count.settings'],
  [/^expected response to have status code (?<expected>\S+) but got (?<found>\S+)$/, 'check.failed.status'],
  [/^expected response to not have status code (?<expected>\S+)$/, 'check.failed.status.not'],
  [compared('(?:deeply )?equal'), 'check.failed.equal'],
  [compared('not (?:deeply )?equal'), 'check.failed.equal.not'],
  [compared('include'), 'check.failed.include'],
  [compared('not include'), 'check.failed.include.not'],
  [compared('match'), 'check.failed.match'],
  [compared('be above'), 'check.failed.above'],
  [compared('be at least'), 'check.failed.least'],
  [compared('be below'), 'check.failed.below'],
  [compared('be at most'), 'check.failed.most'],
  [/^The response has nothing at "(?<path>.*)"$/s, 'check.failed.nothing'],
  [/^The response has no header "(?<name>.*)"$/s, 'check.failed.noHeader'],
  [/^expected response to have header with key '(?<name>.*)'$/, 'check.failed.noHeader'],
  [/^expected response to not have header with key '(?<name>.*)'$/, 'check.failed.header'],
  [/^(?<path>.*): expected (?<found>.*) to be undefined$/s, 'check.failed.something'],
  [/^expected .* (?:not to|to not) be empty$/s, 'check.failed.empty'],
  [/^expected .* to be empty$/s, 'check.failed.full'],
  [/^"(?<value>.*)" is no number$/s, 'check.failed.number'],
  [/^The response has nothing for the variable "(?<name>[^"]*)"/, 'check.failed.noValue'],
];

/** What went wrong, in the user's language; nothing where only the message itself can say it. */
export function plainReason(error: { code?: string; message?: string }, text: Text): string | undefined {
  // Both parts are optional. An empty code is not in the map, so the search simply goes on to the
  // message.
  const { code = '', message = '' } = error;
  // One message can name several variables; each gets its own sentence. This comes before the
  // code, so a message about variables wins even where a code is present.
  const missing = [...message.matchAll(/The variable "([^"]+)" has no value\./g)];
  if (missing.length) return missing.map(([, name]) => text('request.failed.variable', { name })).join(' ');
  const kind = kindOfCode.get(code);
  if (kind) return text(`request.failed.${kind}`);
  for (const [pattern, key] of messages) {
    const found = pattern.exec(message);
    // "expected 3 to equal 4" gives `found` as 3 and `expected` as 4. A pattern without named
    // groups has no `groups`, and spreading that adds nothing.
    if (found) return text(key, { ...found.groups });
  }
  // The caller decides what to show instead; `StepErrorList`, for one, falls back to the error's
  // name and message.
  return undefined;
}
