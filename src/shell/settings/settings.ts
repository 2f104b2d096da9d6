import type { LocalizationOptions } from '../../api/models/index.ts';
import type { Size } from '../../platform/index.ts';
import {
  ApplyProxyToList,
  type BrowserSettings,
  DEFAULT_MIN_APP_UPDATE_PROMPT_FREQUENCY_MILLIS,
  type ExtraHttpHeader,
  type LoggingSettings,
  type LoggingType,
  MobileLogLevel,
  type MobileSettings,
  MobileTrainingStepRecordOptions,
  NetworkSetting,
  type PageInteractionSpeed,
  type TrainerSettings,
  type UpdateSettings,
} from '../channels/settings.ts';
import { AppLanguage } from '../channels/texts.ts';
import { configStore } from './stores.ts';

interface StoredSettings {
  logging: LoggingSettings;
  language: string;
  networkMode: NetworkSetting;
  applyProxyTo: ApplyProxyToList;
  browser: Partial<BrowserSettings>;
  extraHttpHeaders: ExtraHttpHeader[];
  trainer: Partial<TrainerSettings>;
  update: Partial<UpdateSettings>;
  mobile: Partial<MobileSettings>;
  /** Where the apps that were tested on devices of this machine are, by their names. */
  mobileApps: Record<string, string>;
  mainWindow: Size;
  lastPlace: Place;
  lostLogInTold: boolean;
}

/** Where somebody's tests are. */
interface Place {
  workspaceId: string;
  branchName: string;
}

export const defaultBrowserSettings: BrowserSettings = {
  path: '',
  enableExtensions: false,
  bypassContentSecurityPolicy: true,
  locale: '',
  timezone: '',
  runTrainerInApplicationContext: false,
};

const defaultTrainerSettings: TrainerSettings = {
  alwaysOnTop: false,
  autoRelocateWindow: true,
  ignoreIframes: false,
  autoscroll: true,
};

const defaultMobileSettings: MobileSettings = {
  trainedStepMode: MobileTrainingStepRecordOptions.DirectRelay,
  logLevel: MobileLogLevel.Error,
  iosPageSourceTimeoutSeconds: 120,
  androidPageSourceTimeoutSeconds: 60,
  fullIosPageSource: false,
};

const defaultUpdateSettings: UpdateSettings = {
  minUpdateDownloadInterval: DEFAULT_MIN_APP_UPDATE_PROMPT_FREQUENCY_MILLIS,
};

/** Of the kind that each setting has. */
const samples: StoredSettings = {
  logging: {},
  language: '',
  networkMode: NetworkSetting.node,
  applyProxyTo: ApplyProxyToList.vorn,
  browser: defaultBrowserSettings,
  extraHttpHeaders: [],
  trainer: defaultTrainerSettings,
  update: defaultUpdateSettings,
  mobile: defaultMobileSettings,
  mobileApps: {},
  mainWindow: { width: 0, height: 0 },
  lastPlace: { workspaceId: '', branchName: '' },
  lostLogInTold: false,
};

const isLike = (value: unknown, sample: unknown): boolean =>
  typeof value === typeof sample && value !== null && Array.isArray(value) === Array.isArray(sample);

/** What another version or a person has written into the file may be of another kind: that counts as not set. */
function stored<K extends keyof StoredSettings>(key: K): StoredSettings[K] | undefined {
  const value = configStore.get(key);
  const sample = samples[key] as unknown as Record<string, unknown>;
  if (!isLike(value, sample)) return undefined;
  if (Array.isArray(value)) return value.filter(row => isLike(row, {})) as StoredSettings[K];
  if (typeof value !== 'object') return value as StoredSettings[K];
  const fields = Object.entries(value as object).filter(
    ([name, field]) => !Object.hasOwn(sample, name) || isLike(field, sample[name]),
  );
  return Object.fromEntries(fields) as StoredSettings[K];
}
/** Without a value the setting goes back to its default. */
const store = <K extends keyof StoredSettings>(key: K, value: StoredSettings[K] | undefined) =>
  configStore.set(key, value);

export const getLoggingSettings = (): LoggingSettings => stored('logging') ?? {};
const updateLoggingSettings = (settings: LoggingSettings): void => store('logging', settings);
export function setNetworkLogging(field: keyof LoggingSettings, level: LoggingType): void {
  updateLoggingSettings({ ...getLoggingSettings(), [field]: level });
}

/** Before a language was chosen, the system's own where the application speaks it. */
export const getLanguage = (): string => stored('language') ?? systemLanguage();
export const setLanguage = (language: string): void => store('language', language);
function systemLanguage(): AppLanguage {
  const { locale } = Intl.DateTimeFormat().resolvedOptions();
  return locale.startsWith(AppLanguage.Japanese) ? AppLanguage.Japanese : AppLanguage.English;
}

/** "Not set" differs from both values. */
export const getNetworkMode = (): NetworkSetting | undefined => stored('networkMode');
export const setNetworkMode = (mode?: NetworkSetting): void => store('networkMode', mode);
/** "Not set" counts as "vorn". */
export const getApplyProxyTo = (): ApplyProxyToList | undefined => stored('applyProxyTo');
export const setApplyProxyTo = (target?: ApplyProxyToList): void => store('applyProxyTo', target);

export const getBrowserSettings = (): BrowserSettings => ({
  ...defaultBrowserSettings,
  ...stored('browser'),
});
export const setBrowserSettings = (settings?: BrowserSettings): void => store('browser', settings);
export const getBrowserPath = (): string => getBrowserSettings().path;
export const getBrowserExtensionsSetting = (): boolean => getBrowserSettings().enableExtensions;
export const getBrowserBypassContentSecurityPolicy = (): boolean =>
  getBrowserSettings().bypassContentSecurityPolicy;
export const getRunTrainerInApplicationContext = (): boolean =>
  getBrowserSettings().runTrainerInApplicationContext;
export const getPageInteractionSpeed = (): PageInteractionSpeed | undefined =>
  getBrowserSettings().pageInteractionSpeed;
export function getLocalizationOptions(): LocalizationOptions {
  const { locale, timezone } = getBrowserSettings();
  return { ...(locale && { locale }), ...(timezone && { timezone_identifier: timezone }) };
}

export const getExtraHttpHeaders = (): ExtraHttpHeader[] => stored('extraHttpHeaders') ?? [];
export const setExtraHttpHeaders = (headers: ExtraHttpHeader[]): void => store('extraHttpHeaders', headers);
export function getExtraHttpHeadersAsObject(): Record<string, string> {
  const rows = getExtraHttpHeaders().filter(({ disabled, key }) => !disabled && key);
  return Object.fromEntries(rows.map(({ key, value }) => [key, value]));
}

export const getTrainerSettings = (): TrainerSettings => ({
  ...defaultTrainerSettings,
  ...stored('trainer'),
});
/** A form may know only some of the fields; the others stay as they are. */
export const setTrainerSettings = (settings: Partial<TrainerSettings>): void =>
  store('trainer', { ...stored('trainer'), ...settings });

export const getMobileSettings = (): MobileSettings => ({ ...defaultMobileSettings, ...stored('mobile') });
export const setMobileSettings = (settings: MobileSettings): void => store('mobile', settings);

export const getMobileAppPath = (name: string): string | undefined => stored('mobileApps')?.[name];
export const setMobileAppPath = (name: string, path: string): void =>
  store('mobileApps', { ...stored('mobileApps'), [name]: path });

export const getUpdateSettings = (): UpdateSettings => ({
  ...defaultUpdateSettings,
  ...stored('update'),
});
export const setUpdateSettings = (settings: UpdateSettings): void => store('update', settings);

export const getMainWindowConfig = (): Size | undefined => stored('mainWindow');
export const setMainWindowConfig = ({ width, height }: Size): void => store('mainWindow', { width, height });

/** The next start shows the tests of this branch again. */
export const getLastPlace = (): Place | undefined => stored('lastPlace');
export const setLastPlace = (place: Place): void => store('lastPlace', place);

/** Where the system keeps no log-ins. */
export const isLostLogInTold = (): boolean => stored('lostLogInTold') ?? false;
export const setLostLogInTold = (): void => store('lostLogInTold', true);
