/** What browsers say of a page that does not come, and what people understand of it. */
const troubles: [RegExp, string][] = [
  [/ERR_NAME_NOT_RESOLVED/, 'there is no server of this name'],
  [/ERR_CONNECTION_REFUSED/, 'the server refuses connections'],
  [/ERR_INTERNET_DISCONNECTED/, 'there is no connection to the internet'],
  [/ERR_CONNECTION_(RESET|CLOSED)|ERR_EMPTY_RESPONSE/, 'the server breaks off without an answer'],
  [/ERR_TOO_MANY_REDIRECTS/, 'it leads in a circle from one address to the next'],
  [/ERR_CERT_DATE/, "the server's certificate has run out, or the clock of this computer is wrong"],
  [/ERR_CERT_COMMON_NAME/, "the server's certificate was made for another address"],
  [/ERR_CERT_AUTHORITY/, "this computer has to trust the server's certificate first"],
  [/ERR_CERT|ERR_SSL/, "the server's certificate is not valid"],
  [/ERR_INVALID_AUTH_CREDENTIALS/, 'it asks for a login'],
  [/ERR_PROXY|ERR_TUNNEL/, 'the proxy does not pass the request on'],
  [/timeout/i, 'it takes too long to load'],
];

export function explainUnopened(address: string, message: string): string {
  const reason =
    troubles.find(([pattern]) => pattern.test(message))?.[1] ??
    `the browser says ${/ERR_\w+/.exec(message)?.[0] ?? message}`;
  return `Could not open ${shownAddress(address)}: ${reason}.`;
}

/** Without the name and password that may stand in it. */
export function shownAddress(address: string): string {
  try {
    const url = new URL(address);
    url.username = '';
    url.password = '';
    return url.href;
  } catch {
    return address;
  }
}
