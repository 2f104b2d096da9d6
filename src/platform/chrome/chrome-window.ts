import type {
  DesktopView,
  DesktopWindow,
  MenuEntry,
  Off,
  Rect,
  Size,
  WindowEvent,
  WindowOptions,
} from '../desktop.ts';
import { Listeners } from '../listeners.ts';
import { offScreen } from './browser-process.ts';
import type { ChromePage, PageHolder } from './chrome-page.ts';
import type { Session } from './connection.ts';
import { createFolder, listFolders } from './folders.ts';
import { FrameLink } from './frame-link.ts';
import type { DrawnBox } from './injected/message-box.ts';
import type { WindowState } from './injected/stage.ts';
import type { PageMessage } from './injected/transport.ts';
import { MenuModel, type RoleActions } from './menu-model.ts';
import { allowedSize, type SizeRules } from './window-rules.ts';

/** A browser window with an empty page, ready to become one of the application's. */
export interface EmptyWindow {
  session: Session;
  targetId: string;
  windowId: number;
}

/** What windows need of the desktop that they belong to. */
export interface WindowHome {
  inbox: string;
  open(window: ChromeWindow): Promise<EmptyWindow>;
  closed(window: ChromeWindow): void;
  /** Makes the frame known, so that its page's messages, requests and documents find their way. */
  knowFrame(frameId: string, page: ChromePage | undefined): void;
  heard(what: string, args: any[]): void;
  allowedFeatures(page: ChromePage): string;
  menuBar(): MenuModel;
  showDevTools(window: EmptyWindow, isWanted: boolean): Promise<void>;
  quit(): void;
  about(): void;
}

const menuBarHeight = 28;
const zoomSteps = [0.5, 0.67, 0.8, 0.9, 1, 1.1, 1.25, 1.5, 1.75, 2];

export class ChromeWindow implements DesktopWindow, PageHolder {
  readonly id: number;
  readonly page: ChromePage;
  readonly link: FrameLink;
  readonly options: WindowOptions;
  private readonly home: WindowHome;
  private readonly events = new Map<WindowEvent, Listeners<[]>>();
  private readonly closeRequests = new Listeners<[{ preventDefault(): void }]>();
  private readonly views = new Set<ChromeView>();
  private readonly boxes = new Map<number, (button: number) => void>();
  private readonly rules: SizeRules & { isMaximizable: boolean; isFullScreenable: boolean };
  private readonly state = {
    isReady: false,
    isPlaced: false,
    isDestroyed: false,
    isVisible: false,
    isFocused: false,
    zoom: 1,
  };
  private readonly opened: Promise<EmptyWindow>;
  private window: EmptyWindow | undefined;
  private bounds: Rect;
  private content: Size | undefined;
  private text: string;
  private popup: MenuModel | undefined;
  private dragStart: Rect | undefined;
  private refocused: Promise<unknown> | undefined;
  private folderChoice: ((path: string | undefined) => void) | undefined;
  private popupAt = { x: 0, y: 0 };
  private moves = 0;
  private lastBox = 0;

  constructor(id: number, page: ChromePage, options: WindowOptions, bounds: Rect, home: WindowHome) {
    this.id = id;
    this.page = page;
    this.options = options;
    this.home = home;
    this.bounds = bounds;
    this.text = options.title;
    this.state.isVisible = options.show !== false;
    this.rules = {
      minWidth: options.minWidth ?? 0,
      minHeight: options.minHeight ?? 0,
      isResizable: options.resizable !== false,
      aspectRatio: 0,
      isMaximizable: true,
      isFullScreenable: true,
    };
    this.link = new FrameLink(home.inbox, { said: message => this.said(message) });
    this.opened = home.open(this).then(window => {
      this.window = window;
      return window;
    });
    this.opened.catch(
      (error: Error) => this.state.isDestroyed || console.error(`No window came: ${error.message}`),
    );
  }

  get session(): Session {
    return this.window!.session;
  }
  get title(): string {
    return this.text;
  }
  set title(title: string) {
    if (title === this.text) return;
    this.text = title;
    this.link.instruct('title', title);
    this.raise('title');
  }
  get isReady(): boolean {
    return this.state.isReady;
  }

  show(): void {
    if (this.state.isDestroyed) return;
    const wasVisible = this.state.isVisible;
    this.state.isVisible = true;
    this.focus();
    if (!wasVisible) this.raise('show');
  }
  focus(): void {
    this.withWindow(async ({ session, targetId, windowId }) => {
      if (!this.state.isVisible) return;
      const { bounds } = await session.send('Browser.getWindowBounds', { windowId });
      if (bounds.windowState === 'minimized') {
        await session.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'normal' } });
      }
      if (bounds.left === offScreen) await this.move();
      await session.send('Target.activateTarget', { targetId });
    });
  }
  close(): void {
    if (this.mayClose()) this.destroy();
  }
  destroy(): void {
    if (this.state.isDestroyed) return;
    this.withWindow(async ({ session, targetId }) => {
      this.link.instruct('let-go');
      await session.send('Target.closeTarget', { targetId });
    });
    this.ended();
  }
  onCloseRequest(listener: (event: { preventDefault(): void }) => void): Off {
    return this.closeRequests.add(listener);
  }
  isDestroyed(): boolean {
    return this.state.isDestroyed;
  }
  isVisible(): boolean {
    return this.state.isVisible;
  }
  isFocused(): boolean {
    return this.state.isFocused;
  }
  outerSize(): Size {
    return { width: this.bounds.width, height: this.bounds.height };
  }
  contentSize(): Size {
    if (this.content) return { ...this.content };
    const bar = this.home.menuBar().entries.length && !this.options.hideMenuBar ? menuBarHeight : 0;
    return { width: this.bounds.width, height: this.bounds.height - bar };
  }
  getBounds(): Rect {
    return { ...this.bounds };
  }
  setBounds(bounds: Partial<Rect>): void {
    this.bounds = { ...this.bounds, ...bounds };
    this.withWindow(() => this.move());
  }
  setAlwaysOnTop(value: boolean): void {
    this.options.alwaysOnTop = value;
  }
  setParent(): void {}
  setAspectRatio(ratio: number): void {
    this.rules.aspectRatio = ratio;
  }
  setFullScreenable(value: boolean): void {
    this.rules.isFullScreenable = value;
  }
  setMaximizable(value: boolean): void {
    this.rules.isMaximizable = value;
  }
  addView(view: DesktopView): void {
    const added = view as ChromeView;
    if (this.views.has(added)) return;
    added.window?.removeView(added);
    added.window = this;
    this.views.add(added);
    if (this.state.isReady) this.addFrame(added.page);
  }
  removeView(view: DesktopView): void {
    const removed = view as ChromeView;
    if (!this.views.delete(removed)) return;
    removed.window = undefined;
    this.removeFrame(removed.page);
  }
  on(event: WindowEvent, listener: () => void): Off {
    const listeners = this.events.get(event) ?? new Listeners();
    this.events.set(event, listeners);
    return listeners.add(listener);
  }

  focusFrame(id: number): void {
    this.link.instruct('focus-frame', id);
    this.focus();
  }
  placeFrame(id: number, bounds: Rect): void {
    this.link.instruct('place-frame', id, bounds);
  }

  showDevTools(isWanted: boolean): void {
    this.withWindow(window => this.home.showDevTools(window, isWanted));
  }

  drawMenuBar(): void {
    const { entries, keys } = this.home.menuBar();
    this.link.instruct('menu-bar', entries, !this.options.hideMenuBar);
    for (const link of [this.link, ...this.pages().map(page => page.link)]) {
      link.instruct('menu-keys', [...keys.keys()]);
    }
  }
  /** Where the page last asked for one. */
  popupMenu(menu: MenuEntry[], page: ChromePage): void {
    this.popup = new MenuModel(menu);
    const { x, y } = this.popupAt;
    if (this.popup.entries.length) this.link.instruct('popup-menu', this.popup.entries, page.id, x, y);
  }
  messageBox(box: Omit<DrawnBox, 'id'>): Promise<number> {
    const id = ++this.lastBox;
    return new Promise(resolve => {
      this.boxes.set(id, resolve);
      this.on('closed', () => resolve(box.cancelId));
      this.withWindow(() => this.link.instruct('message-box', { ...box, id }));
    });
  }

  chooseFolder(title = 'Choose a folder', choose = 'Choose', mayCreate = false): Promise<string | undefined> {
    this.folderChoice?.(undefined);
    return new Promise(resolve => {
      this.folderChoice = resolve;
      this.on('closed', () => resolve(undefined));
      this.withWindow(() =>
        this.link.instruct('folder-dialog', { title, choose, mayCreate, start: listFolders() }),
      );
    });
  }

  /** The window's own page is there, at first or again after its process had died: everything is put into it. */
  private async ready(): Promise<void> {
    this.state.isReady = true;
    // Without any gesture the browser would close the window unasked.
    await this.link.run('0', true);
    this.link.instruct('title', this.text);
    if (this.options.background) this.link.instruct('background', this.options.background);
    if (this.options.icon) this.link.instruct('icon', `/.desktop/icon/${this.id}`);
    this.link.instruct('zoom', this.state.zoom);
    this.drawMenuBar();
    await this.move();
    for (const page of this.pages()) this.addFrame(page);
    if (this.state.isVisible) this.focus();
  }

  /** The user asks through the window's own button, or the application through `close`. */
  mayClose(): boolean {
    let isPrevented = false;
    this.closeRequests.emit({
      preventDefault() {
        isPrevented = true;
      },
    });
    return !isPrevented;
  }

  /** The browser's window is gone, whoever closed it. */
  ended(): void {
    if (this.state.isDestroyed) return;
    Object.assign(this.state, { isDestroyed: true, isVisible: false, isFocused: false, isReady: false });
    for (const page of this.pages()) this.forget(page);
    this.raise('closed');
    this.home.closed(this);
  }

  /** The process of the window's own page died, and with it every frame's place. */
  crashed(): void {
    this.state.isReady = false;
    for (const page of this.pages()) this.forget(page);
    this.page.crashed('crashed');
  }

  pages(): ChromePage[] {
    return [this.page, ...[...this.views].map(view => view.page)];
  }

  /** A word from the application's page or a view; the desktop hears what concerns more than this window. */
  heard(page: ChromePage, what: string, args: any[]): void {
    if (what === 'ready') page.link.instruct('menu-keys', [...this.home.menuBar().keys.keys()]);
    else if (what === 'title') this.title = args[0];
    else if (what === 'close') this.close();
    else if (what === 'drag-start') this.dragStart = this.getBounds();
    else if (what === 'drag' && this.dragStart && !this.moves) {
      this.setBounds({ x: this.dragStart.x + args[0], y: this.dragStart.y + args[1] });
    } else if (what === 'context-menu') {
      this.popupAt = args[0];
      page.contextMenu.emit(args[0]);
    } else this.hearKeys(what, args);
  }

  private said(message: PageMessage): void {
    if (!('tell' in message)) return;
    const { tell: what, args } = message;
    if (what === 'ready') this.withWindow(() => this.ready());
    else if (what === 'state') this.changed(args[0] as WindowState);
    else if (what === 'frame-focus') this.refocus(args[0] as number);
    else if (what === 'menu-choice') {
      const menu = args[1] ? this.home.menuBar() : this.popup;
      menu?.choose(args[0] as number, this.actions);
    } else if (what === 'box-answer') {
      this.boxes.get(args[0] as number)?.(args[1] as number);
      this.boxes.delete(args[0] as number);
    } else if (what === 'folder-list') {
      this.link.instruct('folder-listing', listFolders(args[0] as string, args[1] as string));
    } else if (what === 'folder-create')
      this.link.instruct('folder-listing', createFolder(args[0] as string));
    else if (what === 'folder-choice') this.folderChoice?.((args[0] as string | null) ?? undefined);
    else this.hearKeys(what, args);
  }

  /** A frame got the focus, maybe back from a menu: its page knows where it was. */
  private refocus(id: number): void {
    const page = this.pages().find(shown => shown.id === id);
    page?.link.instruct('refocus');
    this.refocused = page?.run('0').catch(() => {});
  }

  private hearKeys(what: string, args: any[]): void {
    const menuBar = this.home.menuBar();
    const chosen = what === 'menu-key' ? menuBar.keys.get(args[0]) : undefined;
    if (chosen !== undefined) menuBar.choose(chosen, this.actions);
    else if (what === 'menu-bar') this.link.instruct('open-menu-bar');
    else this.home.heard(what, args);
  }

  private changed({ bounds, content, isFocused, isMinimized }: WindowState): void {
    const before = { ...this.bounds, content: this.contentSize(), isFocused: this.state.isFocused };
    this.content = content;
    if (this.state.isPlaced && !this.moves && !isMinimized && bounds.x !== offScreen) {
      const size = allowedSize(bounds, before, this.rules);
      this.bounds = { ...bounds, ...size };
      if (size.width !== bounds.width || size.height !== bounds.height) this.withWindow(() => this.move());
    }
    this.state.isFocused = isFocused && this.state.isVisible;
    const isResized =
      before.width !== this.bounds.width ||
      before.height !== this.bounds.height ||
      before.content.width !== content.width ||
      before.content.height !== content.height;
    if (isResized) this.raise('resize');
    if (before.isFocused !== this.state.isFocused) this.raise(this.state.isFocused ? 'focus' : 'blur');
  }

  /** Puts the browser's window where it belongs; a hidden one lies off the screen. */
  private async move(): Promise<void> {
    const { session, windowId } = this.window!;
    const { x, y, width, height } = this.bounds;
    this.moves++;
    try {
      const left = this.state.isVisible ? x : offScreen;
      await session.send('Browser.setWindowBounds', { windowId, bounds: { left, top: y, width, height } });
      this.state.isPlaced = this.state.isVisible;
    } finally {
      this.moves--;
    }
  }

  private async addFrame(page: ChromePage): Promise<void> {
    try {
      const role = JSON.stringify(page.role);
      this.link.instruct('add-frame', page.id, role, this.home.allowedFeatures(page));
      const { session, objectId } = await this.link.handle(`document.getElementById('page-${page.id}')`);
      const { node } = await session.send('DOM.describeNode', { objectId });
      this.home.knowFrame(node.frameId!, page);
      page.showIn(this, node.frameId!);
      for (const view of this.views) if (view.page === page) view.setBounds(view.bounds);
    } catch (error) {
      if (!this.state.isDestroyed)
        console.error(`A page found no place in its window: ${(error as Error).message}`);
    }
  }

  private removeFrame(page: ChromePage): void {
    this.link.instruct('remove-frame', page.id);
    this.forget(page);
  }

  private forget(page: ChromePage): void {
    if (page.frameId) this.home.knowFrame(page.frameId, undefined);
    page.hide();
  }

  /** Does something once the browser's window is there; without a window there is nothing left to do. */
  private withWindow(act: (window: EmptyWindow) => void | Promise<void>): void {
    this.opened.then(act).catch((error: Error) => {
      if (!this.state.isDestroyed && !this.window?.session.isClosed)
        console.error(`Window ${this.id}: ${error.message}`);
    });
  }

  private raise(event: WindowEvent): void {
    this.events.get(event)?.emit();
  }

  private readonly actions: RoleActions = {
    edit: command =>
      this.withWindow(async ({ session }) => {
        const key = { key: 'Unidentified', commands: [command] };
        await this.refocused;
        await session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...key });
        await session.send('Input.dispatchKeyEvent', { type: 'keyUp', ...key });
      }),
    zoom: change => {
      const at = zoomSteps.indexOf(this.state.zoom) + change;
      this.state.zoom = change ? zoomSteps[Math.max(0, Math.min(at, zoomSteps.length - 1))]! : 1;
      this.link.instruct('zoom', this.state.zoom);
    },
    reload: () => {
      for (const page of this.pages()) page.reload();
    },
    toggleDevTools: () => this.showDevTools(true),
    toggleFullScreen: () => this.toggleState('fullscreen'),
    minimize: () => this.toggleState('minimized'),
    close: () => this.close(),
    quit: () => this.home.quit(),
    about: () => this.home.about(),
  };

  private toggleState(wanted: 'fullscreen' | 'minimized'): void {
    if (wanted === 'fullscreen' && !this.rules.isFullScreenable) return;
    this.withWindow(async ({ session, windowId }) => {
      const { bounds } = await session.send('Browser.getWindowBounds', { windowId });
      const windowState = bounds.windowState === wanted ? 'normal' : wanted;
      await session.send('Browser.setWindowBounds', { windowId, bounds: { windowState } });
    });
  }
}

export class ChromeView implements DesktopView {
  readonly page: ChromePage;
  window: ChromeWindow | undefined;
  bounds: Rect = { x: 0, y: 0, width: 0, height: 0 };

  constructor(page: ChromePage) {
    this.page = page;
  }
  setBounds(bounds: Rect): void {
    this.bounds = bounds;
    this.window?.placeFrame(this.page.id, bounds);
  }
  destroy(): void {
    this.window?.removeView(this);
  }
}
