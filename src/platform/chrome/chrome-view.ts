import type { DesktopView, Rect } from '../desktop.ts';
import type { ChromePage } from './chrome-page.ts';
import type { ChromeWindow } from './chrome-window.ts';

export class ChromeView implements DesktopView {
  readonly page: ChromePage;
  readonly title: string;
  window: ChromeWindow | undefined;
  bounds: Rect = { x: 0, y: 0, width: 0, height: 0 };

  constructor(page: ChromePage, title: string) {
    this.page = page;
    this.title = title;
  }
  setBounds(bounds: Rect): void {
    this.bounds = bounds;
    this.window?.placeFrame(this.page.id, bounds);
  }
  destroy(): void {
    this.window?.removeView(this);
  }
}
