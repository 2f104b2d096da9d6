// biome-ignore lint/suspicious/noExplicitAny: the two ends of each channel know what it carries
export type ChannelArguments = any[];

/**
 * What a bridge script speaks to the main process with. The desktop hands it to the script as
 * `desktopTransport`, a name in the script's own scope: the page's scripts can't reach it.
 */
export interface BridgeTransport {
  /** The `processArgs` of the page's window; a view has none. */
  processArgs: readonly string[];
  send(channel: string, ...args: unknown[]): void;
  /** Blocks the page until the main process has answered; an empty text when nobody did. */
  sendSync(channel: string, ...args: unknown[]): string;
  invoke(channel: string, ...args: unknown[]): Promise<unknown>;
  /**
   * Hears what the main process sends from now on. After a `sendSync` that means: what it sent after that
   * answer, so a state that was read and the changes that follow fit together without a gap or an overlap.
   */
  on(channel: string, listener: (...args: ChannelArguments) => void): () => void;
}

declare global {
  /** Only in bridge scripts. */
  const desktopTransport: BridgeTransport;
}
