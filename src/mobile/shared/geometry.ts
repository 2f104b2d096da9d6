import type { ScreenPoint } from '../../model/steps/script/index.ts';

/** Of the screenshot that is shown while the person points at it. */
export interface TrainingImageInfo {
  /** Its own size in pixels. */
  height: number;
  width: number;
  renderedScaleFactor: number;
}

/** Where the person has pressed on the mirrored screen. */
export interface MobileClickPoint extends ScreenPoint {
  /** In pixels of the image as shown, from its top left corner. */
  x: number;
  y: number;
  /** Milliseconds since the epoch. */
  timestamp: number;
  trainingImageInfo: TrainingImageInfo;
}
