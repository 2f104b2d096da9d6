import { messageOf } from '../model/page/reporting.ts';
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

/** Whoever started the application reads in one sentence why there is none. */
export function failToStart(error: unknown): never {
  // The console may write to the log by now.
  process.stderr.write(`vorn can't start: ${whatToDo(error) ?? messageOf(error)}\n`);
  process.exit(1);
}

/** Also where it was started once by the administrator, and has left files that are not the user's. */
function whatToDo(error: unknown): string | undefined {
  const { code = '', path } = Object(error) as NodeJS.ErrnoException;
  if (code === 'ENOSPC') return 'there is no room left on the disk.';
  if (!['EACCES', 'EPERM', 'EROFS'].includes(code)) return undefined;
  return `it may not write to ${path ?? 'its own folder'}, which has to belong to whoever starts it.`;
}
