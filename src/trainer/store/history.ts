import type { Reducer } from 'redux';
import undoable, { ActionTypes, newHistory, type StateWithHistory } from 'redux-undo';
import type { StoreAction } from './action.ts';
import type { HistoryOptions } from './slice.ts';

/** Undo, redo and clearing act on every slice that keeps a history. */
export { ActionCreators as historyActions } from 'redux-undo';

const steppingTypes: string[] = [
  ActionTypes.UNDO,
  ActionTypes.REDO,
  ActionTypes.JUMP,
  ActionTypes.JUMP_TO_PAST,
  ActionTypes.JUMP_TO_FUTURE,
];

export function withHistory<State>(
  reduce: (state: State | undefined, action: StoreAction) => State,
  { undoSteps, startedBy, grouped = [], carryOver = restored => restored }: HistoryOptions<State>,
  /** Windows get the past as plain data. */
  revive: (plain: State) => State = state => state,
): Reducer<StateWithHistory<State>, StoreAction> {
  const reduceHistory = undoable<State, StoreAction>(reduce, {
    // The library counts the present as well.
    ...(undoSteps !== undefined && { limit: undoSteps + 1 }),
    filter: ({ type, withoutUndoStep }) => !withoutUndoStep && (startedBy?.includes(type) ?? true),
    groupBy: ({ type }) => (grouped.includes(type) ? type : null),
    // Else an undo also takes back what changed without an undo step of its own before the undone edit.
    syncFilter: true,
  });
  let hasBegun = false;
  return (history, action) => {
    // The library forgets, of the history that it is first called with, which group is under way.
    if (history && !hasBegun) reduceHistory(history, {} as StoreAction);
    hasBegun ||= history !== undefined;
    const next = reduceHistory(history, action);
    if (!history || next === history || !steppingTypes.includes(action.type)) return next;
    return newHistory(next.past, carryOver(revive(next.present), history.present), next.future);
  };
}
