/*
 * Cuts parts out of a small picture whose pixels carry their own coordinates, so the first pixel
 * of a part shows where it was cut. Covers boxes in fractions and in pixels, one that reaches over
 * the edges, and a picture without a size.
 */
import { PNG } from 'pngjs';
import { expect, test } from 'vitest';
import {
  extractBoundingBoxFromScreenImage,
  extractBoundingBoxFromScreenImageAsString,
  stringToImage,
} from './screen-image.ts';

/** Each pixel tells where it was. */
const screen = new PNG({ width: 10, height: 20 });
for (let at = 0; at < 200; at++) screen.data.set([at % 10, Math.floor(at / 10), 0, 255], at * 4);
const screenshot = PNG.sync.write(screen).toString('base64');

const area = (xPercent: number, yPercent: number, widthPercent: number, heightPercent: number) => ({
  xPercent,
  yPercent,
  widthPercent,
  heightPercent,
});

// In the first row, 0.21 of 10 columns is 2.1 and rounds up to x 3. In the second, x is 8, and of
// the 5 columns asked for only 2 are left.
test.each([
  ['fractions', area(0.21, 0.5, 0.3, 0.1), true, [3, 2], [3, 10]],
  ['an area over both edges', area(0.75, 0.9, 0.5, 0.5), true, [2, 2], [8, 18]],
  ['pixels', { x: 1, y: 2, width: 3, height: 4 }, false, [3, 4], [1, 2]],
])('%s are cut out of the screen', (_, box, isFraction, size, corner) => {
  const part = stringToImage(extractBoundingBoxFromScreenImageAsString(screenshot, box, isFraction));
  expect([part.width, part.height]).toEqual(size);
  expect([...part.data.subarray(0, 2)]).toEqual(corner);
});

test('a picture without a size has no parts', () => {
  const empty = { width: 0, height: 0 } as PNG;
  expect(() => extractBoundingBoxFromScreenImage(empty, area(0, 0, 1, 1), true)).toThrow(
    'Unable to determine image dimensions',
  );
});
