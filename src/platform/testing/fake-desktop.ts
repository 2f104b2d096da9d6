import { Channels } from '../channels.ts';
import type {
  ClosedWorker,
  DesktopApp,
  DesktopPage,
  DesktopSession,
  Display,
  LoginRequest,
  MenuEntry,
  MessageBoxOptions,
  Off,
  OpenDialogOptions,
  WindowOptions,
} from '../desktop.ts';
import { Listeners } from '../listeners.ts';
import { FakePage, FakeSession } from './fake-page.ts';
import { FakeView, FakeWindow } from './fake-window.ts';

const display: Display = {
  bounds: { x: 0, y: 0, width: 1600, height: 1000 },
  workArea: { x: 0, y: 0, width: 1600, height: 960 },
};

/** The desktop without windows on a screen, for tests of what stands above it. */
export class FakeDesktop implements DesktopApp {
  name = 'vorn';
  version = '1.0.0';
  isPackaged = false;
  keepsOnTop = true;
  /** Origin of the hosted web application. */
  webApplication = 'https://app.vorn.example';
  argv: string[] = [];
  readonly paths = { userData: '/data/vorn', appData: '/data', downloads: '/downloads' };
  readonly windows: FakeWindow[] = [];
  readonly views: FakeView[] = [];
  readonly sessions = new Map<string, FakeSession>();
  readonly messageBoxes: MessageBoxOptions[] = [];
  readonly errorBoxes: { title: string; detail: string }[] = [];
  readonly dialogs: OpenDialogOptions[] = [];
  readonly opened: string[] = [];
  readonly ends: (number | 'relaunch')[] = [];
  readonly channels = new Channels(() => this.windows);
  displays: Display[] = [display];
  applicationMenu: MenuEntry[] = [];
  popup: { menu: MenuEntry[]; page: DesktopPage } | undefined;
  isFirstInstance = true;
  /** The button that the user chooses; by default the message box's own default. */
  choose: (box: MessageBoxOptions) => number = box => box.defaultId ?? 0;
  chosenPaths: string[] | undefined;
  readonly secondInstance = new Listeners<[string[]]>();
  readonly openUrl = new Listeners<[string]>();
  readonly activate = new Listeners<[]>();
  readonly login = new Listeners<[LoginRequest, (user?: string, password?: string) => void]>();
  private lastId = 0;
  private copied = '';

  clipboard = {
    readText: async () => this.copied,
    writeText: async (text: string) => {
      this.copied = text;
    },
  };
  screen = {
    all: () => this.displays,
    matching: () => this.displays[0] ?? display,
    nearestPointer: () => this.displays[0] ?? display,
  };

  getPath(place: 'userData' | 'appData' | 'downloads'): string {
    return this.paths[place];
  }
  async whenReady(): Promise<void> {}
  async openClosedWorker(): Promise<ClosedWorker> {
    const off = () => () => {};
    return { tell: () => {}, onSaid: off, onFailed: off, close: () => {} };
  }
  relaunch(): void {
    this.ends.push('relaunch');
  }
  quit(): void {
    for (const window of this.allWindows().reverse()) {
      window.close(true);
      if (!window.isDestroyed()) return;
    }
  }
  readonly lastWork: (() => Promise<unknown>)[] = [];
  beforeEnd(work: () => Promise<unknown>): void {
    this.lastWork.push(work);
  }
  /** Records the code and throws, since nothing may run after it. */
  exit(code: number): never {
    this.ends.push(code);
    throw new Error(`exit ${code}`);
  }
  requestSingleInstance(): boolean {
    return this.isFirstInstance;
  }
  onSecondInstance(listener: (argv: string[]) => void): Off {
    return this.secondInstance.add(listener);
  }
  onOpenUrl(listener: (url: string) => void): Off {
    return this.openUrl.add(listener);
  }
  onActivate(listener: () => void): Off {
    return this.activate.add(listener);
  }
  registerUrlScheme(): boolean {
    return true;
  }
  onLogin(listener: Parameters<DesktopApp['onLogin']>[0]): Off {
    return this.login.add(listener);
  }
  createWindow(options: WindowOptions): FakeWindow {
    const page = new FakePage(++this.lastId, this.session(), this, 'window', options.processArgs);
    const window = new FakeWindow(this.lastId, page, options, closed => {
      this.windows.splice(this.windows.indexOf(closed), 1);
    });
    this.windows.push(window);
    return window;
  }
  createView({ session = this.session() }: { bridge: 'webApp'; session?: DesktopSession }): FakeView {
    const view = new FakeView(new FakePage(++this.lastId, session as FakeSession, this, 'view'));
    this.views.push(view);
    return view;
  }
  session(name = ''): FakeSession {
    const session = this.sessions.get(name) ?? new FakeSession();
    this.sessions.set(name, session);
    return session;
  }
  allWindows(): FakeWindow[] {
    return [...this.windows];
  }
  setApplicationMenu(menu: MenuEntry[]): void {
    this.applicationMenu = menu;
  }
  popupMenu(menu: MenuEntry[], page: DesktopPage): void {
    this.popup = { menu, page };
  }
  async messageBox(options: MessageBoxOptions): Promise<number> {
    this.messageBoxes.push(options);
    return this.choose(options);
  }
  errorBox(title: string, detail: string): void {
    this.errorBoxes.push({ title, detail });
  }
  async openDialog(options: OpenDialogOptions): Promise<string[] | undefined> {
    this.dialogs.push(options);
    return this.chosenPaths;
  }
  async openExternal(url: string): Promise<void> {
    this.opened.push(url);
  }
  async openFolder(path: string): Promise<boolean> {
    this.opened.push(path);
    return true;
  }
}
