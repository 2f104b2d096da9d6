import { expect, test } from 'vitest';
import { inEnglish } from '../page/index.ts';
import { chosenElementPhrase } from './chosen-element.ts';

const wish = (value: string, comparator = 'contains') => ({ text: { intended: true, comparator, value } });
const ship = { tag_name: 'button', text: 'Ship', spoken_row: 'Ann' };
const inRow = (selector: object, value: string, more = {}) => ({
  selector,
  auxiliaryDescriptors: [
    { selector: { tag_name: 'tr' }, configuration: { propertyPreferences: wish(value), ...more } },
  ],
});

test.each<[object, string | undefined]>([
  [{ selector: ship }, undefined],
  [{ selector: ship, configuration: { ordinalPreference: { position: 1 } } }, undefined],
  [inRow(ship, 'Bob'), 'the "Ship" button in the container whose text contains "Bob"'],
  [
    inRow({ tag_name: 'td', text: 'Paid', place_in_row: './td[3]' }, 'Bob'),
    'the <td> element in the container whose text contains "Bob"',
  ],
  [
    inRow(ship, 'Bob', { ordinalPreference: { position: 1 } }),
    'the last "Ship" button in the container whose text contains "Bob"',
  ],
  [
    { selector: ship, configuration: { propertyPreferences: wish('Send', 'equals') } },
    'the button whose text equals "Send"',
  ],
])('%j is %s', (descriptor, expected) => {
  const phrase = chosenElementPhrase(descriptor as never);
  expect(phrase && inEnglish(phrase)).toBe(expected);
});
