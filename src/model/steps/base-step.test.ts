import { expect, test, vi } from 'vitest';
import {
  AssertStep,
  BaseStep,
  ClickStep,
  getStepTypeToListener,
  listenerTranslators,
  maybeExtractVariable,
  resolveVariableValue,
  revive,
  StepType,
  sanitizeSelectors,
  stepKinds,
  ViewportStep,
  ZEREZUZEZO_STEP_TYPE_MAP,
} from './index.ts';

test('options are laid over each other and identities are drawn anew', () => {
  const step = new BaseStep(StepType.CLICK);
  step.mergeOptions({ editable: true, executionContext: 'background' });
  step.mergeOptions({ editable: false });
  expect(step.options).toEqual({ editable: false, executionContext: 'background' });
  step.generateStepId();
  const first = step.stepId();
  step.generateStepId();
  expect(step.stepId()).not.toBe(first);
  expect(() => step.generateZerezuzezo()).toThrow('Unimplemented function generateZerezuzezo for click');
});

test('stored records become steps of their class', () => {
  expect(revive({ stepType: 'click', id: 'a' })).toMatchObject({
    id: 'a',
    disabled: false,
    sourceEventIdentifiers: [],
  });
  expect(revive({ stepType: 'click' })).toBeInstanceOf(ClickStep);
  expect(ZEREZUZEZO_STEP_TYPE_MAP.get('viewport')).toBe(ViewportStep);
  expect(() => revive({ stepType: 'await_download' })).toThrow(
    'No step constructor for step type [await_download]',
  );
  expect(() => revive(undefined)).toThrow('No step constructor for step type [undefined]');
});

test('what an edit form saves finds a translator for every kind of step but flows', () => {
  const types = stepKinds.map(kind => kind.step.getStepType());
  const lost = types.filter(type => !listenerTranslators.has(getStepTypeToListener(type) ?? ''));
  expect(lost).toEqual([StepType.EXECUTE_FLOW]);
  expect(getStepTypeToListener(StepType.ASSERTION)).toBe('mouse-select');
});

test('steps look variables up by whole names', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const total = { name: 'user.total', humanizedName: 'total', value: 5 };
  const variables = { 'user.total': total, a: null, 'user.a': { ...total, name: 'user.a' } };
  expect(resolveVariableValue('total', variables)).toBe(total);
  expect(resolveVariableValue('a', variables)?.name).toBe('user.a');
  for (const name of ['total[0]', 'total.value', 'constructor', '']) {
    expect(resolveVariableValue(name, variables)).toBeUndefined();
  }
  expect(maybeExtractVariable('{{@user.total}}', variables)).toBe(total);
  expect(maybeExtractVariable('total', variables)).toBeUndefined();
  expect(warn).not.toHaveBeenCalled();
  expect(maybeExtractVariable('{{@who}}', variables)).toMatchObject({
    name: 'flow.who',
    humanizedName: 'flow.who',
  });
  expect(maybeExtractVariable('{{@flow.who}}', undefined)?.name).toBe('flow.who');
  expect(warn).toHaveBeenCalledTimes(2);
  warn.mockRestore();
});

test('selectors lose what would only weigh, on copies', () => {
  const long = 'x'.repeat(10_001);
  const selector = { uuid: 'u', text: long, name: long.slice(1), xpath: long, app_state: [] };
  const steps = [new ClickStep({ selector, auxiliaryDescriptors: [{ selector }] }), new ClickStep()];
  const kept = { uuid: 'u', name: long.slice(1), xpath: long };
  expect(sanitizeSelectors(steps)[0]!.findDescriptor).toEqual({
    selector: kept,
    auxiliaryDescriptors: [{ selector: kept }],
  });
  expect(steps[0]!.findDescriptor).toEqual({ selector, auxiliaryDescriptors: [{ selector }] });
});

test('the expected value of an assertion, or why it is not known', () => {
  const variables = { 'user.a': { name: 'user.a', humanizedName: 'a', value: { b: 1 } } };
  const expected = (options: object, truncate?: boolean) =>
    new AssertStep(undefined, { wrapInConditional: true, ...options }).getExpectedValue(variables, truncate);
  const failure = (message: string) => ({ level: 'error', message, isConditional: true });
  const variable = { name: 'user.a', humanizedName: 'a' };

  expect(expected({ expectedValue: ' b  is\n{{@a.b}} ' })).toBe('b is 1');
  expect(expected({ expectedValue: 'x'.repeat(400) })).toHaveLength(300);
  expect(expected({ expectedValue: 'x'.repeat(400) }, false)).toHaveLength(400);
  expect(expected({ assertionTarget: 'variable', variable })).toBe('{"b":1}');
  expect(expected({ expectedValue: '{{@gone}}' })).toEqual(failure('Cannot resolve variable "gone"'));
  expect(expected({ assertionTarget: 'variable', variable: { ...variable, name: 'gone' } })).toEqual(
    failure('Assertion failed'),
  );
});
