import type { Protocol } from 'puppeteer-core';
import type { ChannelArguments } from '../bridge-transport.ts';
import type { Channels } from '../channels.ts';
import type { ContextMenuRequest, DesktopPage, LoadFailure, Off } from '../desktop.ts';
import { Listeners } from '../listeners.ts';
import type { Speaker } from '../speakers.ts';
import type { ChromeSession } from './chrome-session.ts';
import { ClosedError, type Session } from './connection.ts';
import { FrameLink } from './frame-link.ts';
import { type FrameRole, ownWorld } from './injected/script.ts';
import type { PageMessage } from './injected/transport.ts';
import type { LocalSite } from './local-site.ts';

/** What pages need of the desktop that they live in. */
export interface PageHome {
  inbox: string;
  site: LocalSite;
  channels: Channels;
  /** Pages have been at this address; it counts when their data is cleared. */
  visited(url: string): void;
}

/** The window that shows a page, as far as the page needs it. */
export interface PageHolder {
  session: Session;
  focusFrame(id: number): void;
  showDevTools(isWanted: boolean): void;
  /** A page's word for the desktop itself: a key, a context menu, its title. */
  heard(page: ChromePage, what: string, args: ChannelArguments): void;
}

interface PageEvents {
  loaded: Listeners<[]>;
  'dom-ready': Listeners<[]>;
  'load-failed': Listeners<[LoadFailure]>;
  'renderer-gone': Listeners<[{ reason: string }]>;
}

/** What strangers may say only when a person has caused it, with what is true then. A key counts once. */
const proofs = new Map<string, (arg: unknown) => string>([
  ['other-address', () => 'navigator.userActivation.isActive'],
  ['menu-key', key => `globalThis.lastKey === ${JSON.stringify(key)} && !(lastKey = '')`],
]);

/** An empty name leaves the browser's own. */
export const tellLanguage = (session: Session, language: string): void =>
  session.tell('Emulation.setUserAgentOverride', { userAgent: '', acceptLanguage: language });

/** A page of the application: a frame in one of its windows. */
export class ChromePage implements DesktopPage {
  readonly id: number;
  readonly session: ChromeSession;
  readonly role: FrameRole;
  readonly link: FrameLink;
  readonly newWindow = new Listeners<[string]>();
  readonly contextMenu = new Listeners<[ContextMenuRequest]>();
  /** Why the last document did not come; told once the browser shows its own page in its place. */
  trouble: { code: number; description: string } | undefined;
  holder: PageHolder | undefined;
  frameId: string | undefined;
  private readonly home: PageHome;
  private readonly events: PageEvents = {
    loaded: new Listeners(),
    'dom-ready': new Listeners(),
    'load-failed': new Listeners(),
    'renderer-gone': new Listeners(),
  };
  /** The session of the frame's own process, when it has one. */
  private ownSession: Session | undefined;
  private address = '';
  /** Whether the frame shows a document of that address, and not an empty or the browser's own one. */
  private hasArrived = false;
  private loading: { end(error?: Error): void; giveWay(to: Promise<void>): void } | undefined;

  constructor(id: number, role: FrameRole, session: ChromeSession, home: PageHome) {
    this.id = id;
    this.role = role;
    this.session = session;
    this.home = home;
    this.link = new FrameLink(home.inbox, role.kind === 'local' ? 'window' : 'view', {
      said: (message, speaker) => this.said(message, speaker),
      navigated: frame => this.navigated(frame),
      moved: url => {
        this.address = url;
      },
      reached: state => this.reached(state),
    });
  }

  /** The page shows all of what it was told to load. */
  isLoaded(): boolean {
    return this.hasArrived && !this.loading;
  }

  url(): string {
    return this.address;
  }

  async load(url: string, query?: Record<string, string>): Promise<void> {
    const earlier = this.loading;
    const address = this.home.site.addressOf(url, query);
    this.address = address;
    this.hasArrived = false;
    const ended = new Promise<void>((resolve, reject) => {
      const loading = {
        end: (error?: Error) => {
          if (this.loading === loading) this.loading = undefined;
          if (error) reject(error);
          else resolve();
        },
        giveWay: resolve,
      };
      this.loading = loading;
    });
    earlier?.giveWay(ended);
    if (this.holder) this.navigate(address);
    return ended;
  }

  /** The window has a frame for the page: it shows what it showed before, or what it was to load meanwhile. */
  showIn(holder: PageHolder, frameId: string): void {
    this.holder = holder;
    this.frameId = frameId;
    if (this.address) this.navigate(this.address);
  }

  hide(): void {
    this.holder = undefined;
    this.frameId = undefined;
    this.ownSession = undefined;
  }

  /** For pages that ask the browser for the person's language, from their next document on. */
  speak(language: string): void {
    if (!this.role.language) return;
    this.role.language = language;
    if (this.ownSession) tellLanguage(this.ownSession, language);
  }

  /** The frame got a process of its own, as frames of another origin do. */
  runsIn(session: Session): void {
    this.ownSession = session;
    session.closed.add(() => {
      if (this.ownSession === session) this.ownSession = undefined;
    });
  }

  crashed(reason: string): void {
    this.loading?.end(new Error(`The page's process ended: ${reason}`));
    this.events['renderer-gone'].emit({ reason });
  }

  run(script: string, reader?: Speaker): Promise<unknown> {
    return reader ? this.link.runFor(reader, script) : this.link.run(script);
  }
  reload(): void {
    // To an address with a place within the page the browser would only scroll.
    if (this.hasArrived && this.address.includes('#')) this.run('location.reload()').catch(() => {});
    else if (this.address) this.navigate(this.address);
  }
  back(): void {
    this.go('back');
  }
  forward(): void {
    this.go('forward');
  }
  focus(): void {
    this.holder?.focusFrame(this.id);
  }
  send(channel: string, ...args: unknown[]): void {
    this.link.send(channel, args);
  }
  openDevTools(): void {
    this.holder?.showDevTools(true);
  }
  closeDevTools(): void {
    this.holder?.showDevTools(false);
  }
  inspect(): void {
    this.holder?.showDevTools(true);
  }
  onNewWindow(listener: (url: string) => void): Off {
    return this.newWindow.add(listener);
  }
  onContextMenu(listener: (request: ContextMenuRequest) => void): Off {
    return this.contextMenu.add(listener);
  }
  on(event: keyof PageEvents, listener: (...detail: ChannelArguments) => void): Off {
    return (this.events[event] as Listeners<[unknown?]>).add(listener);
  }

  private go(way: 'back' | 'forward'): void {
    this.link.run(`navigation.${way}().committed.then(() => {}, () => {})`).catch(() => {});
  }

  private navigate(url: string): void {
    const session = this.ownSession ?? this.holder!.session;
    const frame = this.ownSession ? {} : { frameId: this.frameId! };
    session.send('Page.navigate', { url, ...frame }).then(
      ({ errorText, loaderId }) => {
        // A document that comes, or the browser's page in its place, tells the rest by itself.
        if (loaderId) return;
        this.hasArrived = !errorText;
        this.loading?.end(errorText ? new Error(`${errorText} at ${url}`) : undefined);
      },
      (error: Error) => error instanceof ClosedError || this.loading?.end(error),
    );
  }

  private navigated(frame: Protocol.Page.Frame): void {
    if (frame.url === 'about:blank' && this.address) return;
    this.address = frame.unreachableUrl ?? frame.url + (frame.urlFragment ?? '');
    this.hasArrived = !frame.unreachableUrl;
    if (this.hasArrived) {
      this.home.visited(frame.url);
      return;
    }
    const trouble = this.trouble ?? { code: -2, description: 'ERR_FAILED' };
    this.trouble = undefined;
    this.loading?.end(new Error(`${trouble.description} at ${this.address}`));
    this.events['load-failed'].emit({ ...trouble, url: this.address, isMainFrame: true });
  }

  private reached(state: 'DOMContentLoaded' | 'load'): void {
    if (!this.hasArrived) return;
    if (state === 'DOMContentLoaded') this.events['dom-ready'].emit();
    else {
      this.loading?.end();
      this.events.loaded.emit();
    }
  }

  private said(message: PageMessage, speaker: Speaker): void {
    const { channels } = this.home;
    if ('send' in message) channels.receive(this, speaker, message.send, message.args);
    else if ('tell' in message) this.told(message.tell, message.args, speaker);
    // Strangers have no bridge to ask with: who does so all the same gets no answer, not even a refusal.
    else if (speaker !== 'stranger') {
      channels.request(this, speaker, message.invoke, message.args).then(
        value => this.link.reply(message.id, value),
        error =>
          this.link.reply(message.id, undefined, String((error as Error | undefined)?.message ?? error)),
      );
    }
  }

  private told(what: string, args: unknown[], speaker: Speaker): void {
    const hear = () => this.holder?.heard(this, what, args);
    const proof = speaker === 'stranger' ? proofs.get(what) : undefined;
    if (!proof) {
      hear();
      return;
    }
    this.isTrue(proof(args[0]))
      .then(isProven => isProven && hear())
      .catch(error => console.warn(`A page's word [${what}] could not be checked`, error));
  }

  /** Asked in the page where its scripts can't answer in their place. */
  private async isTrue(expression: string): Promise<boolean> {
    const session = this.ownSession ?? this.holder?.session;
    if (!session || !this.frameId) return false;
    const world = { frameId: this.frameId, worldName: ownWorld.worldName };
    const { executionContextId: contextId } = await session.send('Page.createIsolatedWorld', world);
    const { result } = await session.send('Runtime.evaluate', { expression, contextId });
    return result.value === true;
  }
}
