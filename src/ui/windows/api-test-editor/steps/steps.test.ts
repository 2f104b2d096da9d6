import { expect, test } from 'vitest';
import type { ApiTestFormValues, StepExecutionResult } from '../../../../api-tests/document/types.ts';
import { toggleStep } from './multi-selection.ts';
import { computeStepNumbers, GROUP, positionKey } from './step-numbers.ts';
import { getRunStatusDisplay, getStepExecutionStatus } from './step-status.ts';

const apiFlow = (id: string, count: number, more = {}) => ({
  id,
  flow_type: 'api' as const,
  api_steps: { item: Array.from({ length: count }, (_, index) => ({ id: `${id}${index}` })) },
  ...more,
});

test('steps are counted through the test, those of a named flow within it', () => {
  const numbers = computeStepNumbers(
    [
      apiFlow('a', 2, { description: 'Shop flow' }),
      { id: 'none', flow_type: 'api' },
      apiFlow('b', 2, { reusable: true }),
      null,
      { id: 'c', flow_type: 'visual_page_validation', page_urls: ['/', '/x'] },
      {
        id: 'd',
        flow_type: 'zerezuzezo',
        script: 'visit("/")\nfind_one({"uuid":"u1"}).click()',
        script_description: 'Visit\nClick',
      },
    ],
    'Shop',
  );
  const of = (key: string) =>
    [...(numbers.get(key) ?? [])].map(([at, { stepNumber }]) => `${at}:${stepNumber}`);
  expect(of('a')).toEqual(['0:1', '1:2']);
  expect(numbers.has('none')).toBe(false);
  expect(of(positionKey(1))).toEqual([]);
  expect(of(positionKey(2))).toEqual([`${GROUP}:3`, '0:3.1', '1:3.2']);
  expect(of('c')).toEqual(['0:4', '1:5']);
  expect([...numbers.get('d')!.values()]).toEqual([{ stepNumber: 6 }, { stepNumber: 7, selectorId: 'u1' }]);
});

test('the shift key selects everything between two steps, across flows', () => {
  const values = {
    test: { flows: ['a', 'b', 'c'] },
    flows: { a: apiFlow('a', 3), b: apiFlow('b', 1), c: apiFlow('c', 3) },
  } as unknown as ApiTestFormValues;
  const at = (flowId: string, flowIndex: number, stepIndex: number) => ({
    ...{ flowId, flowIndex, stepIndex },
    stepId: `${flowId}${stepIndex}`,
  });
  const ids = ({ selectedSteps }: { selectedSteps: { stepId: string }[] }) =>
    selectedSteps.map(({ stepId }) => stepId).join(' ');
  const first = toggleStep({ selectedSteps: [] }, at('c', 2, 1), true, values);
  expect(ids(first)).toBe('c1');
  const range = toggleStep(first, at('a', 0, 1), true, values);
  expect(ids(range)).toBe('c1 a1 a2 b0 c0');
  const less = toggleStep(range, at('b', 1, 0), false, values);
  expect(ids(less)).toBe('c1 a1 a2 c0');
  expect(less.lastSelectedStep).toBeUndefined();
});

test('a step whose checks have changed since is neither green nor red', () => {
  const ran = { assertions: [failed], response, vornConsoleEvents: [], checks: 'a' } as StepExecutionResult;
  expect(getStepExecutionStatus(ran, text, 'a')?.status).toBe('failed');
  expect(getStepExecutionStatus(ran, text, 'b')?.status).toBe('changed');
});

const text = (key: string, values?: object) => [key, ...Object.values(values ?? {})].join(' ');
const failed = { assertion: 'a', error: { name: 'AssertionError', message: 'no', test: 'a' } };
const response = { code: 200 } as StepExecutionResult['response'];

test.each([
  ['has not run', undefined, undefined],
  ['has one check, which failed', { assertions: [failed], response }, 'AssertionError: no'],
  [
    'has two checks of which one failed',
    { assertions: [failed, { assertion: 'b' }], response },
    'step.status.assertions.failed 1 2',
  ],
  [
    'got no answer',
    { assertions: [failed], requestError: { code: 'ECONNREFUSED', message: 'connect' } },
    'request.failed.refused',
  ],
  ['has no checks', { assertions: [], response }, 'Answered, nothing checked'],
  [
    'asks a port that there is not',
    {
      assertions: [],
      requestError: { message: "Port should be >= 0 and < 65536. Received type string ('99999')." },
    },
    'request.failed.port 99999',
  ],
  [
    'has nothing where something has to be',
    { assertions: [{ ...failed, error: { ...failed.error, message: "expected '' not to be empty" } }] },
    'check.failed.empty',
  ],
  ['was stopped', { assertions: [], wasStopped: true }, 'Stopped'],
  ['passed', { assertions: [{ assertion: 'b' }], response }, 'Passed'],
])('a step that %s', (_, execution, shown) => {
  const status = getStepExecutionStatus(
    execution && ({ vornConsoleEvents: [], ...execution } as StepExecutionResult),
    text,
  );
  expect(status && (status.failureDetail?.reason ?? getRunStatusDisplay(status.status)!.displayText)).toBe(
    shown,
  );
});
