import type { Browser, Page, WindowBounds } from '../../execution/contract.ts';

const periodMs = 400;

interface WindowLocationPollerOptions {
  /** The trainer window goes where the test browser's window goes. */
  autoRelocateTrainingWindow: boolean;
  /** A page that was given a size of its own gets the window's back when the user pulls at the window. */
  autoResizeViewport: boolean;
}

type Relocate = (bounds: WindowBounds) => void;

const isSamePlace = (a: WindowBounds, b: WindowBounds): boolean =>
  (['windowState', 'left', 'top', 'width', 'height'] as const).every(side => a[side] === b[side]);

/** Watches where the test browser's window is: the browser does not tell. */
export class WindowLocationPoller {
  private timer: NodeJS.Timeout | undefined;
  private last: WindowBounds | undefined;

  constructor(
    private readonly browser: Browser,
    private readonly options: WindowLocationPollerOptions,
    private readonly relocate: Relocate,
  ) {}

  start(): void {
    this.stop();
    this.timer = setInterval(() => void this.poll(), periodMs);
    this.timer.unref();
  }
  stop(): void {
    clearInterval(this.timer);
    this.timer = undefined;
  }

  updateAutoRelocateTrainingWindow(isWanted: boolean): void {
    this.options.autoRelocateTrainingWindow = isWanted;
    // So that a change takes effect without the window being moved.
    this.last = undefined;
  }

  /** Without bounds, to where the window is now. By force also when the user does not want it to follow. */
  async relocateTrainingWindow(bounds?: WindowBounds, force = false): Promise<void> {
    if (!force && !this.options.autoRelocateTrainingWindow) return;
    const place = bounds ?? (await this.readBounds())?.bounds;
    if (place) this.relocate(place);
  }

  private async poll(): Promise<void> {
    try {
      const now = await this.readBounds();
      if (!now || !this.timer) return;
      const { bounds, page } = now;
      const { last } = this;
      this.last = bounds;
      if (last && isSamePlace(last, bounds)) return;
      await this.relocateTrainingWindow(bounds);
      const isResized = last && (last.width !== bounds.width || last.height !== bounds.height);
      if (isResized && this.options.autoResizeViewport && page.viewport()) {
        await page.windowResized(bounds);
      }
    } catch (error) {
      // Pages come and go between two questions.
      console.debug('The place of the test browser could not be read', error);
    }
  }

  private async readBounds(): Promise<{ bounds: WindowBounds; page: Page } | undefined> {
    if (!this.browser.isConnected()) return undefined;
    const page = (await this.browser.pages()).find(each => !each.isClosed());
    return page && { page, bounds: await this.browser.getWindowBounds(page) };
  }
}
