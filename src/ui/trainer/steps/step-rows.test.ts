import { expect, test, vi } from 'vitest';
import { named, phraseOf, quoted, say, setErrorReporter, variableNamed } from '../../../model/page/index.ts';
import { type ExecuteFlowStep, getStepsForFlow } from '../../../model/steps/index.ts';
import { OnFailure } from '../../../model/steps/script/index.ts';
import type { ReplayResponse } from '../../../trainer/store/replay-response.ts';
import { getFlowSteps, getRecordedSteps } from '../../../trainer/store/selectors.ts';
import {
  deleteStep,
  moveStep,
  saveStepDescription,
  selectStepForBulkAction,
} from '../../../trainer/store/slices/recording-state/actions.ts';
import {
  pausePlay,
  removeIterationContext,
  setIterationContext,
  setReplayResponse,
  setRunningStep,
  setTargetIndex,
  stopPlay,
} from '../../../trainer/store/slices/replay.ts';
import type { TrainerStore } from '../../../trainer/store/store.ts';
import { openSession } from '../sample-sessions.ts';
import { buildStepListEntries } from './list-entries.ts';
import { GAP, partsOf } from './sentence-parts.ts';
import { type StepRow, toStepRows } from './step-rows.ts';
import { StepRuns } from './step-runs.ts';

const VARIABLES = {};
const presence = 'find_one({selector: {tag_name: "a", uuid: "a"}}).evaluate_presence("present")';

function openTest(...flows: Parameters<typeof openSession>[0]): TrainerStore {
  setErrorReporter({ critical: vi.fn(), error: vi.fn(), warning: vi.fn(), info: vi.fn() });
  return openSession(flows);
}

function rowsOf(store: TrainerStore, before?: StepRow[]): StepRow[] {
  const flowSteps = getFlowSteps(store.getState());
  return toStepRows(buildStepListEntries(VARIABLES, flowSteps, [], [0]), flowSteps, before);
}

test('steps inside conditions stand further in', () => {
  const store = openTest([
    `${presence}.conditional_if()`,
    `${presence}.conditional_if()`,
    'wait(1)',
    '//conditional_end()',
    'conditional_end()',
    `conditional_else().${presence}.conditional_else_if()`,
    'wait(1)',
    'conditional_else()',
    'wait(1)',
    'conditional_end()',
    'wait(1)',
  ]);
  expect(rowsOf(store).map(({ depth }) => depth)).toEqual([0, 1, 2, 2, 1, 0, 1, 0, 1, 0, 0]);
});

test('an edit leaves the rows of all other steps as they are', () => {
  const store = openTest(['wait(1)', 'wait(2)', 'wait(3)']);
  const before = rowsOf(store);
  store.dispatch(saveStepDescription('second', [1]));
  const after = rowsOf(store, before);
  expect(after.map((row, at) => row === before[at])).toEqual([true, false, true]);
  expect(after.map(({ key }) => key)).toEqual(before.map(({ key }) => key));
});

test('a run is remembered step by step, until it is repeated from there', () => {
  const store = openTest(['wait(1)', 'wait(2)', 'wait(3)', 'wait(4)']);
  const runs = new StepRuns(store);
  const outcomes = () => getRecordedSteps(store.getState()).map(step => runs.of(step)?.outcome);
  const responses = [
    { level: 'success', status: 'Passed' },
    { level: 'success', status: 'Passed', find: { healedSelector: {} } },
    { level: 'error', status: 'Failed', message: 'no', isConditional: true },
    { level: 'error', status: 'Failed', message: 'no' },
  ];
  for (const [at, response] of responses.entries()) {
    store.dispatch(setRunningStep([at]));
    store.dispatch(setReplayResponse(response as never));
    store.dispatch(setReplayResponse({ level: 'success', message: 'All changes saved' }));
  }
  store.dispatch(setRunningStep());
  store.dispatch(saveStepDescription('first', [0]));
  expect(outcomes()).toEqual(['passed', 'healed', 'unmet', 'failed']);
  store.dispatch({ type: 'GO_TO_STEP', stepIndex: [2] } as never);
  store.dispatch(setTargetIndex(4));
  expect(outcomes()).toEqual(['passed', 'healed', undefined, undefined]);
});

test.each([
  ['all but the branch that was not taken', [0, 1, 4, 5, 6], 'passed'],
  ['not one that was changed since', [1, 4, 5, 6], undefined],
])('a flow has passed with its steps: %s', (_, played, outcome) => {
  const script = ['wait(1)', `${presence}.conditional_if()`, 'wait(2)', 'conditional_else()', 'wait(3)'];
  script.push('conditional_end()', 'wait(4)');
  const flow = { flow_type: 'zerezuzezo', reusable: true, invariant_id: 'f', script: script.join('\n') };
  const store = openTest(flow);
  const runs = new StepRuns(store);
  for (const at of played) {
    store.dispatch(setRunningStep([0, at]));
    store.dispatch(setReplayResponse({ level: 'success', status: 'Passed' }));
  }
  expect(runs.ofFlow(getFlowSteps(store.getState()), [0])?.outcome).toBe(outcome);
});

test('a round that has failed stays so, also when the loop goes on after a pause', () => {
  const flow = { flow_type: 'zerezuzezo', reusable: true, invariant_id: 'f', script: 'wait(1)\nwait(2)' };
  const store = openTest(flow);
  const runs = new StepRuns(store);
  const [use] = getRecordedSteps(store.getState()) as ExecuteFlowStep[];
  const [first] = getStepsForFlow(getFlowSteps(store.getState()), 'f');
  const playFrom = (stepIndex: number[]) => {
    store.dispatch(stopPlay());
    store.dispatch({ type: 'GO_TO_STEP', stepIndex });
    store.dispatch(setTargetIndex(1));
  };
  const run = (round: number, at: number, level: 'success' | 'error' = 'success') => {
    store.dispatch(setIterationContext(use!.instanceId, { ordinalCurrentLoopIndex: round }));
    store.dispatch(setRunningStep([0, at]));
    store.dispatch(setReplayResponse({ level, status: level === 'error' ? 'Failed' : 'Passed' }));
  };
  playFrom([0]);
  run(1, 0, 'error');
  run(1, 1);
  run(2, 0);
  playFrom([0, 1]);
  run(2, 1);
  run(3, 0);
  expect(runs.of(first!)).toMatchObject({ outcome: 'failed', rounds: { failed: 1, count: 3 } });
  store.dispatch(removeIterationContext(use!.instanceId));
  playFrom([0]);
  expect(runs.of(first!)).toBeUndefined();
});

test('how a step went in its flow is over when it runs without the flow', () => {
  const store = openTest({ flow_type: 'zerezuzezo', reusable: true, invariant_id: 'f', script: 'wait(1)' });
  const runs = new StepRuns(store);
  store.dispatch(setRunningStep([0, 0]));
  store.dispatch(setReplayResponse({ level: 'error', status: 'Failed' }));
  store.dispatch(moveStep([0, 0], [0]));
  const [step] = getRecordedSteps(store.getState());
  expect(runs.of(step!)?.outcome).toBe('failed');
  store.dispatch({ type: 'GO_TO_STEP', stepIndex: [0] });
  store.dispatch(setTargetIndex(1));
  expect(runs.of(step!)).toBeUndefined();
});

test('a replay that goes on after a pause is summed up as a whole', () => {
  const store = openTest(['wait(1)', 'wait(2)', 'wait(3)']);
  const runs = new StepRuns(store);
  const run = (at: number, response: ReplayResponse = { level: 'success', status: 'Passed' }) => {
    store.dispatch(setRunningStep([at]));
    store.dispatch(setReplayResponse(response));
    store.dispatch({ type: 'GO_TO_STEP', stepIndex: [at + 1] });
  };
  store.dispatch(setTargetIndex(3));
  run(0, { level: 'error', status: 'Failed', onFailure: OnFailure.FailTestAtEnd });
  run(1);
  store.dispatch(pausePlay());
  store.dispatch(stopPlay());
  expect(runs.summary).toBeUndefined();
  store.dispatch(setTargetIndex(3));
  run(2);
  store.dispatch(stopPlay());
  expect(runs.summary).toMatchObject({ outcome: 'failed', steps: 3, failed: 1 });
});

test.each([
  ['a step has another description', saveStepDescription('first', [0]), false],
  ['a step has gone', deleteStep([1]), false],
  ['a step is selected', selectStepForBulkAction({ stepIndex: [0] }), true],
  ['the test is saved', { type: 'TRAINING_SAVE_PERFORMED', success: true }, true],
])('how a replay went is said of the test that it has run: %s', (_, action, isSaid) => {
  const store = openTest(['wait(1)', 'wait(2)']);
  const runs = new StepRuns(store);
  store.dispatch(setTargetIndex(2));
  store.dispatch(setRunningStep([0]));
  store.dispatch(setReplayResponse({ level: 'success', status: 'Passed' }));
  store.dispatch(stopPlay());
  expect(runs.summary).toMatchObject({ outcome: 'passed' });
  store.dispatch(action as never);
  expect(runs.summary !== undefined).toBe(isSaid);
});

const logIn = say`the ${phraseOf('{} button', named('Log in'))}`;
test.each([
  [say`<b>Click</b> on ${logIn}`, '*Click* on the [“Log in”] button'],
  [say`<b>Ctrl+right click</b> on ${logIn}`, '*Ctrl+right click* on the [“Log in”] button'],
  [say`<b>Enter</b> ${quoted('a "b"')} in ${logIn}`, '*Enter* <“a "b"”> in the [“Log in”] button'],
  [say`<b>ELSE IF</b> ${logIn} is present`, '*ELSE IF* the [“Log in”] button is present'],
  [say`<b>Enter</b> ${quoted('{{@name}}!')}`, '*Enter* <“>{name}<!”>'],
  [say`<b>Set</b> variable ${variableNamed('total')} to ${quoted('a')}`, '*Set* variable {total} to <“a”>'],
  [say`<b>Set</b> variable ${quoted(GAP)} to ${quoted(GAP)}`, '*Set* variable _ to _'],
])('%j', (sentence, expected) => {
  const signs = { verb: '**', target: '[]', value: '<>', variable: '{}', gap: '_', quiet: '', text: '' };
  const shown = partsOf(sentence).map(({ kind, text }) => {
    const [open = '', close = ''] = signs[kind];
    return `${open}${text}${close}`;
  });
  expect(shown.join('')).toBe(expected);
});
