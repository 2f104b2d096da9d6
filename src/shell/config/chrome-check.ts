/*
 * Prefers the path from the settings and searches the machine only without one, logging what it
 * found.
 */
import { findChrome } from '../../chrome/find-chrome.ts';
import { getBrowserPath } from '../settings/settings.ts';

/** Whether there is a Chrome to train in. */
export function hasChrome(): boolean {
  const configured = getBrowserPath();
  // The path is taken at its word: even "/nowhere" gives true.
  if (configured) {
    console.log(`Configured path found when checking for chrome: [${configured}]`);
    return true;
  }
  const path = findChrome();
  if (path) console.log(`Found Chrome at path: ${path}`);
  else console.error('Chrome not found');
  return Boolean(path);
}
