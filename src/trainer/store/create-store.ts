import type { Middleware, Reducer } from 'redux';
import type { StoreAction } from './action.ts';
import { createStoreOf, reducersOf } from './root-reducer.ts';
import { allSlices, trainerSlices } from './slices.ts';
import type { RootState } from './state.ts';
import type { TrainerStore } from './store.ts';

type Reducers<Keys extends keyof RootState> = { [Key in Keys]: Reducer<RootState[Key], StoreAction> };

/** The reducers of the trainer's slices, for hosts that have a store already. */
export const reducersForCombination = () => reducersOf(trainerSlices) as Reducers<keyof typeof trainerSlices>;

/** A store that holds everything. */
export const createTrainerStore = (middleware: Middleware[] = [], state?: RootState): TrainerStore =>
  createStoreOf(allSlices, middleware, state);
