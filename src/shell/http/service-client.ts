import { type Fetch, mergeHeaders, VornApiWrapper } from '../../api/client/index.ts';
import type {
  MobileTrainingSessionPrototype,
  MobileTrainingSessionTerminationReason,
} from '../../api/models/index.ts';
import { keepLongNumbers } from '../../model/steps/long-numbers.ts';
import { NetworkSetting } from '../channels/settings.ts';
import { BASE_API_URL } from '../config/constants.ts';
import { desktop } from '../desktop.ts';
import { getConfiguredProxySslVerify, getProxyHostForAppAsUrl } from '../settings/secret-settings.ts';
import { getApplyProxyTo, getNetworkMode } from '../settings/settings.ts';
import { currentAccessToken, type TokenAccessor } from './access-token.ts';
import { withAnswerLimit } from './answer-limit.ts';
import { browserFetch } from './browser-fetch.ts';
import { HttpClient } from './http-client.ts';
import { withNetworkLogging } from './network-logging.ts';
import { ownFetch } from './own-fetch.ts';
import { type ClientOptions, chooseRoute } from './proxy-rules.ts';

interface VornApiClientOptions {
  authType: 'bearer' | 'none';
  token?: string;
  /** Asked before each request. */
  tokenAccessor?: TokenAccessor;
  proxyUrl?: string;
  sslVerify: boolean;
}

const ownHeaders = () => ({
  'user-agent': `vorn-desktop/${desktop().version}`,
  'x-vorn-client': 'desktop',
  'x-vorn-client-version': desktop().version,
});

/** The service, asked in the name of one person or of nobody. */
export class VornApiClient {
  readonly httpClient: HttpClient;
  /** Every resource of the service. */
  readonly api: VornApiWrapper;
  /** For addresses that bring their own log-in, and must not get the person's. */
  readonly fetchAddress: Fetch;

  constructor(options: VornApiClientOptions, send = ownFetch(options.proxyUrl, options.sslVerify)) {
    const { token, tokenAccessor = async () => token } = options;
    this.fetchAddress = withNetworkLogging(withAnswerLimit(send));
    const fetch = withToken(this.fetchAddress, tokenAccessor);
    this.httpClient = new HttpClient({ headers: ownHeaders(), fetch });
    this.api = new VornApiWrapper({
      authType: 'public',
      apiBaseUrl: BASE_API_URL,
      fetch: async (url, init) => {
        const response = await fetch(url, { ...init, headers: mergeHeaders(ownHeaders(), init?.headers) });
        return url.includes('/databaseQueryExecutions') ? withLongNumbers(response) : response;
      },
    });
  }

  /** Headers, proxy and certificate rule of every request. */
  get httpRequestConfig() {
    return this.httpClient.config;
  }

  getSelf = () => this.api.users.getSelf();
  getJourney = (testId: string, branchName?: string) => this.api.tests.getTest(testId, branchName);
  getEnvironment = (id: string, workspaceId?: string) =>
    this.api.environments.getEnvironment(id, workspaceId);

  getEnabledAccountFeaturesByWorkspaceId = (workspaceId: string) => this.features(workspaceId, 'features');
  getEnabledLabsFeaturesForWorkspace = (workspaceId: string) => this.features(workspaceId, 'labsFeatures');
  private async features(workspaceId: string, kind: string): Promise<Record<string, unknown>> {
    const { data } = await this.httpClient.get<{ features: Record<string, unknown> }>(
      `${BASE_API_URL}/organizations/${encodeURIComponent(workspaceId)}/${kind}`,
    );
    return data.features;
  }

  createMobileTrainingSession = (request: MobileTrainingSessionPrototype) =>
    this.api.mobileTrainingSessions.createMobileTrainingSession(request);
  getMobileTrainingSession = (id: string) => this.api.mobileTrainingSessions.getMobileTrainingSession(id);
  terminateMobileTrainingSession = (id: string, reason: MobileTrainingSessionTerminationReason) =>
    this.api.mobileTrainingSessions.terminateMobileTrainingSession(id, { termination_reason: reason });
}

/** The ids in the rows of a database may have more digits than a number keeps. */
const withLongNumbers = (response: Response): Response =>
  Object.defineProperty(response, 'json', {
    value: async () => JSON.parse(await response.text(), keepLongNumbers),
  });

/** A header that the caller gives wins; without a token there is none. A refused token is renewed once. */
function withToken(fetch: Fetch, accessor: TokenAccessor): Fetch {
  return async (url, init) => {
    const send = (token: string | undefined) => {
      const headers = mergeHeaders(token ? { authorization: `Bearer ${token}` } : {}, init?.headers);
      return fetch(url, { ...init, headers });
    };
    const token = await accessor();
    const response = await send(token);
    // A stream can be sent only once.
    if (response.status !== 401 || !token || init?.body instanceof ReadableStream) return response;
    const next = await accessor(token);
    if (!next || next === token) return response;
    await response.body?.cancel().catch(() => {});
    return send(next);
  };
}

/** The browser's own network stack as an HTTP client. */
export class ShellHttpClient extends HttpClient {
  constructor(sslVerify = getConfiguredProxySslVerify()) {
    super({ headers: {}, fetch: withNetworkLogging(browserFetch(sslVerify)) });
  }
}

/** A client that heeds the network, proxy and certificate settings as they are now. */
export function getVornApiClient(login?: string | TokenAccessor, options: ClientOptions = {}): VornApiClient {
  const sslVerify = options.sslVerifyOverride ?? getConfiguredProxySslVerify();
  const client: VornApiClientOptions = {
    authType: login ? 'bearer' : 'none',
    ...(typeof login === 'string' && { token: login }),
    ...(typeof login === 'function' && { tokenAccessor: login }),
    sslVerify,
  };
  const route = chooseRoute(
    {
      networkMode: getNetworkMode(),
      applyProxyTo: getApplyProxyTo(),
      proxyUrl: getProxyHostForAppAsUrl()?.href,
    },
    options,
  );
  if (route.stack === 'own') {
    return new VornApiClient({ ...client, ...(route.proxyUrl && { proxyUrl: route.proxyUrl }) });
  }
  if (client.tokenAccessor) authorizeSession(client.tokenAccessor);
  return new VornApiClient(client, browserFetch(sslVerify));
}

/** Requests of the session's pages to the service get the present token, too. */
function authorizeSession(accessor: TokenAccessor): void {
  desktop()
    .session()
    .onBeforeSendHeaders(`${BASE_API_URL}/*`, async headers => {
      const token = await accessor().catch(() => undefined);
      return token ? mergeHeaders(headers, { authorization: `Bearer ${token}` }) : headers;
    });
}

/** The service in the name of the person who is logged in. */
export const getCurrentApiClient = (): VornApiClient => getVornApiClient(currentAccessToken);

/** The identity provider is reached by the network mode alone, whatever the proxy is applied to. */
export function getIdentityHttpClient(): HttpClient {
  if (getNetworkMode() === NetworkSetting.browser) return new ShellHttpClient();
  const proxyUrl = getProxyHostForAppAsUrl()?.href;
  const options = { authType: 'none', sslVerify: getConfiguredProxySslVerify() } as const;
  return new VornApiClient({ ...options, ...(proxyUrl && { proxyUrl }) }).httpClient;
}
