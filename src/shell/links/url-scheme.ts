import {
  b64DecodeUnicodeNodeOrBrowser,
  decodeTestConfigAsParamsForParsedUrlProtocol,
} from '../channels/test-config-links.ts';
import { BASE_WEB_APP_URL } from '../config/constants.ts';
import { commandLineDefaults } from './command-line-defaults.ts';

/** What a link asks for, as it stands in "vorn-app://openLink?…". */
export enum UrlProtocolActionType {
  authCode = 'authCode',
  openLink = 'openLink',
  createTest = 'createTest',
  editTest = 'editTest',
}

/** The identity provider's answer to a log-in. */
interface AuthCodeLinkOptions {
  code?: string;
  state?: string;
  error?: string;
  error_description?: string;
}

export interface OpenLinkOptions {
  /** A path of the web application, beginning with "/". */
  appPath: string;
  workspaceId?: string;
}

export interface ParsedLink {
  urlAction: UrlProtocolActionType;
  /** Of links that are neither of the two above: a test's configuration. */
  params: AuthCodeLinkOptions | OpenLinkOptions | object;
}

export const getProtocolByEnv = (): string => commandLineDefaults.DESKTOP_PROTOCOL;

export const isAuthCodeLinkOptions = (params: object): params is AuthCodeLinkOptions =>
  'code' in params || 'error' in params;
export const isOpenLinkOptions = (params: object): params is OpenLinkOptions => 'appPath' in params;

/** The link in an address or among a process's arguments; nothing when there is no valid one. */
export function getUrlOptions(input: string | readonly string[], scheme: string): ParsedLink | undefined {
  const text = [input].flat().find(argument => argument.startsWith(`${scheme}:`));
  const address = text && URL.parse(text);
  if (!address) return undefined;
  const named = (address.host || address.pathname).replaceAll('/', '').toLowerCase();
  const urlAction = Object.values(UrlProtocolActionType).find(action => action.toLowerCase() === named);
  const params = urlAction && paramsOf(urlAction, address.search);
  return params && { urlAction, params };
}

function paramsOf(action: UrlProtocolActionType, query: string): ParsedLink['params'] | undefined {
  const plain = Object.fromEntries(new URLSearchParams(query));
  if (action === UrlProtocolActionType.authCode) return isAuthCodeLinkOptions(plain) ? plain : undefined;
  if (action === UrlProtocolActionType.openLink) {
    if (!isOpenLinkOptions(plain) || !isPathOfWebApp(plain.appPath)) return undefined;
    const { appPath, workspaceId } = plain;
    return { appPath, ...(workspaceId && { workspaceId }) };
  }
  try {
    const config = decodeTestConfigAsParamsForParsedUrlProtocol(query, b64DecodeUnicodeNodeOrBrowser, true);
    if (!Object.keys(config).length) return undefined;
    // What a link is taken for depends on its params alone: none may pass for one that is checked above.
    return isAuthCodeLinkOptions(config) || isOpenLinkOptions(config) ? undefined : config;
  } catch {
    return undefined;
  }
}

/** Any page can send a link: no path may lead the view, which has a bridge, to another site. */
function isPathOfWebApp(path: string): boolean {
  const address = path.startsWith('/') ? URL.parse(`${BASE_WEB_APP_URL}${path}`) : null;
  return address?.origin === new URL(BASE_WEB_APP_URL).origin;
}

/** The link that shows a page of the web application in the desktop. */
export function generateAppUrl(webAddress: string): string {
  const { pathname, search, hash } = new URL(webAddress);
  const workspaceId = /^\/workspaces\/([^/]+)/.exec(pathname)?.[1];
  const query = new URLSearchParams({ appPath: `${pathname}${search}${hash}` });
  if (workspaceId) query.set('workspaceId', decodeURIComponent(workspaceId));
  return `${getProtocolByEnv()}://${UrlProtocolActionType.openLink}?${query}`;
}
