import { applyMiddleware, legacy_createStore as createReduxStore, type Middleware } from 'redux';
import { thunk } from 'redux-thunk';
import { createRootReducer } from './root-reducer.ts';
import type { RootState } from './state.ts';
import type { TrainerStore } from './store.ts';

/** The middleware stands between deferred actions, which it never sees, and the slices. */
export function createTrainerStore(middleware: Middleware[] = [], state?: RootState): TrainerStore {
  const enhancer = applyMiddleware(thunk, ...middleware);
  return createReduxStore(createRootReducer(), state, enhancer) as unknown as TrainerStore;
}
