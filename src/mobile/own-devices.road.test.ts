/*
 * Trains, saves and replays a test on an emulator of the machine itself, with that machine
 * imitated in the walk's temporary folder. installInto lays out an SDK, an automation server and a
 * driver there, and environment variables then lead the application to them. The test reopens the
 * saved test to show that device and app file are found again without a question.
 */
import { copyFileSync, mkdirSync, symlinkSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { expect, test, vi } from 'vitest';
import { startOwnWalk } from '../../test/own-walk.ts';
import { leaveOutPausesBetweenSteps } from '../../test/without-pauses.ts';
import { openDevice } from './testing/device.ts';

/**
 * The server's own list of installed drivers, in the form it keeps in its cache. Both FOLDER marks
 * are replaced by the directory of the driver package.
 */
const driverList = `drivers:
  uiautomator2:
    pkgName: android-driver
    version: 1.0.0
    installType: local
    installSpec: FOLDER
    installPath: FOLDER
    automationName: UiAutomator2
    platformNames: [Android]
    mainClass: AndroidDriver
plugins: {}
schemaRev: 4
`;

/** As somebody's machine is after the handbooks of the SDK and the automation server, with an emulator. */
function installInto(home: string): void {
  // Creates the parent directory first: for 'sdk/emulator/emulator' that is 'sdk/emulator'. The
  // mode makes the files executable, which the emulator script needs.
  const put = (path: string, text: string) => {
    mkdirSync(join(home, path, '..'), { recursive: true });
    writeFileSync(join(home, path), text, { mode: 0o755 });
  };
  // An absolute path into the sources, so the driver is neither copied nor built. It is resolved
  // from the working directory, which must be the root of the project.
  const main = resolve('src/mobile/testing/android-driver.ts');
  put(
    'driver/package.json',
    JSON.stringify({ name: 'android-driver', version: '1.0.0', type: 'module', main }),
  );
  put(
    '.appium/node_modules/.cache/appium/extensions.yaml',
    driverList.replaceAll('FOLDER', join(home, 'driver')),
  );
  // Prints one device name whatever its arguments are, so this machine has exactly one emulator to
  // offer.
  put('sdk/emulator/emulator', '#!/bin/sh\necho Pixel_7');
  mkdirSync(join(home, 'all/bin'), { recursive: true });
  mkdirSync(join(home, 'all/lib/node_modules'), { recursive: true });
  // The project's own server is linked in as if it had been installed globally.
  symlinkSync(resolve('node_modules/appium'), join(home, 'all/lib/node_modules/appium'));
}

test('a test that is trained on an emulator of this machine goes on there, with the same app', async () => {
  leaveOutPausesBetweenSteps();
  const walk = await startOwnWalk();
  try {
    const { webApplication, app, folder } = walk;
    installInto(folder);
    // APPIUM_HOME is removed, since a value from the real machine would lead past the list written
    // under the new HOME.
    vi.stubEnv('HOME', folder).stubEnv('ANDROID_HOME', join(folder, 'sdk')).stubEnv('APPIUM_HOME', undefined);
    vi.stubEnv('PATH', `${join(folder, 'all/bin')}:${process.env.PATH}`);
    const appFile = join(folder, 'orders.apk');
    copyFileSync('src/mobile/testing/orders-app.xml', appFile);
    // Answers the file dialog without opening it; the spy also counts how often it is asked for.
    const choose = vi.spyOn(app.desktop, 'openDialog').mockResolvedValue([appFile]);
    await webApplication.press('Log in');
    await app.clickInBrowser('/identity/authorize', 'button[value=allow]');
    await webApplication.press('New test');
    await app.person.click('//label[contains(., "Mobile app")]', webApplication.page);
    await app.person.click('//input[@name="name"]', webApplication.page);
    await webApplication.type('Orders');
    const choosePixel = `(() => {
      const list = document.querySelector('select[name=device]');
      list.value = 'Pixel_7';
      list.dispatchEvent(new Event('change', { bubbles: true }));
      return list.value;
    })()`;
    // A list takes on a value only if it has such an option and is otherwise empty. Polling
    // therefore waits until the emulator has been found and offered.
    await expect.poll(() => webApplication.page.run(choosePixel)).toBe('Pixel_7');
    await webApplication.press('Choose a file');
    await webApplication.says('orders.apk');
    await webApplication.press('Start the device');

    const { trainer, tap } = await openDevice(walk);
    await trainer.endsWith('Launch and initialize app session');
    await tap('Bob');
    const steps = ['Launch and initialize app session', 'Tap on the element with text “Bob”'];
    await trainer.endsWith(...steps);
    await trainer.press('Save');
    await trainer.says('All changes saved');
    await trainer.press('Close');
    await expect.poll(webApplication.steps).toEqual(steps);

    await webApplication.press('Edit in the trainer');
    const again = await openDevice(walk);
    const { mobile } = app.store.getState().training;
    expect(mobile.trainingInfo).toMatchObject({ device_name: 'Pixel 7', app_file_name: 'orders.apk' });
    await again.trainer.press('Play from the cursor');
    await again.trainer.endsWith(...steps.map(step => `${step} | Passed`));
    // The file was chosen for the first session only; the second took it from the saved test.
    expect(choose).toHaveBeenCalledOnce();
  } finally {
    // Done even after a failure, or later tests would run with the temporary HOME and PATH.
    vi.unstubAllEnvs();
    await walk.end();
  }
});
