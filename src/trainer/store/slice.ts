import type { StoreAction } from './action.ts';

/**
 * What an action makes of a slice: a new record, or the same one when nothing changes. Pure in every process. One that
 * reads fields says whose, `ActionOf<typeof itsCreator>`; written as a method's type, since those accept it in `cases`.
 */
export type Reduction<State, Action = StoreAction> = {
  method(state: State, action: Action): State;
}['method'];

/** How a slice keeps its past. */
export interface HistoryOptions<State> {
  undoSteps?: number;
  /** Only these types begin an undo step; the others change the present. */
  startedBy?: readonly string[];
  /** Consecutive actions of the same of these types make one undo step. */
  grouped?: readonly string[];
  /** What undo and redo leave as it is: gets the state that they bring back and the one that they leave. */
  carryOver?(restored: State, left: State): State;
}

export interface Slice<State> {
  initial(): State;
  /** By action type. */
  cases: Readonly<Record<string, Reduction<State>>>;
  history?: HistoryOptions<State>;
  /** Gives the parts that are more than plain data their classes back, after the state has come as text. */
  revive?(plain: State): State;
}

export function reduceSlice<State>({ cases }: Slice<State>, state: State, action: StoreAction): State {
  return Object.hasOwn(cases, action.type) ? cases[action.type]!(state, action) : state;
}
