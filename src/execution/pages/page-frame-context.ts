import type { ChromeBrowser } from '../chrome/chrome-browser.ts';
import type { ChromeFrame } from '../chrome/chrome-frame.ts';
import type { ChromePage } from '../chrome/chrome-page.ts';
import { soon } from '../chrome/waiting.ts';
import { BrowserEvent, type Frame, type Page, type PageFrameContext } from '../contract.ts';

/** What a frame is known by when its page has drawn it anew. */
interface FramePlace {
  parent: ChromeFrame;
  name: string;
  address: string;
}

const addressOf = (frame: ChromeFrame): string => frame.url().replace(/[?#].*$/s, '');

/** How long a page may take for that. */
const drawingMs = 500;

/** Where the steps of a test run: the pages it knows, and which frame of which page is the current one. */
export class PageFrames implements PageFrameContext {
  /** Ids count up, in the order in which the pages were opened. */
  readonly pages = new Map<number, ChromePage>();
  private readonly uuids = new Map<ChromePage, Set<string>>();
  private opened = 0;
  private current = 0;
  private frame: ChromeFrame | undefined;
  private place: FramePlace | undefined;

  constructor(private readonly browser: ChromeBrowser) {
    browser.on(BrowserEvent.PageOpened, page => this.add(page as ChromePage));
    browser.on(BrowserEvent.PageClosed, page => this.remove(page as ChromePage));
  }

  async begin(): Promise<void> {
    for (const page of await this.browser.pages()) this.add(page);
  }

  async setCurrentPageId(id: number, bringToFront: boolean): Promise<void> {
    const page = this.pages.get(id);
    if (!page) throw new Error(`The test browser has no page ${id}`);
    this.current = id;
    this.frame = undefined;
    this.place = undefined;
    if (bringToFront) await page.bringToFront();
  }

  getCurrentPageId(): number {
    return this.current;
  }

  getCurrentPage(): ChromePage {
    const page = this.pages.get(this.current);
    if (!page) throw new Error('The tab of the test has been closed.');
    return page;
  }

  setPageUuid(page: Page, uuid: string): void {
    const uuids = this.uuids.get(page as ChromePage) ?? new Set();
    this.uuids.set(page as ChromePage, uuids.add(uuid));
  }

  hasUuid(page: ChromePage): boolean {
    return this.uuids.has(page);
  }

  getPageIdsByUuid(uuid: string): number[] {
    return [...this.pages]
      .filter(([, page]) => this.uuids.get(page)?.has(uuid))
      .map(([id]) => id)
      .reverse();
  }

  idOf(page: ChromePage): number | undefined {
    return [...this.pages].find(([, each]) => each === page)?.[0];
  }

  getCurrentFrame(): ChromeFrame {
    return this.currentFrame;
  }

  /** A frame that has gone leaves the page's top frame as the current one. */
  get currentFrame(): ChromeFrame {
    const frame = this.frame?.isDetached() ? this.drawnAnew() : this.frame;
    if (!frame) return this.getCurrentPage().mainFrame();
    const parent = frame.parentFrame();
    this.place = parent ? { parent, name: frame.name(), address: addressOf(frame) } : undefined;
    this.frame = frame;
    return frame;
  }

  set currentFrame(frame: Frame) {
    this.frame = frame as ChromeFrame;
    this.current = this.idOf(this.frame.page()) ?? this.current;
  }

  /** Before something is looked for: the page around a frame does not hold what the frame holds. */
  async settle(): Promise<void> {
    if (this.frame?.isDetached()) this.frame = await soon(() => this.drawnAnew(), drawingMs);
  }

  private drawnAnew(): ChromeFrame | undefined {
    if (!this.place || this.place.parent.isDetached()) return undefined;
    const { parent, name, address } = this.place;
    const alike = parent
      .childFrames()
      .filter(each => (name && each.name() === name) || addressOf(each) === address);
    return alike.length === 1 ? alike[0] : undefined;
  }

  getDownloadDirectory(): string {
    return this.browser.getDownloadDirectory();
  }

  private add(page: ChromePage): void {
    if (this.idOf(page) === undefined) this.pages.set(this.opened++, page);
  }

  private remove(page: ChromePage): void {
    const id = this.idOf(page);
    if (id !== undefined) this.pages.delete(id);
    this.uuids.delete(page);
  }
}
