import { combineReducers, type Reducer } from 'redux';
import { newHistory } from 'redux-undo';
import type { StoreAction } from './action.ts';
import { withHistory } from './history.ts';
import { fold, unfold } from './shared-text.ts';
import { reduceSlice, type Slice } from './slice.ts';
import { applicationSlices, trainerSlices } from './slices.ts';
import { reduceWithStamp } from './stamps.ts';
import type { RootState } from './state.ts';

type Reducers<Keys extends keyof RootState> = { [Key in Keys]: Reducer<RootState[Key], StoreAction> };

function reducerOf<State>(slice: Slice<State>) {
  const reduce = (state: State | undefined, action: StoreAction) =>
    reduceSlice(slice, state ?? slice.initial(), action);
  return slice.history ? withHistory(reduce, slice.history, slice.revive) : reduce;
}

const reducersOf = (slices: object) =>
  Object.fromEntries(Object.entries(slices).map(([key, slice]) => [key, reducerOf(slice)]));

/** The reducers of the trainer's slices. Each call gives new ones: a history remembers the store it serves. */
export const reducersForCombination = () => reducersOf(trainerSlices) as Reducers<keyof typeof trainerSlices>;

export function createRootReducer(): Reducer<RootState, StoreAction> {
  const combined = combineReducers({
    ...reducersForCombination(),
    ...(reducersOf(applicationSlices) as Reducers<keyof typeof applicationSlices>),
  }) as unknown as Reducer<RootState, StoreAction>;
  return (state, action) => reduceWithStamp(action, () => combined(state, action));
}

const slices: Record<string, Slice<any>> = { ...trainerSlices, ...applicationSlices };

/** The state as JSON text, for another process. The states of a history have most of their parts in common. */
export function stateToText(state: RootState): string {
  const parts = Object.entries(state).map(([key, part]) => [key, slices[key]?.history ? fold(part) : part]);
  return JSON.stringify(Object.fromEntries(parts));
}

/** The state that another process gave as text. */
export function stateFromText(text: string): RootState {
  const state = JSON.parse(text);
  for (const [key, { history, revive = (plain: unknown) => plain }] of Object.entries(slices)) {
    if (!(key in state)) continue;
    if (history) {
      const { past, present, future, group } = unfold(state[key]);
      state[key] = newHistory(past, revive(present), future, group);
    } else state[key] = revive(state[key]);
  }
  return state;
}
