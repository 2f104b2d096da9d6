import { tmpdir } from 'node:os';
import { join } from 'node:path';
import puppeteer, { type Browser, type LaunchOptions } from 'puppeteer-core';
import { findChrome } from '../src/chrome/find-chrome.ts';
import { environmentFor } from '../src/chrome/flags.ts';

/** Chromium refuses its sandbox when it runs as root; background services would only wait for a network. */
const flags = [
  '--no-first-run',
  '--disable-gpu',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--disable-features=LocalNetworkAccessChecks',
  ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
];

/** The browser that tests run in, without the application. */
export async function launchChromium({ args = [], ...options }: LaunchOptions = {}): Promise<Browser> {
  const executablePath = findChrome();
  if (!executablePath)
    throw new Error('No Chrome or Chromium found. Install one, or name it in CHROME_PATH.');
  return puppeteer.launch({
    env: environmentFor(join(tmpdir(), 'vorn-tests')),
    ...options,
    executablePath,
    args: [...flags, ...args],
  });
}
