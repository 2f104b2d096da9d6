import type { ChromePage } from './chrome-page.ts';
import type { ChromeView } from './chrome-view.ts';
import type { ChromeWindow, WindowHome } from './chrome-window.ts';

/** The application's page and the views of a window: each is a frame of the window's own page. */
export class WindowFrames {
  private readonly window: ChromeWindow;
  private readonly home: WindowHome;
  private readonly views = new Set<ChromeView>();
  private areShown = false;

  constructor(window: ChromeWindow, home: WindowHome) {
    this.window = window;
    this.home = home;
  }

  pages(): ChromePage[] {
    return [this.window.page, ...[...this.views].map(view => view.page)];
  }

  add(view: ChromeView): void {
    if (this.views.has(view)) return;
    view.window?.removeView(view);
    view.window = this.window;
    this.views.add(view);
    if (this.areShown) this.show(view.page, view.title);
  }

  remove(view: ChromeView): void {
    if (!this.views.delete(view)) return;
    view.window = undefined;
    this.window.link.instruct('remove-frame', view.page.id);
    this.forget(view.page);
  }

  /** The window's own page is there. A view that comes from now on is shown at once. */
  showAll(): void {
    this.areShown = true;
    this.show(this.window.page);
    for (const view of this.views) this.show(view.page, view.title);
  }

  /** The window's own page is gone, and with it every frame's place. */
  forgetAll(): void {
    this.areShown = false;
    for (const page of this.pages()) this.forget(page);
  }

  private async show(page: ChromePage, title = ''): Promise<void> {
    const { link } = this.window;
    try {
      const role = JSON.stringify(page.role);
      link.instruct('add-frame', page.id, role, this.home.allowedFeatures(page), title);
      const { session, objectId } = await link.handle(`document.getElementById('page-${page.id}')`);
      const { node } = await session.send('DOM.describeNode', { objectId });
      this.home.knowFrame(node.frameId!, page);
      page.showIn(this.window, node.frameId!);
      for (const view of this.views) if (view.page === page) view.setBounds(view.bounds);
    } catch (error) {
      if (!this.window.isDestroyed())
        console.error(`A page found no place in its window: ${(error as Error).message}`);
    }
  }

  private forget(page: ChromePage): void {
    if (page.frameId) this.home.knowFrame(page.frameId, undefined);
    page.hide();
  }
}
