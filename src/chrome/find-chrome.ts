/*
 * Tries a list of paths in order and returns the first that this process may execute, or
 * undefined.
 */
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

const commands = ['google-chrome-stable', 'google-chrome', 'chromium', 'chromium-browser', 'chrome'];
const usualPlaces: Partial<Record<NodeJS.Platform, string[]>> = {
  linux: ['/opt/google/chrome/chrome'],
  darwin: [
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
    '/Applications/Chromium.app/Contents/MacOS/Chromium',
  ],
  win32: ['PROGRAMFILES', 'PROGRAMFILES(X86)', 'LOCALAPPDATA'].map(variable =>
    join(process.env[variable] ?? '', 'Google/Chrome/Application/chrome.exe'),
  ),
};

/** The program for windows and tests alike: the one that CHROME_PATH names, else an installed Chrome or Chromium. */
export function findChrome(): string | undefined {
  // Empty entries are dropped, since joined with a command they would name a file in the current
  // folder.
  const folders = (process.env.PATH ?? '').split(delimiter).filter(Boolean);
  // The order is the preference: an earlier command wins in whichever folder it lies. A
  // CHROME_PATH that can't be executed is passed over without an error.
  const candidates = [
    process.env.CHROME_PATH ?? '',
    ...(usualPlaces[process.platform] ?? []),
    ...commands.flatMap(command => folders.map(folder => join(folder, command))),
  ];
  return candidates.find(isExecutable);
}

function isExecutable(path: string): boolean {
  if (!path) return false;
  try {
    // On Windows this only tells whether the path exists.
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
