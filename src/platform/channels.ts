import type { ChannelEvent, DesktopPage, DesktopWindow, MainChannels, Off } from './desktop.ts';
import { Listeners } from './listeners.ts';

type Handler = Parameters<MainChannels['handle']>[1];

/** The main process's end of the bridges, whatever carries the messages. */
export class Channels implements MainChannels {
  private readonly listeners = new Map<string, Listeners<[ChannelEvent, ...any[]]>>();
  private readonly handlers = new Map<string, Handler>();
  private readonly windows: () => DesktopWindow[];

  constructor(windows: () => DesktopWindow[]) {
    this.windows = windows;
  }

  on(channel: string, listener: (event: ChannelEvent, ...args: any[]) => void): Off {
    const listeners = this.listeners.get(channel) ?? new Listeners();
    this.listeners.set(channel, listeners);
    return listeners.add(listener);
  }

  handle(channel: string, handler: Handler): Off {
    if (this.handlers.has(channel)) throw new Error(`"${channel}" has a handler already.`);
    this.handlers.set(channel, handler);
    return () => {
      if (this.handlers.get(channel) === handler) this.handlers.delete(channel);
    };
  }

  emit(channel: string, ...args: unknown[]): void {
    this.listeners.get(channel)?.emit({}, ...args);
  }

  toAllWindows(channel: string, ...args: unknown[]): void {
    for (const window of this.windows()) window.page.send(channel, ...args);
  }

  /** A page's send; the text is what a blocking one reads. */
  receive(sender: DesktopPage, origin: string, channel: string, args: unknown[]): string {
    const event: ChannelEvent = { sender, origin };
    this.listeners.get(channel)?.emit(event, ...args);
    return event.returnValue ?? '';
  }

  async request(sender: DesktopPage, channel: string, args: unknown[]): Promise<unknown> {
    const handler = this.handlers.get(channel);
    if (!handler) throw new Error(`Nothing answers "${channel}".`);
    return handler({ sender }, ...args);
  }
}
