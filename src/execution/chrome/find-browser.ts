import { access, constants } from 'node:fs/promises';
import { delimiter, join } from 'node:path';

const commands = ['google-chrome-stable', 'google-chrome', 'chromium', 'chromium-browser', 'chrome'];

/** The program that tests run in: the one that CHROME_PATH names, else an installed Chrome or Chromium. */
export async function findBrowserExecutable(): Promise<string | undefined> {
  const folders = (process.env.PATH ?? '').split(delimiter).filter(Boolean);
  const candidates = [
    process.env.CHROME_PATH,
    await usualPlace(),
    ...commands.flatMap(command => folders.map(folder => join(folder, command))),
  ];
  for (const path of candidates) {
    if (path && (await isExecutable(path))) return path;
  }
  return undefined;
}

/** Where Chrome installs itself on this system. */
async function usualPlace(): Promise<string | undefined> {
  try {
    // Loaded with the first test: it would take a quarter of the application's start.
    const { default: puppeteer } = await import('puppeteer-core');
    return await puppeteer.executablePath('chrome');
  } catch {
    return undefined;
  }
}

function isExecutable(path: string): Promise<boolean> {
  return access(path, constants.X_OK).then(
    () => true,
    () => false,
  );
}
