import type { ChannelEvent, DesktopPage, DesktopWindow, Off } from '../../platform/index.ts';
import {
  type ProxyValidationRequest,
  SettingsChannel,
  type SettingsMessage,
  SettingsMessageTypes,
} from '../channels/settings.ts';
import { BASE_API_URL } from '../config/constants.ts';
import { desktop } from '../desktop.ts';
import type { HttpClient } from '../http/http-client.ts';
import { connectionProblem } from '../http/proxy-check.ts';
import { getVornApiClient, ShellHttpClient } from '../http/service-client.ts';
import { applySavedProxy } from '../main/proxied-session.ts';
import { translate } from '../texts/translate.ts';
import { reasonOf } from '../windows/dialogs.ts';
import { failureOf } from './settings-store.ts';
import {
  firstBrowserAndProxy,
  readField,
  readSettings,
  resetBrowserAndProxy,
  storeField,
  storeSettings,
} from './settings-values.ts';

/** Answers the settings window, and the trainer window's own settings. */
export function registerSettingsChannel(): Off {
  // Settings hold the proxy's password: pages that are not the application's own have no part in them.
  return desktop().channels.on(SettingsChannel, 'local', (event, message: SettingsMessage) => {
    if (event.sender) answer(event, event.sender, message);
  });
}

function answer(event: ChannelEvent, page: DesktopPage, message: SettingsMessage): void {
  switch (message.type) {
    case SettingsMessageTypes.get:
      event.returnValue = JSON.stringify(readSettings());
      break;
    case SettingsMessageTypes.getFirst:
      event.returnValue = JSON.stringify(firstBrowserAndProxy());
      break;
    case SettingsMessageTypes.getField:
      event.returnValue = JSON.stringify(readField(message.values.field) ?? null);
      break;
    case SettingsMessageTypes.update:
      event.returnValue = reasonAgainst(() => {
        if (message.beginsAnew) resetBrowserAndProxy();
        storeSettings(message.values);
      });
      applyProxy();
      break;
    case SettingsMessageTypes.updateField:
      storeField(message.values.field, message.values.value);
      break;
    case SettingsMessageTypes.testProxy:
      showConnections(message.values, windowOf(page)).catch(error =>
        console.error('Could not check the proxy settings', error),
      );
      break;
    case SettingsMessageTypes.reset:
      event.returnValue = reasonAgainst(resetBrowserAndProxy);
      break;
    case SettingsMessageTypes.cancel:
      windowOf(page)?.close();
      break;
  }
}

/** Nothing when all of it was stored. */
function reasonAgainst(change: () => void): string {
  const failure = failureOf(change);
  return failure === undefined ? '' : reasonOf(failure);
}

function applyProxy(): void {
  applySavedProxy().catch(error => console.error('The new proxy settings are not in use yet', error));
}

const windowOf = (page: DesktopPage): DesktopWindow | undefined =>
  desktop()
    .allWindows()
    .find(window => window.page.id === page.id);

/** Makes a real request for each kind of traffic that is asked about, and shows how it went. */
async function showConnections(
  request: ProxyValidationRequest,
  parent: DesktopWindow | undefined,
): Promise<void> {
  const { validateAppConnectivity, validateTestConnectivity, proxyAppTraffic, proxyTestTraffic } = request;
  const checks = [
    { kind: 'app', isWanted: validateAppConnectivity, isProxied: proxyAppTraffic, url: BASE_API_URL },
    {
      kind: 'test',
      isWanted: validateTestConnectivity,
      isProxied: proxyTestTraffic,
      url: request.testServerUrl,
    },
  ].filter(({ isWanted }) => isWanted);
  const results = await Promise.all(
    checks.map(async ({ kind, isProxied, url }) => {
      const problem = await connectionProblem(clientFor(request, isProxied), url);
      const outcome = translate(`settings:proxy.check.${problem?.reason ?? 'reached'}`, { ...problem });
      return { isGood: !problem, text: `${translate(`settings:proxy.check.${kind}`, { url })}\n${outcome}` };
    }),
  );
  const isGood = results.every(result => result.isGood);
  await desktop().messageBox({
    ...(parent && { parent }),
    type: isGood ? 'info' : 'warning',
    title: translate('settings:proxy.check.title'),
    message: translate(`settings:proxy.check.${isGood ? 'good' : 'bad'}`),
    detail: results.map(({ text }) => text).join('\n\n'),
    buttons: [translate('settings:proxy.check.close')],
  });
}

function clientFor({ proxyUrlString, sslVerify }: ProxyValidationRequest, isProxied: boolean): HttpClient {
  if (isProxied && !proxyUrlString) return new ShellHttpClient(sslVerify);
  const route = isProxied && proxyUrlString ? { proxyUrlOverride: proxyUrlString } : { skipProxy: true };
  return getVornApiClient(undefined, { ...route, sslVerifyOverride: sslVerify }).httpClient;
}
