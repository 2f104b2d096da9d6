import { Agent, type Dispatcher, ProxyAgent, fetch as undiciFetch } from 'undici';
import type { Fetch } from '../../api/client/index.ts';
import { isReachedBy, parseProxyAddress, proxyCredentials } from '../channels/proxy.ts';
import { lookup } from './localhost-names.ts';

/** Requests with the same rules share their connections. */
const dispatchers = new Map<string, Dispatcher>();

/** The application's own HTTP client: through a proxy where one is given. */
export function ownFetch(proxyUrl: string | undefined, sslVerify: boolean): Fetch {
  const proxy = proxyUrl ? parseProxyAddress(proxyUrl) : undefined;
  return (url, init) => {
    const dispatcher = dispatcherFor(proxy && isReachedBy(proxy, url) ? proxy : undefined, sslVerify);
    const options = { ...init, dispatcher } as Parameters<typeof undiciFetch>[1];
    return undiciFetch(url, options) as unknown as Promise<Response>;
  };
}

function dispatcherFor(proxy: URL | undefined, sslVerify: boolean): Dispatcher {
  const key = JSON.stringify([proxy?.href, sslVerify]);
  const dispatcher = dispatchers.get(key) ?? newDispatcher(proxy, sslVerify);
  dispatchers.set(key, dispatcher);
  return dispatcher;
}

function newDispatcher(proxy: URL | undefined, sslVerify: boolean): Dispatcher {
  const tls = { rejectUnauthorized: sslVerify };
  if (!proxy) return new Agent({ connect: { ...tls, lookup } });
  const { username, password } = proxyCredentials(proxy);
  const credentials = Buffer.from(`${username}:${password}`).toString('base64');
  return new ProxyAgent({
    uri: proxy.href,
    ...((username || password) && { token: `Basic ${credentials}` }),
    requestTls: tls,
    proxyTls: tls,
  });
}
