import { combineReducers, legacy_createStore as createStore } from 'redux';
import { beforeEach, expect, test } from 'vitest';
import type { StoreAction } from './action.ts';
import { historyActions, withHistory } from './history.ts';

interface Recording {
  steps: number;
  cursor: number;
  isSaved: boolean;
}

const recording = (
  state: Recording = { steps: 0, cursor: 0, isSaved: false },
  { type }: StoreAction,
): Recording => {
  if (type === 'RECORD') return { ...state, steps: state.steps + 1 };
  if (type === 'MOVE_CURSOR') return { ...state, cursor: state.cursor + 1 };
  return type === 'SAVE' ? { ...state, isSaved: true } : state;
};
const variables = (state: string[] = [], { type, name }: StoreAction): string[] =>
  type === 'SET' ? [...state, String(name)] : state;

const create = (state?: any) =>
  createStore(
    combineReducers({
      recording: withHistory(recording, {
        undoSteps: 10,
        startedBy: ['RECORD'],
        carryOver: (restored, { isSaved }) => ({ ...restored, isSaved }),
      }),
      variables: withHistory(variables, { grouped: ['SET'] }),
    }),
    state,
  );
let store: ReturnType<typeof create>;
beforeEach(() => {
  store = create();
});

const dispatch = (...types: string[]) => {
  for (const type of types) store.dispatch({ type } as StoreAction);
};
const undo = () => store.dispatch(historyActions.undo() as StoreAction);
const redo = () => store.dispatch(historyActions.redo() as StoreAction);
const present = () => store.getState().recording.present;

test('ten undo steps are kept, the oldest goes first', () => {
  for (let step = 0; step < 12; step++) dispatch('RECORD');
  for (let step = 0; step < 12; step++) undo();
  expect(present().steps).toBe(2);
  for (let step = 0; step < 12; step++) redo();
  expect(present().steps).toBe(12);
});

test('an undo takes back the edit alone, not what moved before it nor what was saved since', () => {
  dispatch('RECORD', 'MOVE_CURSOR', 'MOVE_CURSOR', 'RECORD', 'SAVE');
  undo();
  expect(present()).toEqual({ steps: 1, cursor: 2, isSaved: true });
  redo();
  expect(present()).toEqual({ steps: 2, cursor: 2, isSaved: true });
});

test('one undo acts on both slices; grouped actions are one undo step, marked ones none', () => {
  const set = (name: string, marks: object = {}) => store.dispatch({ type: 'SET', name, ...marks });
  dispatch('RECORD');
  set('a');
  set('b');
  undo();
  expect([present().steps, store.getState().variables.present]).toEqual([0, []]);
  set('c', { withoutUndoStep: true });
  redo();
  expect([present().steps, store.getState().variables.present]).toEqual([1, ['a', 'b']]);
});

test('a store that goes on with the state of another one goes on with the same undo step', () => {
  store.dispatch({ type: 'SET', name: 'a' } as StoreAction);
  store = create(store.getState());
  store.dispatch({ type: 'SET', name: 'b' } as StoreAction);
  undo();
  expect(store.getState().variables.present).toEqual([]);
});
