import type { CDPSession } from 'puppeteer-core';
import type { DeviceEmulation } from '../../api/models/index.ts';
import { Headmode, type LaunchOptions } from '../contract.ts';
import { type Preparation, tell } from './sessions.ts';

export const isUnattended = ({ headmode, isUnattended }: LaunchOptions): boolean =>
  isUnattended ?? headmode === Headmode.Headless;

export interface Login {
  username: string;
  password: string;
  /** The only server that gets it. */
  origin: string;
}

export interface PageSettings {
  options: LaunchOptions;
  headers: Record<string, string>;
  /** For pages behind basic authentication. */
  login?: Login | undefined;
}

/** What every page has from its first request on. */
export function pageSettings({ options, headers, login }: PageSettings): Preparation {
  const { bypassContentSecurityPolicy, deviceEmulationConfig, disableFocusEmulation } = options;
  const { locale, timezone_identifier } = options.localizationOptions ?? {};
  const { proxy } = options;
  const proxyLogin =
    proxy?.username === undefined
      ? undefined
      : { username: proxy.username, password: proxy.password ?? '', origin: new URL(proxy.url).origin };
  return session => {
    if (Object.keys(headers).length) {
      tell(session, 'Network.enable');
      tell(session, 'Network.setExtraHTTPHeaders', { headers });
    }
    if (bypassContentSecurityPolicy) tell(session, 'Page.setBypassCSP', { enabled: true });
    if (locale) tell(session, 'Emulation.setLocaleOverride', { locale });
    if (timezone_identifier) {
      tell(session, 'Emulation.setTimezoneOverride', { timezoneId: timezone_identifier });
    }
    if (disableFocusEmulation === false)
      tell(session, 'Emulation.setFocusEmulationEnabled', { enabled: true });
    if (deviceEmulationConfig) emulateDevice(session, deviceEmulationConfig);
    if (login || proxyLogin) answerLogins(session, login, proxyLogin);
  };
}

export interface ScreenSize {
  width: number;
  height: number;
}

/** The device's screen as it is held; nothing where the device has none. */
export function deviceScreen({ device_config, orientation }: DeviceEmulation): ScreenSize | undefined {
  const { horizontal, vertical } = device_config.screen ?? {};
  const { width, height } = (isLandscape(orientation) ? horizontal : vertical) ?? {};
  return width && height ? { width, height } : undefined;
}

const isLandscape = (orientation: string) => orientation.startsWith('landscape');

const screenOrientations: Record<string, { type: string; angle: number }> = {
  portrait_primary: { type: 'portraitPrimary', angle: 0 },
  portrait_secondary: { type: 'portraitSecondary', angle: 180 },
  landscape_primary: { type: 'landscapePrimary', angle: 90 },
  landscape_secondary: { type: 'landscapeSecondary', angle: 270 },
};

function emulateDevice(session: CDPSession, emulation: DeviceEmulation): void {
  const { user_agent, has_touch = true, screen } = emulation.device_config;
  const size = deviceScreen(emulation);
  if (size) {
    tell(session, 'Emulation.setDeviceMetricsOverride', {
      ...size,
      deviceScaleFactor: screen?.device_pixel_ratio ?? 0,
      mobile: true,
      screenOrientation: screenOrientations[emulation.orientation],
    });
  }
  if (user_agent) tell(session, 'Emulation.setUserAgentOverride', { userAgent: user_agent });
  if (has_touch) tell(session, 'Emulation.setTouchEmulationEnabled', { enabled: true, maxTouchPoints: 5 });
}

/** A login that was refused is not tried again: the page then shows why. */
function answerLogins(session: CDPSession, login: Login | undefined, proxyLogin: Login | undefined): void {
  const tried = new Set<string>();
  session.on('Fetch.requestPaused', ({ requestId }) => tell(session, 'Fetch.continueRequest', { requestId }));
  session.on('Fetch.authRequired', ({ requestId, authChallenge: { source, origin } }) => {
    const fitting = source === 'Proxy' ? proxyLogin : origin === login?.origin ? login : undefined;
    const isNew = !tried.has(`${requestId} ${origin}`);
    tried.add(`${requestId} ${origin}`);
    const response = !fitting ? 'Default' : isNew ? 'ProvideCredentials' : 'CancelAuth';
    const { username, password } = fitting ?? {};
    const authChallengeResponse =
      response === 'ProvideCredentials' ? { response, username, password } : { response };
    tell(session, 'Fetch.continueWithAuth', { requestId, authChallengeResponse });
  });
  tell(session, 'Fetch.enable', { handleAuthRequests: true });
}
