import { expect, test } from 'vitest';
import { say } from '../../model/page/index.ts';
import { findByLooks } from './visual-find.ts';

/** As much of a picture as says how wide it is. */
const header = Buffer.alloc(48);
header.writeUInt32BE(1170, 16);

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
