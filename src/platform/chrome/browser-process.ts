import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, readlinkSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { Duplex, Readable } from 'node:stream';
import { findChrome } from '../../chrome/find-chrome.ts';
import { commonFlags, commonPreferences, crashReports, environmentFor, nowhere } from '../../chrome/flags.ts';
import { Connection } from './connection.ts';

/** New windows open off the screen, where they load; a window is shown by moving it to its place. */
export const offScreen = -20_000;

const flags = [
  ...commonFlags,
  '--remote-debugging-pipe',
  '--enable-unsafe-extension-debugging',
  `--window-position=${offScreen},0`,
  '--noerrdialogs',
  // Else every error that a script makes while it loads has the whole script parsed again, as long as we listen.
  '--js-flags=--no-enable-lazy-source-positions',
  // What is typed for a window that comes counts before anything is painted in it.
  '--allow-pre-commit-input',
  '--password-store=basic',
  '--use-mock-keychain',
  '--disable-background-networking',
  '--disable-sync',
  '--disable-breakpad',
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
];

/**
 * What the system shows of the windows: task bars group them by this class, and the first one is called by its
 * address until the application's page is there. Nothing is asked of that address.
 */
function named(title: string): string[] {
  const name = title.toLowerCase().replace(/[^a-z\d]+/g, '-');
  return [`--class=${name}`, `--app=http://${name}:${new URL(`http://${nowhere}`).port}/`];
}

export interface BrowserProcess {
  connection: Connection;
  /** Lets it store what it holds, then makes sure that it is gone. */
  end(): Promise<void>;
  /** Settles when it has ended, asked or not. */
  ended: Promise<void>;
}

/** `apart` are origins that get processes of their own, so that one that dies takes no other along. */
export async function startBrowser(profile: string, title: string, apart: string[]): Promise<BrowserProcess> {
  const program = findChrome();
  if (!program)
    throw new Error(
      'The application needs Google Chrome or Chromium. Install one, or name it in CHROME_PATH.',
    );
  mkdirSync(profile, { recursive: true, mode: 0o700 });
  await freeProfile(profile);
  forgetStored(profile);
  setPreferences(profile);
  const args = [
    ...flags,
    ...named(title),
    `--user-data-dir=${profile}`,
    `--isolate-origins=${apart.join(',')}`,
  ];
  // A process group of its own: Ctrl+C reaches this process alone, which then ends the browser in order.
  const child = spawn(program, args, {
    stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
    env: environmentFor(profile),
    detached: true,
  });
  let complaint = '';
  child.stderr?.on('data', data => {
    complaint = (complaint + data).slice(-2000);
  });
  const kill = () => {
    try {
      process.kill(process.platform === 'win32' ? child.pid! : -child.pid!, 'SIGKILL');
    } catch {
      // The browser has ended by itself.
    }
  };
  const ended = new Promise<void>(resolve => {
    child.once('exit', () => {
      // The browser's helpers outlive it for a moment, and for good when it died.
      kill();
      forgetStored(profile);
      resolve();
    });
    child.once('error', error => {
      complaint = error.message;
      resolve();
    });
  });
  const connection = new Connection(child.stdio[3] as Duplex, child.stdio[4] as Readable);
  const refused = ended.then(() => {
    throw new Error(`${program} ended at once: ${complaint}`);
  });
  // The connection breaks off a moment before the process has ended and said why.
  await Promise.race([connection.browser.send('Browser.getVersion').catch(() => refused), refused]);
  return {
    connection,
    ended,
    async end() {
      connection.browser.tell('Browser.close');
      const timer = setTimeout(kill, 3000);
      await ended;
      clearTimeout(timer);
    },
  };
}

/** Where sites keep what they store, cookies and log-ins too, and the browser what it needs to open them again. */
const storedBySites = [
  ...['Cookies', 'Cookies-journal', 'Network/Cookies', 'Network/Cookies-journal'],
  ...[
    'Local Storage',
    'IndexedDB',
    'Service Worker',
    'File System',
    'WebStorage',
    'SharedStorage',
    'databases',
  ],
  ...['Session Storage', 'Sessions', 'Sessions_Encrypted'],
];

/** None of it outlives a run, also one that was killed; and files still hold what has been deleted in them. */
function forgetStored(profile: string): void {
  for (const name of [join('..', crashReports), ...storedBySites]) {
    rmSync(join(profile, 'Default', name), { recursive: true, force: true, maxRetries: 3 });
  }
}

function setPreferences(profile: string): void {
  const path = join(profile, 'Default', 'Preferences');
  let stored: Record<string, unknown> = {};
  try {
    stored = JSON.parse(readFileSync(path, 'utf8'));
  } catch {
    // A new profile has none, and the browser itself starts anew with damaged ones.
  }
  for (const [name, value] of Object.entries(commonPreferences)) {
    stored[name] = typeof value === 'object' ? { ...(stored[name] as object), ...value } : value;
  }
  mkdirSync(dirname(path), { recursive: true, mode: 0o700 });
  writeFileSync(path, JSON.stringify(stored));
}

/** A run that crashed, or is still ending, must not keep the next one from the profile. */
async function freeProfile(profile: string): Promise<void> {
  const locks = ['SingletonLock', 'SingletonCookie', 'SingletonSocket'].map(name => join(profile, name));
  const owner = () => lockOwner(locks[0]!, profile);
  for (const until = performance.now() + 2000; owner() && performance.now() < until; ) {
    await new Promise(resolve => setTimeout(resolve, 20));
  }
  const left = owner();
  if (left) process.kill(left, 'SIGKILL');
  for (const lock of locks) rmSync(lock, { force: true });
}

function lockOwner(lock: string, profile: string): number | undefined {
  try {
    const id = Number(readlinkSync(lock).split('-').at(-1));
    process.kill(id, 0);
    const commandLine = `/proc/${id}/cmdline`;
    const isOurs = !existsSync('/proc') || readFileSync(commandLine, 'utf8').includes(profile);
    return isOurs ? id : undefined;
  } catch {
    return undefined;
  }
}
