import type { DesktopApp, DesktopOptions } from '../desktop.ts';

export async function startDesktop(options: DesktopOptions): Promise<DesktopApp> {
  throw new Error(`${options.name} has no desktop here yet.`);
}
