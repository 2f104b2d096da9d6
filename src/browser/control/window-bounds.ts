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

/** What the screen has beside the trainer. */
export function roomForTestBrowser(): { left: number; width: number; height: number } {
  const { workArea } = getCurrentScreenInfo(getMainWindow()?.getBounds());
  return { left: workArea.x, width: workArea.width - DEFAULT_TRAINER_WIDTH, height: workArea.height };
}

/** A place for the test browser such that it and the trainer window beside it stand in the middle of the screen. */
export function getTestBrowserBoundsForSession(wanted: { width: number; height: number }): SessionBounds {
  const room = roomForTestBrowser();
  const width = Math.min(wanted.width, room.width);
  const height = Math.min(wanted.height, room.height);
  const { bounds, workArea } = getCurrentScreenInfo(getMainWindow()?.getBounds());
  const totalWidth = width + DEFAULT_TRAINER_WIDTH;
  const top = Math.max(workArea.y, bounds.y + Math.round((workArea.height - height) / 2) - titleBarHalf);
  const left = Math.max(workArea.x, bounds.x + Math.round((workArea.width - totalWidth) / 2));
  return { top, left, right: left + totalWidth, bottom: top + height, maximized: false };
}
