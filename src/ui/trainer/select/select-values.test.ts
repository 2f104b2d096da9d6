/*
 * Runs select steps through the form logic as plain data, with no form on the screen. Three of the
 * four tests share one helper, which reads the starting values of a step, lays changes over them
 * and builds the edited step against those same starting values. The remaining test calls the
 * switch between attributes directly, because that happens while the form is still open and before
 * a step is built.
 */
import { expect, test } from 'vitest';
import { type SelectionSelector, SelectStep } from '../../../model/steps/index.ts';
import { PATTERN_INPUT, VARIABLE_INPUT } from '../forms/pattern-or-variable-input.tsx';
import { editedSelectStep, patternAfter, type SelectValues, startingSelectValues } from './select-values.ts';

const a = { name: 'user.a', humanizedName: 'a', value: 'Canada' };
const variables = { 'user.a': a };

/**
 * With empty changes the values equal `before`, and the recorded selector comes back whole; a
 * changed pattern or option type makes it be built anew.
 */
function edit(selector: SelectionSelector, changes: Partial<SelectValues>, variable?: typeof a) {
  const step = new SelectStep(undefined, selector, 'exact', undefined, variable);
  const before = startingSelectValues(step, variables);
  const {
    selectionSelector,
    variable: used,
    isPattern,
  } = editedSelectStep(step, { ...before, ...changes }, before);
  return { before, selectionSelector, used, isPattern };
}

test('an option is known by its value, else its text, else its place', () => {
  const read = (selector: SelectionSelector) => {
    const { attribute, intendedPattern, inputType } = edit(selector, {}).before;
    return [attribute, intendedPattern, inputType];
  };
  expect(read({ index: 2, value: 'ca', text: 'Canada' })).toEqual(['value', 'ca', PATTERN_INPUT]);
  expect(read({ index: 2, text: 'Canada' })).toEqual(['text', 'Canada', PATTERN_INPUT]);
  // Only the index is known, and it counts from zero: 2 is shown as 3.
  expect(read({ index: 2 })).toEqual(['position', '3', PATTERN_INPUT]);
  // The step carries no variable of its own, so the input type rests on finding the short name
  // among the variables.
  expect(read({ text: '{{@a}}' })).toEqual(['text', '{{@a}}', VARIABLE_INPUT]);
});

test('a recorded choice keeps all that is known of it until another one is made', () => {
  const recorded = { index: 2, value: 'ca', text: 'Canada', uuid: 'o', selector_type: 'select' } as const;
  expect(edit(recorded, {}).selectionSelector).toEqual(recorded);
  // Index and text describe the option chosen before, so they must not outlive it.
  const other = edit(recorded, { intendedPattern: 'a {{@a}}' });
  expect(other.selectionSelector).toEqual({ selector_type: 'select', uuid: 'o', value: 'a {{@a}}' });
  expect(other.isPattern).toBe(true);
  expect(edit(recorded, { selectOptionType: 'any' }).selectionSelector).toEqual({
    selector_type: 'select',
    uuid: 'o',
  });
});

test('another attribute brings what the recorded option has there', () => {
  const after = (selector: SelectionSelector, next: SelectValues['attribute'], typed?: string) => {
    const step = new SelectStep(undefined, selector);
    const values = startingSelectValues(step, variables);
    return patternAfter(step, { ...values, ...(typed && { intendedPattern: typed }) }, next);
  };
  const recorded = { index: 2, value: 'ca', text: 'Canada' };
  expect([after(recorded, 'text'), after(recorded, 'position')]).toEqual(['Canada', '3']);
  expect(after(recorded, 'text', 'Peru')).toBe('Peru');
  // Neither position nor index is recorded, so the text stays instead of leaving an empty field.
  expect(after({ text: 'Canada' }, 'position')).toBe('Canada');
});

test('a typed text takes the place of a variable, and the other way round', () => {
  const typed = edit({ text: '{{@a}}' }, { inputType: PATTERN_INPUT, intendedPattern: 'Peru' }, a);
  expect(typed).toMatchObject({ selectionSelector: { text: 'Peru' }, used: undefined, isPattern: false });
  const chosen = edit({ text: 'Peru' }, { inputType: VARIABLE_INPUT, inputVariable: a });
  // The selector gets the full name of the variable, user.a, not the short one.
  expect(chosen).toMatchObject({ selectionSelector: { text: '{{@user.a}}' }, used: a, isPattern: false });
});
