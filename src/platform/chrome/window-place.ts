import type { Protocol } from 'puppeteer-core';
import type { Display, Rect, Size, WindowOptions } from '../desktop.ts';
import { offScreen } from './browser-process.ts';
import type { EmptyWindow } from './chrome-window.ts';
import type { WindowState } from './injected/stage.ts';
import { allowedSize, isWithinReach, type SizeRules } from './window-rules.ts';

/** Where a window is and how large: as the application wants it, and as a person has left it. */
export class WindowPlace {
  isVisible: boolean;
  /** Room for the application's page; known once the window's own page has measured it. */
  content: Size | undefined;
  isMaximizable = true;
  isFullScreenable = true;
  readonly rules: SizeRules;
  private wanted: Rect;
  /** The window stands where the application wants it: from now on it is a person who moves it. */
  private isPlaced = false;
  private moves = 0;
  private lastMove: Promise<void> = Promise.resolve();

  private readonly displays: () => Display[];

  constructor(options: WindowOptions, bounds: Rect, displays: () => Display[]) {
    this.displays = displays;
    this.wanted = bounds;
    this.isVisible = options.show !== false;
    this.rules = {
      minWidth: options.minWidth ?? 0,
      minHeight: options.minHeight ?? 0,
      isResizable: options.resizable !== false,
      aspectRatio: 0,
    };
  }

  get bounds(): Rect {
    return { ...this.wanted };
  }

  want(bounds: Partial<Rect>): void {
    this.wanted = { ...this.wanted, ...bounds };
  }

  get isMoving(): boolean {
    return this.moves > 0;
  }

  /** Puts the browser's window where it belongs. */
  apply(window: EmptyWindow): Promise<void> {
    return this.inTurn(async () => {
      if (!this.isVisible) await this.takeAway(window);
      // Somebody has put it away: it comes to its new place when it is wanted again.
      else if ((await boundsOf(window)).windowState === 'minimized') this.isPlaced = false;
      else await this.move(window);
    });
  }

  /** Brings a window to the screen, from its icon or from where it waited. */
  reveal(window: EmptyWindow): Promise<void> {
    return this.inTurn(async () => {
      const isMinimized = (await boundsOf(window)).windowState === 'minimized';
      if (!this.isVisible || (this.isPlaced && !isMinimized)) return;
      this.isPlaced = false;
      if (isMinimized) await this.bringBack(window);
      await this.move(window);
      this.inTurn(() => this.hold(window)).catch(() => {});
    });
  }

  /** Moves follow one another: two at a time would end with one's place and the other's word for it. */
  private inTurn(act: () => Promise<void>): Promise<void> {
    this.moves++;
    const done = this.lastMove.then(act).finally(() => {
      this.moves--;
    });
    this.lastMove = done.catch(() => {});
    return done;
  }

  /** Off the screen, and minimized too: window managers bring windows back to the screen's edge. */
  private async takeAway(window: EmptyWindow): Promise<void> {
    if ((await boundsOf(window)).windowState === 'minimized') return;
    const { y, width, height } = this.wanted;
    await setBounds(window, { left: offScreen, top: y, width, height });
    await setBounds(window, { windowState: 'minimized' });
  }

  /** A busy window manager takes a moment, and a window that is still minimized then looks as if somebody had put it away. */
  private async bringBack(window: EmptyWindow): Promise<void> {
    await setBounds(window, { windowState: 'normal' });
    for (let tries = 0; tries < 200; tries++) {
      if ((await boundsOf(window)).windowState !== 'minimized') return;
      await new Promise(resolve => setTimeout(resolve, 30));
    }
  }

  private move(window: EmptyWindow): Promise<void> {
    const { x, y, width, height } = this.wanted;
    return setBounds(window, { left: x, top: y, width, height });
  }

  /** Window managers remember where a window was, and may bring it back there a moment after it has been moved. */
  private async hold(window: EmptyWindow): Promise<void> {
    let isSeen = true;
    for (let held = 0, tries = 0; held < 3 && tries < 20; tries++) {
      await new Promise(resolve => setTimeout(resolve, 30));
      const { left: x = 0, top: y = 0, width = 0, height = 0, windowState } = await boundsOf(window);
      if (windowState === 'minimized') return;
      const isThere = x === this.wanted.x && y === this.wanted.y;
      isSeen = isThere || isWithinReach({ x, y, width, height }, this.displays());
      held = isThere ? held + 1 : 0;
      if (!isThere) await this.move(window);
    }
    // Some window managers know a better place, which is fine; on a busy machine it may be where nobody sees it.
    if (isSeen) this.isPlaced = true;
    else this.inTurn(() => this.hold(window)).catch(() => {});
  }

  /** Takes what the window tells of itself; true when its size has changed. */
  changed({ bounds, content, isMinimized }: WindowState, window: EmptyWindow): boolean {
    const before = [this.wanted.width, this.wanted.height, this.content?.width, this.content?.height].join();
    this.content = content;
    // A browser on a busy machine may not know yet how large its window is.
    const isKnown = bounds.width > 0 && bounds.height > 0;
    const isTold = isKnown && this.isVisible && this.isPlaced && !this.moves && !isMinimized;
    if (isTold && !isWithinReach(bounds, this.displays())) {
      this.isPlaced = false;
      this.reveal(window).catch(() => {});
    } else if (isTold) {
      const size = allowedSize(bounds, this.wanted, this.rules);
      this.wanted = { ...bounds, ...size };
      if (size.width !== bounds.width || size.height !== bounds.height) this.apply(window).catch(() => {});
    }
    return before !== [this.wanted.width, this.wanted.height, content.width, content.height].join();
  }

  /** Takes a window back that fills the screen and may not. */
  async keepFromFilling(window: EmptyWindow): Promise<void> {
    if (this.isMaximizable && this.isFullScreenable) return;
    const { windowState } = await boundsOf(window);
    const mayFill = windowState === 'maximized' ? this.isMaximizable : this.isFullScreenable;
    if (mayFill || windowState === 'normal' || windowState === 'minimized') return;
    await setBounds(window, { windowState: 'normal' });
  }
}

const boundsOf = async ({ session, windowId }: EmptyWindow): Promise<Protocol.Browser.Bounds> =>
  (await session.send('Browser.getWindowBounds', { windowId })).bounds;

async function setBounds({ session, windowId }: EmptyWindow, bounds: Protocol.Browser.Bounds) {
  await session.send('Browser.setWindowBounds', { windowId, bounds });
}
