import type { Middleware } from 'redux';
import { RollbarUtil } from '../../model/page/index.ts';
import type { DesktopApi } from '../../shell/channels/local-pages.ts';
import { isBackgroundRequest, type StoreAction } from './action.ts';
import { createStoreOf, type Slices, stateFromText } from './root-reducer.ts';
import { type Stamp, stampAction } from './stamps.ts';
import { bindStore, type TrainerStore } from './store.ts';
import { StoreSyncChannel } from './sync-channels.ts';

type Bridge = Pick<DesktopApi, 'send' | 'sendSync' | 'invoke' | 'on'>;

/**
 * A window's mirror of the main store, or of the slices that it shows. What the window dispatches goes to the main
 * process; the mirror changes when the copy comes back, so every window applies every action once and in the same order.
 * What reducers need may come after the first picture: the copies wait for it.
 */
export function createMirror(desktop: Bridge, slices: Slices, needed?: Promise<unknown>): TrainerStore {
  const toMain: Middleware = () => next => dispatched => {
    const action = dispatched as StoreAction;
    if (action.meta?.scope === 'local') return next(action);
    if (isBackgroundRequest(action)) return request(action);
    desktop.send(StoreSyncChannel.ACTION, action);
    return undefined;
  };

  function request(action: StoreAction): Promise<unknown> {
    const result = desktop.invoke(StoreSyncChannel.REQUEST, action);
    // Most dispatches of a request don't wait for it, and its failure has been reported by the main process.
    result.catch(() => {});
    return result;
  }

  const text = desktop.sendSync(StoreSyncChannel.STATE, Object.keys(slices));
  const store = createStoreOf(slices, [toMain], stateFromText(text, slices));
  const apply = (copy: StoreAction, stamp?: Stamp) => {
    stampAction(copy, stamp);
    try {
      store.dispatch(copy);
    } catch (error) {
      RollbarUtil.error(`The window could not apply ${copy.type}`, error);
    }
  };
  let early: Parameters<typeof apply>[] | undefined = needed && [];
  needed
    ?.catch(error => RollbarUtil.error('The window lacks what some actions need', error))
    .then(() => {
      for (const copy of early ?? []) apply(...copy);
      early = undefined;
    });
  // Hears what follows the state just read, see the bridge's transport.
  desktop.on(StoreSyncChannel.ACTION, (...copy: Parameters<typeof apply>) => {
    if (early) early.push(copy);
    else apply(...copy);
  });
  return store;
}

/** At the start of a window's page. */
export function startMirror(slices: Slices, needed?: Promise<unknown>): TrainerStore {
  const store = createMirror(window.desktopApi, slices, needed);
  bindStore(store);
  return store;
}
