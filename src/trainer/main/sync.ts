import { RollbarUtil } from '../../model/page/index.ts';
import { trainerPorts } from '../host/ports.ts';
import { isBackgroundRequest } from '../store/action.ts';
import { stateToText } from '../store/root-reducer.ts';
import type { TrainerStore } from '../store/store.ts';
import { StoreSyncChannel } from '../store/sync-channels.ts';

/** Windows read what they show of the state when they load. */
function mainActionGetStoreState(store: TrainerStore): void {
  trainerPorts().store.onSync(StoreSyncChannel.STATE, asked => {
    const keys: unknown[] = Array.isArray(asked) ? asked : [];
    const slices = Object.entries(store.getState()).filter(([key]) => keys.includes(key));
    return stateToText(Object.fromEntries(slices));
  });
}

/** Windows send what they dispatch. */
function mainActionGetStoreAction(store: TrainerStore): void {
  const port = trainerPorts().store;
  port.on(StoreSyncChannel.ACTION, action => {
    try {
      store.dispatch(action);
    } catch (error) {
      RollbarUtil.error(`${action.type}, sent by a window, could not be applied`, error);
    }
  });
  port.handle(StoreSyncChannel.REQUEST, async request => {
    if (!isBackgroundRequest(request)) throw new Error(`${request.type} is no background request.`);
    return store.dispatch(request);
  });
}

/** The main store's ends of the channels to the windows. Once, before any window loads. */
export function replayActionMain(store: TrainerStore): void {
  mainActionGetStoreState(store);
  mainActionGetStoreAction(store);
}
