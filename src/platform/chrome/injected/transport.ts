import type { BridgeTransport, ChannelArguments } from '../../bridge-transport.ts';

/** What a page's script tells the desktop, each as one JSON text. */
export type PageMessage =
  | { send: string; args: unknown[] }
  | { invoke: string; args: unknown[]; id: number }
  | { tell: string; args: unknown[] };

interface TransportOptions {
  /** Name of the global function through which the main process calls back. */
  inbox: string;
  processArgs: string[];
  /** Where blocking sends go; only the application's own pages have them. */
  blockingAddress?: string;
}

/** Runs in the page, from its own text: nothing outside the function is known there. */
export function openTransport(
  post: (message: PageMessage) => void,
  options: TransportOptions,
): BridgeTransport {
  type Entry = { after: number; listener: (...args: ChannelArguments) => void };
  const listeners = new Map<string, Set<Entry>>();
  const asked = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
  let lastId = 0;
  /** Number of the last message that the main process had sent when it answered the last blocking send. */
  let known = 0;

  const receive = {
    message(number: number, channel: string, args: unknown[]) {
      for (const { after, listener } of [...(listeners.get(channel) ?? [])]) {
        if (number > after) listener(...args);
      }
    },
    reply(id: number, value: unknown, error?: string) {
      const asker = asked.get(id);
      asked.delete(id);
      if (error === undefined) asker?.resolve(value);
      else asker?.reject(new Error(error));
    },
  };
  Object.defineProperty(globalThis, options.inbox, { value: receive });

  return {
    processArgs: options.processArgs,
    send: (channel, ...args) => post({ send: channel, args }),
    sendSync(channel, ...args) {
      if (!options.blockingAddress) throw new Error('Only pages of the application can wait for an answer.');
      const request = new XMLHttpRequest();
      request.open('POST', options.blockingAddress, false);
      request.send(JSON.stringify({ channel, args }));
      const answer = JSON.parse(request.responseText) as { value: string; known: number };
      known = answer.known;
      return answer.value;
    },
    invoke: (channel, ...args) =>
      new Promise((resolve, reject) => {
        asked.set(++lastId, { resolve, reject });
        post({ invoke: channel, args, id: lastId });
      }),
    on(channel, listener) {
      const entry = { after: known, listener };
      const entries = listeners.get(channel) ?? new Set();
      listeners.set(channel, entries.add(entry));
      return () => entries.delete(entry);
    },
  };
}
