import { newHistory } from 'redux-undo';
import { expect, test } from 'vitest';
import { JourneyFlows } from '../../model/steps/index.ts';
import type { StoreAction } from './action.ts';
import { createTrainerStore } from './create-store.ts';
import { historyActions } from './history.ts';
import { stateFromText, stateToText } from './root-reducer.ts';
import { fold, unfold } from './shared-text.ts';
import { allSlices } from './slices.ts';

test('a window continues with the state that it reads, its past included', () => {
  const state = createTrainerStore().getState();
  const before = state.recordingState.present;
  before.flowSteps.recordStep({ listener: 'wait', waitTimeMilliSeconds: 5 }, [0], 'add');
  const now = { ...before, flowSteps: Object.assign(new JourneyFlows(), before.flowSteps), activeURL: 'now' };
  now.flowSteps.steps = [...before.flowSteps.steps, ...before.flowSteps.steps];
  const text = stateToText({ ...state, recordingState: newHistory([before], now, []) });
  expect(text.split('waitTimeMilliSeconds')).toHaveLength(2);

  const window = createTrainerStore([], stateFromText(text, allSlices));
  const { present } = window.getState().recordingState;
  expect(present).toEqual(now);
  expect(present.flowSteps).toBeInstanceOf(JourneyFlows);
  window.dispatch(historyActions.undo() as StoreAction);
  const { flowSteps } = window.getState().recordingState.present;
  expect(flowSteps).toEqual(before.flowSteps);
  expect(flowSteps.steps[0]!.generateZerezuzezo()).toBe(before.flowSteps.steps[0]!.generateZerezuzezo());
});

test('names from outside and dates survive beside what is shared', () => {
  const twice = { inner: { deep: 1 } };
  const given = JSON.parse('{"__proto__":{"a":1},"constructor":"x","own":{"$shared":0}}');
  const value = { a: twice, b: [twice, twice.inner], given, date: new Date(0) };
  const back = unfold<typeof value>(JSON.parse(JSON.stringify(fold(value))));
  expect(back).toEqual({ ...value, date: new Date(0).toISOString() });
  expect(back.b).toEqual([back.a, back.a.inner]);
  expect(back.b[0]).toBe(back.a);
  expect(Object.keys(back.given)).toEqual(['__proto__', 'constructor', 'own']);
});
