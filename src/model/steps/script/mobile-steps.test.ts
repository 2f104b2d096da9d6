import { describe, expect, it } from 'vitest';
import type { MobileFindDescriptor } from '../../page/index.ts';
import {
  createMobileStep,
  EnterTextStep,
  getScrollDirectionAndPercentageFromCoordinates,
  HideKeyboardStep,
  InstallAppStep,
  isScrollToElementStepDescriptor,
  isVornStepV2,
  mobileClasses,
  PushFileStep,
  parseZereZuzezoIntoV2Step,
  readYamlStep,
  reviveVornStepAdapter,
  TapStep,
  VornStepAdapter,
  VornStepV2,
} from './index.ts';

const find = {
  findType: 'find_one',
  findTarget: { selector: { android: { class: 'android.widget.Button', text: 'Save', xpath: '//x' } } },
};
const secureField = {
  findType: 'find_one',
  findTarget: { selector: { iOS: { type: 'XCUIElementTypeSecureTextField' } } },
};
const points = { xPercent: 0.5, yPercent: 0.5 };
const file = (name?: string) => ({ file: { id: '1', ...(name && { name }) }, path: '/sdcard' });

/** Every kind of step with its sentence. */
const steps: [string, string, object][] = [
  ['Tap', 'Tap on the element with text "Save"', { type: 'tap', coordinatesWithinElement: points, find }],
  ['Tap', 'Perform long press on the element with text "Save"', { type: 'long', find }],
  ['EnterText', 'Enter text "a" in the element with text "Save"', { text: 'a', find, useSetValue: true }],
  [
    'EnterText',
    'Enter text "{{@user.a}}" in the element with text "Save"',
    { text: { name: 'user.a', tokens: ['user', 'a'] }, find },
  ],
  [
    'Scroll',
    'Scroll down on the device screen',
    { scrollType: 'scroll_device_screen', scrollDirection: 'down' },
  ],
  [
    'Scroll',
    'Scroll up to the element with text "Save"',
    { scrollType: 'scroll_to_element', scrollDirection: 'up', targetElementDescriptor: find },
  ],
  ['SetOrientation', 'Set orientation of device to landscape', { orientation: 'LANDSCAPE' }],
  ['NavigateBack', 'Navigate back', {}],
  ['NavigateHome', 'Navigate home', {}],
  ['HideKeyboard', 'Hide keyboard if present', {}],
  ['PushFile', 'Push 2 files to the test device', { files: [file('a'), file('b')] }],
  ['PushFile', 'Push the file "a" to the test device at path "/sdcard"', { files: [file('a')] }],
  ['PushFile', 'Push file to the test device at path "/sdcard"', { files: [file()] }],
  ['InstallApp', 'Install primary app under test', {}],
  ['UninstallApp', 'Uninstall app - 7', { appId: '7' }],
  ['PrepareSession', 'Launch and initialize app session', {}],
  ['OpenLink', 'Open deep link: app://x', { url: 'app://x', packageName: 'p' }],
  ['OpenApp', 'Open app - p', { packageName: 'p' }],
  [
    'CreateVariableMobile',
    'Extract text from the element with text "Save" and assign it to variable "x"',
    { name: 'x', generator: { type: 'ATTRIBUTE', attribute: 'text' }, find },
  ],
];

describe('steps of mobile tests', () => {
  it.each(steps)('%s: %s', (name, sentence, descriptor) => {
    const record = { [name]: { ...descriptor, id: 's1' } };
    const step = readYamlStep(record) as VornStepV2;
    expect(isVornStepV2(step)).toBe(true);
    expect(step.getFormattedStep(true)).toEqual({ [name]: { description: sentence, ...record[name] } });
    step.setDisabled(true);
    expect([step.stepId(), step.toStepDescriptor().disabled]).toEqual(['s1', true]);
    expect(record[name]).not.toHaveProperty('disabled');
  });

  it('cover every class', () => {
    const covered = new Set(steps.map(([name]) => name));
    expect(mobileClasses.filter(kind => !covered.has(kind.stepName))).toEqual([]);
  });

  it('check elements of an app and come back from their records', () => {
    const text = 'conditional_else().count().evaluate_condition("equals", "2").conditional_else_if()';
    const record = parseZereZuzezoIntoV2Step(text, find as MobileFindDescriptor).getFormattedStep(true);
    const step = readYamlStep(JSON.parse(JSON.stringify(record)));
    expect(step.toStepDescriptor()).toMatchObject({
      find,
      countDescriptor: { count: true },
      conditionDescriptor: { comparisonType: 'equals', comparatorValue: '2' },
      actionCode: 'conditional_else_if',
    });
    expect(() => step.toZerezuzezo()).toThrow('Mobile steps do not generate zerezuzezo');
  });

  it('say nothing of what goes into a password field', () => {
    const step = new EnterTextStep({ text: 'secret', find: secureField } as any);
    expect(step.stepDescription()).toMatch(/^Enter password in the <XCUIElementTypeSecureTextField> element/);
  });

  it('read the older text entry', () => {
    const { selector } = find.findTarget;
    const step = EnterTextStep.fromYaml('EnterText', { text: 'a', selector, findType: 'FindOne' });
    expect(step.descriptor).toEqual({ text: 'a', find, clearExistingText: true });
  });

  it('name the variables they read', () => {
    const text = { name: 'user.b', tokens: ['user', 'b'] };
    const named = { ...find, findTarget: { selector: { android: { text: '{{@user.a}}' } } } };
    expect(new EnterTextStep({ text, find: named } as any).getInputVariables()).toEqual(['user.a', 'user.b']);
  });

  it('a plain version-2 step has no sentence', () => {
    expect(() => new VornStepV2('X', {}).stepDescription()).toThrow('Step description not implemented');
  });

  it('a scroll goes against the finger', () => {
    const swipe = (x: number, y: number) =>
      getScrollDirectionAndPercentageFromCoordinates({
        from: points,
        to: { xPercent: 0.5 + x, yPercent: 0.5 + y },
      });
    expect(swipe(0.1, -0.4)).toEqual({ scrollDirection: 'down', scrollPercentage: 0.4 });
    expect(swipe(0, 0.2).scrollDirection).toBe('up');
    expect(swipe(0.3, 0.1).scrollDirection).toBe('left');
    expect(isScrollToElementStepDescriptor({ scrollType: 'scroll_to_element', scrollDirection: 'up' })).toBe(
      false,
    );
  });
});

describe('the adapter', () => {
  it('gives a mobile step the face of a trainer step', () => {
    const adapter = new VornStepAdapter(new TapStep({ find } as any));
    expect([adapter.stepType, adapter.options, adapter.description]).toEqual([
      'tap',
      { editable: true },
      'Tap on the element with text "Save"',
    ]);
    adapter.setDisabled(true);
    adapter.setStepId('s1');
    expect(adapter.vornStep.descriptor).toMatchObject({ disabled: true, id: 's1' });
    expect([adapter.willGenerateJsonSteps(), adapter.willGenerateZerezuzezo()]).toEqual([true, false]);
  });

  it('merges options into those of the step, not of its kind', () => {
    const adapter = new VornStepAdapter(new HideKeyboardStep({}));
    adapter.mergeOptions({ executionContext: 'background' });
    expect(adapter.options).toEqual({ executionContext: 'background' });
    expect(new VornStepAdapter(new HideKeyboardStep({})).options).toEqual({});
  });

  it('comes back from JSON with its step', () => {
    const adapter = new VornStepAdapter(new PushFileStep({ files: [file('a')], id: 's1' }));
    adapter.setDisabled(true);
    adapter.annotations = { note: 'n' };
    const revived = reviveVornStepAdapter(JSON.parse(JSON.stringify(adapter)));
    expect(revived).toEqual(adapter);
    expect(revived.vornStep).toBeInstanceOf(PushFileStep);
  });

  it('refuses what no step list holds', () => {
    expect(() => new VornStepAdapter(new InstallAppStep({}))).toThrow(
      'Unexpected step type in cli to trainer conversion: InstallApp',
    );
    expect(createMobileStep('InstallApp', {})).toBeUndefined();
  });
});
