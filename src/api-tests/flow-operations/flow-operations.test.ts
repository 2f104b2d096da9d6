import { expect, test, vi } from 'vitest';
import type { ApiFlow, ApiTestFormValues, MultiSelectedStep, SelectedStep } from '../document/types.ts';
import {
  deleteSelectedSteps,
  insertFlowAtStep,
  isSelectedStepValid,
  mergeWithPreviousFlow,
  moveSelectedStepsToNewFlow,
  relocateSelectedStep,
  splitFlow,
} from './flow-operations.ts';
import {
  removeParameterOverrides,
  renameParameterOverrides,
  setParameterOverride,
} from './flow-parameters.ts';
import { deleteStep, moveFlow, moveStep } from './moving-steps.ts';

/** "a:12 R:3 a:12" is a test that runs flow a with the steps 1 and 2, the reusable flow R with 3, and a again. */
function read(text: string): ApiTestFormValues {
  const parts = text.split(' ').map(part => part.split(':') as [string, string]);
  const flow = ([key, steps]: [string, string]): [string, ApiFlow] => {
    const reusable = key === key.toUpperCase();
    const item = [...steps].map(id => ({ id, name: id, event: [{ id: `e${id}`, listen: 'test' as const }] }));
    return [key, { id: key, ...(reusable && { invariant_id: key }), reusable, api_steps: { item } }];
  };
  return {
    test: { flows: parts.map(([key]) => key), workspace_id: 'w', name: 'T' },
    flows: Object.fromEntries(parts.map(flow)),
    flowInstances: parts.map(([key], position) => ({ id: `at${position}`, flowReferenceId: key })),
  };
}

/** New flows as "+"; steps by name. Checks on the way what every operation has to keep. */
function write({ test: { flows: keys }, flows, flowInstances }: ApiTestFormValues): string {
  expect(flowInstances.map(({ flowReferenceId }) => flowReferenceId)).toEqual(keys);
  const distinct = [...new Set(keys)].map(key => flows[key]!);
  const ids = distinct.flatMap(flow => flow.api_steps!.item!.map(({ id }) => id));
  expect(new Set(ids).size).toBe(ids.length);
  return keys!
    .map(key => {
      const steps = flows[key]!.api_steps!.item!.map(({ name }) => name || '?').join('');
      return `${key.length === 1 ? key : '+'}:${steps}`;
    })
    .join(' ');
}

const steps = (flowId: string, names: string): MultiSelectedStep[] =>
  // Positions as they were before the list changed.
  [...names].map(stepId => ({ flowId, stepId, stepIndex: 0 }));

const select = (values: ApiTestFormValues, flowIndex: number, stepId: string): SelectedStep => {
  const flowId = values.test.flows![flowIndex]!;
  const stepIndex = values.flows[flowId]!.api_steps!.item!.findIndex(({ id }) => id === stepId);
  return { stepSelected: true, flowId, flowIndex, stepId, stepIndex };
};

test('a flow is cut in two, each part absent when it is empty; a shared one never', () => {
  const { a, R } = read('a:123 R:4').flows as { a: ApiFlow; R: ApiFlow };
  const names = (flow?: ApiFlow) => flow?.api_steps?.item?.map(({ name }) => name).join('');
  const cut = (start: number, dropped?: number) => {
    const { preSplit, postSplit } = splitFlow(a, start, dropped);
    return [names(preSplit?.flow), names(postSplit?.flow)];
  };
  expect([cut(0), cut(3), cut(1, 1)]).toEqual([
    [undefined, '123'],
    ['123', undefined],
    ['1', '3'],
  ]);
  expect(() => splitFlow(R, 0)).toThrow('Cannot split a reusable flow');
});

test.each([
  ['a:12', 'a', '1', 'a:2'],
  ['a:1 R:2 a:1 b:3', 'a', '1', 'R:2 b:3'],
  ['a:1 R:2', 'R', '2', 'a:1 R:'],
  ['a:123', 'a', '31', 'a:2'],
])('of %s the steps %s %s are deleted: %s', (before, flow, names, after) => {
  const values = read(before);
  expect(write(deleteSelectedSteps(steps(flow, names), values))).toBe(after);
  expect(write(values)).toBe(before);
});

test.each([
  ['a:1234', '23', 'a:1 +:23 +:4'],
  ['a:0123456789x', 'x9', 'a:012345678 +:9x'],
  ['b:5 a:12 a:12', '1', 'b:5 +:1 +:2 a:12'],
  ['a:123', '13', 'refused'],
])('of %s the steps %s become a flow: %s', (before, names, after) => {
  const values = read(before);
  const move = () =>
    moveSelectedStepsToNewFlow({
      steps: steps('a', names),
      values,
      selectedStep: select(values, 0, '1'),
      setSelectedStep: () => {},
    });
  if (after === 'refused') expect(move).toThrow('Bulk add steps to flow is not allowed');
  else expect(write(move().updatedFormValues)).toBe(after);
});

test.each([
  ['a:1 b:2', 1, 'a:12'],
  ['a:1 b:2 b:2', 1, 'a:12 b:2'],
  ['a:1 b:2 a:1', 1, '+:12 a:1'],
  ['a:1 a:1', 1, 'a:11'],
  ['a:1 R:2', 1, 'a:1 R:2'],
  ['a:1 b:2', 0, 'a:1 b:2'],
])('of %s the flow at %i joins the one before it: %s', (before, position, after) => {
  expect(write(mergeWithPreviousFlow(position, read(before)))).toBe(after);
});

test('the selected step is followed by its position, then by its request', () => {
  const before = read('a:12 b:3 R:4');
  const merged = mergeWithPreviousFlow(1, before);
  expect(relocateSelectedStep(before, merged, select(before, 1, '3'))).toEqual(select(merged, 0, '3'));
  const twice = read('a:12 a:12');
  const moved = moveFlow(1, 0, twice, select(twice, 1, '2'));
  expect(moved.selected).toEqual(select(moved.values, 0, '2'));
  const emptied = deleteSelectedSteps(steps('R', '4'), before);
  expect(relocateSelectedStep(before, emptied, select(before, 2, '4'))).toEqual({ stepSelected: false });

  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const selected = select(before, 0, '1') as SelectedStep & { stepSelected: true };
  expect(isSelectedStepValid(selected, before)).toBe(true);
  expect(isSelectedStepValid({ ...selected, stepIndex: 9 }, before)).toBe(false);
  expect(isSelectedStepValid({ ...selected, flowIndex: 9 }, before)).toBe(false);
  expect(warn.mock.calls.flat()).toEqual([
    'Selected step ID does not match flow step ID',
    'No flow instance found for selected step',
  ]);
});

test.each([
  ['a:123', '2', { at: 0, above: 2 }, 'a:123'],
  ['a:123', '2', { at: 0, above: 3 }, 'a:132'],
  ['a:123', '3', { at: 0, above: 0 }, 'a:312'],
  ['a:1 b:23', '1', { at: 1, above: 1 }, 'b:213'],
  ['a:1 b:2 a:1', '1', { at: 1, above: 0 }, 'b:12'],
  ['R:1 b:2', '1', { at: 1, above: 1 }, 'R: b:21'],
  ['b:2 a:1', '1', 'start', '+:1 b:2'],
  ['a:1 b:2', '1', { after: 1 }, 'b:2 +:1'],
  ['a:1 b:2', '1', { after: 0 }, '+:1 b:2'],
])('in %s step %s is dropped at %j: %s', (before, name, place, after) => {
  const values = read(before);
  const flowIndex = values.test.flows!.findIndex(key =>
    values.flows[key]!.api_steps!.item!.some(s => s.id === name),
  );
  const step = select(values, flowIndex, name) as SelectedStep & { stepSelected: true };
  const to = place as { at: number; above: number; after?: number };
  const target =
    place === 'start'
      ? { testStart: true as const }
      : to.after === undefined
        ? { flowInstanceId: `at${to.at}`, stepIndex: to.above }
        : { flowInstanceId: `at${to.after}`, afterFlow: true as const };
  const moved = moveStep(step, target, values, step);
  expect(write(moved.values)).toBe(after);
  // A shared flow's step is another one once it has left.
  expect(moved.selected.stepSelected && moved.selected.stepId).toBe(before.startsWith('R') ? false : name);
  expect(isSelectedStepValid(moved.selected, moved.values)).toBe(true);
  expect(write(values)).toBe(before);
});

test.each([
  ['a:12', 0, 1, 'a:1 +:? +:2'],
  ['a:12', 0, 0, '+:? +:12'],
  ['a:12', 0, 2, 'a:12 +:?'],
  ['a:12 a:12', 0, 1, '+:1 +:? +:2 a:12'],
])('in %s a new flow at %i, %i gives %s', (before, flowIndex, stepIndex, after) => {
  const values = read(before);
  const written = { ...values, flows: { ...values.flows } };
  insertFlowAtStep({
    ...values,
    flowKeys: values.test.flows!,
    flowIndex,
    stepIndex,
    workspaceId: 'w',
    setFlow: (key, flow) => {
      written.flows[key] = flow;
    },
    setFlowKeys: flows => {
      written.test = { ...written.test, flows };
    },
    setFlowInstances: flowInstances => {
      written.flowInstances = flowInstances;
    },
    setSelectedStep: selected => expect(isSelectedStepValid(selected, written)).toBe(true),
  });
  expect(write(written)).toBe(after);
});

test('what a single step leaves behind, and what a parameter is at each position', () => {
  expect(write(deleteStep(1, 0, read('a:1 b:2 b:2')))).toBe('a:1');
  const { flowInstances } = read('R:1 a:2 R:1');
  const parameters = (instances: typeof flowInstances) =>
    instances.map(({ flowConfiguration }) => flowConfiguration?.parameters);
  const first = setParameterOverride(flowInstances, 0, 'user.name', 'x');
  const both = setParameterOverride(first, 2, 'user.name', 'y');
  expect(parameters(both)).toEqual([{ 'user.name': 'x' }, undefined, { 'user.name': 'y' }]);
  expect(parameters(setParameterOverride(both, 0, 'user.name', ''))).toEqual([
    {},
    undefined,
    { 'user.name': 'y' },
  ]);
  expect(parameters(renameParameterOverrides(both, 'R', 'user.name', 'n'))).toEqual([
    { n: 'x' },
    undefined,
    { n: 'y' },
  ]);
  expect(parameters(renameParameterOverrides(both, 'R', 'user.name', ''))).toEqual([{}, undefined, {}]);
  expect(parameters(removeParameterOverrides(both, 'R', 'user.name'))).toEqual([{}, undefined, {}]);
});
