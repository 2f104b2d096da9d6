import { accessSync, chmodSync, constants, mkdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import type { DesktopApp, DesktopOptions } from '../desktop.ts';
import { ChromeDesktop } from './chrome-desktop.ts';
import { handOver } from './instance.ts';

/** Nobody waits longer for a start that has died halfway. */
const longestTurnMs = 2_000;

/**
 * Starts the desktop, which can open windows when it is ready. Where the application runs already on the same data,
 * that instance gets the arguments and this one has nothing but `requestSingleInstance`, which says so, and `exit`.
 */
export async function startDesktop(options: DesktopOptions): Promise<DesktopApp> {
  const { dataFolder, argv = process.argv.slice(2) } = options;
  mkdirSync(dataFolder, { recursive: true });
  // Other accounts of the machine may not even see which files are in it.
  chmodSync(dataFolder, 0o700);
  accessSync(dataFolder, constants.W_OK);
  return inTurn(join(dataFolder, 'starting'), async () => {
    const isFirst = !(await handOver(dataFolder, argv));
    const desktop = new ChromeDesktop(options, isFirst);
    if (isFirst) await desktop.start();
    return desktop;
  });
}

/** Two at the same moment would both be the first. A folder can be made only once. */
async function inTurn<Result>(sign: string, act: () => Promise<Result>): Promise<Result> {
  for (const end = performance.now() + longestTurnMs; performance.now() < end; await pause(5)) {
    try {
      mkdirSync(sign);
      break;
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
    }
  }
  try {
    return await act();
  } finally {
    rmSync(sign, { recursive: true, force: true });
  }
}
