import { PNG } from 'pngjs';
import { messageOf } from '../../../model/page/index.ts';
import type { ScreenArea } from '../../shared/messages.ts';
import type { Bounds, Size } from '../../shared/state.ts';

/** A decoded screenshot. */
type ScreenImage = PNG;

export const stringToImage = (base64Png: string): ScreenImage =>
  PNG.sync.read(Buffer.from(base64Png, 'base64'));

/** The area in pixels; one that reaches over an edge ends there. */
function boundsOf(area: ScreenArea, { width, height }: Size): Bounds {
  if (!width || !height) throw new Error('Unable to determine image dimensions');
  const x = Math.ceil(area.xPercent * width);
  const y = Math.ceil(area.yPercent * height);
  return {
    x,
    y,
    width: Math.min(Math.ceil(area.widthPercent * width), width - x),
    height: Math.min(Math.ceil(area.heightPercent * height), height - y),
  };
}

/** A part of the image as a PNG in base64; the box is in pixels, or in fractions of the image's size. */
export function extractBoundingBoxFromScreenImage(
  image: ScreenImage,
  box: Bounds | ScreenArea,
  boxIsFraction: boolean,
): string {
  const { x, y, width, height } = boxIsFraction ? boundsOf(box as ScreenArea, image) : (box as Bounds);
  try {
    const part = new PNG({ width, height });
    PNG.bitblt(image, part, x, y, width, height, 0, 0);
    return PNG.sync.write(part).toString('base64');
  } catch (error) {
    throw new Error(`Failed to encode cropped image: ${messageOf(error)}`, { cause: error });
  }
}

/** For hosts that have the screen as text only. */
export const extractBoundingBoxFromScreenImageAsString = (
  base64Png: string,
  box: Bounds | ScreenArea,
  boxIsFraction: boolean,
): string => extractBoundingBoxFromScreenImage(stringToImage(base64Png), box, boxIsFraction);
