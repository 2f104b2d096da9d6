import type { BridgeTransport } from './bridge-transport.ts';
import { Channels } from './channels.ts';
import type {
  ContextMenuRequest,
  DesktopApp,
  DesktopPage,
  DesktopSession,
  DesktopView,
  DesktopWindow,
  Display,
  Download,
  LoadFailure,
  LoginRequest,
  MenuEntry,
  MessageBoxOptions,
  Off,
  OpenDialogOptions,
  Rect,
  SessionResponse,
  Size,
  WindowEvent,
  WindowOptions,
} from './desktop.ts';
import { Listeners } from './listeners.ts';

/** A page without a browser: it records what is asked of it, and a test plays the page's and the user's part. */
export class FakePage implements DesktopPage {
  readonly id: number;
  readonly session: FakeSession;
  readonly sent: [channel: string, ...args: unknown[]][] = [];
  readonly scripts: string[] = [];
  readonly calls: string[] = [];
  /** Answers `run`; a throw is a script that fails. */
  answer: (script: string) => unknown = () => undefined;
  /** The next loads end with this. */
  failure: LoadFailure | undefined;
  /** The page's end of the bridge. */
  readonly bridge: BridgeTransport;
  readonly newWindow = new Listeners<[string]>();
  readonly contextMenu = new Listeners<[ContextMenuRequest]>();
  private readonly events = new Map<string, Listeners<any[]>>();
  private readonly heard = new Map<string, Listeners<any[]>>();
  private address = '';

  constructor(id: number, session: FakeSession, channels: Channels, processArgs: string[] = []) {
    this.id = id;
    this.session = session;
    const wire = (args: unknown[]) => JSON.parse(JSON.stringify(args)) as unknown[];
    this.bridge = {
      processArgs,
      send: (channel, ...args) => void channels.receive(this, channel, wire(args)),
      sendSync: (channel, ...args) => channels.receive(this, channel, wire(args)),
      invoke: (channel, ...args) => channels.request(this, channel, wire(args)),
      on: (channel, listener) => listenersOf(this.heard, channel).add(listener),
    };
  }

  isLocal(): boolean {
    return !/^\w+:/.test(this.address);
  }
  async load(url: string, query?: Record<string, string>): Promise<void> {
    this.address = query ? `${url}?${new URLSearchParams(query)}` : url;
    await null;
    if (this.failure) {
      this.raise('load-failed', this.failure);
      throw new Error(this.failure.description);
    }
    this.raise('dom-ready');
    this.raise('loaded');
  }
  url(): string {
    return this.address;
  }
  async run(script: string): Promise<unknown> {
    this.scripts.push(script);
    return this.answer(script);
  }
  reload(): void {
    this.calls.push('reload');
  }
  back(): void {
    this.calls.push('back');
  }
  forward(): void {
    this.calls.push('forward');
  }
  focus(): void {
    this.calls.push('focus');
  }
  openDevTools(): void {
    this.calls.push('openDevTools');
  }
  closeDevTools(): void {
    this.calls.push('closeDevTools');
  }
  inspect(x: number, y: number): void {
    this.calls.push(`inspect ${x} ${y}`);
  }
  send(channel: string, ...args: unknown[]): void {
    this.sent.push([channel, ...args]);
    this.heard.get(channel)?.emit(...args);
  }
  onNewWindow(listener: (url: string) => void): Off {
    return this.newWindow.add(listener);
  }
  onContextMenu(listener: (request: ContextMenuRequest) => void): Off {
    return this.contextMenu.add(listener);
  }
  on(event: string, listener: (detail: any) => void): Off {
    return listenersOf(this.events, event).add(listener);
  }
  /** For example `raise('renderer-gone', { reason: 'crashed' })`. */
  raise(event: 'loaded' | 'dom-ready' | 'load-failed' | 'renderer-gone', detail?: unknown): void {
    this.events.get(event)?.emit(detail);
  }
}

function listenersOf(map: Map<string, Listeners<any[]>>, name: string): Listeners<any[]> {
  const listeners = map.get(name) ?? new Listeners();
  map.set(name, listeners);
  return listeners;
}

export class FakeSession implements DesktopSession {
  readonly calls: string[] = [];
  readonly downloads = new Listeners<[Download]>();
  readonly requests: { url: string; init: Parameters<DesktopSession['fetch']>[1] }[] = [];
  readonly headerRules = new Map<
    string,
    (headers: Record<string, string>) => Promise<Record<string, string>>
  >();
  isPermitted: (requestingUrl: string, permission: string) => boolean = () => false;
  respond: (url: string) => Partial<SessionResponse> = () => ({});

  async setProxy({ proxyRules }: { proxyRules: string }): Promise<void> {
    this.calls.push(`setProxy ${proxyRules}`);
  }
  async clearCache(): Promise<void> {
    this.calls.push('clearCache');
  }
  async clearStorage(): Promise<void> {
    this.calls.push('clearStorage');
  }
  setPermissionRule(rule: (requestingUrl: string, permission: string) => boolean): void {
    this.isPermitted = rule;
  }
  onDownload(listener: (download: Download) => void): Off {
    return this.downloads.add(listener);
  }
  onBeforeSendHeaders(
    pattern: string,
    change: (headers: Record<string, string>) => Promise<Record<string, string>>,
  ): void {
    this.headerRules.set(pattern, change);
  }
  async fetch(url: string, init: Parameters<DesktopSession['fetch']>[1]): Promise<SessionResponse> {
    this.requests.push({ url, init });
    return { status: 200, statusText: 'OK', headers: {}, body: new Uint8Array(), ...this.respond(url) };
  }
}

export class FakeView implements DesktopView {
  readonly page: FakePage;
  bounds: Rect = { x: 0, y: 0, width: 0, height: 0 };
  isDestroyed = false;

  constructor(page: FakePage) {
    this.page = page;
  }
  setBounds(bounds: Rect): void {
    this.bounds = bounds;
  }
  destroy(): void {
    this.isDestroyed = true;
  }
}

export class FakeWindow implements DesktopWindow {
  readonly id: number;
  readonly page: FakePage;
  readonly options: WindowOptions;
  readonly views: FakeView[] = [];
  /** What was set last through the setters that have no getter. */
  readonly settings: Record<string, unknown> = {};
  private readonly events = new Map<string, Listeners<any[]>>();
  private readonly closeRequests = new Listeners<[{ preventDefault(): void }]>();
  private readonly release: (window: FakeWindow) => void;
  private bounds: Rect;
  private text: string;
  private state = { destroyed: false, visible: true, focused: false };

  constructor(id: number, page: FakePage, options: WindowOptions, release: (window: FakeWindow) => void) {
    this.id = id;
    this.page = page;
    this.options = options;
    this.release = release;
    this.text = options.title;
    this.bounds = { x: options.x ?? 0, y: options.y ?? 0, width: options.width, height: options.height };
    this.state.visible = options.show !== false;
  }

  get title(): string {
    return this.text;
  }
  set title(title: string) {
    this.text = title;
    this.raise('title');
  }
  show(): void {
    this.state.visible = true;
    this.raise('show');
  }
  focus(): void {
    this.state.focused = true;
    this.raise('focus');
  }
  close(): void {
    let prevented = false;
    this.closeRequests.emit({
      preventDefault: () => {
        prevented = true;
      },
    });
    if (!prevented) this.destroy();
  }
  destroy(): void {
    if (this.state.destroyed) return;
    this.state = { destroyed: true, visible: false, focused: false };
    this.release(this);
    this.raise('closed');
  }
  onCloseRequest(listener: (event: { preventDefault(): void }) => void): Off {
    return this.closeRequests.add(listener);
  }
  isDestroyed(): boolean {
    return this.state.destroyed;
  }
  isVisible(): boolean {
    return this.state.visible;
  }
  isFocused(): boolean {
    return this.state.focused;
  }
  outerSize(): Size {
    return { width: this.bounds.width, height: this.bounds.height };
  }
  contentSize(): Size {
    return this.outerSize();
  }
  getBounds(): Rect {
    return { ...this.bounds };
  }
  setBounds(bounds: Partial<Rect>): void {
    this.bounds = { ...this.bounds, ...bounds };
    if (bounds.width !== undefined || bounds.height !== undefined) this.raise('resize');
  }
  setAlwaysOnTop(value: boolean): void {
    this.settings.alwaysOnTop = value;
  }
  setParent(parent: DesktopWindow | null): void {
    this.settings.parent = parent;
  }
  setAspectRatio(ratio: number): void {
    this.settings.aspectRatio = ratio;
  }
  setFullScreenable(value: boolean): void {
    this.settings.fullScreenable = value;
  }
  setMaximizable(value: boolean): void {
    this.settings.maximizable = value;
  }
  addView(view: DesktopView): void {
    this.removeView(view);
    this.views.push(view as FakeView);
  }
  removeView(view: DesktopView): void {
    const at = this.views.indexOf(view as FakeView);
    if (at >= 0) this.views.splice(at, 1);
  }
  on(event: WindowEvent, listener: () => void): Off {
    return listenersOf(this.events, event).add(listener);
  }
  raise(event: WindowEvent): void {
    this.events.get(event)?.emit();
  }
}

const display: Display = {
  bounds: { x: 0, y: 0, width: 1600, height: 1000 },
  workArea: { x: 0, y: 0, width: 1600, height: 960 },
};

/** The desktop without windows on a screen, for tests of what stands above it. */
export class FakeDesktop implements DesktopApp {
  name = 'vorn';
  version = '1.0.0';
  isPackaged = false;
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
  relaunch(): void {
    this.ends.push('relaunch');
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
    const page = new FakePage(++this.lastId, this.session(), this.channels, options.processArgs);
    const window = new FakeWindow(this.lastId, page, options, closed => {
      this.windows.splice(this.windows.indexOf(closed), 1);
    });
    this.windows.push(window);
    return window;
  }
  createView({ session = this.session() }: { bridge: 'webApp'; session?: DesktopSession }): FakeView {
    const view = new FakeView(new FakePage(++this.lastId, session as FakeSession, this.channels));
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
  async openFolder(path: string): Promise<void> {
    this.opened.push(path);
  }
}
