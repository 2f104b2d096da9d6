import type { BridgeTransport } from '../../platform/index.ts';
import type { DesktopApi } from '../channels/local-pages.ts';
import type { getProcessArgumentValue } from './process-arguments.ts';

/** Gives a local page its way to the main process. Runs in the page, from its own text. */
export function localPageBridge(
  transport: BridgeTransport,
  { configurationChannel }: { configurationChannel: string },
  argumentValue: typeof getProcessArgumentValue,
): void {
  const desktopApi: DesktopApi = {
    send: transport.send,
    sendSync: transport.sendSync,
    invoke: transport.invoke,
    on: transport.on,
    initialAppLanguage: argumentValue(transport.processArgs, 'lang') ?? 'en',
    processArgs: transport.processArgs,
  };
  Object.defineProperty(window, 'desktopApi', { value: Object.freeze(desktopApi) });
  window.__vorn_envConfig = JSON.parse(transport.sendSync(configurationChannel));
}
