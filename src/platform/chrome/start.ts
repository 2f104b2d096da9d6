import { accessSync, constants, mkdirSync } from 'node:fs';
import type { DesktopApp, DesktopOptions } from '../desktop.ts';
import { ChromeDesktop } from './chrome-desktop.ts';
import { handOver } from './instance.ts';

/**
 * Starts the desktop, which can open windows when it is ready. Where the application runs already on the same data,
 * that instance gets the arguments and this one has nothing but `requestSingleInstance`, which says so, and `exit`.
 */
export async function startDesktop(options: DesktopOptions): Promise<DesktopApp> {
  mkdirSync(options.dataFolder, { recursive: true, mode: 0o700 });
  accessSync(options.dataFolder, constants.W_OK);
  const isFirst = !(await handOver(options.dataFolder, options.argv ?? process.argv.slice(2)));
  const desktop = new ChromeDesktop(options, isFirst);
  if (isFirst) await desktop.start();
  return desktop;
}
