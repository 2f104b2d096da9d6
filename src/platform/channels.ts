/*
 * Routes messages between the pages and the main process by channel name. A page's send goes to
 * any number of listeners, and a request goes to the one handler of its channel. Both are
 * registered with the speakers they serve, and this is checked again for every message that a page
 * sends. What the main process emits itself has no speaker and reaches every listener of the
 * channel.
 */
import type { ChannelArguments } from './bridge-transport.ts';
import type { ChannelEvent, DesktopPage, DesktopWindow, MainChannels, Off } from './desktop.ts';
import { Listeners } from './listeners.ts';
import type { Speaker } from './speakers.ts';

type Served = Speaker | readonly Speaker[];
type Listener = (event: ChannelEvent, ...args: ChannelArguments) => void;
type Handler = Parameters<MainChannels['handle']>[2];

const serves = (served: Served, speaker: Speaker): boolean => [served].flat().includes(speaker);

/** The main process's end of the bridges, whatever carries the messages. */
export class Channels implements MainChannels {
  private readonly listeners = new Map<
    string,
    Listeners<[Speaker | undefined, ChannelEvent, ...ChannelArguments]>
  >();
  private readonly handlers = new Map<string, { served: Served; handler: Handler }>();
  /**
   * Asked at each broadcast, so windows opened later are included.
   */
  private readonly windows: () => DesktopWindow[];

  constructor(windows: () => DesktopWindow[]) {
    this.windows = windows;
  }

  on(channel: string, served: Served, listener: Listener): Off {
    const listeners = this.listeners.get(channel) ?? new Listeners();
    this.listeners.set(channel, listeners);
    return listeners.add((speaker, event, ...args) => {
      if (!speaker || serves(served, speaker)) listener(event, ...args);
    });
  }

  handle(channel: string, served: Served, handler: Handler): Off {
    if (this.handlers.has(channel)) throw new Error(`"${channel}" has a handler already.`);
    const entry = { served, handler };
    this.handlers.set(channel, entry);
    // Removes its own entry alone: called again after a new handler has moved in, it leaves that
    // one in place.
    return () => {
      if (this.handlers.get(channel) === entry) this.handlers.delete(channel);
    };
  }

  emit(channel: string, ...args: unknown[]): void {
    this.listeners.get(channel)?.emit(undefined, {}, ...args);
  }

  toAllWindows(channel: string, ...args: unknown[]): void {
    for (const window of this.windows()) window.page.send(channel, ...args);
  }

  /** A page's send; the text is what a blocking one reads. */
  receive(sender: DesktopPage, speaker: Speaker, channel: string, args: unknown[]): string {
    // All listeners get this same object, so the last `returnValue` set is the answer.
    const event: ChannelEvent = { sender };
    this.listeners.get(channel)?.emit(speaker, event, ...args);
    return event.returnValue ?? '';
  }

  async request(sender: DesktopPage, speaker: Speaker, channel: string, args: unknown[]): Promise<unknown> {
    const entry = this.handlers.get(channel);
    // A speaker that is not served gets the same error as a channel without handler, as a rejected
    // promise.
    if (!entry || !serves(entry.served, speaker)) throw new Error(`Nothing answers "${channel}" here.`);
    return entry.handler({ sender }, ...args);
  }
}
