import { expect, test } from 'vitest';
import { inEnglish } from '../../model/page/index.ts';
import { phraseOfWanted } from './phrases.ts';

test('an element is called by the criteria that somebody has chosen for it', () => {
  const selector = { tag_name: 'button', text: 'Buy', class_name: 'primary' };
  const text = { intended: true, comparator: 'contains', value: 'Bu' };
  const propertyPreferences = { text, class_name: { intended: true }, id: { intended: false } };
  const find = { findType: 'find_one', findTarget: { selector, configuration: { propertyPreferences } } };
  expect(inEnglish(phraseOfWanted(find as never))).toBe(
    'the button that meets the selected criteria (text contains "Bu" and Class Name equals "primary")',
  );
});
