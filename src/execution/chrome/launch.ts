import type { Browser as DriverBrowser } from 'puppeteer-core';
import { messageOf, ToldError } from '../../model/page/index.ts';
import { Headmode, type LaunchOptions } from '../contract.ts';
import { findBrowserExecutable } from './find-browser.ts';

/** Starts Chrome with a profile of its own, reached by a pipe: no port is open for others. */
export async function launchChrome(options: LaunchOptions, profile: string): Promise<DriverBrowser> {
  const executablePath = options.browserPath || (await findBrowserExecutable());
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
    ...(options.localizationOptions?.locale && {
      env: { ...process.env, LANGUAGE: options.localizationOptions.locale.replace('-', '_') },
    }),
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
    '--hide-crash-restore-bubble',
    '--no-default-browser-check',
    '--disable-component-update',
    // Companies with strict networks notice what a browser asks of its maker; at this port nobody answers.
    '--gaia-url=http://127.0.0.1:9',
    '--component-updater=url-source=http://127.0.0.1:9/',
    // Pages under test often come from this machine or its network.
    '--disable-features=LocalNetworkAccessChecks,NetworkTimeServiceQuerying,OptimizationGuideModelDownloading',
    ...(localizationOptions?.locale ? [`--lang=${localizationOptions.locale}`] : []),
    ...(proxy ? proxyFlags(proxy) : []),
    // As root the browser starts only without its sandbox, and would say so in every window.
    ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
  ];
}

function proxyFlags({ url, bypass = [] }: NonNullable<LaunchOptions['proxy']>): string[] {
  const { protocol, host } = new URL(url);
  return [
    `--proxy-server=${protocol}//${host}`,
    ...(bypass.length ? [`--proxy-bypass-list=${bypass.join(';')}`] : []),
  ];
}
