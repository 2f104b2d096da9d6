import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { useRealTexts } from '../../../test/fake-shell.ts';
import { randomFrom } from '../../../test/random.ts';
import { runOwnFlow } from '../../execution/runs/flows.ts';
import { createDottedNamedMap, say } from '../../model/page/index.ts';
import {
  AssertStep,
  ClickStep,
  CONDITIONAL_TYPE_ELSEIF,
  CONDITIONAL_TYPE_IF,
  EchoStep,
  ElseStep,
  EndStep,
  type ExecuteFlowStep,
  JourneyFlows,
  SwitchContextToStep,
  type TrainerStep,
  translateToZereZuzezo,
} from '../../model/steps/index.ts';
import { setTrainerPorts, type TestBrowserPort } from '../host/ports.ts';
import { bindTrainingContext, TrainingContext, trainingContext } from '../host/training-context.ts';
import { createMainStore } from '../main/create-main-store.ts';
import { answerNewSteps } from '../recording/run-new-step.ts';
import {
  FlowActionTypes,
  INITIALIZE_TRAINING_SESSION,
  RESET_TRAINING_STATE,
  type StoreAction,
} from '../store/action.ts';
import { createTrainerStore } from '../store/create-store.ts';
import { historyActions } from '../store/history.ts';
import { getTotalLoopCount } from '../store/iterations.ts';
import type { ReplayResponse } from '../store/replay-response.ts';
import {
  goToStep,
  highlightElementInPage,
  playNewStep,
  playNextStep,
  playStep,
  playThroughStep,
  startPlay,
} from '../store/requests/replay.ts';
import { getNextStepIndex, getRecordedSteps, getVariables, isRecordingActive } from '../store/selectors.ts';
import { receiveFlows } from '../store/slices/flows.ts';
import { deleteStep, disableFlowItem } from '../store/slices/recording-state/actions.ts';
import { pausePlay, resetReplayResponse, setIterationContext, stopPlay } from '../store/slices/replay.ts';
import { getTrainingSessionInitialState, updateTrainingSession } from '../store/slices/training.ts';
import { addTrainingTab } from '../store/slices/training-context.ts';
import { saveVariableToSession } from '../store/slices/variables.ts';
import { bindStore, type TrainerStore } from '../store/store.ts';
import { fakeTrainerPorts } from '../testing/fake-ports.ts';
import { pauseRunningSteps, stopRun } from './commands.ts';
import { setStepCursor } from './cursor.ts';
import { answerReplayRequests } from './requests.ts';
import { shouldStop, translateStepResultForTrainer } from './step-result.ts';

let store: TrainerStore;
let ran: string[];
/** What steps give that do not simply pass, by their name. */
let results: Record<string, ReplayResponse | (() => Promise<ReplayResponse>)>;
/** What the last step of a run has led to. */
let atEnd: ReplayResponse | undefined;
const shortCircuit = vi.fn();
const cli = vi.fn();

const nameOf = (step: any): string | undefined => step.message ?? step.expectedValue;
const failed = { status: 'Failed', level: 'error', message: 'No.' } as const;

const testBrowser: Partial<TestBrowserPort> = {
  runStep: async (step, findOnly) => {
    const name = nameOf(step);
    const loop = Number(getVariables(store.getState())['web.runtime.flow_run_ordinal_index']?.value);
    // ELSE and END run like other steps and have no names.
    if (name) ran.push((findOnly ? '?' : '') + name + (loop > 0 ? loop : ''));
    const result = results[name ?? ''];
    return typeof result === 'function' ? result() : (result ?? { status: 'Passed', level: 'success' });
  },
  finishSteps: async () => atEnd,
  shortCircuitActiveStepsToPauseFaster: async () => {},
  shortCircuitStepRetries: () => {},
  setShortCircuitingOfStepExecution: shortCircuit,
};

beforeAll(useRealTexts);
beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  for (const level of ['debug', 'log', 'warn', 'error'] as const) {
    vi.spyOn(console, level).mockImplementation(() => {});
  }
  ran = [];
  results = {};
  atEnd = undefined;
  setTrainerPorts(
    fakeTrainerPorts({ testBrowser: testBrowser as TestBrowserPort, cli: { postMessage: cli } }),
  );
  answerReplayRequests();
  answerNewSteps();
});
afterEach(() => vi.useRealTimers());

/**
 * A test by the names of its steps: "-a" is disabled, "IF a", "ELSEIF a", "ELSE" and "END" are conditions, and
 * "2x a b" is a flow of the steps a and b that runs twice, "oncex a b" one that does not repeat.
 */
function load(steps: string, cursor = [0]): void {
  const flowSteps = new JourneyFlows();
  for (const text of steps.split(', ')) {
    const [, times, inner] = /^-?(\w+)x (.*)$/.exec(text) ?? [];
    if (inner) {
      const script = inner
        .split(' ')
        .map(name => `echo("${name}")`)
        .join('\n');
      const flow = { invariant_id: text, flow_type: 'zerezuzezo', reusable: true, script };
      const iteration = times === 'once' ? {} : { iteration_type: 'fixed', iteration_value: times };
      flowSteps.importFlow(flow, undefined, {}, {}, {}, iteration);
    } else flowSteps.steps.push(stepOf(text));
  }
  const state = createTrainerStore().getState();
  const present = { ...state.recordingState.present, flowSteps, nextStepIndex: cursor };
  store = createMainStore({ ...state, recordingState: { ...state.recordingState, present } });
  bindStore(store);
  bindTrainingContext(new TrainingContext());
}

function stepOf(text: string): TrainerStep {
  const [kind = '', name] = text.replace('-', '').split(' ');
  const wrapInConditionalType = kind === 'IF' ? CONDITIONAL_TYPE_IF : CONDITIONAL_TYPE_ELSEIF;
  const condition = { expectedValue: name, wrapInConditional: true, wrapInConditionalType };
  const branches: Record<string, () => TrainerStep> = {
    ELSE: () => new ElseStep(),
    END: () => new EndStep(),
  };
  const step = name
    ? new AssertStep({ type: 'location' } as never, condition)
    : (branches[kind]?.() ?? new EchoStep(kind));
  step.setDisabled(text.startsWith('-'));
  return step;
}

async function play(request = startPlay()): Promise<string> {
  const run = store.dispatch(request);
  await vi.runAllTimersAsync();
  await run;
  return ran.join(' ');
}
const cursor = () => getNextStepIndex(store.getState());
const replay = () => store.getState().replay;

test.each([
  ['a, -b, c', '', 'a c'],
  ['IF x, a, ELSEIF y, b, ELSE, c, END, d', '', 'x a d'],
  ['IF x, a, ELSEIF y, b, ELSEIF z, c, ELSE, d, END, e', 'x y', 'x y z c e'],
  ['IF x, a, ELSE, b, END, c', 'x', 'x b c'],
  ['IF x, IF y, a, ELSE, b, END, c, ELSE, d, END, e', 'x', 'x d e'],
  ['IF x, a, ELSE, 2x b c, END', '', 'x a'],
  ['-IF x, a, ELSE, b, END, c', '', 'a c'],
  ['IF x, -IF y, a, ELSE, b, END, c', 'x', 'x b c'],
  ['3x a b, c', '', 'a1 b1 a2 b2 a3 b3 c'],
  ['0x a, 1x b, c', '', 'b1 c'],
  ['2x a, oncex b, c', '', 'a1 a2 b1 c'],
  ['a, b, c', 'b', 'a b'],
])('%s with failing "%s" runs %s', async (steps, failing, expected) => {
  load(steps);
  for (const name of failing.split(' ').filter(Boolean)) results[name] = failed;
  expect(await play()).toBe(expected);
  expect(replay()).toMatchObject({ running: false, iterationContexts: {} });
  expect(replay().runningStepIndex).toBeUndefined();
});

test.each([
  ['a, b, c', [0], playThroughStep([1]), 'a b', [2]],
  ['a, b, c', [2], playThroughStep([1]), '', [2]],
  ['a, 2x b c, d', [0], playThroughStep([1, 0]), 'a b1', [1, 1]],
  ['a, b, c', [3], playStep([1]), 'b', [3]],
  ['a, b, c', [1], playStep([1]), 'b', [2]],
  ['a, 2x b c, d', [3], playStep([1]), 'b1 c1 b2 c2', [3]],
  ['IF x, a, ELSEIF y, b, END', [5], playStep([2]), 'y', [5]],
  ['IF x, a, ELSEIF y, b, ELSE, c, END, d', [1], startPlay(), 'a d', [8]],
  ['a, b', [1], playNextStep(), 'b', [2]],
  ['a, b', [2], playNextStep(), '', [2]],
  ['2x a b, c', [0], playNextStep(), '', [0, 0]],
  ['2x a b, c', [0, 1], playNextStep(), 'b1', [0, 2]],
  ['a, -2x b c, d', [1], startPlay(), 'd', [3]],
])('%s from %j: %j', async (steps, from, request, expected, to) => {
  load(steps, from);
  if (steps.includes('-2x')) store.dispatch(disableFlowItem([1]));
  expect(await play(request)).toBe(expected);
  expect(cursor()).toEqual(to);
  expect(replay().running).toBe(false);
});

test.each([
  ['a, b, c', 'a b', [2], 'c'],
  ['a, b', 'a b', [2], ''],
  ['IF x, b, a, END, c', 'x b', [2], 'a c'],
  ['2x a b, c', 'a1 b1', [0, 2], 'a2 b2'],
])(
  '%s: a failed step lies behind the cursor, from where the next run goes on',
  async (steps, expected, to, rest) => {
    load(steps);
    results.b = failed;
    expect(await play()).toBe(expected);
    expect(cursor()).toEqual(to);
    expect(replay()).toMatchObject({ running: false, replayResponse: failed });
    ran = [];
    expect(await play()).toBe(rest);
  },
);

test('a flow of which nobody can tell how often it runs is a failure', async () => {
  load('a, manyx b c, d');
  expect(await play()).toBe('a');
  expect(replay().replayResponse).toMatchObject({
    level: 'error',
    message: expect.stringContaining('"many"'),
  });
});

test('a flow that runs only in the cloud is a failure here, not a step that has passed', async () => {
  load('a, b');
  const flow = { invariant_id: 'check', flow_type: 'broken_links', reusable: true, script: '' };
  store.getState().recordingState.present.flowSteps.importFlow(flow, [1]);
  expect(await play()).toBe('a');
  expect(replay().replayResponse).toMatchObject({ level: 'error', status: 'Failed' });
});

test('a failure stops the run, also when its message gives way to another one at once', async () => {
  load('a, b');
  results.a = failed;
  store.subscribe(() => {
    if (replay().running && replay().replayResponse.level) store.dispatch(resetReplayResponse());
  });
  expect(await play()).toBe('a');
  expect(replay().running).toBe(false);
});

test('a condition that could not be judged takes no branch', async () => {
  load('IF x, a, ELSE, b, END');
  results.x = { ...failed, isConditionalFailure: true };
  expect(await play()).toBe('x');
  expect(replay().replayResponse.level).toBe('error');
});

test.each([
  ['while its condition is judged', 'x', failed, 'x', 'b c'],
  ['before its condition is judged', 'x', { status: 'Skipped', level: 'success' }, 'x', 'x a c'],
  ['in a branch', 'a', { status: 'Passed', level: 'success' }, 'x a', 'c'],
] as const)('a run that was paused %s takes the right branch', async (_, name, result, before, after) => {
  load('z, IF x, a, ELSE, b, END, c', [1]);
  results[name] = async () => {
    store.dispatch(pausePlay());
    return result;
  };
  expect(await play()).toBe(before);
  ran = [];
  results = {};
  // To play one step again in between changes nothing.
  expect(await play(playStep([0]))).toBe('z');
  ran = [];
  expect(await play()).toBe(after);
});

test.each([
  ['step by step', playNextStep()],
  ['up to its condition', playThroughStep([0])],
])('a run %s goes on in the branch that its conditions gave', async (_, first) => {
  load('IF x, a, ELSEIF y, b, ELSE, c, END, d');
  results.x = failed;
  await play(first);
  while (cursor()[0]! < 4) await play(playNextStep());
  expect(await play()).toBe('x y b d');
});

test.each([
  ['before the cursor', 0, 'b c'],
  ['behind it', 6, 'b'],
])('a step that is deleted %s leaves the branch that a condition gave', async (_, position, after) => {
  load('z, IF x, a, ELSE, b, END, c', [1]);
  results.x = failed;
  await play(playNextStep());
  ran = [];
  store.dispatch(deleteStep([position]));
  expect(await play()).toBe(after);
});

/** Steps as they may be saved, with names that are used once. */
function anySteps(upTo: (limit: number) => number, names = { next: 0 }, depth = 0): string[] {
  const name = () => `s${names.next++}`;
  const block = () => anySteps(upTo, names, depth + 1);
  return Array.from({ length: upTo(3) + (depth ? 0 : 2) }, () => {
    if (depth === 3 || upTo(2)) return [upTo(5) ? name() : `-${name()}`];
    const elseIfs = Array.from({ length: upTo(3) }, () => [`ELSEIF ${name()}`, ...block()]).flat();
    return [`IF ${name()}`, ...block(), ...elseIfs, ...(upTo(2) ? ['ELSE', ...block()] : []), 'END'];
  }).flat();
}

test('a run beside the trainer takes the same branches of any test', async () => {
  for (let seed = 1; seed <= 150; seed++) {
    const random = randomFrom(seed);
    const upTo = (limit: number) => Math.floor(random() * limit);
    const steps = anySteps(upTo);
    ran = [];
    results = {};
    for (const [, name = ''] of steps.join().matchAll(/IF (\w+)/g)) if (upTo(2)) results[name] = failed;
    load(steps.join(', '));
    const script = translateToZereZuzezo(getRecordedSteps(store.getState()));
    const replayed = await play();
    const beside: string[] = [];
    const perform = async (step: { toStepDescriptor(): object }) => {
      const [name = ''] = /\bs\d+\b/.exec(JSON.stringify(step.toStepDescriptor())) ?? [];
      if (name) beside.push(name);
      return { status: results[name] ? 'Failed' : 'Passed', logInfo: '' } as never;
    };
    await runOwnFlow({ script }, {
      variables: createDottedNamedMap({}),
      perform,
      report: () => true,
    } as never);
    expect(beside.join(' '), `${seed}: ${steps.join(', ')}`).toBe(replayed);
  }
});

test('what the last step has led to is told at the end of the run', async () => {
  load('a, b');
  atEnd = { ...failed, isOfStepBefore: true };
  expect(await play()).toBe('a b');
  expect(replay().replayResponse).toBe(atEnd);
  expect(replay().running).toBe(false);
});

test('a step that a pause did not wait for has failed: it is told before another one runs', async () => {
  load('a, b');
  results.a = { ...failed, isOfStepBefore: true };
  expect(await play()).toBe('a');
  expect([cursor(), replay().replayResponse.level]).toEqual([[0], 'error']);
});

test('a condition that has just been added is tried out, also where a run might pass it over', async () => {
  load('IF x, a, ELSEIF y, b, ELSE, END', [2]);
  expect(await play(playNewStep([2]))).toBe('y');
  expect(cursor()).toEqual([3]);
});

test('step by step, a flow begins anew at its end until it has run often enough', async () => {
  load('2x a, b');
  const positions = [];
  for (let step = 0; step < 7; step++) {
    await play(playNextStep());
    positions.push(cursor().join('.'));
  }
  expect(positions).toEqual(['0.0', '0.1', '0', '0.0', '0.1', '1', '2']);
  expect(ran).toEqual(['a1', 'a2', 'b']);
});

test.each([
  ['before it', [0], 'z a1 b1 a2 b2 a3 b3 c'],
  ['to it', [1], 'a1 b1 a2 b2 a3 b3 c'],
  ['inside of it', [1, 0], 'a2 b2 a3 b3 c'],
])('a flow whose second iteration has failed: once the cursor was moved %s', async (_, to, expected) => {
  load('z, 3x a b, c');
  results.b = async () => (ran.includes('b2') ? failed : { status: 'Passed', level: 'success' });
  expect(await play()).toBe('z a1 b1 a2 b2');
  results = {};
  await store.dispatch(goToStep(to, true));
  ran = [];
  expect(await play()).toBe(expected);
});

test('an iteration that the user has chosen is the first one of the next run', async () => {
  load('z, 3x a b, c', [3]);
  const [, flow] = store.getState().recordingState.present.flowSteps.steps;
  const { instanceId } = flow as ExecuteFlowStep;
  store.dispatch(setIterationContext(instanceId, { ordinalCurrentLoopIndex: 2 }));
  await store.dispatch(goToStep([1], true));
  expect(await play()).toBe('a b a b c');
});

test('a step that is played again does not move the cursor of the session that was opened meanwhile', async () => {
  load('a, b, c', [3]);
  results.a = async () => {
    store.dispatch(stopPlay());
    store.dispatch(updateTrainingSession({ id: 'next' }));
    return { status: 'Passed', level: 'success' };
  };
  expect(await play(playStep([0]))).toBe('a');
  expect(cursor()).toEqual([0]);
});

test('to play a whole flow again leaves its iterations where a pause has held them up', async () => {
  load('z, 3x a b, c');
  results.a = async () => {
    if (ran.includes('a2')) store.dispatch(pausePlay());
    return { status: 'Passed', level: 'success' };
  };
  expect(await play()).toBe('z a1 b1 a2');
  results = {};
  ran = [];
  // The list shows the steps of the flow by now.
  expect(await play(playStep([1]))).toBe('a1 b1 a2 b2 a3 b3');
  ran = [];
  expect(await play()).toBe('b2 a3 b3 c');
});

test('a pause lets the step end, and one that comes too late does not hold up the next run', async () => {
  load('a, b, c');
  results.a = async () => {
    store.dispatch(pausePlay());
    return { status: 'Passed', level: 'success' };
  };
  expect(await play()).toBe('a');
  expect(replay()).toMatchObject({ running: false, pauseRequested: false });
  store.dispatch(pausePlay());
  await store.dispatch(pauseRunningSteps());
  expect(shortCircuit).toHaveBeenLastCalledWith(true);
  expect(await play()).toBe('a b c');
  expect(shortCircuit).toHaveBeenLastCalledWith(false);
});

test('a step that a pause has broken off is the next one', async () => {
  load('a, b, c');
  results.b = async () => {
    store.dispatch(pausePlay());
    return { status: 'Skipped', level: 'success' };
  };
  expect(await play()).toBe('a b');
  expect(getNextStepIndex(store.getState())).toEqual([1]);
});

test('a run that is stopped stays so, also when another session has begun meanwhile', async () => {
  load('a, b, c');
  results.a = async () => {
    store.dispatch(stopRun(trainingContext));
    return failed;
  };
  expect(await play()).toBe('a');
  expect(cursor()).toEqual([0]);
  expect(replay()).toMatchObject({ running: false, replayResponse: {} });

  results = {
    b: async () => {
      store.dispatch({ type: RESET_TRAINING_STATE });
      const trainingSessionState = { trainingSession: getTrainingSessionInitialState() };
      store.dispatch({ type: INITIALIZE_TRAINING_SESSION, trainingSessionState });
      return { status: 'Passed', level: 'success' };
    },
  };
  expect(await play()).toBe('a a b');
  expect(cursor()).toEqual([0]);
  expect(replay()).toMatchObject({ running: false, replayResponse: {} });
});

test('while a run is under way no window can begin another one', async () => {
  load('a, b');
  const first = store.dispatch(startPlay());
  await vi.advanceTimersByTimeAsync(100);
  await store.dispatch(startPlay());
  await vi.runAllTimersAsync();
  await first;
  expect(ran).toEqual(['a', 'b']);
});

test('an exception ends the run, and the session goes on as the user left it', async () => {
  load('a, b');
  store.dispatch({ type: 'UNPAUSE_ACTIVE_RECORDING' });
  results.a = async () => {
    expect(isRecordingActive(store.getState())).toBe(false);
    throw new Error('Unhandled step execution status: Odd');
  };
  expect(await play(playNewStep([0]))).toBe('a');
  expect(replay()).toMatchObject({
    running: false,
    toggleRequested: false,
    replayResponse: { level: 'error', message: expect.stringContaining('Odd') },
  });
  expect(isRecordingActive(store.getState())).toBe(true);
});

test('the trainer has the keyboard again before anything is recorded; for a check it never loses it', async () => {
  load('END, IF check');
  store.dispatch({ type: 'UNPAUSE_ACTIVE_RECORDING' });
  const given: string[] = [];
  const toPage = vi.spyOn(trainingContext, 'focusOnCurrentTab');
  toPage.mockImplementation(isOnlySeen => void given.push(isOnlySeen ? 'nobody' : 'page'));
  const focus = () => given.push(isRecordingActive(store.getState()) ? 'too late' : 'trainer');
  const ports = { testBrowser: testBrowser as TestBrowserPort, trainerWindow: { focus } as never };
  setTrainerPorts(fakeTrainerPorts(ports));
  for (const at of [0, 1]) await play(playNewStep([at]));
  expect(given).toEqual(['page', 'trainer', 'nobody', 'trainer']);
});

test.each([
  ['another step', [2], 'a b'],
  ['the step itself', [0], 'a b c'],
])('%s that is deleted while a step runs takes nothing with it', async (_, index, expected) => {
  load('a, b, c');
  results.a = async () => ({ status: 'Passed', level: 'success', event: deleteStep(index) });
  expect(await play()).toBe(expected);
});

test('an undo while a step runs lets no step out', async () => {
  load('x, a, b, c');
  store.dispatch({ type: FlowActionTypes.RECORD_FLOW_ITEM, item: { listener: 'echo', message: 'new' } });
  store.dispatch(setStepCursor({ stepIndex: [2] }));
  results.a = async () => {
    store.dispatch(historyActions.undo() as StoreAction);
    return { status: 'Passed', level: 'success' };
  };
  expect(await play()).toBe('a b c');
  expect(cursor()).toEqual([4]);
});

test('a step of an earlier version learns what its element is known by, without an undo step', async () => {
  load('a, b');
  const selector = { uuid: 'u', text: 'Delete', own_row: '1/2 ann,' };
  for (const name of ['a', 'b']) results[name] = { status: 'Passed', level: 'success', learned: selector };
  const { present } = store.getState().recordingState;
  const click = new ClickStep({ selector: { uuid: 'u', text: 'Delete' } } as never);
  present.flowSteps.steps[0] = Object.assign(click, { message: 'a' });
  const undoSteps = store.getState().recordingState.past.length;
  expect(await play()).toBe('a b');
  const { past, present: now } = store.getState().recordingState;
  expect([past.length, now.testPristine, cursor()]).toEqual([undoSteps, false, [2]]);
  expect(now.flowSteps.steps[0]).toMatchObject({ findDescriptor: { selector } });
});

test.each([
  ['of this test alone', 'oncex a', { 'oncex a': { count: 0 } }, true],
  ['that another test runs, too', 'oncex a', { 'oncex a': { count: 1 } }, false],
  ['of which nobody knows who runs it', 'oncex a', {}, false],
  ['that comes twice', 'oncex a, oncex a', { 'oncex a': { count: 0 } }, false],
  ['that repeats', '2x a', { '2x a': { count: 0 } }, false],
])('a step of a flow %s learns: %s', async (_, steps, usage, learns) => {
  load(steps);
  store.dispatch(receiveFlows([], usage));
  results.a = { status: 'Passed', level: 'success', learned: { uuid: 'u' } };
  await play();
  expect(Boolean(replay().replayResponse.remark)).toBe(learns);
});

test.each([
  ['a, name, a, password, a', 'name', 'If the page is still logged in'],
  ['a, name, a, password, a', 'password', 'If the page is still logged in'],
  ['password, name, a, password', 'name', undefined],
  ['name, a, a, a, a, a, password', 'name', 'If only new visitors see it'],
  ['a, name, a', 'name', 'If only new visitors see it'],
  ['name, a, password', 'a', undefined],
])(
  'of %s, %s is not there: what the page may know from before is mentioned: %s',
  async (names, missed, hint) => {
    load(names);
    const { steps } = store.getState().recordingState.present.flowSteps;
    for (const [at, name] of names.split(', ').entries()) {
      const selector = { tag_name: 'input', inputElementType: name };
      if (name !== 'a')
        steps[at] = Object.assign(new ClickStep({ type: 'find_one', selector } as never), { message: name });
    }
    const before = names.split(', ').lastIndexOf(missed);
    store.dispatch(setStepCursor({ stepIndex: [before] }));
    results[missed] = { ...failed, said: say`Could not find it.` };
    await play();
    expect(replay().replayResponse.message?.match(/If [^,]+/)?.[0]).toBe(hint);
  },
);

test('finding a step’s element runs nothing, and ends also when it fails', async () => {
  load('a');
  results.a = async () => {
    expect(replay().searchingForElement).toBe(true);
    throw new Error('Gone');
  };
  expect(await play(highlightElementInPage([0]))).toBe('?a');
  expect(replay()).toMatchObject({ searchingForElement: false, replayResponse: { message: 'Gone' } });
  expect(cursor()).toEqual([0]);
});

test('the test browser’s tab and frame follow the cursor', async () => {
  load('a, b, c');
  const switchToTab = new SwitchContextToStep({
    type: 'find_tab',
    foundTabSelectors: { uuid: 'second' },
  } as never);
  store.getState().recordingState.present.flowSteps.steps.splice(1, 1, switchToTab);
  for (const [id, uuid] of [
    ['initial', 'initial'],
    ['page2', 'second'],
  ] as const) {
    store.dispatch(addTrainingTab({ id }, uuid));
  }
  const tabs = [];
  for (const position of [2, 1, 3]) {
    trainingContext.setCurrentFrame('inner');
    await store.dispatch(goToStep([position]));
    tabs.push([trainingContext.getCurrentTab(), trainingContext.getCurrentFrame()]);
  }
  expect(tabs).toEqual([
    ['page2', 0],
    ['initial', 0],
    ['page2', 0],
  ]);
});

test.each([
  ['fixed', '3', 3],
  ['fixed', '0', undefined],
  ['fixed', 1.5, undefined],
  ['variable', 'user.times', 2],
  ['variable', 'times', 2],
  ['variable', 'unknown', undefined],
  ['none', 7, 1],
  ['list', 'rows', undefined],
])('%s %j runs %j times', (iteration_type, iteration_value, expected) => {
  load('1x a');
  const times = { name: 'user.times', humanizedName: 'times', value: '2' };
  store.dispatch(saveVariableToSession(times));
  const [step] = store.getState().recordingState.present.flowSteps.steps;
  Object.assign(step!, { iterationConfig: { iteration_type, iteration_value } });
  expect(getTotalLoopCount(store.getState(), [0, 0])).toBe(expected);
});

test('results of steps as the user reads them', () => {
  const reason = { assertResult: { success: false, shortReason: 'it is 4' } };
  expect(translateStepResultForTrainer({ status: 'Failed', logInfo: 'log', ...reason })).toMatchObject({
    level: 'error',
    success: false,
    message: 'Assertion failed: it is 4',
  });
  expect(translateStepResultForTrainer({ status: 'Failed', logInfo: 'log' }).message).toBe('log');
  expect(translateStepResultForTrainer({ status: 'Skipped' })).toMatchObject({
    level: 'success',
    success: true,
  });
  expect(() => translateStepResultForTrainer({ status: 'Pending' })).toThrow(
    'Unhandled step execution status: Pending',
  );
  expect(() => translateStepResultForTrainer('Passed')).toThrow('not in correct format');

  expect(shouldStop({ level: 'warning' })).toBe(false);
  expect(shouldStop({ level: 'error' })).toBe(true);
  expect(shouldStop({ level: 'error', onFailure: 'ContinueWithWarning' })).toBe(false);
  expect(shouldStop({ level: 'error', isConditional: true })).toBe(false);
  expect(shouldStop({ level: 'error', isConditional: true, isConditionalFailure: true })).toBe(true);
});
