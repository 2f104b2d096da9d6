import type { Browser as DriverBrowser } from 'puppeteer-core';
import { findChrome } from '../../chrome/find-chrome.ts';
import { commonFlags, environmentFor } from '../../chrome/flags.ts';
import { messageOf, ToldError } from '../../model/page/index.ts';
import { Headmode, type LaunchOptions } from '../contract.ts';

/** Starts Chrome with a profile of its own, reached by a pipe: no port is open for others. */
export async function launchChrome(options: LaunchOptions, profile: string): Promise<DriverBrowser> {
  const executablePath = options.browserPath || findChrome();
  if (!executablePath) {
    throw new Error(
      'vorn needs Google Chrome or Chromium to run tests. Install one, or choose it in the settings.',
    );
  }
  const { default: puppeteer } = await import('puppeteer-core');
  const started = puppeteer.launch({
    executablePath,
    pipe: true,
    userDataDir: profile,
    headless: options.headmode === Headmode.Headless,
    defaultViewport: null,
    enableExtensions: options.enableExtensions ?? false,
    // Steps have time limits of their own, and some wait for minutes.
    protocolTimeout: 0,
    // The application ends its browsers in order.
    handleSIGINT: false,
    handleSIGTERM: false,
    handleSIGHUP: false,
    // Its bar would take a strip of every window.
    ignoreDefaultArgs: ['--enable-automation'],
    args: flags(options),
    env: {
      ...environmentFor(profile),
      ...(options.localizationOptions?.locale && {
        LANGUAGE: options.localizationOptions.locale.replace('-', '_'),
      }),
    },
  });
  return started.catch(error => {
    const message = `${executablePath} did not start as a browser: ${messageOf(error)}`;
    throw new ToldError(message, 'trainer:browser.not.started', { path: executablePath });
  });
}

function flags({ width, height, left, top, localizationOptions, proxy }: LaunchOptions): string[] {
  return [
    `--window-size=${width},${height}`,
    ...(left === undefined || top === undefined ? [] : [`--window-position=${left},${top}`]),
    ...commonFlags,
    ...(localizationOptions?.locale ? [`--lang=${localizationOptions.locale}`] : []),
    ...(proxy ? proxyFlags(proxy) : []),
  ];
}

function proxyFlags({ url, bypass = [] }: NonNullable<LaunchOptions['proxy']>): string[] {
  const { protocol, host } = new URL(url);
  return [
    `--proxy-server=${protocol}//${host}`,
    ...(bypass.length ? [`--proxy-bypass-list=${bypass.join(';')}`] : []),
  ];
}
