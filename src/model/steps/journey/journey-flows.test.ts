import { beforeEach, expect, test, vi } from 'vitest';
import { withIdSource } from '../../page/index.ts';
import {
  deepCopy,
  type ExecuteFlowStep,
  type Flow,
  getFlattenedSteps,
  getResolvedFlowParametersMap,
  getStepsForIndex,
  JourneyFlows,
  resetFlowInstanceIdIncrementer,
  reviveJourneyFlows,
  type StepIndex,
} from '../index.ts';

const waits = (...times: number[]) => times.map(time => `wait(${time})`).join('\n');
const primary: Flow = { id: 'p1', invariant_id: 'p', flow_type: 'zerezuzezo', script: waits(1, 2, 3) };
const reusable: Flow = {
  id: 'r1',
  invariant_id: 'r',
  flow_type: 'zerezuzezo',
  reusable: true,
  description: 'Log in',
  script: waits(10, 11),
  parameters: [{ name: 'who', default_value: 'Ann' }],
};

/** 1, 2, 3, then two uses of the reusable flow. */
function journeyOf(...flows: Flow[]): JourneyFlows {
  const journey = new JourneyFlows();
  for (const flow of flows) journey.importFlow(flow);
  return journey;
}
const test5 = () => journeyOf(primary, reusable, reusable);
const outline = ({ steps }: { steps: any[] }) =>
  steps.map(step => step.waitTimeMilliSeconds ?? `flow ${step.flowInvariantId}`);
const inside = (journey: JourneyFlows) => outline(journey.importedFlowInfo.r!.flowSteps);
const flowStep = (journey: JourneyFlows, position: number) => journey.steps[position] as ExecuteFlowStep;
const wait = (waitTimeMilliSeconds: number) => ({ listener: 'wait', waitTimeMilliSeconds });

beforeEach(resetFlowInstanceIdIncrementer);

test('a reusable flow is one step for each use and one list of steps for all of them', () => {
  const journey = journeyOf(primary, reusable);
  expect(journey.importFlow(reusable, [0])).toBeUndefined();
  expect(outline(journey)).toEqual(['flow r', 1, 2, 3, 'flow r']);
  expect([flowStep(journey, 4).instanceId, flowStep(journey, 0).instanceId]).toEqual(['0', '1']);
  expect(getFlattenedSteps(journey).map(({ index }) => index)).toEqual([
    [0, 0],
    [0, 1],
    [1],
    [2],
    [3],
    [4, 0],
    [4, 1],
  ]);
  expect(getStepsForIndex(journey, [0, 1]).map(entry => entry.index)).toEqual([[], [0]]);
  expect(getStepsForIndex(journey, [9, 0])).toEqual([{ index: [] }, { index: [9] }]);
  expect(getStepsForIndex(journey, undefined)).toEqual([]);
});

test('steps are recorded where the index leads, into the shared list too', () => {
  const journey = test5();
  expect(journey.recordStep(wait(4), [3], 'add')?.recordedIndex).toEqual([3]);
  journey.recordStep(wait(12), [4, 2], 'add', true);
  expect(outline(journey)).toEqual([1, 2, 3, 4, 'flow r', 'flow r']);
  expect(inside(journey)).toEqual([10, 11, 12]);
  expect(getStepsForIndex(journey, [5, 2]).at(-1)?.step?.disabled).toBe(true);

  journey.steps[0]!.annotations = { note: 'kept' };
  journey.recordStep(wait(5), [0], 'replace');
  expect(journey.steps[0]).toMatchObject({ waitTimeMilliSeconds: 5, annotations: { note: 'kept' } });
  // Step 0 stands for no flow, so nothing can be recorded inside it.
  expect(journey.recordStep(wait(6), [0, 0], 'add')).toBeUndefined();
  expect(journey.recordStep(wait(6), [0], 'insert' as 'add')).toBeUndefined();
});

test.each<[string, StepIndex, StepIndex, boolean, unknown[], unknown[]]>([
  ['down, as one of a selection', [0], [3], true, [2, 3, 1, 'flow r', 'flow r'], [10, 11]],
  ['down, alone', [0], [1], false, [2, 1, 3, 'flow r', 'flow r'], [10, 11]],
  ['up', [2], [0], false, [3, 1, 2, 'flow r', 'flow r'], [10, 11]],
  ['into a flow', [0], [3, 1], false, [2, 3, 'flow r', 'flow r'], [10, 1, 11]],
  ['out of a flow', [4, 0], [0], false, [10, 1, 2, 3, 'flow r', 'flow r'], [11]],
  ['through another use of its flow', [4, 0], [3, 1], true, [1, 2, 3, 'flow r', 'flow r'], [10, 11]],
  ['nowhere', [1], [1], false, [1, 2, 3, 'flow r', 'flow r'], [10, 11]],
  ['a flow into a flow, which is refused', [3], [4, 0], false, [1, 2, 3, 'flow r', 'flow r'], [10, 11]],
])('a step moves %s', (_, from, to, asSelection, steps, flowSteps) => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const journey = test5();
  const { step } = journey.toStepContext(from);
  step!.isSelected = true;
  journey.moveStep(from, to, asSelection);
  expect([outline(journey), inside(journey)]).toEqual([steps, flowSteps]);
  expect(step!.isSelected).toBe(warn.mock.calls.length > 0);
  warn.mockRestore();
});

test('a selection is copied once, also when it is reached through two uses of a flow', () => {
  const journey = test5();
  const copies = journey.duplicateSteps([[0], [2], [3, 0], [4, 0], [3, 1]]);
  expect(outline(journey)).toEqual([1, 1, 2, 3, 3, 'flow r', 'flow r']);
  expect(inside(journey)).toEqual([10, 10, 11, 11]);
  expect(outline({ steps: copies })).toEqual([10, 11, 3, 1]);
  expect(new Set(copies.map(copy => copy.stepId())).size).toBe(4);
});

test('a flow that is not saved yet has its own steps, and keeps them when the service has saved it', () => {
  const unsaved = { ...reusable, id: undefined, invariant_id: undefined };
  const journey = journeyOf(unsaved, { ...unsaved, script: waits(20) });
  expect(getFlattenedSteps(journey).map(({ step }: any) => step.waitTimeMilliSeconds)).toEqual([10, 11, 20]);
  expect(
    journey.duplicateSteps([
      [0, 0],
      [1, 0],
    ]),
  ).toHaveLength(2);

  journey.updateFlow({ ...reusable, flow_type: 'login' }, '0');
  journey.updateFlow({ ...reusable, description: 'Saved' }, '0');
  expect(Object.keys(journey.importedFlowInfo).sort()).toEqual(['1', 'r']);
  expect(journey.steps).toMatchObject([
    { flow: { description: 'Saved' }, flowInvariantId: 'r' },
    { flow: { description: 'Log in' } },
  ]);
});

test('flows are removed, dissolved and configured by the index of their step', () => {
  const journey = test5();
  journey.setIterationConfiguration([3], 'fixed', 3);
  journey.setFlowConfiguration([3], { parameters: { who: 'Bob' } });
  const iterations = { iteration_type: 'fixed', iteration_value: 3 };
  expect(flowStep(journey, 3)).toMatchObject({
    iterationConfig: iterations,
    flowConfiguration: { iterations, parameters: { who: 'Bob' } },
  });
  const state = { recordingState: { present: { flowSteps: journey } }, variables: { present: {} } };
  expect(getResolvedFlowParametersMap(state)).toEqual({
    0: [{ name: 'who', value: 'Bob' }],
    1: [{ name: 'who', value: 'Ann' }],
  });
  journey.setIterationConfiguration([3], '', 3);
  expect(flowStep(journey, 3).flowConfiguration).toEqual({ parameters: { who: 'Bob' } });
  journey.setIterationConfiguration([0], 'fixed', 3);

  journey.unbundleFlow([3]);
  journey.removeFlow([5]);
  journey.deleteStep([0]);
  expect(outline(journey)).toEqual([2, 3, 10, 11]);
  expect(inside(journey)).toEqual([10, 11]);
});

test('a flow that cannot be read is reported and leaves the test as it was', () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {});
  const journey = journeyOf(primary);
  const broken = { ...reusable, script: 'wait(-5)' };
  expect(() => journey.importFlow(broken)).toThrow(
    /^The flow import failed\. Flow ID: r1 Import error: Unsupported arg/,
  );
  expect(() => journey.importFlow({ ...reusable, script: 'fly_away(1)' })).toThrow(
    'The trainer has no step for "fly_away"',
  );
  expect([outline(journey), Object.keys(journey.importedFlowInfo)]).toEqual([[1, 2, 3], ['p']]);
  expect(report).toHaveBeenCalledWith('Flow import failed', expect.any(Error));
  report.mockRestore();
});

test('copies and revived tests are whole tests, and every process makes the same of an action', () => {
  const journey = test5();
  const mirror = reviveJourneyFlows(JSON.parse(JSON.stringify(journey)));
  expect(mirror).toEqual(journey);
  const act = (given: JourneyFlows) =>
    withIdSource('action-7', () => {
      const copy = deepCopy(given);
      copy.importFlow(reusable, [0]);
      copy.recordStep({ listener: 'click', selectorPrototype: { tagName: 'A', xPath: '//a' } }, [1], 'add');
      copy.duplicateSteps([[0], [3]]);
      return copy;
    });
  expect(act(mirror)).toEqual(act(journey));
  expect(outline(journey)).toEqual([1, 2, 3, 'flow r', 'flow r']);
});
