import type { Display, Rect } from '../../platform/index.ts';
import { desktop } from '../desktop.ts';

export interface Point {
  x: number;
  y: number;
}

/** The display that matches the rectangle best; without one, the display nearest the pointer. */
export const getCurrentScreenInfo = (area?: Rect): Display =>
  area ? desktop().screen.matching(area) : desktop().screen.nearestPointer();

/** Moves and shortens the rectangle until all of it can be seen and pressed. */
export function keepOnScreen(wanted: Rect): Rect {
  const { workArea } = getCurrentScreenInfo(wanted);
  const width = Math.min(wanted.width, workArea.width);
  const height = Math.min(wanted.height, workArea.height);
  const x = Math.max(workArea.x, Math.min(wanted.x, workArea.x + workArea.width - width));
  const y = Math.max(workArea.y, Math.min(wanted.y, workArea.y + workArea.height - height));
  return { x, y, width, height };
}

/** For hosts that place windows on several displays. */
export const getAllScreens = (): Display[] => desktop().screen.all();

function getCenterPointOfCurrentDisplay(): Point {
  const { x, y, width, height } = getCurrentScreenInfo().bounds;
  return { x: Math.round(x + width / 2), y: Math.round(y + height / 2) };
}

export function getCoordinatesToCenterWindowOnCurrentScreen(width: number, height: number): Point {
  const { x, y } = getCenterPointOfCurrentDisplay();
  const wanted = { x: Math.round(x - width / 2), y: Math.round(y - height / 2), width, height };
  const { x: left, y: top } = keepOnScreen(wanted);
  return { x: left, y: top };
}
