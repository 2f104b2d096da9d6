import {
  ApplyProxyToList,
  DEFAULT_SSL_VERIFY_SETTING,
  NetworkSetting,
  type SettingsValues,
  type TrainerSettings,
} from '../channels/settings.ts';
import { hydrateProxyConfig, updateProxySettingsFromConfig } from './proxy-config.ts';
import {
  setApplyProxySettingsToRenderer,
  setConfiguredProxySslVerify,
  setProxyHost,
} from './secret-settings.ts';
import {
  defaultBrowserSettings,
  getApplyProxyTo,
  getBrowserSettings,
  getExtraHttpHeaders,
  getMobileSettings,
  getNetworkMode,
  getTrainerSettings,
  getUpdateSettings,
  setApplyProxyTo,
  setBrowserSettings,
  setExtraHttpHeaders,
  setMobileSettings,
  setNetworkMode,
  setTrainerSettings,
  setUpdateSettings,
} from './settings.ts';

type Group = keyof SettingsValues;

/** How each group of the settings window's record is read and stored. */
const groups: { [K in Group]: { read: () => SettingsValues[K]; store: (value: SettingsValues[K]) => void } } =
  {
    // Before the proxy's address: whether the mode is left unset depends on the address as it was.
    networkConfig: { read: presentNetworkMode, store: storeNetworkMode },
    applyProxyTo: { read: () => getApplyProxyTo() ?? ApplyProxyToList.vorn, store: setApplyProxyTo },
    proxyConfig: { read: hydrateProxyConfig, store: updateProxySettingsFromConfig },
    extraHttpHeaders: { read: getExtraHttpHeaders, store: setExtraHttpHeaders },
    trainerSettings: { read: getTrainerSettings, store: storeTrainerSettings },
    updateSettings: { read: getUpdateSettings, store: setUpdateSettings },
    browserSettings: { read: getBrowserSettings, store: setBrowserSettings },
    mobileSettings: { read: getMobileSettings, store: setMobileSettings },
  };
const groupNames = Object.keys(groups) as Group[];

export const readSettings = (): SettingsValues =>
  Object.fromEntries(groupNames.map(name => [name, groups[name].read()])) as unknown as SettingsValues;

export function storeSettings(values: Partial<SettingsValues>): void {
  for (const name of groupNames) {
    if (values[name] !== undefined) groups[name].store(values[name] as never);
  }
  // The address of a proxy that nobody wants to use would turn it on.
  if (values.networkConfig === NetworkSetting.browser) storeNetworkMode(NetworkSetting.browser);
}

/** `field` is dotted: "trainerSettings.autoscroll". */
export function readField(field: string): unknown {
  return field
    .split('.')
    .reduce<unknown>((value, name) => (value as Record<string, unknown> | undefined)?.[name], readSettings());
}

export function storeField(field: string, value: unknown): void {
  const [group, ...path] = field.split('.');
  if (!groupNames.includes(group as Group)) throw new Error(`There is no setting "${field}"`);
  storeSettings({ [group!]: changed(groups[group as Group].read(), path, value) });
}

function changed(record: unknown, [name, ...rest]: string[], value: unknown): unknown {
  if (name === undefined) return value;
  const fields = record as Record<string, unknown>;
  return { ...fields, [name]: changed(fields[name], rest, value) };
}

/** What the tabs of the browser and the proxy show where nothing is stored. */
export const firstBrowserAndProxy = (): Partial<SettingsValues> => ({
  browserSettings: defaultBrowserSettings,
  networkConfig: NetworkSetting.browser,
  applyProxyTo: ApplyProxyToList.vorn,
  proxyConfig: {
    url: '',
    username: '',
    password: '',
    sslVerify: DEFAULT_SSL_VERIFY_SETTING,
    applyToRenderer: true,
  },
});

/** Forgets what the tabs of the browser and the proxy have stored. */
export function resetBrowserAndProxy(): void {
  setBrowserSettings();
  setNetworkMode();
  setApplyProxyTo();
  setProxyHost('');
  setConfiguredProxySslVerify();
  setApplyProxySettingsToRenderer();
}

/** While none was ever chosen, the mode that the other settings lead to. */
function presentNetworkMode(): NetworkSetting {
  return getNetworkMode() ?? (hydrateProxyConfig().url ? NetworkSetting.node : NetworkSetting.browser);
}

function storeNetworkMode(mode: NetworkSetting): void {
  if (mode !== presentNetworkMode()) setNetworkMode(mode);
}

type SettingsListener = (settings: TrainerSettings) => void;
const trainerListeners = new Set<SettingsListener>();

/** Tells an open training session what was saved. */
export function onTrainerSettingsSaved(listener: SettingsListener): () => void {
  trainerListeners.add(listener);
  return () => trainerListeners.delete(listener);
}

function storeTrainerSettings(settings: TrainerSettings): void {
  setTrainerSettings(settings);
  for (const listener of trainerListeners) listener(getTrainerSettings());
}
