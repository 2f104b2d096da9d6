import { getMainWindow } from '../../shell/main/state.ts';
import { getCurrentScreenInfo } from '../../shell/windows/screens.ts';

export const DEFAULT_TRAINER_WIDTH = 440;
export const DEFAULT_TRAINER_HEIGHT = 800;

/** Beside the visible page: the window's frame, its tabs and its address bar. */
export const DEVICE_EMULATION_PADDING = 90;

const titleBarHalf = 5;

interface SessionBounds {
  top: number;
  left: number;
  right: number;
  bottom: number;
  maximized: false;
}

/** A place for the test browser such that it and the trainer window beside it stand in the middle of the screen. */
export function getTestBrowserBoundsForSession({
  width,
  height,
}: {
  width: number;
  height: number;
}): SessionBounds {
  const { bounds, workArea } = getCurrentScreenInfo(getMainWindow()?.getBounds());
  const totalWidth = width + DEFAULT_TRAINER_WIDTH;
  // On a small screen the far end is out of sight, never the window's title.
  const top = Math.max(workArea.y, bounds.y + Math.round((workArea.height - height) / 2) - titleBarHalf);
  const left = Math.max(workArea.x, bounds.x + Math.round((workArea.width - totalWidth) / 2));
  return { top, left, right: left + totalWidth, bottom: top + height, maximized: false };
}
