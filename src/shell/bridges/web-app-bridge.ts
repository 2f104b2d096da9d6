import type { BridgeTransport } from '../../platform/index.ts';

export interface WebAppBridgeOptions {
  /** Of the hosted web application. */
  origin: string;
  messageType: string;
  /** The property by which the page knows that it runs in the desktop. */
  flag: string;
  /** Accepted from every page, since the one that offers it is not the web application's. */
  retryAction: string;
  loadedChannel: string;
  /** By action; without `isWhole` the message's fields stay in the page. */
  channels: Record<string, { channel: string; isWhole?: boolean }>;
}

/** Passes the web application's messages on. Runs in its page, from its own text. */
export function webAppBridge(transport: BridgeTransport, options: WebAppBridgeOptions): void {
  const { origin, messageType, flag, retryAction, loadedChannel, channels } = options;
  const page = window as unknown as Record<string, unknown>;
  page[flag] = true;
  addEventListener('load', () => {
    page[flag] = true;
    transport.send(loadedChannel, {});
  });
  addEventListener(
    'message',
    event => {
      const { data } = event;
      if (data?.messageType !== messageType) return;
      if (event.origin !== origin && data.action !== retryAction) return;
      event.stopImmediatePropagation();
      const route = Object.hasOwn(channels, data.action) ? channels[data.action] : undefined;
      if (route) transport.send(route.channel, route.isWhole ? data : {});
    },
    true,
  );
}
