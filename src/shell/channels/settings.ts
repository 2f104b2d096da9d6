/** Settings as the main process keeps them and the settings window edits them. */

export const SettingsChannel = 'settingsDialog';

export enum SettingsMessageTypes {
  cancel = 'cancel',
  update = 'update',
  updateField = 'updateField',
  get = 'get',
  getField = 'getField',
  testProxy = 'testProxy',
  /** Asks for what the tabs of the browser and the proxy held at first. */
  getFirst = 'getFirst',
  reset = 'reset',
}

/** Who carries the application's requests to the service. */
export enum NetworkSetting {
  node = 'node',
  browser = 'browser',
}

/** Whose traffic goes through the configured proxy. */
export enum ApplyProxyToList {
  vorn = 'vorn',
  test = 'test',
  both = 'both',
  none = 'none',
}

export enum LoggingType {
  verbose = 'verbose',
  info = 'info',
  off = 'off',
}

export enum MobileTrainingStepRecordOptions {
  DirectRelay = 'direct-relay',
  FullStepExecution = 'full-step-execution',
}

export enum MobileLogLevel {
  Debug = 'debug',
  Info = 'info',
  Warn = 'warn',
  Error = 'error',
}

/** For hosts that bring a client of the device's server. */
export enum MobileClientLogLevel {
  debug = 'debug',
  error = 'error',
  info = 'info',
  silent = 'silent',
  trace = 'trace',
  warn = 'warn',
}

export const MobileConsoleChannel = 'mobileConsole';
export enum MobileConsoleServerMessageTypes {
  server = 'server',
}

/** Of the connection to the mobile-automation server, as the mobile console shows it. */
export interface MobileConsoleLine {
  /** Milliseconds since the epoch. */
  time: number;
  level: 'debug' | 'error';
  text: string;
}

export const DEFAULT_MIN_APP_UPDATE_PROMPT_FREQUENCY_MILLIS = 24 * 60 * 60 * 1000;
export const DEFAULT_SSL_VERIFY_SETTING = true;
export const DEFAULT_PROXY_URL_PROTOCOL = 'http:';

/** A field that is absent has never been set. */
export interface LoggingSettings {
  networkRequests?: LoggingType;
  networkResponses?: LoggingType;
}

export interface TrainerSettings {
  /** The trainer window stays above all other windows. */
  alwaysOnTop: boolean;
  /** The trainer window stays aligned to the right of the test browser's window. */
  autoRelocateWindow: boolean;
  ignoreIframes: boolean;
  autoscroll: boolean;
}

export interface UpdateSettings {
  /** Milliseconds between two prompts to update; a release of high priority may prompt sooner. */
  minUpdateDownloadInterval: number;
}

export interface ExtraHttpHeader {
  disabled: boolean;
  key: string;
  value: string;
  description: string;
}

export type PageInteractionSpeed = 'FAST' | 'NORMAL' | 'SLOW' | 'SLOWER';

export interface BrowserSettings {
  /** The Chrome executable that the user has chosen; empty for the installed one. */
  path: string;
  enableExtensions: boolean;
  bypassContentSecurityPolicy: boolean;
  /** Of the test browser; an empty text leaves the system's own. */
  locale: string;
  timezone: string;
  pageInteractionSpeed?: PageInteractionSpeed;
  runTrainerInApplicationContext: boolean;
}

export interface MobileSettings {
  trainedStepMode: MobileTrainingStepRecordOptions;
  logLevel: MobileLogLevel;
  iosPageSourceTimeoutSeconds: number;
  androidPageSourceTimeoutSeconds: number;
  fullIosPageSource: boolean;
}

/** The proxy as the settings window edits it: `url` has no user name, password or path. */
export interface ProxyConfig {
  url: string;
  username: string;
  password: string;
  sslVerify: boolean;
  /** Whether the hosted web application's view goes through the proxy, too. */
  applyToRenderer: boolean;
}

/** What the settings window reads and saves as a whole. */
export interface SettingsValues {
  applyProxyTo: ApplyProxyToList;
  networkConfig: NetworkSetting;
  proxyConfig: ProxyConfig;
  extraHttpHeaders: ExtraHttpHeader[];
  trainerSettings: TrainerSettings;
  updateSettings: UpdateSettings;
  browserSettings: BrowserSettings;
  mobileSettings: MobileSettings;
}

export interface ProxyValidationRequest {
  validateAppConnectivity: boolean;
  validateTestConnectivity: boolean;
  /** The address to reach as a test would. */
  testServerUrl: string;
  proxyAppTraffic: boolean;
  proxyTestTraffic: boolean;
  sslVerify: boolean;
  /** The address with its user name and password; absent when the browser's own network stack is used. */
  proxyUrlString?: string;
}

/** Fields have dotted names, for example "trainerSettings.ignoreIframes". */
export type SettingsMessage =
  | {
      type:
        | SettingsMessageTypes.get
        | SettingsMessageTypes.getFirst
        | SettingsMessageTypes.reset
        | SettingsMessageTypes.cancel;
    }
  /** `beginsAnew`: what the tabs of the browser and the proxy have stored is forgotten first. */
  | { type: SettingsMessageTypes.update; values: SettingsValues; beginsAnew?: boolean }
  | { type: SettingsMessageTypes.getField; values: { field: string } }
  | { type: SettingsMessageTypes.updateField; values: { field: string; value: unknown } }
  | { type: SettingsMessageTypes.testProxy; values: ProxyValidationRequest };
