/*
 * Converts between the pixels of a screenshot and the units in which the device is touched, as the
 * ratio of their widths. One way cuts an element's rectangle out of the screenshot; the other
 * sends the screenshot with a description to the service and turns the box it returns into a
 * target that can be typed into.
 */
import { PNG } from 'pngjs';
import { type Phrase, say } from '../../model/page/index.ts';
import { workspaceApi } from '../service-calls.ts';
import type { Rectangle } from './contract.ts';
import type { DeviceRun } from './device-run.ts';
import type { ScreenTarget } from './screen-target.ts';

/** Where a PNG says how wide it is. */
const widthOffset = 16;
/**
 * 64 base64 characters decode to 48 bytes, enough to reach the four at 16 without decoding the
 * whole picture.
 */
const widthOf = (base64Png: string): number =>
  Buffer.from(base64Png.slice(0, 64), 'base64').readUInt32BE(widthOffset);

const middleOf = ({ x, y, width, height }: Rectangle) => ({ x: x + width / 2, y: y + height / 2 });

/** What the device shows, or the element's part of it. */
export async function pictureOf(
  { driver, env }: Pick<DeviceRun, 'driver' | 'env'>,
  target: ScreenTarget | undefined,
): Promise<string> {
  const screenshot = await driver.takeScreenshot();
  if (!target) return screenshot;
  const screen = PNG.sync.read(Buffer.from(screenshot, 'base64'));
  const scale = screen.width / (await env.getWindowSize()).width;
  // Edges are rounded, not sizes, so elements that share an edge also share it in pixels.
  const [left, top, right, bottom] = edgesOf(target.rectangle).map(edge => Math.round(edge * scale));
  // A negative start moves to 0, and the size below is counted from there, so the cut loses what
  // is off screen. A size is at least 1, even for an element with none.
  const [x, y] = [Math.max(left!, 0), Math.max(top!, 0)];
  const part = new PNG({
    width: Math.max(Math.min(right!, screen.width) - x, 1),
    height: Math.max(Math.min(bottom!, screen.height) - y, 1),
  });
  PNG.bitblt(screen, part, x, y, part.width, part.height, 0, 0);
  return PNG.sync.write(part).toString('base64');
}

const edgesOf = ({ x, y, width, height }: Rectangle) => [x, y, x + width, y + height];

/** The place on the screen that looks as it is described; nothing where the service sees none. */
export async function findByLooks(
  { driver, env, session }: Pick<DeviceRun, 'driver' | 'env' | 'session'>,
  description: string,
  phrase: Phrase,
): Promise<ScreenTarget | undefined> {
  const { api } = workspaceApi(session, say`Descriptions of elements`);
  const screenshot = await driver.takeScreenshot();
  const { found, bounding_box: box } = await api.visualFinds.findElementImage({
    screenshot,
    screenshot_mime_type: 'image/png',
    description,
  });
  if (!found || !box) return undefined;
  // The service counts the pixels of the picture.
  const scale = (await env.getWindowSize()).width / widthOf(screenshot);
  // A length missing from the box counts as 0. With a scale of 1/3, a width of 90 becomes 30.
  const [x, y, width, height] = [box.x, box.y, box.width, box.height].map(length => (length ?? 0) * scale);
  const rectangle = { x: x!, y: y!, width: width!, height: height! };
  return {
    phrase,
    rectangle,
    isSecret: false,
    read: async () => undefined,
    async enter(text) {
      // The tap comes first because the keys are sent to no particular element: they need the
      // field to have the focus.
      await driver.touch({ points: [middleOf(rectangle)] });
      await driver.typeKeys(text);
    },
  };
}
