import type { BridgeTransport, ChannelArguments } from '../bridge-transport.ts';
import type { Channels } from '../channels.ts';
import type {
  ContextMenuRequest,
  DesktopPage,
  DesktopSession,
  Download,
  LoadFailure,
  Off,
  SessionResponse,
} from '../desktop.ts';
import { Listeners } from '../listeners.ts';
import { type Place, speakerAt } from '../speakers.ts';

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
  private readonly events = new Map<string, Listeners<ChannelArguments>>();
  private readonly heard = new Map<string, Listeners<unknown[]>>();
  private address = '';

  constructor(
    id: number,
    session: FakeSession,
    { channels, webApplication }: { channels: Channels; webApplication: string },
    place: Place,
    processArgs: string[] = [],
  ) {
    this.id = id;
    this.session = session;
    /** Addresses without an origin are the application's own pages. */
    const speaker = () =>
      speakerAt(place, URL.parse(this.address)?.origin ?? '', { local: '', webApplication }) ?? 'stranger';
    const wire = (args: unknown[]) => JSON.parse(JSON.stringify(args)) as unknown[];
    this.bridge = {
      processArgs,
      send: (channel, ...args) => void channels.receive(this, speaker(), channel, wire(args)),
      sendSync: (channel, ...args) => channels.receive(this, speaker(), channel, wire(args)),
      invoke: (channel, ...args) => channels.request(this, speaker(), channel, wire(args)),
      on: (channel, listener) => listenersOf(this.heard, channel).add(listener),
    };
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
  on(event: string, listener: (...detail: ChannelArguments) => void): Off {
    return listenersOf(this.events, event).add(listener);
  }
  /** For example `raise('renderer-gone', { reason: 'crashed' })`. */
  raise(event: 'loaded' | 'dom-ready' | 'load-failed' | 'renderer-gone', detail?: unknown): void {
    this.events.get(event)?.emit(detail);
  }
}

export function listenersOf(map: Map<string, Listeners<unknown[]>>, name: string): Listeners<unknown[]> {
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
