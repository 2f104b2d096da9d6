import type { ChannelArguments } from '../bridge-transport.ts';
import type {
  CloseRequest,
  DesktopView,
  DesktopWindow,
  Display,
  MenuEntry,
  Off,
  Rect,
  Size,
  WindowEvent,
  WindowOptions,
} from '../desktop.ts';
import { Listeners } from '../listeners.ts';
import type { ChromePage, PageHolder } from './chrome-page.ts';
import type { ChromeView } from './chrome-view.ts';
import type { Session } from './connection.ts';
import type { EarlyKeys } from './early-keys.ts';
import { FrameLink } from './frame-link.ts';
import type { WindowState } from './injected/stage.ts';
import type { PageMessage } from './injected/transport.ts';
import { MenuModel, type RoleActions } from './menu-model.ts';
import { keepAbove } from './system.ts';
import { windowCommands } from './window-commands.ts';
import { WindowDialogs } from './window-dialogs.ts';
import { WindowFrames } from './window-frames.ts';
import { WindowPlace } from './window-place.ts';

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
  focused(window: ChromeWindow): void;
  closed(window: ChromeWindow, hadFocus: boolean): void;
  /** Makes the frame known, so that its page's messages, requests and documents find their way. */
  knowFrame(frameId: string, page: ChromePage | undefined): void;
  heard(what: string, args: ChannelArguments): void;
  allowedFeatures(page: ChromePage): string;
  menuBar(): MenuModel;
  earlyKeys: EarlyKeys;
  displays(): Display[];
  language(): string;
  /** Of what all windows show. */
  zoomFactor(): number;
  zoom(change: number): void;
  showDevTools(window: EmptyWindow, isWanted: boolean): Promise<void>;
  quit(): void;
  about(): void;
}

const menuBarHeight = 28;

export class ChromeWindow implements DesktopWindow, PageHolder {
  readonly id: number;
  readonly page: ChromePage;
  readonly link: FrameLink;
  readonly options: WindowOptions;
  readonly dialogs = new WindowDialogs(this);
  /** When it was last given the keyboard; its place among the windows. */
  lastFocus = 0;
  /** Settles when the page that the focus came back to has it where it was. */
  refocused: Promise<unknown> | undefined;
  private readonly home: WindowHome;
  private readonly events = new Map<WindowEvent, Listeners<[]>>();
  private readonly closeRequests = new Listeners<[CloseRequest]>();
  private readonly frames: WindowFrames;
  private readonly place: WindowPlace;
  private readonly state = { isReady: false, isDestroyed: false, isFocused: false, isMinimized: false };
  private readonly opened: Promise<EmptyWindow>;
  private readonly commands: RoleActions;
  private readonly waiting: (() => void)[] = [];
  private window: EmptyWindow | undefined;
  private text: string;
  private popup: MenuModel | undefined;
  private dragStart: Rect | undefined;
  private leaveParent: Off | undefined;
  private popupAt = { x: 0, y: 0 };

  constructor(id: number, page: ChromePage, options: WindowOptions, bounds: Rect, home: WindowHome) {
    this.id = id;
    this.page = page;
    this.options = options;
    this.home = home;
    this.place = new WindowPlace(options, bounds, home.displays);
    this.frames = new WindowFrames(this, home);
    this.text = options.title;
    this.commands = windowCommands(this, home);
    this.link = new FrameLink(home.inbox, 'window', { said: message => this.said(message) });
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
    this.page.link.instruct('title', title);
    this.raise('title');
  }

  show(): void {
    if (this.state.isDestroyed) return;
    const wasVisible = this.place.isVisible;
    this.place.isVisible = true;
    this.focus();
    if (wasVisible) return;
    if (this.options.alwaysOnTop) this.setAlwaysOnTop(true);
    this.raise('show');
  }
  focus(): void {
    if (this.place.isVisible) this.lastFocus = performance.now();
    this.whenOpen(async window => {
      if (!this.place.isVisible) return;
      await this.place.reveal(window);
      await window.session.send('Target.activateTarget', { targetId: window.targetId });
    });
  }
  close(isQuitting = false): void {
    if (this.mayClose(isQuitting)) this.destroy();
  }
  destroy(): void {
    if (this.state.isDestroyed) return;
    this.whenOpen(async ({ session, targetId }) => {
      this.link.instruct('let-go');
      await session.send('Target.closeTarget', { targetId });
    });
    this.ended();
  }
  onCloseRequest(listener: (event: CloseRequest) => void): Off {
    return this.closeRequests.add(listener);
  }
  isDestroyed(): boolean {
    return this.state.isDestroyed;
  }
  isVisible(): boolean {
    return this.place.isVisible;
  }
  isFocused(): boolean {
    return this.state.isFocused;
  }
  isMinimized(): boolean {
    return this.state.isMinimized;
  }
  outerSize(): Size {
    const { width, height } = this.place.bounds;
    return { width, height };
  }
  contentSize(): Size {
    if (this.place.content) return { ...this.place.content };
    const { width, height } = this.place.bounds;
    const hasBar = this.home.menuBar().entries.length > 0 && !this.options.hideMenuBar;
    return { width, height: height - (hasBar ? menuBarHeight : 0) };
  }
  getBounds(): Rect {
    return this.place.bounds;
  }
  setBounds(bounds: Partial<Rect>): void {
    this.place.want(bounds);
    this.whenOpen(window => this.place.apply(window));
  }
  setAlwaysOnTop(value: boolean): void {
    this.options.alwaysOnTop = value;
    if (this.place.isVisible) this.whenOpen(() => keepAbove(this.text, value));
  }
  /** A window closes with its parent; that it also stays above it is the window manager's to decide. */
  setParent(parent: DesktopWindow | null): void {
    this.leaveParent?.();
    this.leaveParent = parent?.on('closed', () => this.destroy());
  }
  waitFor(question: DesktopWindow): void {
    this.dialogs.waitFor(question);
  }
  setAspectRatio(ratio: number): void {
    this.place.rules.aspectRatio = ratio;
  }
  setFullScreenable(value: boolean): void {
    this.place.isFullScreenable = value;
  }
  setMaximizable(value: boolean): void {
    this.place.isMaximizable = value;
  }
  addView(view: DesktopView): void {
    this.frames.add(view as ChromeView);
  }
  removeView(view: DesktopView): void {
    this.frames.remove(view as ChromeView);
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

  /** To the desktop's script in all of its documents. */
  tellPages(what: string): void {
    for (const { link } of [this, ...this.pages()]) link.instruct(what);
  }

  showDevTools(isWanted: boolean): void {
    this.whenOpen(window => this.home.showDevTools(window, isWanted));
  }

  zoomed(): void {
    this.link.instruct('zoom', this.home.zoomFactor());
  }
  drawMenuBar(): void {
    const { entries, keys } = this.home.menuBar();
    this.link.instruct('language', this.home.language());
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
  /** The window's own page is there, at first or again after its process had died: everything is put into it. */
  private async ready(): Promise<void> {
    this.state.isReady = true;
    // Without any gesture the browser would close the window unasked.
    const touched = this.link.run('0', true);
    this.link.instruct('title', this.text);
    if (this.options.background) this.link.instruct('background', this.options.background);
    if (this.options.icon) this.link.instruct('icon', `/.desktop/icon/${this.id}`);
    this.zoomed();
    this.drawMenuBar();
    // The frames load while the window comes to its place.
    this.frames.showAll();
    await Promise.all([touched, this.place.apply(this.window!)]);
    for (const act of this.waiting.splice(0)) act();
    if (!this.place.isVisible) return;
    this.focus();
    if (this.options.alwaysOnTop) this.setAlwaysOnTop(true);
  }

  /** The user asks through the window's own button, or the application through `close`. */
  mayClose(isQuitting = false): boolean {
    let isPrevented = false;
    this.closeRequests.emit({
      isQuitting,
      preventDefault() {
        isPrevented = true;
      },
    });
    return !isPrevented;
  }

  /** The browser's window is gone, whoever closed it. */
  ended(): void {
    if (this.state.isDestroyed) return;
    const { isFocused } = this.state;
    Object.assign(this.state, { isDestroyed: true, isFocused: false, isReady: false });
    this.place.isVisible = false;
    this.frames.forgetAll();
    this.raise('closed');
    this.home.closed(this, isFocused && !this.options.isNotice);
  }

  /** The process of the window's own page died, and with it every frame's place. */
  crashed(): void {
    this.state.isReady = false;
    this.frames.forgetAll();
    this.page.crashed('crashed');
  }

  pages(): ChromePage[] {
    return this.frames.pages();
  }

  /** A word from the application's page or a view; the desktop hears what concerns more than this window. */
  heard(page: ChromePage, what: string, args: ChannelArguments): void {
    if (what === 'ready') {
      page.link.instruct('menu-keys', [...this.home.menuBar().keys.keys()]);
      if (page === this.page) page.link.instruct('title', this.text);
      this.home.earlyKeys.pageCame(page.link);
    } else if (what === 'context-menu') {
      this.popupAt = args[0];
      page.contextMenu.emit(args[0]);
    } else if (this.home.earlyKeys.heard(page.link, what, args)) return;
    else if (page !== this.page || !this.hearOwnPage(what, args)) this.hearKeys(what, args);
  }

  /** What only the page that the window was opened for may do to it; false when it speaks of something else. */
  private hearOwnPage(what: string, args: ChannelArguments): boolean {
    if (what === 'title') this.title = args[0];
    else if (what === 'close') this.close();
    else if (what === 'drag-start') this.dragStart = this.getBounds();
    else if (what === 'drag' && this.dragStart && !this.place.isMoving) {
      this.setBounds({ x: this.dragStart.x + args[0], y: this.dragStart.y + args[1] });
    } else return false;
    return true;
  }

  private said(message: PageMessage): void {
    if (!('tell' in message)) return;
    const { tell: what, args } = message;
    if (what === 'ready') this.whenOpen(() => this.ready());
    else if (what === 'state') this.whenOpen(() => this.changed(args[0] as WindowState));
    else if (what === 'frame-focus') this.refocus(args[0] as number);
    else if (what === 'menu-choice') {
      const menu = args[1] ? this.home.menuBar() : this.popup;
      menu?.choose(args[0] as number, this.commands);
    } else if (!this.dialogs.heard(what, args) && !this.home.earlyKeys.heard(this.link, what, args))
      this.hearKeys(what, args);
  }

  /** A frame got the focus, maybe back from a menu: its page knows where it was. */
  private refocus(id: number): void {
    const page = this.pages().find(shown => shown.id === id);
    page?.link.instruct('refocus');
    this.refocused = page?.run('0').catch(() => {});
  }

  private hearKeys(what: string, args: ChannelArguments): void {
    const menuBar = this.home.menuBar();
    const chosen = what === 'menu-key' ? menuBar.keys.get(args[0]) : undefined;
    if (chosen !== undefined) menuBar.choose(chosen, this.commands);
    else if (what === 'menu-bar') this.link.instruct('open-menu-bar');
    else this.home.heard(what, args);
  }

  private changed(state: WindowState): void {
    const wasFocused = this.state.isFocused;
    this.state.isFocused = state.isFocused && this.place.isVisible;
    this.state.isMinimized = state.isMinimized;
    if (this.state.isFocused) {
      if (!wasFocused) this.lastFocus = performance.now();
      this.dialogs.leadToQuestion();
    }
    if (this.place.changed(state, this.window!)) {
      this.raise('resize');
      this.whenOpen(window => this.place.keepFromFilling(window));
    }
    if (!wasFocused && this.state.isFocused) this.home.focused(this);
    if (wasFocused !== this.state.isFocused) this.raise(wasFocused ? 'blur' : 'focus');
  }

  /** Does something in the window's own page, now or as soon as it is there. */
  whenReady(act: () => void): void {
    if (this.state.isReady) act();
    else this.waiting.push(act);
  }

  /** Does something once the browser's window is there; without a window there is nothing left to do. */
  whenOpen(act: (window: EmptyWindow) => void | Promise<void>): void {
    this.opened.then(act).catch((error: Error) => {
      if (!this.state.isDestroyed && !this.window?.session.isClosed)
        console.error(`Window ${this.id}: ${error.message}`);
    });
  }

  private raise(event: WindowEvent): void {
    this.events.get(event)?.emit();
  }
}
