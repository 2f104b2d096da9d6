export type { BridgeTransport } from './bridge-transport.ts';
export { startDesktop } from './chrome/start.ts';
export type * from './desktop.ts';
