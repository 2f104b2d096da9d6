import type { Store } from 'redux';
import type { Dispatch, StoreAction } from './action.ts';
import type { RootState } from './state.ts';

export type TrainerStore = Pick<Store<RootState, StoreAction>, 'getState' | 'subscribe'> & {
  dispatch: Dispatch;
};

let current: TrainerStore | undefined;

/** The store that `dispatch` and `getState` of this process speak to. */
export function bindStore(store: TrainerStore | undefined): void {
  current = store;
}

function bound(): TrainerStore {
  if (!current) throw new Error('This process has no trainer store yet.');
  return current;
}

export const dispatch = ((action: StoreAction) => bound().dispatch(action)) as Dispatch;
export const getState = (): RootState => bound().getState();
