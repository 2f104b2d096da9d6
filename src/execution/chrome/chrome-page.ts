/*
 * Wraps a driver page and remembers what has to be kept beside it: where the pointer was last
 * sent, and the size and scale at which the page is drawn. Callers give the mouse places in page
 * pixels, which are multiplied by scale on their way to the driver. showWhole picks a scale at
 * which a page too large for its window fits into it, windowResized works that out again, and
 * takeWindowSize goes back to the window's own size.
 */
import type { Frame as DriverFrame, Page as DriverPage, Mouse } from 'puppeteer-core';
import { type Keyboard, LifecycleEvent, type Page, type WholePage } from '../contract.ts';
import { ChromeFrame } from './chrome-frame.ts';
import { sessionOf } from './driver-internals.ts';
import type { ScriptWorlds } from './script-worlds.ts';
import type { ScreenSize } from './session-settings.ts';
import { expectWebAddress } from './web-address.ts';

export class ChromePage implements Page {
  readonly keyboard: Keyboard;
  /** The mouse goes to places in the page's own pixels, however small they are drawn. */
  readonly mouse: Pick<Mouse, 'move' | 'click' | 'down' | 'up' | 'reset'>;
  /**
   * In page pixels, before scaling; undefined until the first move or click.
   */
  private pointer: { x: number; y: number } | undefined;
  /**
   * Set while the page is drawn smaller so that all of it fits its window.
   */
  whole: WholePage | undefined;
  /**
   * At 0.5, a move to 300, 200 reaches the driver as 150, 100.
   */
  scale = 1;
  /**
   * Weak, so that a frame the driver has let go of can be collected together with its wrapper.
   */
  private readonly known = new WeakMap<DriverFrame, ChromeFrame>();

  constructor(
    readonly driver: DriverPage,
    private readonly worlds: ScriptWorlds,
    /** Set where the page's size is emulated, and no longer the window's. */
    private emulatedSize: ScreenSize | undefined,
  ) {
    const { keyboard, mouse } = driver;
    this.mouse = {
      move: (x, y, options) => {
        this.pointer = { x, y };
        return mouse.move(x * this.scale, y * this.scale, options);
      },
      click: (x, y, options) => {
        this.pointer = { x, y };
        return mouse.click(x * this.scale, y * this.scale, options);
      },
      down: options => mouse.down(options),
      up: options => mouse.up(options),
      reset: () => mouse.reset(),
    };
    this.keyboard = {
      down: key => keyboard.down(key as never),
      up: key => keyboard.up(key as never),
      press: key => keyboard.press(key as never),
      type: text => keyboard.type(text),
      insertText: text => keyboard.sendCharacter(text),
    };
    worlds.follow(driver);
  }

  /** The page would take a move to where the pointer is for one more. */
  async bringMouse({ x, y }: { x: number; y: number }): Promise<void> {
    // With no pointer yet the first comparison is already true, which is why the second can read
    // pointer without a check.
    if (this.pointer?.x !== x || this.pointer.y !== y) await this.mouse.move(x, y);
  }

  /** Moves the mouse a little and back, where it is. */
  async stirMouse(): Promise<void> {
    if (!this.pointer) return;
    // Read before moving, since each move overwrites pointer. The second move puts it back where
    // it was.
    const { x, y } = this.pointer;
    await this.mouse.move(x + 1, y);
    await this.mouse.move(x, y);
  }

  frameOf(driver: DriverFrame): ChromeFrame {
    let frame = this.known.get(driver);
    if (!frame) {
      frame = new ChromeFrame(driver, this, this.worlds);
      this.known.set(driver, frame);
    }
    return frame;
  }

  mainFrame(): ChromeFrame {
    return this.frameOf(this.driver.mainFrame());
  }

  frames(): ChromeFrame[] {
    // Depth first: the main frame leads, and a parent comes before its children.
    const withChildren = (frame: ChromeFrame): ChromeFrame[] => [
      frame,
      ...frame.childFrames().flatMap(withChildren),
    ];
    return withChildren(this.mainFrame());
  }

  url(): string {
    return this.driver.url();
  }

  title(): Promise<string> {
    // In the isolated world, properties that the page's scripts define on their document object do
    // not change the answer.
    return this.worlds.evaluate(this.driver.mainFrame(), 'isolated', 'document.title');
  }

  viewport(): ScreenSize | null {
    return this.emulatedSize ?? null;
  }

  isClosed(): boolean {
    return this.driver.isClosed();
  }

  bringToFront(): Promise<void> {
    return this.driver.bringToFront();
  }

  close(): Promise<void> {
    return this.driver.close();
  }

  evaluate<Result, Args extends unknown[]>(
    code: string | ((...args: Args) => Result),
    ...args: Args
  ): Promise<Awaited<Result>> {
    return this.mainFrame().evaluate(code, ...args);
  }

  async goto(url: string, options: { waitUntil?: LifecycleEvent; timeout?: number } = {}): Promise<void> {
    const { waitUntil = LifecycleEvent.DomContentLoaded, timeout = 30_000 } = options;
    expectWebAddress(url);
    await this.driver.goto(url, { waitUntil, timeout });
  }

  makeCDPCall<Answer = unknown>(method: string, params?: object): Promise<Answer> {
    return sessionOf(this.driver.mainFrame()).send(method as never, params as never);
  }

  /** Gives the page a size of its own, whatever size its window has. */
  async emulateSize(size: ScreenSize, scale = 1): Promise<void> {
    await this.makeCDPCall('Emulation.setDeviceMetricsOverride', {
      ...size,
      deviceScaleFactor: 0,
      mobile: false,
      scale,
    });
    // Recorded only after the call has succeeded, so that the mouse goes on using the scale the
    // page is really drawn at.
    this.emulatedSize = size;
    this.scale = scale;
  }

  async showWhole({ size, frame }: WholePage, window: ScreenSize): Promise<void> {
    // The smaller ratio lets both sides fit. A page of 1600 by 1000 in a window of 1000 by 800
    // whose frame takes 0 by 100 gives 0.625 and 0.7, and is drawn at 0.625.
    const scale = Math.min(
      (window.width - frame.width) / size.width,
      (window.height - frame.height) / size.height,
    );
    // A page is never enlarged. With room enough, emulation ends only if it was shown whole
    // before; a size emulated for another reason stays.
    if (scale < 1) {
      this.whole = { size, frame };
      await this.emulateSize(size, scale);
    } else if (this.whole) await this.takeWindowSize();
  }

  async windowResized(window: ScreenSize): Promise<void> {
    // Where the page is not shown whole, a resize ends any emulated size, the one given to the
    // constructor included.
    await (this.whole ? this.showWhole(this.whole, window) : this.takeWindowSize());
  }

  private async takeWindowSize(): Promise<void> {
    await this.makeCDPCall('Emulation.clearDeviceMetricsOverride');
    this.emulatedSize = undefined;
    this.whole = undefined;
    this.scale = 1;
  }
}
