/*
 * Checks both directions of scaling between screenshot pixels and the units of the device's
 * window, with a stubbed driver, window size and service. One test turns a box that the service
 * gives into a rectangle to tap, the other cuts an element's rectangle out of a blank PNG.
 */
import { PNG } from 'pngjs';
import { expect, test } from 'vitest';
import { say } from '../../model/page/index.ts';
import { findByLooks, pictureOf } from './visual-find.ts';

/** As much of a picture as says how wide it is. */
const header = Buffer.alloc(48);
// A PNG holds its width as a big-endian number at byte 16. 1170 is three times the window's 390,
// so a box shrinks to a third: x 300 becomes 100.
header.writeUInt32BE(1170, 16);

/**
 * No answer means no service at all, which rejects; an answer that found nothing gives undefined
 * instead.
 */
const runWith = (answer: object | undefined) => {
  const findElementImage = async () => answer;
  return {
    driver: { takeScreenshot: async () => header.toString('base64') },
    env: { getWindowSize: async () => ({ width: 390, height: 844 }) },
    session: {
      context: { journey: { organization_id: 'w' } },
      service: answer && { api: { visualFinds: { findElementImage } } },
    },
  } as never;
};

test('what the service sees in the picture is tapped where the device has it', async () => {
  const box = { x: 300, y: 600, width: 90, height: 30 };
  const found = await findByLooks(
    runWith({ found: true, bounding_box: box }),
    'A plus sign',
    say`the plus sign`,
  );
  expect(found?.rectangle).toEqual({ x: 100, y: 200, width: 30, height: 10 });
  expect(await findByLooks(runWith({ found: false }), 'A plus sign', say``)).toBeUndefined();
  await expect(findByLooks(runWith(undefined), 'A plus sign', say``)).rejects.toThrow('need the service');
});

test("a picture shows the device's screen, or the part that the element has of it", async () => {
  const screen = new PNG({ width: 780, height: 1688 });
  const screenshot = PNG.sync.write(screen).toString('base64');
  const run = {
    driver: { takeScreenshot: async () => screenshot },
    env: { getWindowSize: async () => ({ width: 390, height: 844 }) },
  } as never;
  expect(await pictureOf(run, undefined)).toBe(screenshot);
  const sizeOf = async (rectangle: object) => {
    const { width, height } = PNG.sync.read(
      Buffer.from(await pictureOf(run, { rectangle } as never), 'base64'),
    );
    return [width, height];
  };
  // Two pixels make one unit here: edges 10 and 110 become 20 and 220, so 200 wide. Below, 600 to
  // 1000 stops at 780 and -20 to 40 starts at 0, which leaves 180 by 40.
  expect(await sizeOf({ x: 10, y: 20, width: 100, height: 30 })).toEqual([200, 60]);
  // What lies beyond the edge of the screen is in no picture.
  expect(await sizeOf({ x: 300, y: -10, width: 200, height: 30 })).toEqual([180, 40]);
});
