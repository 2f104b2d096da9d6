import type { Changelog } from '../channels/release-notes.ts';
import { desktop } from '../desktop.ts';

/** What has changed up to the running version; notes may name later ones, too. */
export function getFinalReleaseNotesForCurrentAppVersion(notes: Changelog): Changelog {
  const { version } = desktop();
  return Object.fromEntries(Object.entries(notes).filter(([key]) => compareVersions(key, version) <= 0));
}

/** Below 0 when `a` is the earlier of two versions such as "1.10.2". */
export function compareVersions(a: string, b: string): number {
  const parts = b.split('.').map(Number);
  const difference = a.split('.').map((part, index) => Number(part) - (parts[index] ?? 0));
  return difference.find(value => value !== 0) ?? 0;
}
