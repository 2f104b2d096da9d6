import { Agent, type Dispatcher, ProxyAgent, fetch as undiciFetch } from 'undici';
import type { Fetch } from '../../api/client/index.ts';
import { parseProxyAddress, proxyCredentials } from '../channels/proxy.ts';
import { lookup } from './localhost-names.ts';

/** Requests with the same rules share their connections. */
const dispatchers = new Map<string, Dispatcher>();

/** The application's own HTTP client: through a proxy where one is given. */
export function ownFetch(proxyUrl: string | undefined, sslVerify: boolean): Fetch {
  const key = JSON.stringify([proxyUrl, sslVerify]);
  const dispatcher = dispatchers.get(key) ?? newDispatcher(proxyUrl, sslVerify);
  dispatchers.set(key, dispatcher);
  return (url, init) =>
    undiciFetch(url, { ...init, dispatcher } as Parameters<
      typeof undiciFetch
    >[1]) as unknown as Promise<Response>;
}

function newDispatcher(proxyUrl: string | undefined, sslVerify: boolean): Dispatcher {
  const tls = { rejectUnauthorized: sslVerify };
  if (!proxyUrl) return new Agent({ connect: { ...tls, lookup } });
  const address = parseProxyAddress(proxyUrl);
  const { username, password } = proxyCredentials(address);
  const credentials = Buffer.from(`${username}:${password}`).toString('base64');
  return new ProxyAgent({
    uri: address.href,
    ...((username || password) && { token: `Basic ${credentials}` }),
    requestTls: tls,
    proxyTls: tls,
  });
}
