export type { BridgeTransport, ChannelArguments } from './bridge-transport.ts';
export { startDesktop } from './chrome/start.ts';
export type * from './desktop.ts';
export { anybody, type Speaker } from './speakers.ts';
