import { spawn } from 'node:child_process';
import { rmSync } from 'node:fs';
import type { Server } from 'node:net';
import { dirname, join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { Channels } from '../channels.ts';
import type {
  ClosedWorker,
  DesktopApp,
  DesktopOptions,
  DesktopPage,
  Display,
  LoginRequest,
  MenuEntry,
  MessageBoxOptions,
  Off,
  OpenDialogOptions,
  Rect,
  WindowOptions,
} from '../desktop.ts';
import { Listeners } from '../listeners.ts';
import { allowedFeatures } from './allowed-features.ts';
import { chooseFiles } from './choose-files.ts';
import { ChromePage, type PageHome } from './chrome-page.ts';
import { ChromeSession } from './chrome-session.ts';
import { ChromeView } from './chrome-view.ts';
import { ChromeWindow, type WindowHome } from './chrome-window.ts';
import { receiveDownloads } from './downloads.ts';
import { EarlyKeys } from './early-keys.ts';
import type { FrameRole } from './injected/script.ts';
import { beFirst } from './instance.ts';
import { MenuModel } from './menu-model.ts';
import { drawnBox } from './message-boxes.ts';
import { ownFile } from './own-files.ts';
import { canKeepAbove, downloadsFolder, openWithSystem, registerScheme } from './system.ts';
import { centred, displayAt } from './window-rules.ts';
import { WindowSystem } from './window-system.ts';
import { Zoom } from './zoom.ts';

/** The start command, whose path is in VORN_LAUNCHER, starts the application again when it ends with this code. */
const relaunchCode = 82;
/** Nobody who leaves the application waits longer for what it does last. */
const lastWorkMs = 3_000;

export class ChromeDesktop implements DesktopApp {
  readonly name: string;
  readonly version: string;
  readonly isPackaged: boolean;
  readonly keepsOnTop = canKeepAbove();
  readonly argv: string[];
  readonly channels = new Channels(() => this.windows);
  private readonly secondInstance = new Listeners<[string[]]>();
  /** Arguments of later instances that came before anybody listened. */
  private readonly unheard: string[][] = [];
  private readonly options: DesktopOptions;
  private readonly isFirst: boolean;
  private readonly windows: ChromeWindow[] = [];
  private readonly sessions = new Map<string, ChromeSession>();
  private readonly schemes = new Set<string>();
  private readonly openUrl = new Listeners<[string]>();
  private readonly login = new Listeners<[LoginRequest, (user?: string, password?: string) => void]>();
  private system!: WindowSystem;
  private ready: Promise<void> = Promise.resolve();
  private instance: Server | undefined;
  private menu = new MenuModel([]);
  private language = 'en';
  private readonly zoom: Zoom;
  private pointer = { x: 0, y: 0 };
  private readonly earlyKeys = new EarlyKeys();
  private lastId = 0;
  private readonly lastWork: (() => Promise<unknown>)[] = [];
  private isEnding = false;
  private isRelaunching = false;

  constructor(options: DesktopOptions, isFirst: boolean) {
    this.options = options;
    this.isFirst = isFirst;
    this.zoom = new Zoom(join(options.dataFolder, 'zoom'));
    this.name = options.name;
    this.version = options.version;
    this.isPackaged = options.isPackaged ?? false;
    this.argv = options.argv ?? process.argv.slice(2);
  }

  /** Settles when the browser is on its way, which takes longer than anything else at a start. */
  async start(): Promise<void> {
    this.instance = await beFirst(this.options.dataFolder, argv => {
      if (this.secondInstance.size) this.secondInstance.emit(argv);
      else this.unheard.push(argv);
    });
    this.ready = this.openBrowser();
    // Whoever waits for it hears why it did not come.
    this.ready.catch(() => {});
  }

  private async openBrowser(): Promise<void> {
    this.system = await WindowSystem.start(this.options, {
      own: path => ownFile(path, this.name, this.windows),
      blockingSend: (page, speaker, text) => {
        const { channel, args } = JSON.parse(text);
        const value = this.channels.receive(page, speaker, channel, args);
        return JSON.stringify({ value, known: page.link.sent });
      },
      login: (request, answer) => {
        this.login.emit(request, answer);
        return this.login.size > 0;
      },
    });
    this.system.otherAddress = url => this.openOther(url);
    this.system.ended.then(() => {
      if (!this.isEnding)
        console.error(`The browser that shows the windows has ended. Start ${this.name} again.`);
      void this.end(1);
    });
    for (const [signal, code] of Object.entries({ SIGINT: 130, SIGTERM: 143, SIGHUP: 129 })) {
      const stop = () => this.end(code);
      process.on(signal, stop);
      this.system.ended.then(() => process.off(signal, stop));
    }
    // The start command has died.
    if (process.env.VORN_LAUNCHER) process.once('disconnect', () => this.end(1));
    // What an earlier run left half done.
    rmSync(join(this.options.dataFolder, 'downloads'), { recursive: true, force: true });
    const folders = {
      arriving: join(this.options.dataFolder, 'downloads'),
      downloads: this.getPath('downloads'),
    };
    await receiveDownloads(this.system.browser, folders, (frameId, download) => {
      const session = this.system.pageAt(frameId)?.session ?? this.session();
      session.downloads.emit(download);
    });
  }

  getPath(place: 'userData' | 'appData' | 'downloads'): string {
    if (place === 'downloads') return downloadsFolder();
    return place === 'userData' ? this.options.dataFolder : dirname(this.options.dataFolder);
  }
  whenReady(): Promise<void> {
    return this.ready;
  }
  relaunch(): void {
    this.isRelaunching = true;
  }
  /** A window that stays, maybe with a question, keeps those from closing that were there before it. */
  quit(): void {
    for (const window of this.allWindows().reverse()) {
      if (window.isDestroyed()) continue;
      window.close(true);
      if (!window.isDestroyed()) return;
    }
  }
  /** The browser ends by itself when this process is gone. */
  exit(code: number): never {
    this.isEnding = true;
    process.exit(this.startAgain() ?? code);
  }

  beforeEnd(work: () => Promise<unknown>): void {
    this.lastWork.push(work);
  }

  requestSingleInstance(): boolean {
    return this.isFirst;
  }
  onSecondInstance(listener: (argv: string[]) => void): Off {
    for (const argv of this.unheard.splice(0)) listener(argv);
    return this.secondInstance.add(listener);
  }
  onOpenUrl(listener: (url: string) => void): Off {
    return this.openUrl.add(listener);
  }
  /** Systems of this kind have no icon that outlives the windows. */
  onActivate(): Off {
    return () => {};
  }
  registerUrlScheme(scheme: string): boolean {
    this.schemes.add(`${scheme}:`);
    return !this.options.isAlone && registerScheme(this.name, scheme);
  }
  onLogin(listener: Parameters<DesktopApp['onLogin']>[0]): Off {
    return this.login.add(listener);
  }

  createWindow(options: WindowOptions): ChromeWindow {
    const { width, height, x, y } = options;
    const display = this.screen.nearestPointer();
    const middle = centred({ width, height }, display);
    const bounds = { ...middle, ...(x === undefined ? {} : { x }), ...(y === undefined ? {} : { y }) };
    // Who can't see a window's end can't press what is there.
    const smallest = { width: options.minWidth ?? 0, height: options.minHeight ?? 0 };
    const { width: minWidth, height: minHeight } = centred(smallest, display);
    const page = this.createPage({ kind: 'local', processArgs: options.processArgs }, this.session());
    const rules = { ...options, minWidth, minHeight };
    if (!options.isNotice) for (const open of this.windows) open.tellPages('window-comes');
    const window = new ChromeWindow(page.id, page, rules, bounds, this.windowHome);
    this.windows.push(window);
    return window;
  }
  createView({ bridge, title, session, language }: Parameters<DesktopApp['createView']>[0]): ChromeView {
    const role = { kind: bridge, processArgs: [], ...(language && { language }) };
    const page = this.createPage(role, (session as ChromeSession | undefined) ?? this.session());
    return new ChromeView(page, title ?? this.name);
  }
  session(name = ''): ChromeSession {
    const session = this.sessions.get(name) ?? new ChromeSession(this.system);
    this.sessions.set(name, session);
    return session;
  }
  openClosedWorker(program: string): Promise<ClosedWorker> {
    return this.system.openClosedWorker(this.options.dataFolder, program);
  }
  allWindows(): ChromeWindow[] {
    return [...this.windows];
  }

  setApplicationMenu(menu: MenuEntry[], language = this.language): void {
    this.language = language;
    this.menu = new MenuModel(menu);
    for (const window of this.windows) {
      window.drawMenuBar();
      for (const page of window.pages()) page.speak(language);
    }
  }
  popupMenu(menu: MenuEntry[], page: DesktopPage): void {
    this.windowOf(page)?.popupMenu(menu, page as ChromePage);
  }
  async messageBox(options: MessageBoxOptions): Promise<number> {
    const parent = options.parent as ChromeWindow | undefined;
    const window = parent?.isVisible() ? parent : this.frontWindow();
    if (window) return window.dialogs.messageBox(drawnBox(options), options.signal);
    const own = this.createWindow({
      width: 460,
      height: 260,
      title: options.title ?? this.name,
      hideMenuBar: true,
      bridge: 'local',
      processArgs: [],
    });
    const answer = await own.dialogs.messageBox(drawnBox(options), options.signal);
    own.destroy();
    return answer;
  }
  errorBox(title: string, detail: string): void {
    this.messageBox({ type: 'error', title, message: detail, buttons: ['OK'] }).catch((error: Error) => {
      console.error(`${title}: ${detail} (not shown: ${error.message})`);
    });
  }
  async openDialog(options: OpenDialogOptions): Promise<string[] | undefined> {
    const { properties } = options;
    const window = this.frontWindow();
    if (!window) return undefined;
    if (!properties.includes('openDirectory'))
      return chooseFiles(window.link, properties.includes('multiSelections'));
    const folder = await window.dialogs.chooseFolder(options);
    return folder === undefined ? undefined : [folder];
  }

  clipboard = {
    readText: async () => (await this.system.helper()).readText(),
    writeText: async (text: string) => (await this.system.helper()).writeText(text),
  };
  screen = {
    all: () => [...this.system.displays],
    matching: (area: Rect) => displayAt(this.system.displays, area),
    nearestPointer: (): Display => displayAt(this.system.displays, { ...this.pointer, width: 1, height: 1 }),
  };
  async openExternal(url: string): Promise<void> {
    if (!(await this.openOutside(url)) && /^https?:/.test(url)) await this.system.openPlainWindow(url);
  }
  async openFolder(path: string): Promise<boolean> {
    const isOpen = await this.openOutside(path);
    if (!isOpen) console.info(`This system has no program that opens ${path}`);
    return isOpen;
  }

  private async openOutside(target: string): Promise<boolean> {
    return !this.options.isAlone && openWithSystem(target);
  }

  private async end(code: number): Promise<void> {
    if (this.isEnding) return;
    this.isEnding = true;
    this.instance?.close();
    const work = Promise.allSettled(this.lastWork.map(task => task()));
    await Promise.all([
      this.system.end(),
      Promise.race([work, pause(lastWorkMs, undefined, { ref: false })]),
    ]);
    (this.options.onEnd ?? process.exit)(this.startAgain() ?? code);
  }

  /** The code that tells the start command to go on; without one the application starts itself. */
  private startAgain(): number | undefined {
    if (!this.isRelaunching) return undefined;
    if (process.env.VORN_LAUNCHER) return relaunchCode;
    const args = [...process.execArgv, ...process.argv.slice(1)];
    spawn(process.execPath, args, { detached: true, stdio: 'ignore' }).unref();
    return undefined;
  }

  private createPage(role: FrameRole, session: ChromeSession): ChromePage {
    return new ChromePage(++this.lastId, role, session, this.pageHome);
  }
  private windowOf(page: DesktopPage): ChromeWindow | undefined {
    return this.windows.find(window => window.pages().includes(page as ChromePage));
  }
  private frontWindow(): ChromeWindow | undefined {
    const visible = this.windows.filter(window => window.isVisible());
    const open = visible.filter(window => !window.isMinimized());
    return (open.length ? open : visible).sort((a, b) => a.lastFocus - b.lastFocus).at(-1);
  }

  /** Nobody types for another window any more. */
  private freeKeys(except?: ChromeWindow): void {
    for (const window of this.windows) if (window !== except) window.tellPages('keys-are-free');
  }

  /** An address that no browser shows: one of the application's own, or one for a program such as that for mail. */
  private openOther(url: string): boolean {
    const { protocol } = new URL(url);
    const isOwn = this.schemes.has(protocol);
    if (isOwn) this.openUrl.emit(url);
    else if (/^(mailto|tel):/.test(url)) void this.openOutside(url);
    else console.warn(`A page asked for an address that nothing opens: ${protocol}`);
    return isOwn;
  }

  private get pageHome(): PageHome {
    return {
      inbox: this.system.inbox,
      site: this.system.site,
      channels: this.channels,
      visited: url => this.system.sites.visited(url),
    };
  }

  private get windowHome(): WindowHome {
    const { system } = this;
    return {
      inbox: system.inbox,
      open: window => system.openWindow(window),
      earlyKeys: this.earlyKeys,
      focused: window => {
        // Until then it takes no keys, and with some window managers the focus goes back once more.
        if (window.page.isLoaded()) this.freeKeys(window);
      },
      closed: (window, hadFocus) => {
        this.windows.splice(this.windows.indexOf(window), 1);
        this.freeKeys();
        // Without a window manager, and with some, nobody would have the keyboard then.
        if (hadFocus) this.frontWindow()?.focus();
        // Another window may follow at once in the closed one's place.
        setImmediate(() => this.windows.length || this.end(0));
      },
      displays: () => system.displays,
      language: () => this.language,
      zoomFactor: () => this.zoom.factor,
      zoom: change => {
        this.zoom.change(change);
        for (const window of this.windows) window.zoomed();
      },
      knowFrame: (frameId, page) => system.knowFrame(frameId, page),
      heard: (what, args) => {
        if (what === 'other-address') this.openOther(args[0]);
        else if (what === 'pointer') {
          this.pointer = { x: args[0], y: args[1] };
          if (this.earlyKeys.drop()) this.freeKeys();
        }
      },
      allowedFeatures: page =>
        allowedFeatures(page, {
          local: system.site.origin,
          webApplication: new URL(this.options.webApplication).origin,
        }),
      menuBar: () => this.menu,
      showDevTools: (window, isWanted) => system.showDevTools(window, isWanted),
      quit: () => this.quit(),
      about: () => {
        void this.messageBox({ type: 'info', message: this.name, detail: this.version, buttons: ['OK'] });
      },
    };
  }
}
