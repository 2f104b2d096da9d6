import type { Display, Rect } from '../../platform/index.ts';
import { desktop } from '../desktop.ts';

export interface Point {
  x: number;
  y: number;
}

/** The display that matches the rectangle best; without one, the display nearest the pointer. */
export const getCurrentScreenInfo = (area?: Rect): Display =>
  area ? desktop().screen.matching(area) : desktop().screen.nearestPointer();

/** For hosts that place windows on several displays. */
export const getAllScreens = (): Display[] => desktop().screen.all();

function getCenterPointOfCurrentDisplay(): Point {
  const { x, y, width, height } = getCurrentScreenInfo().bounds;
  return { x: Math.round(x + width / 2), y: Math.round(y + height / 2) };
}

export function getCoordinatesToCenterWindowOnCurrentScreen(width: number, height: number): Point {
  const { x, y } = getCenterPointOfCurrentDisplay();
  return { x: Math.round(x - width / 2), y: Math.round(y - height / 2) };
}
