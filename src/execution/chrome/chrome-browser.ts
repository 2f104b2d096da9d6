/*
 * Runs one Chrome with a session folder of its own and presents the driver's pages, frames and
 * events as the objects of the contract. launch makes the folder, starts the driver and builds the
 * browser around one browser-level CDP session, and the constructor then registers the listeners
 * and init scripts through the shared Sessions. Driver pages pass through pageOf, which keeps one
 * ChromePage for each and forwards its events to a single emitter. Closing, or losing the
 * connection, removes the folder.
 */
import { EventEmitter } from 'node:events';
import type { CDPSession, Browser as DriverBrowser, Page as DriverPage } from 'puppeteer-core';
import {
  type BindingCaller,
  type Browser,
  BrowserEvent,
  type BrowserEventPayloads,
  type DialogAnswer,
  type LaunchOptions,
  type Navigation,
  type WindowBounds,
  type WorldName,
} from '../contract.ts';
import { Bindings } from './bindings.ts';
import type { ChromeFrame } from './chrome-frame.ts';
import { ChromePage } from './chrome-page.ts';
import { closedComponentsSource } from './closed-components.ts';
import { Dialogs } from './dialogs.ts';
import { Downloads } from './downloads.ts';
import { filePickersSource } from './file-pickers.ts';
import { launchChrome } from './launch.ts';
import { looseFileInputsSource } from './loose-file-inputs.ts';
import { Navigations } from './navigations.ts';
import { stayInBrowserSource } from './outside-links.ts';
import { pressTimersSource } from './press-timers.ts';
import { createSessionFolder, type SessionFolder } from './profile.ts';
import { isolatedWorldName, ScriptContexts } from './script-contexts.ts';
import { ScriptRequests } from './script-requests.ts';
import { ScriptWorlds } from './script-worlds.ts';
import { deviceScreen, isUnattended, type PageSettings, pageSettings } from './session-settings.ts';
import { Sessions, tell } from './sessions.ts';
import { simulatedDragsSource } from './simulated-drags.ts';
import { Uploads } from './uploads.ts';
import { soon } from './waiting.ts';

/** The first scripts of a new page may call a binding before the driver has told of their page. */
const newPagePatienceMs = 5_000;

const closingMs = 10_000;

type Listener<Event extends BrowserEvent> = (payload: BrowserEventPayloads[Event]) => void;

export class ChromeBrowser implements Browser {
  readonly dialogs: Dialogs;
  readonly navigations: Navigations;
  readonly uploads: Uploads;
  readonly scriptRequests: ScriptRequests;
  /**
   * Set by launch and not by the constructor, because following downloads has to wait for the
   * protocol; until then it is undefined.
   */
  downloads!: Downloads;
  private readonly events = new EventEmitter();
  /**
   * Holds the pages that are open now. A Map keeps the order of insertion, and pages() relies on
   * that.
   */
  private readonly known = new Map<DriverPage, ChromePage>();
  private readonly worlds: ScriptWorlds;
  private readonly bindings: Bindings;

  private constructor(
    private readonly driver: DriverBrowser,
    private readonly session: CDPSession,
    private readonly sessions: Sessions,
    private readonly folder: SessionFolder,
    private readonly options: LaunchOptions,
    settings: PageSettings,
  ) {
    const contexts = new ScriptContexts(sessions);
    this.worlds = new ScriptWorlds(contexts);
    this.bindings = new Bindings(sessions, contexts);
    const tellOfAnswer = (answer: DialogAnswer) => this.emit(BrowserEvent.DialogAnswered, answer);
    this.dialogs = new Dialogs(sessions, isUnattended(options), tellOfAnswer);
    this.navigations = new Navigations(sessions);
    this.uploads = new Uploads(sessions);
    this.scriptRequests = new ScriptRequests(sessions);
    sessions.prepare(pageSettings(settings));
    // This one has to run in the page's own world: it replaces prototype methods, and an isolated
    // world has its own set of those.
    this.addInitScript(closedComponentsSource, 'page');
    this.addInitScript(looseFileInputsSource, 'page');
    this.addInitScript(filePickersSource, 'page');
    this.addInitScript(simulatedDragsSource, 'page');
    this.addInitScript(pressTimersSource, 'page');
    this.addInitScript(stayInBrowserSource, 'isolated');
    driver.on('targetcreated', async target => {
      // A target can vanish before the driver has made its page; it then counts as no page.
      const page = target.type() === 'page' ? await target.page().catch(() => null) : null;
      // Nobody awaits this listener, so a page that closes while it is being sized would otherwise
      // leave an unhandled rejection.
      if (page && !page.isClosed()) await this.giveSize(this.pageOf(page)).catch(() => {});
    });
    // close() removes the folder too, so remove can be called twice for one browser.
    driver.on('disconnected', () => {
      void folder.remove();
      this.emit(BrowserEvent.Disconnected, undefined);
    });
  }

  static async launch(options: LaunchOptions, settings: PageSettings): Promise<ChromeBrowser> {
    // Made before the driver, which needs the profile inside it; from here on each failure has to
    // remove it again.
    const folder = createSessionFolder(options.localizationOptions?.locale ?? undefined);
    let driver: DriverBrowser | undefined;
    try {
      driver = await launchChrome(options, folder.profile);
      const session = await driver.target().createCDPSession();
      const sessions = new Sessions(session.connection()!, session);
      const browser = new ChromeBrowser(driver, session, sessions, folder, options, settings);
      // The callbacks look up frames and emit at the time of a download, so they can use the
      // browser although its downloads field is only being filled here.
      browser.downloads = await Downloads.follow(
        session,
        options.downloadDirectory ?? folder.downloads,
        id => browser.frameById(id),
        (event, download) => browser.emit(event, download),
      );
      browser.downloads.readTypes(sessions);
      // Wraps the pages Chrome has opened by itself, so that their events are forwarded from the
      // start. Their PageOpened comes before a caller has a browser to listen on; callers find
      // them through pages().
      await browser.pages();
      return browser;
    } catch (error) {
      // The browser's end may be what has failed its start.
      await driver?.close().catch(() => {});
      // Comes after the driver's end, because a running Chrome still uses the profile in this
      // folder.
      await folder.remove();
      throw error;
    }
  }

  on<Event extends BrowserEvent>(event: Event, listener: Listener<Event>): void {
    this.events.on(event, listener);
  }

  off<Event extends BrowserEvent>(event: Event, listener: Listener<Event>): void {
    this.events.off(event, listener);
  }

  isConnected(): boolean {
    return this.driver.connected;
  }

  savedBetween(from: number, to: number): string | undefined {
    return this.scriptRequests.savedBetween(from, to);
  }

  /** In the order in which they were opened. */
  async pages(): Promise<ChromePage[]> {
    // The driver may list a page whose targetcreated listener has not finished yet; wrapping it
    // here makes the answer complete.
    for (const page of await this.driver.pages()) this.pageOf(page);
    return [...this.known.values()];
  }

  async newPage(): Promise<ChromePage> {
    return this.pageOf(await this.driver.newPage());
  }

  async close(): Promise<void> {
    // A browser that hangs does not end when it is asked to.
    const timer = setTimeout(() => this.driver.process()?.kill('SIGKILL'), closingMs);
    try {
      await this.driver.close();
    } finally {
      // A timer left running would keep this process alive for up to ten seconds.
      clearTimeout(timer);
      await this.folder.remove();
    }
  }

  makeCDPCall<Answer = unknown>(method: string, params?: object): Promise<Answer> {
    // Goes to the browser's own session; calls about one page belong in ChromePage.makeCDPCall.
    // The casts admit method names the driver's types do not list.
    return this.session.send(method as never, params as never);
  }

  async exposeBinding(
    name: string,
    handler: (caller: BindingCaller, ...args: unknown[]) => unknown,
    world: WorldName,
  ): Promise<void> {
    this.bindings.expose(name, world, async ({ frameId }, ...args) => {
      const find = () => this.frameById(frameId);
      // The direct search comes first, so that calls from known frames do not wait. If there is
      // still no frame afterwards, the handler is not run and the script's promise resolves
      // without a value.
      const frame = find() ?? (await soon(find, newPagePatienceMs));
      return frame && handler({ page: frame.page(), frame }, ...args);
    });
  }

  addInitScript(source: string, world: WorldName): void {
    // Without a world name the protocol runs the script in the page's main world.
    const where = world === 'isolated' ? { worldName: isolatedWorldName } : {};
    this.sessions.prepare(session =>
      tell(session, 'Page.addScriptToEvaluateOnNewDocument', { source, runImmediately: true, ...where }),
    );
  }

  /** A new tab is shown as the one beside it. */
  private async giveSize(page: ChromePage): Promise<void> {
    const other = [...this.known.values()].find(({ whole }) => whole);
    // The first page drawn to a size of its own serves as the model. With none there is nothing to
    // copy, and a page is not measured against itself.
    if (!other?.whole || other === page) return;
    const [window, beside] = [await this.getWindowBounds(page), await this.getWindowBounds(other)];
    // Only tabs of the same window share its bounds. A new tab in window 7 takes the size of one
    // in window 7, while a popup in window 8 keeps its own.
    if (window.windowId === beside.windowId) await page.showWhole(other.whole, window);
  }

  navigationOf(frame: ChromeFrame): Navigation | undefined {
    return this.navigations.last(frame);
  }

  async getWindowBounds(page: ChromePage): Promise<WindowBounds> {
    // No target is named, so the protocol answers for the target of the session. The call
    // therefore has to go through the page and not through the browser's session.
    const { windowId, bounds } = await page.makeCDPCall<{
      windowId: number;
      bounds: Omit<WindowBounds, 'windowId'>;
    }>('Browser.getWindowForTarget');
    return { windowId, ...bounds };
  }

  getDownloadDirectory(): string {
    return this.downloads.directory;
  }

  /** Each page and frame is one object for its whole life. */
  private pageOf(driver: DriverPage): ChromePage {
    // The same driver page can arrive from targetcreated, newPage and pages(). A second wrapper
    // would add a second set of listeners and report every event twice.
    const known = this.known.get(driver);
    if (known) return known;
    const { deviceEmulationConfig } = this.options;
    const page = new ChromePage(
      driver,
      this.worlds,
      deviceEmulationConfig && deviceScreen(deviceEmulationConfig),
    );
    // Stored before PageOpened is emitted, so that a listener can already find the page and its
    // frames.
    this.known.set(driver, page);
    driver.on('frameattached', frame => this.emit(BrowserEvent.FrameAttached, page.frameOf(frame)));
    driver.on('framenavigated', frame => this.emit(BrowserEvent.FrameNavigated, page.frameOf(frame)));
    driver.on('framedetached', frame => this.emit(BrowserEvent.FrameDetached, page.frameOf(frame)));
    driver.on('error', () => this.emit(BrowserEvent.PageCrashed, page));
    // The page leaves the map first: a listener of PageClosed no longer finds it among the open
    // ones.
    driver.once('close', () => {
      this.known.delete(driver);
      this.emit(BrowserEvent.PageClosed, page);
    });
    this.emit(BrowserEvent.PageOpened, page);
    return page;
  }

  private frameById(id: string): ChromeFrame | undefined {
    for (const page of this.known.values()) {
      const frame = page.driver.frames().find(each => page.frameOf(each).id === id);
      if (frame) return page.frameOf(frame);
    }
    return undefined;
  }

  private emit<Event extends BrowserEvent>(event: Event, payload: BrowserEventPayloads[Event]): void {
    // Listeners run synchronously, in the order in which they were added, and what one of them
    // throws comes out of this call.
    this.events.emit(event, payload);
  }
}
