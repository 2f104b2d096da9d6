/*
 * Runs the checks for the automation server and the listing of devices against a made-up home
 * folder. `machine` writes the files, points the environment at them and undoes both when the test
 * ends; tests that need other tools change the environment after calling it. The device tools are
 * small shell scripts with fixed output, so those tests need no device and are skipped on Windows.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { MobilePlatformEnum } from '../../../api/models/index.ts';
import { findAutomationServer } from '../../../execution/mobile/automation-server.ts';
import { resolveAutomationServerHome } from './automation-server.ts';
import { getListOfLocalAndroidEmulators, listSimulators, systemIsEmulatorReady } from './device-tools.ts';

// Texts come back as their keys, so a test can look for `driver.missing` whatever the language.
vi.mock('../../../shell/texts/translate.ts', () => ({ translate: (key: string) => key }));

const drivers = '.appium/node_modules/.cache/appium/extensions.yaml';
const android = 'drivers:\n  uiautomator2:\n    automationName: UiAutomator2\n';
const server = 'all/lib/node_modules/appium/index.js';

/** A machine with these files in the person's home folder. */
function machine(files: Record<string, string>): string {
  const home = mkdtempSync(join(tmpdir(), 'home-'));
  onTestFinished(() => {
    vi.unstubAllEnvs();
    rmSync(home, { recursive: true });
  });
  for (const [path, text] of Object.entries(files)) {
    mkdirSync(dirname(join(home, path)), { recursive: true });
    // The mode makes the files executable, since some of them are run as commands.
    writeFileSync(join(home, path), text, { mode: 0o755 });
  }
  vi.spyOn(console, 'info').mockImplementation(() => {});
  // Windows names the home folder in `USERPROFILE`, other systems in `HOME`. `APPIUM_HOME` must be
  // unset, since a value from the real machine would be taken before any folder made here.
  vi.stubEnv('HOME', home).stubEnv('USERPROFILE', home).stubEnv('APPIUM_HOME', undefined);
  // Leaves out the folders of the real machine, so that a server installed there is not found
  // through them.
  vi.stubEnv('PATH', join(home, 'all/bin'));
  return home;
}

test("the person's own automation server is used, with the drivers that were installed for it", async () => {
  const home = machine({ [drivers]: android, [server]: '' });
  const serverHome = resolveAutomationServerHome('android' as MobilePlatformEnum);
  expect(serverHome).toBe(join(home, '.appium'));
  expect(findAutomationServer(serverHome)).toBe(join(home, server));
  expect((await systemIsEmulatorReady()).checks.automationServer.requirementsMet).toBe(true);
});

// In the last row only `automationName` changes, as the replacement heeds upper and lower case.
// The entry is still called `uiautomator2`, so its key alone must not count as a driver.
test.each([
  ['no server', { [drivers]: android }, 'server.missing'],
  ['no driver', { [server]: '' }, 'driver.missing'],
  [
    'the driver of another system',
    { [drivers]: android.replaceAll('UiAutomator2', 'XCUITest'), [server]: '' },
    'driver.missing',
  ],
])('a machine with %s is told what to install', async (_, files, advice) => {
  machine(files);
  const { automationServer } = (await systemIsEmulatorReady()).checks;
  expect(automationServer).toMatchObject({ requirementsMet: false });
  expect(automationServer.informationalText).toContain(advice);
});

test.skipIf(process.platform === 'win32')(
  'emulators and phones that are plugged in can be trained on',
  async () => {
    const says = (...lines: string[]) => `#!/bin/sh\n${lines.map(line => `echo '${line}'`).join('\n')}`;
    const home = machine({
      'sdk/emulator/emulator': says('INFO: storing crash data', 'Pixel_7'),
      'sdk/platform-tools/adb': says(
        'List of devices attached',
        'emulator-5554          device product:sdk model:sdk_gphone64 device:emu64 transport_id:1',
        'R58M123                device usb:1-2 product:o1 model:SM_G991B device:o1s transport_id:2',
        'R58M999                unauthorized usb:1-3 transport_id:3',
      ),
    });
    vi.stubEnv('ANDROID_HOME', join(home, 'sdk')).stubEnv('PATH', '/usr/bin:/bin');
    // Left out are the log line of the emulator tool, the emulator that is already running and the
    // phone that is unauthorized. Underscores in names become spaces.
    expect(Object.values(await getListOfLocalAndroidEmulators())).toEqual([
      { avdName: 'Pixel_7', name: 'Pixel 7' },
      { udid: 'R58M123', name: 'SM G991B' },
    ]);
  },
);

test.skipIf(process.platform === 'win32').each([
  [
    'and iPhones that are plugged in',
    '{"devices":{"com.apple.CoreSimulator.SimRuntime.iOS-18-2":[{"udid":"S","name":"iPhone 16"}]}}',
    2,
  ],
  ['that do not answer hide no iPhone', 'no answer', 1],
])('simulators %s', async (_, simulators, count) => {
  // Only the first iPhone is to be taken from this list: the computer and the watch are no phones,
  // the iPad is offline, and the simulator has a section of its own. The phone's name has brackets
  // too, so the version and the identifier must be read from the end of the line.
  const lists = `== Devices ==
Mac mini (4A2F0C1E-0000-5555-8888-0123456789AB)
Ann (work) iPhone (17.5.1) (00008110-00123D5C1E38801E)
Ann Apple Watch (10.5) (00008301-00123D5C1E38801E)

== Devices Offline ==
Old iPad (15.1) (00008020-00123D5C1E38801E)

== Simulators ==
iPhone 16 Simulator (18.2) (4A2F0C1E-1111-5555-8888-0123456789AB)`;
  // A call with `simctl` gets the simulators, another call the list of devices.
  const home = machine({
    'all/bin/xcrun': `#!/bin/sh\n[ $1 = simctl ] && echo '${simulators}' || echo '${lists}'`,
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.stubEnv('PATH', `${join(home, 'all/bin')}:/usr/bin:/bin`);
  const devices = Object.values(await listSimulators());
  expect(devices).toHaveLength(count);
  // The plugged-in phone comes first, whether or not the simulators answer.
  expect(devices[0]).toEqual({
    udid: '00008110-00123D5C1E38801E',
    name: 'Ann (work) iPhone',
    platformVersion: '17.5.1',
  });
});
