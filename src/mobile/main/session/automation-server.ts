import { existsSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { MobilePlatformEnum } from '../../../api/models/index.ts';
import {
  type DeviceDriver,
  hasDriver,
  usualServerHome,
} from '../../../execution/mobile/automation-server.ts';
import type { AutomationServerProxy } from '../../../execution/mobile/contract.ts';
import { ApplyProxyToList } from '../../../shell/channels/settings.ts';
import { getProxyHostForAppAsUrl } from '../../../shell/settings/secret-settings.ts';
import { getApplyProxyTo } from '../../../shell/settings/settings.ts';

const drivers = {
  [MobilePlatformEnum.Android]: 'uiautomator2',
  [MobilePlatformEnum.Ios]: 'xcuitest',
} as const;
export const driverFor = (platform: MobilePlatformEnum): DeviceDriver => drivers[platform];

/**
 * The folder in which the automation server of this machine keeps its drivers: the one that the person has given it, the
 * usual one, or that of this application, which counts only with a driver for the platform.
 */
export function resolveAutomationServerHome(platform: MobilePlatformEnum): string {
  const { APPIUM_HOME } = process.env;
  if (APPIUM_HOME) return APPIUM_HOME;
  const installed = join(dirname(process.argv[1] ?? ''), '..', '..');
  const own = existsSync(join(installed, 'node_modules')) ? installed : `${installed}.unpacked`;
  const home =
    [usualServerHome(), own].find(folder => hasDriver(folder, driverFor(platform))) ?? usualServerHome();
  console.info(`The home of the mobile automation server is ${home}`);
  return home;
}

const defaultPorts: Record<string, number> = { 'http:': 80, 'https:': 443 };
const appProxies: unknown[] = [undefined, ApplyProxyToList.vorn, ApplyProxyToList.both];

/** A part of an address as it was typed; what was never encoded stays as it is. */
function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** For the way to the service's devices. */
export function getAutomationServerProxy(): AutomationServerProxy | undefined {
  const address = getProxyHostForAppAsUrl();
  if (!appProxies.includes(getApplyProxyTo()) || !address) return undefined;
  const { protocol, hostname, username, password } = address;
  const port = Number(address.port) || defaultPorts[protocol];
  if (!port) {
    console.warn(`Unable to determine port from proxy URL [${protocol}//${address.host}]`);
  }
  return {
    host: hostname,
    port: port ?? 80,
    ...(username && password && { credentials: { username: decode(username), password: decode(password) } }),
  };
}
