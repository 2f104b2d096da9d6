import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { commonPreferences } from '../../chrome/flags.ts';

const prefix = 'vorn-test-browser-';

/** Settings that keep the browser's own windows out of a test. */
const preferences = (language: string | undefined) => ({
  ...commonPreferences,
  profile: { password_manager_enabled: false, password_manager_leak_detection: false },
  autofill: { profile_enabled: false, credit_card_enabled: false },
  // Its window would hold up the page until somebody closes it.
  printing: { enabled: false },
  ...(language && { intl: { accept_languages: language, selected_languages: language } }),
});

/** A session's folder: the browser's profile, and its downloads where they have no place of their own. */
export interface SessionFolder {
  profile: string;
  downloads: string;
  remove(): Promise<void>;
}

/** What a process that is killed leaves in it goes with the next start of a test browser. */
export const createTemporaryFolder = (): string => mkdtempSync(join(tmpdir(), `${prefix}${process.pid}-`));

export function createSessionFolder(language?: string): SessionFolder {
  removeLeftovers();
  const folder = createTemporaryFolder();
  const profile = join(folder, 'profile');
  const downloads = join(folder, 'downloads');
  mkdirSync(join(profile, 'Default'), { recursive: true });
  mkdirSync(downloads);
  writeFileSync(join(profile, 'Default', 'Preferences'), JSON.stringify(preferences(language)));
  const removeAtOnce = () => discard(folder);
  process.on('exit', removeAtOnce);
  const remove = async () => {
    // The browser's last processes may still write; what is left then goes with the next start.
    await rm(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 50 }).catch(() => {});
    process.off('exit', removeAtOnce);
  };
  return { profile, downloads, remove };
}

/** Cookies and documents of tested applications must not outlive the process that was killed before it could clear up. */
function removeLeftovers(): void {
  for (const name of readdirSync(tmpdir())) {
    const owner = name.startsWith(prefix) ? Number.parseInt(name.slice(prefix.length), 10) : 0;
    if (owner && !isAlive(owner)) discard(join(tmpdir(), name));
  }
}

function discard(folder: string): void {
  try {
    rmSync(folder, { recursive: true, force: true });
  } catch (error) {
    console.warn(`Could not remove ${folder}:`, error);
  }
}

function isAlive(processId: number): boolean {
  try {
    process.kill(processId, 0);
    return true;
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM';
  }
}
