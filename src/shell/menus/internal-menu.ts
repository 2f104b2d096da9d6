import type { MenuEntry } from '../../platform/index.ts';
import { type Changelog, RAZAREVO_CHANGELOG, ReleasePriority } from '../channels/release-notes.ts';
import { desktop } from '../desktop.ts';
import { startSessionAgain } from '../handlers/training-sessions.ts';
import type { AutoUpdater, ReleaseMetadata } from '../main/updater.ts';
import { getFinalReleaseNotesForCurrentAppVersion } from '../release-notes/release-notes.ts';
import { surroundings } from '../surroundings.ts';
import { showErrorMessageBoxToUser } from '../windows/dialogs.ts';
import { type Menu, separator } from './entries.ts';
import { toggleDevtoolsForAllWindows } from './views.ts';

/** For the application's own developers, and in their language alone. */
export class InternalMenu implements Menu {
  menuConstructorOptions: MenuEntry;

  constructor(private readonly autoUpdater: AutoUpdater) {
    this.menuConstructorOptions = this.generateMenu();
  }

  generateMenu(): MenuEntry {
    const announceUpdate = () =>
      void this.autoUpdater.announce(buildFakeUpdateInfo(true, RAZAREVO_CHANGELOG));
    return {
      label: 'Internal',
      submenu: [
        { label: 'Relaunch last training session', click: () => void relaunchCachedTrainingSession() },
        { label: 'Show notice of an update', click: announceUpdate },
        separator,
        { label: 'Open all developer tools', click: () => toggleDevtoolsForAllWindows(true) },
        { label: 'Close all developer tools', click: () => toggleDevtoolsForAllWindows(false) },
      ],
    };
  }
}

/** Starts the test again that was created or edited last. */
export async function relaunchCachedTrainingSession(flag = false): Promise<void> {
  const last = surroundings().testBrowser?.getLastTrainingSessionPayload();
  if (!last) {
    showErrorMessageBoxToUser(
      'No cached training payload found',
      'No cached training payload was found, create or edit a test via the vorn UI to cache one',
    );
    return;
  }
  await startSessionAgain(last, flag).catch(error =>
    console.error('The last training session could not be started again', error),
  );
}

/** A release that was never made, to see how the application tells of one. */
export function buildFakeUpdateInfo(withNewEntry: boolean, notes: Changelog): ReleaseMetadata {
  const [, major, minor] = /^(\d+)\.(\d+)\.\d+/.exec(desktop().version) ?? [];
  const version = minor === undefined ? '2.2.2' : `${major}.${Number(minor) + 1}.0`;
  const today = new Date().toISOString().slice(0, 10);
  const newEntry: Changelog = { [version]: { releaseDate: today, priority: ReleasePriority.HIGH } };
  const file = `vorn-dev-${version}-mac-arm64`;
  return {
    version,
    files: [
      { url: `${file}.zip`, sha512: 'shashasha', size: 304714547 },
      { url: `${file}.dmg`, sha512: 'shashasha', size: 310967833 },
    ],
    path: `${file}.zip`,
    sha512: 'shashasha',
    releaseNotes: JSON.stringify({
      ...(withNewEntry && newEntry),
      ...getFinalReleaseNotesForCurrentAppVersion(notes),
    }),
    releaseDate: `${today}T16:15:52.004Z`,
  };
}
