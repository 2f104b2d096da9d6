import { parseProxyAddress } from '../channels/proxy.ts';
import { DEFAULT_SSL_VERIFY_SETTING } from '../channels/settings.ts';
import { encryptedConfigStore } from './stores.ts';

/** A log-in as it is kept from start to start. */
export interface AuthSession {
  accessToken: string;
  /** Whether the same user was logged in before. */
  isLoginRefresh: boolean;
  accessTokenIssuedAtSeconds: number;
  accessTokenExpiresAtSeconds: number;
  refreshToken?: string;
  refreshTokenExpiresAtSeconds?: number;
}

interface StoredSecrets {
  proxyAddress: string;
  proxySslVerify: boolean;
  proxyForWebApplication: boolean;
  authSession: AuthSession;
}

const stored = <K extends keyof StoredSecrets>(key: K) =>
  encryptedConfigStore.get(key) as StoredSecrets[K] | undefined;
const store = <K extends keyof StoredSecrets>(key: K, value: StoredSecrets[K] | undefined) =>
  encryptedConfigStore.set(key, value);

/** The configured proxy with its user name and password, whatever it is applied to. */
export function getProxyHostAsUrl(): URL | undefined {
  const address = stored('proxyAddress');
  return address ? parseProxyAddress(address) : undefined;
}
/** The proxy for the application's own clients. */
export const getProxyHostForAppAsUrl = getProxyHostAsUrl;
/** An empty text removes the proxy. */
export const setProxyHost = (address: string): void => store('proxyAddress', address || undefined);

export const getConfiguredProxySslVerify = (): boolean =>
  stored('proxySslVerify') ?? DEFAULT_SSL_VERIFY_SETTING;
export const setConfiguredProxySslVerify = (verify?: boolean): void => store('proxySslVerify', verify);

export const getApplyProxySettingsToRenderer = (): boolean => stored('proxyForWebApplication') ?? true;
export const setApplyProxySettingsToRenderer = (apply?: boolean): void =>
  store('proxyForWebApplication', apply);
export async function getApplyProxySettingsToRendererWithRetries(): Promise<boolean> {
  await encryptedConfigStore.unlockWithRetries();
  return getApplyProxySettingsToRenderer();
}

export async function getAuthSession(): Promise<AuthSession | undefined> {
  await encryptedConfigStore.unlockWithRetries();
  return stored('authSession');
}
/** Without a session the stored one is deleted. */
export const setAuthSession = (session: AuthSession | undefined): void => store('authSession', session);
