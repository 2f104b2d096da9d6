import type { DesktopApp } from '../platform/index.ts';

let running: DesktopApp | undefined;

/** Called once, before anything else of the main process needs a window, a path or a channel. */
export function setDesktop(desktop: DesktopApp): void {
  running = desktop;
}

export function desktop(): DesktopApp {
  if (!running) throw new Error('The desktop has not started yet.');
  return running;
}
