import { combineReducers, type Reducer } from 'redux';
import type { StoreAction } from './actions.ts';
import { withHistory } from './history.ts';
import { reduceSlice, type Slice } from './slice.ts';
import { applicationSlices, trainerSlices } from './slices.ts';
import { reduceWithStamp } from './stamps.ts';
import type { RootState } from './state.ts';

type Reducers<Keys extends keyof RootState> = { [Key in Keys]: Reducer<RootState[Key], StoreAction> };

function reducerOf<State>(slice: Slice<State>) {
  const reduce = (state: State | undefined, action: StoreAction) =>
    reduceSlice(slice, state ?? slice.initial(), action);
  return slice.history ? withHistory(reduce, slice.history) : reduce;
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

/** The state as text, for another process. */
export function stateToText(state: RootState): string {
  // What the history component keeps for itself is the present once more.
  const parts = Object.entries(state).map(([key, part]) =>
    slices[key]?.history ? [key, { ...part, _latestUnfiltered: undefined }] : [key, part],
  );
  return JSON.stringify(Object.fromEntries(parts));
}

/** The state that another process gave as text. */
export function stateFromText(text: string): RootState {
  const state = JSON.parse(text);
  for (const [key, { history, revive }] of Object.entries(slices)) {
    if (!(key in state)) continue;
    const part = state[key];
    if (!history) state[key] = revive?.(part) ?? part;
    else if (revive) {
      const present = revive(part.present);
      state[key] = {
        ...part,
        past: part.past.map(revive),
        present,
        future: part.future.map(revive),
        _latestUnfiltered: present,
      };
    } else part._latestUnfiltered = part.present;
  }
  return state;
}
