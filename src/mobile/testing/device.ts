import { expect } from 'vitest';
import type { Walk } from '../../../test/walk.ts';
import type { Driver } from '../../execution/mobile/contract.ts';

export const driverOf = (walk: Walk): Driver =>
  walk.app.surroundings().mobile!.getActiveMobileTestEnvironment()!.getDriver() as Driver;

interface Point {
  x: number;
  y: number;
}

/** Under which the systems have what people read, or what the app calls the element. */
const names = ['text', 'content-desc', 'label', 'name'];

/** The mobile trainer window, used as people do: by looking at the device and pointing at it. */
export async function openDevice(walk: Walk) {
  const { trainer } = await walk.trainer();
  const { person, page } = trainer;
  const state = () => walk.app.store.getState().training.mobile;
  await expect.poll(() => state().connection).toBe('connected');
  const driver = driverOf(walk);
  /** The device has done what was asked last. */
  async function isFree(): Promise<void> {
    await expect.poll(() => state().stepInfoCapture.inProgress).toBe(false);
    await person.until(`document.querySelector('#mobile-training-enter-text')?.disabled === false`, page);
  }
  /** Nobody points at what something else covers. */
  async function isSeen({ x, y }: Point): Promise<void> {
    const covered = `document.elementFromPoint(${x}, ${y})?.closest('[data-testid=device-screen]')`;
    await person.until(`Boolean(${covered})`, page);
  }

  /** A point of the device in its window, by shares of the screen. */
  async function pointAt(across: number, down: number) {
    const place = `(() => {
      const { x, y, width, height } = document.querySelector('[data-testid=device-screen]').getBoundingClientRect();
      return { x: x + ${across} * width, y: y + ${down} * height };
    })()`;
    const point = (await page.run(place)) as Point;
    await isSeen(point);
    return point;
  }

  /** What says this on the device, in its window. */
  async function placeOf(text: string) {
    const find = () =>
      driver.findElement('xpath', `(//*[${names.map(name => `@${name}="${text}"`).join(' or ')}])[last()]`);
    await expect.poll(find).toBeTruthy();
    const { x, y, width, height } = await (await find())!.getRect();
    const screen = state().windowSize!;
    return pointAt((x + width / 2) / screen.width, (y + height / 2) / screen.height);
  }
  return {
    trainer,
    driver,
    isFree,
    async tap(text: string): Promise<void> {
      await isFree();
      const { x, y } = await placeOf(text);
      await person.clickAt(x, y);
    },
    async hold(text: string, isDone: () => Promise<unknown>): Promise<void> {
      await isFree();
      await person.hold(await placeOf(text), isDone);
    },
    /** While a form asks for an element. */
    async pick(text: string): Promise<void> {
      const { x, y } = await placeOf(text);
      await person.clickAt(x, y);
    },
    async type(text: string): Promise<void> {
      await isFree();
      await person.click('//input[@id="mobile-training-enter-text"]', page);
      await trainer.type(text);
      await trainer.key('Enter');
    },
    /** A step that waits until the element is there. */
    async addWait(text: string): Promise<void> {
      await isFree();
      await trainer.press('Add step');
      await trainer.pick('Wait');
      await trainer.press('Wait until an element is there');
      await trainer.press('Select element');
      await trainer.says('Select an element');
      const { x, y } = await placeOf(text);
      await person.clickAt(x, y);
      await trainer.says('Waits up to 15 seconds');
      await trainer.press('OK');
    },
    async swipeUp(): Promise<void> {
      await isFree();
      await person.swipe(await pointAt(0.5, 0.7), await pointAt(0.5, 0.3));
    },
  };
}
