import { existsSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { MobilePlatformEnum } from '../../../api/models/index.ts';
import { findAutomationServer, hasDriver } from '../../../execution/mobile/automation-server.ts';
import type { LocalDevice } from '../../../execution/mobile/contract.ts';
import { translate } from '../../../shell/texts/translate.ts';
import { driverFor, resolveAutomationServerHome } from './automation-server.ts';
import { runTool } from './run-tool.ts';

export interface Requirement {
  requirementsMet: boolean;
  /** What was found, or what to do. */
  informationalText?: string;
}

export interface SystemRequirementsCheck<Name extends string = string> {
  requirementsMet: boolean;
  checks: Record<Name, Requirement>;
}

type Common = 'operatingSystem' | 'automationServer';
export type EmulatorCheck = SystemRequirementsCheck<Common | 'androidSdkCheck' | 'emulatorsCheck'>;
export type SimulatorCheck = SystemRequirementsCheck<Common | 'xcode' | 'xcrunCommand'>;

/** "ios" or "android", however it is written; nothing for any other system. */
export function parseMobilePlatform(text: string | undefined): MobilePlatformEnum | undefined {
  const name = text?.toLowerCase();
  return Object.values(MobilePlatformEnum).find(platform => platform === name);
}

const conclude = <Name extends string>(checks: Record<Name, Requirement>): SystemRequirementsCheck<Name> => ({
  requirementsMet: Object.values<Requirement>(checks).every(({ requirementsMet }) => requirementsMet),
  checks,
});

const requirement = (met: boolean, key: string, values?: Record<string, string>): Requirement => ({
  requirementsMet: met,
  informationalText: translate(`trainer:device.${key}`, values),
});

/** Without the server that passes taps and texts on, no device of this machine is of use. */
function checkAutomationServer(platform: MobilePlatformEnum): Requirement {
  const home = resolveAutomationServerHome(platform);
  const driver = driverFor(platform);
  if (!findAutomationServer(home)) return requirement(false, 'server.missing', { driver });
  return hasDriver(home, driver)
    ? requirement(true, 'server')
    : requirement(false, 'driver.missing', { driver });
}

const systemNames: Partial<Record<NodeJS.Platform, string>> = {
  darwin: 'macOS',
  linux: 'Linux',
  win32: 'Windows',
};

// Android

/** Where the tools of Android are: the folder that the environment names, else the one of the usual installation. */
function androidSdkFolder(): string | undefined {
  const { ANDROID_HOME, ANDROID_SDK_ROOT, LOCALAPPDATA = '' } = process.env;
  const usual = {
    darwin: join(homedir(), 'Library/Android/sdk'),
    win32: join(LOCALAPPDATA, 'Android', 'Sdk'),
  };
  const folders = [
    ANDROID_HOME,
    ANDROID_SDK_ROOT,
    usual[process.platform as keyof typeof usual] ?? join(homedir(), 'Android/Sdk'),
  ];
  return folders.find(folder => folder && existsSync(folder));
}

function programIn(sdk: string, folder: string, name: string): string | undefined {
  const path = join(sdk, folder, process.platform === 'win32' ? `${name}.exe` : name);
  return existsSync(path) ? path : undefined;
}

export async function systemIsEmulatorReady(): Promise<EmulatorCheck> {
  const system = systemNames[process.platform];
  const sdk = androidSdkFolder();
  const names = Object.values(await getListOfLocalAndroidEmulators()).map(({ name }) => name);
  return conclude({
    operatingSystem: system
      ? requirement(true, 'system', { system })
      : requirement(false, 'system.unknown', { system: process.platform }),
    androidSdkCheck: sdk ? requirement(true, 'sdk', { folder: sdk }) : requirement(false, 'sdk.missing'),
    emulatorsCheck: names.length
      ? requirement(true, 'emulators', { names: names.join(', ') })
      : requirement(false, 'emulators.missing'),
    automationServer: checkAutomationServer(MobilePlatformEnum.Android),
  });
}

async function readEmulators(sdk: string): Promise<LocalDevice[]> {
  const program = programIn(sdk, 'emulator', 'emulator');
  if (!program) return [];
  const lines = (await runTool(program, '-list-avds')).split(/\r?\n/);
  // Between the names it may say something to its user.
  const names = lines.filter(line => /^[\w.-]+$/.test(line));
  return names.map(avdName => ({ avdName, name: avdName.replaceAll('_', ' ') }));
}

/** Phones and tablets that are plugged in and allow it. */
async function readPhones(sdk: string): Promise<LocalDevice[]> {
  const program = programIn(sdk, 'platform-tools', 'adb');
  if (!program) return [];
  const lines = (await runTool(program, 'devices', '-l')).split(/\r?\n/);
  return lines.flatMap(line => {
    const [, udid = '', model = ''] = /^(\S+)\s+device\s.*\bmodel:(\S+)/.exec(line) ?? [];
    // Emulators that run already are known by their names.
    return !udid || udid.startsWith('emulator-') ? [] : [{ udid, name: model.replaceAll('_', ' ') }];
  });
}

/** One kind without its tool hides none of the other. */
async function readEach(kinds: (() => Promise<LocalDevice[]>)[]): Promise<LocalDevice[]> {
  const lists = await Promise.all(
    kinds.map(read =>
      read().catch(error => {
        console.error('Devices of this machine could not be listed', error);
        return [];
      }),
    ),
  );
  return lists.flat();
}

/** And what is plugged in. `_flag` is for callers that ask for more than the names, of which the tools tell nothing. */
export async function getListOfLocalAndroidEmulators(_flag = false): Promise<Record<string, LocalDevice>> {
  const sdk = androidSdkFolder();
  const devices = sdk ? await readEach([() => readEmulators(sdk), () => readPhones(sdk)]) : [];
  return Object.fromEntries(devices.map(device => [device.avdName ?? device.udid, device]));
}

// iOS

export async function systemIsSimulatorReady(): Promise<SimulatorCheck> {
  const isMac = process.platform === 'darwin';
  const says = (program: string, ...args: string[]) =>
    isMac
      ? runTool(program, ...args).then(
          text => text.trim(),
          () => undefined,
        )
      : undefined;
  // Nobody can install them elsewhere.
  const lacking = (key: string) => (isMac ? requirement(false, key) : { requirementsMet: false });
  const [xcode, xcrun] = await Promise.all([says('xcode-select', '-p'), says('xcrun', 'simctl', 'help')]);
  return conclude({
    operatingSystem: isMac
      ? requirement(true, 'system', { system: 'macOS' })
      : requirement(false, 'mac.missing'),
    xcode: xcode ? requirement(true, 'xcode', { folder: xcode }) : lacking('xcode.missing'),
    xcrunCommand: xcrun ? requirement(true, 'xcrun') : lacking('xcrun.missing'),
    automationServer: checkAutomationServer(MobilePlatformEnum.Ios),
  });
}

interface SimulatorList {
  devices: Record<string, { udid: string; name: string; isAvailable?: boolean }[]>;
}

/** Watches and televisions that belong to a phone are listed with it. */
const otherKinds = /\b(Watch|Apple TV|Vision)\b/;

/** iPhones and iPads that are plugged in and trust this machine: "Ann's iPhone (17.5) (00008110-0012…)". */
export async function listPluggedInPhones(): Promise<LocalDevice[]> {
  const text = await runTool('xcrun', 'xctrace', 'list', 'devices');
  const [, connected = ''] = text.split(/^== .* ==$/m);
  return connected.split(/\r?\n/).flatMap(line => {
    // The machine itself has no version there.
    const [, name = '', platformVersion, udid] = /^(.+) \(([\d.]+)\) \(([\dA-Fa-f-]+)\)$/.exec(line) ?? [];
    return udid && platformVersion && !otherKinds.test(name) ? [{ udid, name, platformVersion }] : [];
  });
}

/** By their identifiers, and what is plugged in. */
export async function listSimulators(): Promise<Record<string, LocalDevice>> {
  const devices = await readEach([listPluggedInPhones, readSimulators]);
  return Object.fromEntries(devices.map(device => [device.udid!, device]));
}

async function readSimulators(): Promise<LocalDevice[]> {
  const { devices } = JSON.parse(
    await runTool('xcrun', 'simctl', 'list', 'devices', '--json'),
  ) as SimulatorList;
  return Object.entries(devices).flatMap(([runtime, list]) => {
    // "com.apple.CoreSimulator.SimRuntime.iOS-18-2"
    const [, version] = /\.iOS-([\d-]+)$/.exec(runtime) ?? [];
    if (!version) return [];
    const platformVersion = version.replaceAll('-', '.');
    return list
      .filter(({ isAvailable }) => isAvailable !== false)
      .map(({ udid, name }): LocalDevice => ({ udid, name, platformVersion }));
  });
}

/** Of an app for iOS: what its property list says. */
export async function getIOSAppFileInfo(file: string): Promise<{ supportedPlatforms?: string[] }> {
  const list = join(file, 'Info.plist');
  const { CFBundleSupportedPlatforms } = JSON.parse(
    await runTool('plutil', '-convert', 'json', '-o', '-', list),
  );
  return { supportedPlatforms: CFBundleSupportedPlatforms };
}
