import type { Protocol } from 'puppeteer-core';
import type { Rect, Size, WindowOptions } from '../desktop.ts';
import { offScreen } from './browser-process.ts';
import type { EmptyWindow } from './chrome-window.ts';
import type { WindowState } from './injected/stage.ts';
import { allowedSize, type SizeRules } from './window-rules.ts';

/** Where a window is and how large: as the application wants it, and as a person has left it. */
export class WindowPlace {
  isVisible: boolean;
  /** Room for the application's page; known once the window's own page has measured it. */
  content: Size | undefined;
  isMaximizable = true;
  isFullScreenable = true;
  readonly rules: SizeRules;
  private wanted: Rect;
  private isPlaced = false;
  private moves = 0;

  constructor(options: WindowOptions, bounds: Rect) {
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

  /**
   * Puts the browser's window where it belongs. A hidden one lies off the screen, and minimized too: window managers
   * bring windows back to the screen's edge.
   */
  async apply({ session, windowId }: EmptyWindow): Promise<void> {
    const { x, y, width, height } = this.wanted;
    const place = (bounds: Protocol.Browser.Bounds) =>
      session.send('Browser.setWindowBounds', { windowId, bounds });
    this.moves++;
    try {
      await place({ left: this.isVisible ? x : offScreen, top: y, width, height });
      if (!this.isVisible) await place({ windowState: 'minimized' });
      this.isPlaced = this.isVisible;
    } finally {
      this.moves--;
    }
  }

  /** Brings a window to the screen, from its icon or from where it waited. */
  async reveal(window: EmptyWindow): Promise<void> {
    const { session, windowId } = window;
    const { bounds } = await session.send('Browser.getWindowBounds', { windowId });
    if (bounds.windowState === 'minimized') {
      await session.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'normal' } });
    }
    if (!this.isPlaced) await this.apply(window);
  }

  /** Takes what the window tells of itself; true when its size has changed. */
  changed({ bounds, content, isMinimized }: WindowState, window: EmptyWindow): boolean {
    const before = [this.wanted.width, this.wanted.height, this.content?.width, this.content?.height].join();
    this.content = content;
    if (this.isPlaced && !this.moves && !isMinimized) {
      const size = allowedSize(bounds, this.wanted, this.rules);
      this.wanted = { ...bounds, ...size };
      if (size.width !== bounds.width || size.height !== bounds.height) this.apply(window).catch(() => {});
    }
    return before !== [this.wanted.width, this.wanted.height, content.width, content.height].join();
  }

  /** Takes a window back that fills the screen and may not. */
  async keepFromFilling({ session, windowId }: EmptyWindow): Promise<void> {
    if (this.isMaximizable && this.isFullScreenable) return;
    const { windowState } = (await session.send('Browser.getWindowBounds', { windowId })).bounds;
    const mayFill = windowState === 'maximized' ? this.isMaximizable : this.isFullScreenable;
    if (mayFill || windowState === 'normal' || windowState === 'minimized') return;
    await session.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'normal' } });
  }
}
