/*
 * Compares the English wording of two phrases: the name of a wanted element, built from its chosen
 * criteria, and the sentences for one that was not found.
 */
import { expect, test } from 'vitest';
import { inEnglish, say } from '../../model/page/index.ts';
import { explainMissing, phraseOfWanted } from './phrases.ts';

test('an element is called by the criteria that somebody has chosen for it', () => {
  const selector = { tag_name: 'button', text: 'Buy', class_name: 'primary' };
  const text = { intended: true, comparator: 'contains', value: 'Bu' };
  // `text` brings its own comparator and value, which replace the recorded "Buy". `class_name`
  // brings neither, so it reads as "equals" with the recorded "primary". `id` is not intended and
  // stays out.
  const propertyPreferences = { text, class_name: { intended: true }, id: { intended: false } };
  const find = { findType: 'find_one', findTarget: { selector, configuration: { propertyPreferences } } };
  expect(inEnglish(phraseOfWanted(find as never))).toBe(
    'the button whose text contains "Bu" and Class Name equals "primary"',
  );
});

test('who misses an element on a translated page hears that first', () => {
  const answer = { resultKey: '', result: {} as never, isInOtherLanguage: true };
  expect(inEnglish(explainMissing(say`the "Save" button`, answer, 10_000))).toBe(
    'Could not find the "Save" button. The page is in another language than when the step was recorded. The page was searched for 10 seconds.',
  );
});
