import { type DesktopApp, type DesktopOptions, startDesktop } from '../platform/index.ts';
import { bridgeScripts } from './bridges/scripts.ts';
import { RAZAREVO_CHANGELOG } from './channels/release-notes.ts';
import { determinePathFromBuildDir } from './config/build-folder.ts';
import { BASE_WEB_APP_URL, IS_PACKAGED } from './config/constants.ts';
import { dataFolder } from './main/data-folder.ts';

/** Where the application runs already, that instance gets the arguments and this process ends. */
export async function openDesktop(options: Partial<DesktopOptions> = {}): Promise<DesktopApp> {
  const [version = '0.0.0'] = Object.keys(RAZAREVO_CHANGELOG);
  const desktop = await startDesktop({
    name: 'vorn',
    version,
    dataFolder: dataFolder(),
    localPages: determinePathFromBuildDir('ui'),
    webApplication: BASE_WEB_APP_URL,
    bridges: bridgeScripts(BASE_WEB_APP_URL),
    isPackaged: IS_PACKAGED,
    ...options,
  });
  if (!desktop.requestSingleInstance()) {
    console.log('vorn runs already: its window is in front now.');
    desktop.exit(0);
  }
  return desktop;
}
