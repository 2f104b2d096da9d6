import { createHash } from 'node:crypto';
import { mkdir, rm, writeFile } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { RollbarUtil, ToldError } from '../../model/page/reporting.ts';
import { type Changelog, ReleasePriority } from '../channels/release-notes.ts';
import { UPDATE_FEED_URL } from '../config/constants.ts';
import { platform } from '../config/platform.ts';
import { desktop } from '../desktop.ts';
import { fetchLatestAppVersion } from '../http/latest-version.ts';
import { getVornApiClient } from '../http/service-client.ts';
import { compareVersions } from '../release-notes/release-notes.ts';
import { getUpdateSettings } from '../settings/settings.ts';
import { configStore } from '../settings/stores.ts';
import { surroundings } from '../surroundings.ts';
import { translate } from '../texts/translate.ts';
import { reasonOf, showErrorMessageBoxToUser } from '../windows/dialogs.ts';
import { createLoadingAnimation, destroyLoadingAnimation } from './loading-window.ts';
import { reinitializeNotificationBarIfNeeded } from './notification-bar.ts';
import { finishUnsavedWork } from './unsaved-work.ts';

interface ReleaseFile {
  url: string;
  sha512: string;
  size: number;
}

/** What the update feed tells of a release. */
export interface ReleaseMetadata {
  version: string;
  files: ReleaseFile[];
  path: string;
  sha512: string;
  releaseDate: string;
  /** The JSON text of a `Changelog`. */
  releaseNotes?: string;
}

const lastPromptKey = 'lastUpdatePrompt';
const checkPeriodMs = 60 * 60 * 1000;
const feedUrl = `${UPDATE_FEED_URL}/latest-${platform}-${process.arch}.json`;

/** Looks for newer releases, tells of them and installs the one that the user wants. */
export class AutoUpdater {
  private userId: string | undefined;
  private timer: NodeJS.Timeout | undefined;
  private release: ReleaseMetadata | undefined;

  /** The service names versions only to people whom it knows. */
  configureCurrentUser({ id }: { id?: string }): void {
    if (!desktop().isPackaged || id === this.userId) return;
    this.userId = id;
    clearInterval(this.timer);
    this.timer = setInterval(() => void this.check(), checkPeriodMs).unref();
    void this.check();
  }

  async check(): Promise<void> {
    try {
      const { version } = await fetchLatestAppVersion(platform);
      if (compareVersions(version, desktop().version) <= 0) return;
      const { data } = await getVornApiClient().httpClient.get<ReleaseMetadata>(secure(feedUrl));
      if (isPromptDue(data)) await this.announce(data);
    } catch (error) {
      console.warn('Could not look for a newer version', error);
    }
  }

  async announce(release: ReleaseMetadata): Promise<void> {
    this.release = release;
    configStore.set(lastPromptKey, Date.now());
    const { store, actions } = surroundings();
    store.dispatch(actions.updateAvailableAction({ ...release, installUpdate: true }, false));
    await reinitializeNotificationBarIfNeeded();
  }

  /** Hands the release's verified file to the system, which installs it, and ends the application. */
  async install(): Promise<void> {
    const { release } = this;
    if (!release) return;
    try {
      await createLoadingAnimation(translate('common:update.loading', { version: release.version }));
      const path = await download(release);
      if (!(await desktop().openFolder(path)))
        throw new Error(translate('common:update.no.program', { path }));
    } catch (error) {
      RollbarUtil.error('The update could not be installed', error);
      showErrorMessageBoxToUser(
        translate('common:update.failed'),
        translate('common:update.failed.detail', { reason: reasonOf(error) }),
      );
      return;
    } finally {
      destroyLoadingAnimation();
    }
    // What is still unsaved then, the new version offers.
    await finishUnsavedWork();
    desktop().exit(0);
  }
}

export const autoUpdater = new AutoUpdater();

/** An urgent release is told at once, any other one only when the last prompt is long enough ago. */
function isPromptDue({ releaseNotes = '{}' }: ReleaseMetadata): boolean {
  const notes = Object.entries(JSON.parse(releaseNotes) as Changelog);
  // The newest release brings what the ones before it have brought.
  const isUrgent = notes.some(
    ([version, { priority }]) =>
      priority === ReleasePriority.HIGH && compareVersions(version, desktop().version) > 0,
  );
  // The clock may have been wrong then.
  const sinceLastMs = Math.abs(Date.now() - (Number(configStore.get(lastPromptKey)) || 0));
  return isUrgent || sinceLastMs >= getUpdateSettings().minUpdateDownloadInterval;
}

/** What is installed comes encrypted, or from this machine. */
function secure(address: string): string {
  const { protocol, hostname } = new URL(address);
  if (protocol === 'https:' || hostname === '127.0.0.1') return address;
  throw new ToldError('The update feed is not a secure one.', 'common:update.not.secure');
}

/** Gives the path of the file, once it is known to be the one that the feed describes. */
async function download(release: ReleaseMetadata): Promise<string> {
  const file = release.files.find(({ url }) => url === release.path) ?? release.files[0];
  if (!file) throw new ToldError('The release has no file.', 'common:update.no.file');
  const address = secure(new URL(file.url, feedUrl).href);
  const { httpClient } = getVornApiClient();
  const { data } = await httpClient.get<Uint8Array>(address, { responseType: 'bytes' });
  const isWhole = data.length === file.size;
  if (!isWhole || createHash('sha512').update(data).digest('base64') !== file.sha512) {
    throw new ToldError('The downloaded file is not the one that was released.', 'common:update.other.file');
  }
  const folder = join(desktop().getPath('userData'), 'updates');
  await rm(folder, { recursive: true, force: true });
  await mkdir(folder, { recursive: true });
  const path = join(folder, basename(new URL(address).pathname));
  await writeFile(path, data, { mode: 0o755 });
  return path;
}
