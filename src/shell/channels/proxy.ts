import { ApplyProxyToList, DEFAULT_PROXY_URL_PROTOCOL } from './settings.ts';

/** Rules of proxies, for the main process and the settings window alike. */

export const isAppTrafficProxied = (target: ApplyProxyToList): boolean =>
  target === ApplyProxyToList.vorn || target === ApplyProxyToList.both;
export const isTestTrafficProxied = (target: ApplyProxyToList): boolean =>
  target === ApplyProxyToList.test || target === ApplyProxyToList.both;

/** Names and addresses that mean the machine on which they are said. */
export const isThisMachine = (hostname = ''): boolean =>
  /^(localhost|.+\.localhost|127(\.\d+){3}|\[::1\])\.?$/.test(hostname);

/** No proxy elsewhere gets to what runs on this machine, such as a local service. */
export const isReachedBy = (proxy: URL, url: string): boolean =>
  isThisMachine(proxy.hostname) || !isThisMachine(URL.parse(url)?.hostname);

const usualPorts: Record<string, number> = { 'http:': 80, 'https:': 443, 'socks5:': 1080, 'socks:': 1080 };

/** An address without a scheme is that of an HTTP proxy. */
export function parseProxyAddress(text: string): URL {
  const address = URL.parse(text.includes('://') ? text : `${DEFAULT_PROXY_URL_PROTOCOL}//${text}`);
  // The parser's own error would carry the whole text, with the password in it.
  if (!address?.hostname) throw new Error('The proxy address is not valid.');
  return address;
}

/** Scheme, host and port alone. */
export const proxyOrigin = ({ protocol, host }: URL): string => `${protocol}//${host}`;

/** Parsers leave out a scheme's usual port. */
export function proxyPort({ port, protocol }: URL): number | undefined {
  return Number(port) || usualPorts[protocol];
}

/** As typed: an address holds them percent-encoded. */
export function proxyCredentials({ username, password }: URL): { username: string; password: string } {
  return { username: decoded(username), password: decoded(password) };
}

export function setProxyCredentials(address: URL, username: string, password: string): void {
  if (username) address.username = encodeURIComponent(username);
  if (password) address.password = encodeURIComponent(password);
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
