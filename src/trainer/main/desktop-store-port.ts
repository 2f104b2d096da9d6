/*
 * Adapts the desktop's windows and channels to the port through which the store talks to pages.
 * Pages are handed out as small references, and what arrives on the action channels is checked for
 * being a store action before a listener or handler gets it.
 */
import type { PageRef, StorePort } from '../host/ports.ts';
import { isStoreAction } from '../store/action.ts';

interface Page {
  id: number;
  send(channel: string, ...payload: unknown[]): void;
}

/** The part of the desktop that carries the store's channels. */
interface Desktop {
  allWindows(): { page: Page; isDestroyed(): boolean }[];
  channels: {
    on(
      channel: string,
      served: 'local',
      listener: (event: { sender?: Page; returnValue?: string }, ...payload: unknown[]) => void,
    ): unknown;
    handle(
      channel: string,
      served: 'local',
      handler: (event: { sender: Page }, ...payload: unknown[]) => unknown,
    ): unknown;
  };
}

/** Only the application's own pages have a say in the store, not the hosted ones beside them. */
export function desktopStorePort(desktop: Desktop): StorePort {
  const { channels } = desktop;
  // A sender's reference has no window to ask, so it always reports that it is not destroyed; only
  // references from topLevelPages can tell.
  const refTo = (page: Page, isDestroyed = () => false): PageRef => ({
    id: page.id,
    isDestroyed,
    send: (channel, ...payload) => page.send(channel, ...payload),
  });
  return {
    topLevelPages: () => desktop.allWindows().map(window => refTo(window.page, () => window.isDestroyed())),
    onSync: (channel, reply) => {
      channels.on(channel, 'local', (event, asked) => {
        // The asking page gets its reply through the event itself, so reply has to produce it
        // synchronously.
        event.returnValue = reply(asked);
      });
    },
    on: (channel, listener) => {
      channels.on(channel, 'local', ({ sender }, action) => {
        // Nobody waits for an answer here, so anything else is dropped silently.
        if (sender && isStoreAction(action)) listener(action, refTo(sender));
      });
    },
    handle: (channel, handler) => {
      channels.handle(channel, 'local', async (_, action) => {
        // Here the page does wait, and the throw in an async handler reaches it as a rejection
        // instead of leaving it without a result.
        if (!isStoreAction(action)) throw new Error('This is no request.');
        return handler(action);
      });
    },
  };
}
