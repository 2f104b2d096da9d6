import { applyMiddleware, combineReducers, legacy_createStore, type Middleware, type Reducer } from 'redux';
import { thunk } from 'redux-thunk';
import { newHistory, type StateWithHistory } from 'redux-undo';
import type { StoreAction } from './action.ts';
import { withHistory } from './history.ts';
import { fold, unfold } from './shared-text.ts';
import { reduceSlice, type Slice } from './slice.ts';
import { reduceWithStamp } from './stamps.ts';
import type { RootState } from './state.ts';
import type { TrainerStore } from './store.ts';

/** All slices of the state, or those that a window has a use for. */
export type Slices = { readonly [Key in keyof RootState]?: Slice<unknown> };

function reducerOf<State>(slice: Slice<State>) {
  const reduce = (state: State | undefined, action: StoreAction) =>
    reduceSlice(slice, state ?? slice.initial(), action);
  return slice.history ? withHistory(reduce, slice.history, slice.revive) : reduce;
}

/** Each call gives new ones: a history remembers the store it serves. */
export const reducersOf = (slices: Slices) =>
  Object.fromEntries(Object.entries(slices).map(([key, slice]) => [key, reducerOf(slice)]));

/** The middleware stands between deferred actions, which it never sees, and the slices. */
export function createStoreOf(slices: Slices, middleware: Middleware[], state?: RootState): TrainerStore {
  const combined = combineReducers(reducersOf(slices)) as unknown as Reducer<RootState, StoreAction>;
  const reduce: Reducer<RootState, StoreAction> = (before, action) =>
    reduceWithStamp(action, () => combined(before, action));
  const enhancer = applyMiddleware(thunk, ...middleware);
  return legacy_createStore(reduce, state, enhancer) as unknown as TrainerStore;
}

/** The state as JSON text, for another process. The states of a history have most of their parts in common. */
export function stateToText(state: Partial<RootState>): string {
  const parts = Object.entries(state).map(([key, part]) => [key, 'past' in part ? fold(part) : part]);
  return JSON.stringify(Object.fromEntries(parts));
}

/** The state that another process gave as text. */
export function stateFromText(text: string, slices: Slices): RootState {
  const state = JSON.parse(text);
  for (const [key, { history, revive = (plain: unknown) => plain }] of Object.entries(slices)) {
    if (!(key in state)) continue;
    if (history) {
      const { past, present, future, group } = unfold<StateWithHistory<unknown>>(state[key]);
      state[key] = newHistory(past, revive(present), future, group);
    } else state[key] = revive(state[key]);
  }
  return state;
}
