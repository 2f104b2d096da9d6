import { randomBytes } from 'node:crypto';
import { join } from 'node:path';
import type { DesktopOptions, Display } from '../desktop.ts';
import type { Speaker } from '../speakers.ts';
import { type BrowserProcess, startBrowser } from './browser-process.ts';
import { type ChromePage, tellLanguage } from './chrome-page.ts';
import type { ChromeWindow, EmptyWindow } from './chrome-window.ts';
import { PageWorker } from './closed-worker.ts';
import type { Session } from './connection.ts';
import { FrameLink, FrameRegistry } from './frame-link.ts';
import { displaysOf, HelperPage } from './helper-page.ts';
import { browserKeys } from './injected/browser-keys.ts';
import { type FrameRole, type InjectionOptions, injectedScript } from './injected/script.ts';
import { LocalSite } from './local-site.ts';
import { openedOnce } from './opened-once.ts';
import { type AnswerLogin, ProxySettings } from './proxy.ts';
import { type RequestListeners, Requests } from './requests.ts';
import { VisitedSites } from './visited-sites.ts';
import { guardWindow } from './window-guard.ts';
import { centred } from './window-rules.ts';

/** A page that is paused goes on only when it has been given its script. */
type Target = { session: Session; targetId: string; isPaused: boolean };

const plainSize = { width: 1000, height: 760 };

/** The running browser as a window system: it opens windows, gives frames their scripts and tells whose they are. */
export class WindowSystem {
  readonly inbox: string;
  readonly site: LocalSite;
  readonly requests: Requests;
  readonly proxy: ProxySettings;
  readonly sites: VisitedSites;
  readonly ended: Promise<void>;
  displays: Display[] = [];
  /** Takes an address that no browser shows, met in a plain window; true when it was the application's own. */
  otherAddress: (url: string) => boolean = () => false;
  private readonly process: BrowserProcess;
  private readonly injection: InjectionOptions;
  private readonly frames: FrameRegistry;
  private readonly pages = new Map<string, ChromePage>();
  private readonly windows = new Map<string, ChromeWindow>();
  private readonly plainWindows = new Set<string>();
  private readonly asked = new Map<string, (target: Target) => void>();
  private readonly firstWindow: Promise<Target>;
  private opening: Promise<unknown> = Promise.resolve();
  private hasOpened = false;

  /** Not before somebody needs it: while the application starts it would only keep people waiting. */
  readonly helper = openedOnce(() => this.openHelper());
  /** The page whose requests pass over certificates that nobody known has signed. */
  readonly lenientHelper = openedOnce(async () => {
    const helper = await this.openHelper();
    await helper.session.send('Security.setIgnoreCertificateErrors', { ignore: true });
    return helper;
  });

  private constructor(
    process: BrowserProcess,
    options: DesktopOptions,
    site: LocalSite,
    listeners: Listening,
  ) {
    const name = randomBytes(8).toString('hex');
    this.process = process;
    this.ended = process.ended;
    this.site = site;
    this.sites = new VisitedSites(site.origin);
    this.inbox = `inbox_${name}`;
    this.frames = new FrameRegistry({
      local: site.origin,
      webApplication: new URL(options.webApplication).origin,
    });
    this.injection = {
      binding: `desktop_${name}`,
      inbox: this.inbox,
      localOrigin: site.origin,
      browserKeys,
      bridges: options.bridges,
    };
    const { browser } = process.connection;
    this.requests = new Requests(browser, site, {
      ...listeners,
      isOwnFrame: frameId => this.pages.has(frameId),
      documentFailed: (frameId, trouble) => {
        const page = this.pages.get(frameId);
        if (page) page.trouble = trouble;
      },
      mayShow: (frameId, url) => this.frames.get(frameId)?.place !== 'window' || site.holds(url),
      blockingSend: (frameId, origin, text) => {
        const page = this.pages.get(frameId);
        const speaker = this.frames.speaker(frameId, origin);
        return page && speaker && listeners.blockingSend(page, speaker, text);
      },
    });
    const proxyFolder = join(options.dataFolder, 'browser-proxy');
    this.proxy = new ProxySettings(browser, proxyFolder, id => this.attach(id), listeners.login);
    this.firstWindow = new Promise(resolve => this.asked.set('', resolve));
    browser.on('Target.attachedToTarget', ({ sessionId, targetInfo, waitingForDebugger: isPaused }) => {
      if (targetInfo.type !== 'page') return;
      const session = process.connection.session(sessionId);
      const target = { session, targetId: targetInfo.targetId, isPaused };
      const { openerId = '', openerFrameId = openerId } = targetInfo;
      this.appeared(target, openerId, openerFrameId === openerId);
    });
  }

  static async start(options: DesktopOptions, listeners: Listening): Promise<WindowSystem> {
    const site = new LocalSite(options.webApplication, options.localPages);
    const apart = [site.origin, new URL(options.webApplication).origin];
    const browser = await startBrowser(join(options.dataFolder, 'browser'), options.name, apart);
    const system = new WindowSystem(browser, options, site, listeners);
    system.firstWindow.then(({ targetId }) => system.putAway(targetId)).catch(() => {});
    const { send } = browser.connection.browser;
    await Promise.all([
      system.requests.start(),
      send('Target.setAutoAttach', {
        autoAttach: true,
        waitForDebuggerOnStart: true,
        flatten: true,
        filter: [{ type: 'page' }],
      }),
    ]);
    system.displays = await displaysOf((await system.firstWindow).session);
    return system;
  }

  private async measure(): Promise<void> {
    this.displays = await displaysOf((await this.helper()).session);
  }

  async openWindow(window: ChromeWindow): Promise<EmptyWindow> {
    const address = `${this.site.origin}/.desktop/window`;
    const inFront = [...this.windows].find(([, other]) => other.isFocused());
    const { session, targetId, isPaused } = await this.open(address);
    // The new one takes the keyboard as it comes, and has nothing yet that hears a key.
    if (inFront) this.browser.tell('Target.activateTarget', { targetId: inFront[0] });
    // A screen may have been plugged in since the last window opened.
    if (this.windows.size) this.measure().catch(() => {});
    this.windows.set(targetId, window);
    this.frames.add(targetId, window.link);
    session.closed.add(() => {
      this.windows.delete(targetId);
      this.frames.remove(targetId);
      window.ended();
    });
    guardWindow(session, { targetId, address }, () => window.mayClose());
    session.on('Inspector.targetCrashed', () => {
      window.crashed();
      session.tell('Page.navigate', { url: address });
    });
    session.on('Target.attachedToTarget', ({ sessionId, targetInfo }) =>
      this.frameAppeared(session, this.process.connection.session(sessionId), targetInfo.targetId),
    );
    session.on('Page.windowOpen', ({ url, userGesture }) => {
      if (userGesture && !this.asked.has(targetId)) window.page.newWindow.emit(url);
    });
    const injected = this.inject(session);
    // Otherwise the next document may be there before its script, and the window would stay empty.
    if (!isPaused) await injected;
    const placed = session.send('Browser.getWindowForTarget', { targetId });
    session.tell('Page.navigate', { url: address });
    const { windowId } = await placed;
    return { session, targetId, windowId };
  }

  /** A window of the browser that shows any address, without a bridge. */
  async openPlainWindow(url: string): Promise<void> {
    this.showPlain(await this.open(url));
  }

  knowFrame(frameId: string, page: ChromePage | undefined): void {
    if (page) {
      this.pages.set(frameId, page);
      this.frames.add(frameId, page.link);
    } else {
      this.pages.delete(frameId);
      this.frames.remove(frameId);
    }
  }

  pageAt(frameId: string): ChromePage | undefined {
    return this.pages.get(frameId);
  }

  async showDevTools({ targetId }: EmptyWindow, isWanted: boolean): Promise<void> {
    const open = await this.browser.send('Target.getDevToolsTarget', { targetId });
    if (open.targetId && !isWanted)
      await this.browser.send('Target.closeTarget', { targetId: open.targetId });
    else if (isWanted)
      await this.place((await this.browser.send('Target.openDevTools', { targetId })).targetId);
  }

  get browser(): Session {
    return this.process.connection.browser;
  }

  async end(): Promise<void> {
    await this.sites.end(this.helper().then(({ session }) => session));
    await this.process.end();
  }

  async attach(targetId: string): Promise<Session> {
    const { connection } = this.process;
    const { sessionId } = await connection.browser.send('Target.attachToTarget', { targetId, flatten: true });
    return connection.session(sessionId);
  }

  openClosedWorker(folder: string, program: string): Promise<PageWorker> {
    return PageWorker.open(this.browser, id => this.attach(id), folder, program);
  }

  private openHelper(): Promise<HelperPage> {
    return HelperPage.open(this.browser, id => this.attach(id), this.site, this.requests);
  }

  /** One window after the other, so that each finds the one that asked for it. */
  private open(address: string): Promise<Target> {
    const opened = this.opening.then(async () => {
      if (!this.hasOpened) {
        this.hasOpened = true;
        return this.firstWindow;
      }
      const [openerId, opener] = await this.readyWindow();
      const target = new Promise<Target>(resolve => this.asked.set(openerId, resolve));
      // As small as can be: some window managers show it before it has been put away.
      const features = 'popup,noopener,width=1,height=1';
      await opener.link.run(`void open(${JSON.stringify(address)}, '_blank', '${features}')`, true);
      return target;
    });
    this.opening = opened.catch(() => {});
    return opened;
  }

  private async readyWindow(): Promise<[string, ChromeWindow]> {
    // The browser still has windows that are closing.
    const open = () => [...this.windows].find(([, window]) => !window.isDestroyed());
    for (let entry = open(); entry; entry = open()) {
      const [, window] = entry;
      await new Promise<void>(resolve => {
        window.whenReady(resolve);
        window.on('closed', resolve);
      });
      if (!window.isDestroyed()) return entry;
    }
    throw new Error('No window is left to open another from.');
  }

  /** A window came: one that was asked for, another of the person's browser, or one that a page wanted to open. */
  private appeared(target: Target, openerId: string, isFromWindow: boolean): void {
    const ask = isFromWindow ? this.asked.get(openerId) : undefined;
    if (ask) {
      this.asked.delete(openerId);
      ask(target);
    } else if (this.plainWindows.has(openerId)) this.showPlain(target);
    else target.session.tell('Target.closeTarget', { targetId: target.targetId });
  }

  private showPlain({ session, targetId }: Target): void {
    this.plainWindows.add(targetId);
    const link = new FrameLink(this.inbox, 'view', {
      said: message => {
        // A window that leads back to the application, as after a log-in, has done its part.
        if ('tell' in message && this.otherAddress(message.args[0] as string)) {
          this.browser.tell('Target.closeTarget', { targetId });
        }
      },
      navigated: ({ url }) => this.sites.visited(url),
    });
    this.frames.add(targetId, link);
    session.closed.add(() => {
      this.plainWindows.delete(targetId);
      this.frames.remove(targetId);
    });
    this.inject(session, { kind: 'plain', processArgs: [] });
    this.place(targetId).catch(() => {});
  }

  /** Brings a window of the browser's own from where windows open to where a person sees it. */
  private async place(targetId: string): Promise<void> {
    const { x, y, width, height } = centred(plainSize, this.displays[0]!);
    const { windowId } = await this.browser.send('Browser.getWindowForTarget', { targetId });
    await this.browser.send('Browser.setWindowBounds', {
      windowId,
      bounds: { left: x, top: y, width, height },
    });
    await this.browser.send('Target.activateTarget', { targetId });
  }

  /** The browser begins with a window. Nobody needs to see it before the application has something to show. */
  private async putAway(targetId: string): Promise<void> {
    const { windowId } = await this.browser.send('Browser.getWindowForTarget', { targetId });
    await this.browser.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'minimized' } });
  }

  private frameAppeared(host: Session, session: Session, frameId: string): void {
    const page = this.pages.get(frameId);
    if (!page) {
      session.tell('Runtime.runIfWaitingForDebugger');
      host.tell('Target.detachFromTarget', { sessionId: session.id! });
      return;
    }
    page.runsIn(session);
    session.on('Inspector.targetCrashed', () => page.crashed('crashed'));
    session.on('Page.windowOpen', ({ url, userGesture }) => userGesture && page.newWindow.emit(url));
    this.inject(session, page.role);
  }

  /** Settles when every document from now on gets the script. */
  private inject(session: Session, role?: FrameRole): Promise<void> {
    const script = injectedScript(this.injection, role);
    const injected = this.frames.follow(session, script, this.injection.binding).catch(() => {});
    if (!role) {
      session.tell('Target.setAutoAttach', {
        autoAttach: true,
        waitForDebuggerOnStart: true,
        flatten: true,
        // Workers only so that they are let go: the browser holds up these, too.
        filter: [{ type: 'iframe' }, { type: 'worker' }],
      });
    }
    if (role?.language) tellLanguage(session, role.language);
    session.tell('Runtime.runIfWaitingForDebugger');
    return injected;
  }
}

type Listening = Omit<RequestListeners, 'isOwnFrame' | 'mayShow' | 'documentFailed' | 'blockingSend'> & {
  blockingSend(page: ChromePage, speaker: Speaker, text: string): string;
  login: AnswerLogin;
};
