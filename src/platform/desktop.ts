import type { ChannelArguments } from './bridge-transport.ts';
import type { Speaker } from './speakers.ts';

/** The desktop as the application sees it. What stands behind it is known only to this folder. */

export type Off = () => void;

export interface Size {
  width: number;
  height: number;
}

export interface Rect extends Size {
  x: number;
  y: number;
}

export interface Display {
  bounds: Rect;
  workArea: Rect;
}

export interface LoginRequest {
  isProxy: boolean;
  host: string;
  port: number;
  scheme: string;
  realm: string;
}

/** Standard commands. An entry whose command this desktop can't carry out is not shown. */
export type MenuRole =
  | 'about'
  | 'close'
  | 'copy'
  | 'cut'
  | 'delete'
  | 'forceReload'
  | 'front'
  | 'hide'
  | 'hideOthers'
  | 'minimize'
  | 'paste'
  | 'pasteAndMatchStyle'
  | 'quit'
  | 'redo'
  | 'reload'
  | 'resetZoom'
  | 'selectAll'
  | 'services'
  | 'startSpeaking'
  | 'stopSpeaking'
  | 'toggleDevTools'
  | 'toggleFullScreen'
  | 'undo'
  | 'unhide'
  | 'zoomIn'
  | 'zoomOut';

export interface MenuEntry {
  type?: 'normal' | 'separator' | 'checkbox' | 'radio' | 'submenu';
  id?: string;
  label?: string;
  /** A standard command, which brings its label, its keys and what it does. */
  role?: MenuRole;
  /** For example "CmdOrCtrl+Shift+I". */
  accelerator?: string;
  checked?: boolean;
  enabled?: boolean;
  visible?: boolean;
  click?: () => void;
  submenu?: MenuEntry[];
}

export interface WindowOptions extends Size {
  minWidth?: number;
  minHeight?: number;
  x?: number;
  y?: number;
  title: string;
  show?: boolean;
  frame?: boolean;
  resizable?: boolean;
  alwaysOnTop?: boolean;
  icon?: string;
  hideMenuBar?: boolean;
  /** The window only tells something, and another follows: no older one comes to the front when it closes. */
  isNotice?: boolean;
  background?: string;
  bridge: 'local';
  /** Read by the bridge in the window's page, each as "name=value". */
  processArgs: string[];
}

export interface MessageBoxOptions {
  parent?: DesktopWindow;
  type: 'none' | 'info' | 'question' | 'warning' | 'error';
  title?: string;
  message: string;
  detail?: string;
  buttons: string[];
  defaultId?: number;
  cancelId?: number;
  /** Takes the box away when there is nothing left to decide; it counts as cancelled. */
  signal?: AbortSignal;
}

export interface OpenDialogOptions {
  title?: string;
  buttonLabel?: string;
  properties: ('openFile' | 'openDirectory' | 'multiSelections' | 'createDirectory')[];
  /** What the desktop itself says when it asks for a folder, by its English words. */
  translations?: Readonly<Record<string, string>>;
}

export interface DesktopOptions {
  name: string;
  version: string;
  /** Holds everything that the application keeps: `getPath('userData')`. */
  dataFolder: string;
  /** The built files of the local application: an index.html, which answers for every route, and its assets. */
  localPages: string;
  /** Origin of the hosted web application. The local pages get an invented address of the same site. */
  webApplication: string;
  /** Texts of scripts that run before a page's own, with `desktopTransport` (bridge-transport.ts) in scope. */
  bridges: { local: string; webApp: string };
  isPackaged?: boolean;
  /** Other programs of the system are left alone: links open in the application's own browser, none is registered. */
  isAlone?: boolean;
  /** Without the program's own name; the process's arguments when absent. */
  argv?: string[];
  /** Called when everything that the desktop started has ended; ends the process when absent. */
  onEnd?: (code: number) => void;
}

/** A place for scripts that strangers have written. Texts are all that goes in and out. */
export interface ClosedWorker {
  /** A long text comes as its UTF-8 bytes, which hold up nobody on their way. */
  tell(text: string | Uint8Array): void;
  onSaid(listener: (text: string) => void): Off;
  /** The page has ended by itself, or a script's error reached nobody. */
  onFailed(listener: (reason: string) => void): Off;
  close(): void;
}

export interface DesktopApp {
  name: string;
  version: string;
  isPackaged: boolean;
  /** Whether `setAlwaysOnTop` has any effect on this system. */
  keepsOnTop: boolean;
  argv: string[];
  getPath(place: 'userData' | 'appData' | 'downloads'): string;
  /** Windows, screens, sessions and the clipboard are there from then on; paths and channels before. */
  whenReady(): Promise<void>;
  relaunch(): void;
  /** Closes the windows, the newest first, until one stays; with the last one the application ends. */
  quit(): void;
  exit(code: number): never;
  /** For what must not be left behind elsewhere. The application's end waits a few seconds for it, and not longer. */
  beforeEnd(work: () => Promise<unknown>): void;
  /** False: the arguments went to the instance that runs already, and this one must end. */
  requestSingleInstance(): boolean;
  onSecondInstance(listener: (argv: string[]) => void): Off;
  onOpenUrl(listener: (url: string) => void): Off;
  onActivate(listener: () => void): Off;
  /** Links of the scheme met in the application's own pages reach `onOpenUrl` without the system's help. */
  registerUrlScheme(scheme: string): boolean;
  /** Every request has to be answered; without a name it is refused. */
  onLogin(listener: (request: LoginRequest, answer: (user?: string, password?: string) => void) => void): Off;
  createWindow(options: WindowOptions): DesktopWindow;
  /** Pages in the view take the language for the person's own. What they store is forgotten when the application ends. */
  /** Screen readers call the view by its title. */
  createView(options: {
    bridge: 'webApp';
    title?: string;
    session?: DesktopSession;
    language?: string;
  }): DesktopView;
  /** A lasting browsing session by name; without a name the default one. */
  session(name?: string): DesktopSession;
  /** Runs the program, the text of a worker's script, without files, network or anything that is kept. */
  openClosedWorker(program: string): Promise<ClosedWorker>;
  /** In the order of their creation, without views. */
  allWindows(): DesktopWindow[];
  /** In the language with this code, as everything that the desktop itself draws. */
  setApplicationMenu(menu: MenuEntry[], language?: string): void;
  popupMenu(menu: MenuEntry[], page: DesktopPage): void;
  messageBox(options: MessageBoxOptions): Promise<number>;
  errorBox(title: string, detail: string): void;
  openDialog(options: OpenDialogOptions): Promise<string[] | undefined>;
  clipboard: { readText(): Promise<string>; writeText(text: string): Promise<void> };
  screen: { all(): Display[]; matching(area: Rect): Display; nearestPointer(): Display };
  openExternal(url: string): Promise<void>;
  /** Also starts a program's installer. False: this system has no program for it. */
  openFolder(path: string): Promise<boolean>;
  channels: MainChannels;
}

/** Somebody wants a window to close. */
export interface CloseRequest {
  preventDefault(): void;
  /** The application is to end. Whoever keeps the window for a question calls `quit` again when the answer allows it. */
  isQuitting: boolean;
}

export interface LoadFailure {
  code: number;
  description: string;
  url: string;
  isMainFrame: boolean;
}

export interface ContextMenuRequest {
  x: number;
  y: number;
  selectionText: string;
  isEditable: boolean;
  linkUrl?: string;
}

export interface DesktopPage {
  id: number;
  session: DesktopSession;
  /**
   * Rejects when the main frame can't be loaded; one that another takes the place of ends as that one does. Addresses
   * without a scheme are the application's own pages.
   */
  load(url: string, query?: Record<string, string>): Promise<void>;
  url(): string;
  /** With a reader it fails while the page shows anybody else's document: the script may hold secrets. */
  run(script: string, reader?: Speaker): Promise<unknown>;
  reload(): void;
  back(): void;
  forward(): void;
  focus(): void;
  /** Reaches the listeners that the page has set through its bridge. */
  send(channel: string, ...args: unknown[]): void;
  openDevTools(): void;
  closeDevTools(): void;
  inspect(x: number, y: number): void;
  /** The page itself never opens a window. */
  onNewWindow(listener: (url: string) => void): Off;
  on(event: 'loaded' | 'dom-ready', listener: () => void): Off;
  on(event: 'load-failed', listener: (failure: LoadFailure) => void): Off;
  on(event: 'renderer-gone', listener: (details: { reason: string }) => void): Off;
  onContextMenu(listener: (request: ContextMenuRequest) => void): Off;
}

export interface Download {
  proposedName: string;
  url: string;
  saveAs(path: string): void;
  done: Promise<'completed' | 'cancelled' | 'interrupted'>;
}

export interface SessionResponse {
  status: number;
  statusText: string;
  headers: Record<string, string>;
  body: Uint8Array;
}

export interface DesktopSession {
  /** From now on. An empty text leaves it to the system's own settings. */
  /** What runs on this machine is reached through the proxy only when the proxy is `forThisMachine`, too. */
  setProxy(proxy: { proxyRules: string; forThisMachine?: boolean }): Promise<void>;
  clearCache(): Promise<void>;
  clearStorage(): Promise<void>;
  setPermissionRule(rule: (requestingUrl: string, permission: string) => boolean): void;
  onDownload(listener: (download: Download) => void): Off;
  onBeforeSendHeaders(
    pattern: string,
    change: (headers: Record<string, string>) => Promise<Record<string, string>>,
  ): void;
  fetch(
    url: string,
    init: {
      method: string;
      headers?: Record<string, string>;
      body?: string | Uint8Array;
      timeoutMs?: number;
      /** Ends the request. Whoever gives one also says how long it may take. */
      signal?: AbortSignal;
      /** For networks whose proxy signs every certificate itself. */
      ignoreCertificateErrors?: boolean;
    },
  ): Promise<SessionResponse>;
}

export type WindowEvent = 'closed' | 'resize' | 'focus' | 'blur' | 'show' | 'hide' | 'title';

export interface DesktopWindow {
  id: number;
  page: DesktopPage;
  title: string;
  show(): void;
  focus(): void;
  /** Asks `onCloseRequest` first; `destroy` does not. */
  close(): void;
  destroy(): void;
  onCloseRequest(listener: (event: CloseRequest) => void): Off;
  isDestroyed(): boolean;
  isVisible(): boolean;
  isFocused(): boolean;
  outerSize(): Size;
  contentSize(): Size;
  getBounds(): Rect;
  setBounds(bounds: Partial<Rect>): void;
  setAlwaysOnTop(value: boolean): void;
  setParent(parent: DesktopWindow | null): void;
  /** Nobody can use this window until the question has closed; whoever presses it is led there. */
  waitFor(question: DesktopWindow): void;
  setAspectRatio(ratio: number): void;
  setFullScreenable(value: boolean): void;
  setMaximizable(value: boolean): void;
  addView(view: DesktopView): void;
  removeView(view: DesktopView): void;
  on(event: WindowEvent, listener: () => void): Off;
}

export interface DesktopView {
  page: DesktopPage;
  setBounds(bounds: Rect): void;
  destroy(): void;
}

/** A blocking send is answered with `returnValue`; without one the page reads an empty text. */
export interface ChannelEvent {
  sender?: DesktopPage;
  returnValue?: string;
}

/**
 * The main process's end of the bridges. Every channel says whom it serves; nobody else's messages reach a listener.
 * The main process itself may always speak.
 */
export interface MainChannels {
  on(
    channel: string,
    served: Speaker | readonly Speaker[],
    listener: (event: ChannelEvent, ...args: ChannelArguments) => void,
  ): Off;
  /** The reply, or the rejection, reaches the page that asked. */
  handle(
    channel: string,
    served: Speaker | readonly Speaker[],
    handler: (event: { sender: DesktopPage }, ...args: ChannelArguments) => unknown,
  ): Off;
  emit(channel: string, ...args: unknown[]): void;
  toAllWindows(channel: string, ...args: unknown[]): void;
}
