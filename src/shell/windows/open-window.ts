/*
 * Creates each window with the local bridge, adds an icon on Linux, and hands the new window to
 * the listeners of onWindowOpened before the caller receives it.
 */
import type { DesktopWindow, WindowOptions } from '../../platform/index.ts';
import { determinePathFromBuildDir } from '../config/build-folder.ts';
import { platform, SupportedPlatforms } from '../config/platform.ts';
import { desktop } from '../desktop.ts';

type Listener = (window: DesktopWindow) => void;
const listeners = new Set<Listener>();

/** Every window of the application is opened here. */
export function openWindow(options: Omit<WindowOptions, 'bridge'>): DesktopWindow {
  const icon = platform === SupportedPlatforms.linux && { icon: determinePathFromBuildDir('icon.png') };
  // The options are spread after the icon and may replace it; the bridge comes last and stays
  // fixed.
  const window = desktop().createWindow({ ...icon, ...options, bridge: 'local' });
  for (const listener of listeners) listener(window);
  return window;
}

export function onWindowOpened(listener: Listener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
