import { expect, test } from 'vitest';
import { ElementSelectorStore } from '../../find/selectors/index.ts';
import {
  AssertStep,
  CreateVariableStep,
  generateHumanizedSteps,
  isMobileFindAssertStep,
  isMobileWebViewAssertStep,
  isPushFileStep,
  revive,
  type TrainerStep,
  ZerezuzezoImporter,
} from './index.ts';
import { EnterTextStep, PushFileStep, TapStep, VornStepAdapter } from './script/index.ts';

const selector = { android: { text: 'Save', xpath: '//a' } };
const find = { findType: 'find_one', findTarget: { selector } };
const page = {
  findType: 'find_one',
  findTarget: { selector: { uuid: 'u', tag_name: 'button', text: 'Pay', xpath: '//b' } },
};

function importRecords(records: object[]): TrainerStep[] {
  const target = { steps: [], flowSelectors: new ElementSelectorStore() };
  const importer = new ZerezuzezoImporter(target, {});
  importer.run({ flow_type: 'mobile', json_steps: { steps: JSON.parse(JSON.stringify(records)) } });
  return importer.flowSteps.steps;
}

/** A step as the record in which a mobile flow keeps it. */
const toRecord = (step: any) => (step.vornStep ?? step.generateV2Step()).getFormattedStep(true);

test('the steps of a mobile test come back from their records, and from a window', () => {
  const variable = (variableType: string, rest: object = {}) => ({
    name: 'user.v',
    humanizedName: 'v',
    variableType,
    ...rest,
  });
  const specification = { type: 'find_one' as const, selector };
  const steps = [
    new VornStepAdapter(new TapStep({ type: 'long', find })),
    new VornStepAdapter(new EnterTextStep({ text: 'Hi', find })),
    new VornStepAdapter(new PushFileStep({ files: [{ file: { id: 'f', name: 'a.png' }, path: '/x' }] })),
    new AssertStep(specification, {
      selectionType: 'element',
      assertionType: 'equals',
      expectedValue: '5',
      elementAttrProp: 'text',
      onFailure: 'FailTestAtEnd',
    }),
    new AssertStep({ ...find, webView: { descriptor: page } } as any, {
      selectionType: 'element',
      assertionType: 'present',
      wrapInConditional: true,
      wrapInConditionalType: 'ELSEIF',
    }),
    new CreateVariableStep(variable('generated', { pattern: '{{alpha:3}}' })),
    new CreateVariableStep(variable('vornMailbox')),
    new CreateVariableStep(variable('elementProperty', { property: 'text' }), specification),
    new CreateVariableStep(variable('elementCount'), specification),
    new CreateVariableStep(variable('elementCount'), {
      findType: 'find_all',
      findTarget: { xpath: '//row' },
      foundElementSelectors: selector,
    } as any),
  ];
  steps[0]!.setDisabled(true);
  const records = steps.map(toRecord);
  const imported = importRecords(records);
  expect(imported.map(toRecord)).toEqual(records);
  expect(imported[0]!.disabled).toBe(true);

  const sentences = generateHumanizedSteps([], imported, {}).map(record => record.step);
  expect(sentences).toEqual(generateHumanizedSteps([], steps, {}).map(record => record.step));
  expect(sentences.at(-1)).toBe('Count all elements matching xpath "//row" and assign it to variable "v"');
  expect(sentences.slice(0, 5)).toEqual([
    'Perform long press on the element with text "Save"',
    'Enter text "Hi" in the element with text "Save"',
    'Push the file "a.png" to the test device at path "/x"',
    'Assert text of the element with text "Save" equals "5"',
    'ELSE IF the "Pay" button is present',
  ]);

  const revived = JSON.parse(JSON.stringify(imported)).map(revive);
  expect(revived.map(toRecord)).toEqual(records);
  expect(revived.map(isPushFileStep).indexOf(true)).toBe(2);
  expect(revived.map(isMobileFindAssertStep).indexOf(true)).toBe(3);
  expect(revived.map(isMobileWebViewAssertStep).indexOf(true)).toBe(4);
});

test('a stored step that is edited is stored with what it does now', () => {
  const [step] = importRecords([
    toRecord(new VornStepAdapter(new EnterTextStep({ text: 'Hi', find }))),
  ]) as any[];
  const edited = new EnterTextStep({ ...step.vornStep.descriptor, text: 'Bye' });
  expect(toRecord(new VornStepAdapter(edited)).EnterText.description).toBe(
    'Enter text "Bye" in the element with text "Save"',
  );
});

test('what a mobile test cannot keep is refused', () => {
  const cookie = new CreateVariableStep({ name: 'user.c', humanizedName: 'c', variableType: 'cookie' });
  expect(() => cookie.generateV2Step()).toThrow(
    'Invalid variable type in switch; CreateVariableMobileStep cannot be generated.',
  );
  expect(() => new AssertStep({ type: 'location' }).generateV2Step()).toThrow(
    'Only assertions on elements of an app',
  );
});
