import { expect, test } from 'vitest';
import { createTrainerStore } from './create-store.ts';
import { stateFromText, stateToText } from './root-reducer.ts';

test('the state survives as text', () => {
  const store = createTrainerStore();
  const state = stateFromText(stateToText(store.getState()));
  expect(state).toEqual(store.getState());
});
