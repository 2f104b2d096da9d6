import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import puppeteer, { type Browser, type CDPSession, type Page } from 'puppeteer-core';
import { findChrome } from '../../chrome/find-chrome.ts';
import { commonFlags, environmentFor } from '../../chrome/flags.ts';
import type { PhoneControl } from './screen/main.ts';
import { type PhoneSystem, pixelRatio, unitsPerPagePixel } from './systems.ts';

declare const control: PhoneControl;

/** In the pixels of the page. */
const screen = { width: 360, height: 760 };
export const statusBarHeight = 32;
/** Of a picture. */
export const screenSize = { width: screen.width * pixelRatio, height: screen.height * pixelRatio };
export const sampleApp = 'com.example.invoices';

export type PhoneOrientation = 'PORTRAIT' | 'LANDSCAPE';

const frameMs = 16;
/** A finger that rests no longer than this has only tapped. */
const longestTapMs = 100;
const longestUnrestMs = 2_000;

export interface Point {
  x: number;
  y: number;
}

/** Runs in every page that the phone shows, also in those of other sites. */
function tellOfChanges(): void {
  const tell = (what: string) => () => window.top?.postMessage(what, '*');
  const look = new MutationObserver(tell('changed'));
  look.observe(document, { subtree: true, childList: true, attributes: true, characterData: true });
  const events = [
    'scroll',
    'input',
    'focusin',
    'focusout',
    'pointerdown',
    'pointerup',
    'resize',
    'change',
    'load',
  ];
  for (const event of events) addEventListener(event, tell('changed'), true);
  addEventListener('click', tell('tapped'), true);
}

/** A phone that is a page in a browser without a window. Points are in the unit of its system. */
export class SamplePhone {
  private orientation: PhoneOrientation = 'PORTRAIT';
  private picture: { version: number; data: string } | undefined;
  /** The last one that was begun. */
  private shot: Promise<string> | undefined;
  /** Until then no picture may begin. */
  private turning: Promise<void> = Promise.resolve();
  private isTouched = false;
  /** What the screen shows while a finger is on it, at half the size. */
  private frame: string | undefined;

  private constructor(
    private readonly browser: Browser,
    readonly page: Page,
    private readonly camera: CDPSession,
    readonly system: PhoneSystem,
  ) {
    camera.on('Page.screencastFrame', ({ data, sessionId }) => {
      if (this.isTouched) this.frame = data;
      camera.send('Page.screencastFrameAck', { sessionId }).catch(() => {});
    });
  }

  /** `address` is the page that the phone shows. */
  static async start(address: string, system: PhoneSystem): Promise<SamplePhone> {
    const executablePath = findChrome();
    if (!executablePath) throw new Error('The sample phone needs Google Chrome or Chromium.');
    const browser = await puppeteer.launch({
      executablePath,
      pipe: true,
      headless: true,
      defaultViewport: { ...screen, deviceScaleFactor: pixelRatio, isMobile: true, hasTouch: true },
      handleSIGINT: false,
      handleSIGTERM: false,
      handleSIGHUP: false,
      args: commonFlags,
      env: environmentFor(join(tmpdir(), 'vorn-sample-phone')),
    });
    try {
      const [page = await browser.newPage()] = await browser.pages();
      await page.evaluateOnNewDocument(tellOfChanges);
      // What a page would open beside itself takes its place.
      page.on('popup', popup => {
        const link = popup?.url() ?? '';
        popup?.close().catch(() => {});
        page.evaluate(to => control.phone.openLink(to), link).catch(() => {});
      });
      await page.goto(`${address}?system=${system}`);
      return new SamplePhone(browser, page, await page.createCDPSession(), system);
    } catch (error) {
      await browser.close();
      throw error;
    }
  }

  /** Also when it breaks down. */
  onEnd(tell: () => void): void {
    this.browser.once('disconnected', tell);
  }

  get isOn(): boolean {
    return this.browser.connected;
  }

  async end(): Promise<void> {
    await this.browser.close();
  }

  /** Taken anew only where the screen has changed since the last one. */
  async takeScreenshot(): Promise<string> {
    const version = await this.page.evaluate(() => control.phone.version);
    await this.turning;
    // For a picture of its own, the browser would take the finger off the screen.
    const shown = this.frame ?? this.picture?.data;
    if (this.isTouched && shown) return shown;
    if (this.picture?.version !== version) {
      this.shot = this.page.screenshot({
        encoding: 'base64',
        optimizeForSpeed: true,
        captureBeyondViewport: false,
      });
      this.picture = { version, data: await this.shot };
    }
    return this.picture.data;
  }

  /** Its units for each pixel of the page. */
  get scale(): number {
    return unitsPerPagePixel[this.system];
  }

  get size() {
    const { width, height } = this.pageSize;
    return { width: width * this.scale, height: height * this.scale };
  }

  private get pageSize() {
    const { width, height } = screen;
    return this.orientation === 'PORTRAIT' ? { width, height } : { width: height, height: width };
  }

  getOrientation = (): PhoneOrientation => this.orientation;

  async setOrientation(orientation: PhoneOrientation): Promise<void> {
    const { promise, resolve } = Promise.withResolvers<void>();
    this.turning = promise;
    try {
      // A picture that is being taken would turn the phone back when it is done.
      await this.shot?.catch(() => {});
      this.orientation = orientation;
      await this.page.setViewport({
        ...this.pageSize,
        deviceScaleFactor: pixelRatio,
        isMobile: true,
        hasTouch: true,
      });
    } finally {
      resolve();
    }
    await this.settle();
  }

  /** The finger goes down, takes its way in `moves`, and goes up. */
  async touch(start: Point, moves: readonly { to?: Point; durationMs: number }[]): Promise<void> {
    this.isTouched = true;
    try {
      await this.shot?.catch(() => {});
      await this.camera.send('Page.startScreencast', { format: 'png', everyNthFrame: 3 });
      const isTap = moves.every(({ to, durationMs }) => !to && durationMs <= longestTapMs);
      await (isTap ? this.tap(start, moves) : this.moveFinger(start, moves));
    } finally {
      this.isTouched = false;
      this.frame = undefined;
      await this.camera.send('Page.stopScreencast');
    }
    await this.settle();
  }

  /** A browser that was too busy to see the finger go has taken it for a long press, which does nothing here. */
  private async tap(place: Point, moves: readonly { durationMs: number }[]): Promise<void> {
    const hasTapped = (earlier: number) => control.phone.taps !== earlier;
    for (let tries = 0; tries < 3; tries++) {
      const before = await this.page.evaluate(() => control.phone.taps);
      await this.moveFinger(place, moves);
      const tapped = this.page.waitForFunction(hasTapped, { timeout: longestUnrestMs }, before);
      if (await tapped.then(Boolean, () => false)) return;
    }
  }

  private async moveFinger(
    start: Point,
    moves: readonly { to?: Point; durationMs: number }[],
  ): Promise<void> {
    const at = ({ x, y }: Point): [number, number] => [x / this.scale, y / this.scale];
    const finger = await this.page.touchscreen.touchStart(...at(start));
    let from = start;
    for (const { to = from, durationMs } of moves) {
      const isRest = to.x === from.x && to.y === from.y;
      const steps = isRest ? 0 : Math.max(1, Math.round(durationMs / frameMs));
      for (let step = 1; step <= steps; step++) {
        const share = step / steps;
        const [x, y] = at({ x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share });
        await finger.move(x, y);
        await pause(durationMs / steps);
      }
      if (isRest) await pause(durationMs);
      from = to;
    }
    await finger.end();
  }

  /** Types where the focus is. */
  async type(text: string): Promise<void> {
    for (const key of text) {
      if (/[\n\r\uE006\uE007]/.test(key)) await this.page.keyboard.press('Enter');
      else if (/[\b\uE003]/.test(key)) await this.page.keyboard.press('Backspace');
      else if (key === '\uE004') await this.page.keyboard.press('Tab');
      else await this.page.keyboard.sendCharacter(key);
    }
    await this.settle();
  }

  /** Comes back when nothing has moved for two pictures. */
  private async settle(): Promise<void> {
    await this.page.evaluate(async patienceMs => {
      const nextFrame = () => new Promise(requestAnimationFrame);
      const end = performance.now() + patienceMs;
      let seen = -1;
      while (control.phone.version !== seen && performance.now() < end) {
        seen = control.phone.version;
        await nextFrame();
        await nextFrame();
      }
    }, longestUnrestMs);
  }
}
