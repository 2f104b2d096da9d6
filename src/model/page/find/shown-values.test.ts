/*
 * Checks how values of variables that were visible in an element's recorded texts are found,
 * swapped for the present values, or replaced by the variable's name. The fixtures place one value
 * in several fields and spellings, to show where it is recognised and where it must stay.
 */
import { expect, test } from 'vitest';
import { findShownValues, withPresentValues, withVariableNames } from './shown-values.ts';
import type { FindDescriptor } from './types.ts';

const title = { variable: '{{@user.title}}', value: 'Note aB' };
const tag = { variable: '{{@user.tag}}', value: 'Note aB (old)' };
/**
 * The uuid equals the value exactly and must still survive, as it identifies the selector. In
 * own_row the value appears as plain words, in href percent-encoded.
 */
const selector = {
  uuid: 'Note aB',
  text: 'Open Note aB, not Note aBc',
  own_row: '1/2 note ab',
  href: 'http://wiki/#Note%20aB',
};
/**
 * Lowers the case and turns each run of other signs into one blank, so "Memo-X" becomes "memo x"
 * in own_row.
 */
const toPlainWords = (text: string) => text.toLowerCase().replace(/\W+/g, ' ');
const find = { findTarget: { selector } as FindDescriptor, findOptions: { shownValues: [title] } };

test('an element that shows the value of a variable is looked for with the present one', () => {
  // "Note aBc" stays because the value is only a part of that word.
  const present = withPresentValues(find, () => 'Memo-X', toPlainWords);
  expect(present.findTarget.selector).toEqual({
    uuid: 'Note aB',
    text: 'Open Memo-X, not Note aBc',
    own_row: '1/2 memo x',
    href: 'http://wiki/#Memo-X',
  });
  // The shown values are dropped from the options once they have been applied.
  expect(present.findOptions).toEqual({});
  // The number 1042 in bounding_x is only part of the value "HB-1042" and stays as it is.
  const row = { text: 'HB-1042', own_row: '2/4 hb 1042, ida', bounding_x: '1042' };
  const order = { ...find, findTarget: row, findOptions: { shownValues: [{ ...title, value: 'HB-1042' }] } };
  expect(withPresentValues(order, () => 'HB-1077', toPlainWords).findTarget).toEqual({
    text: 'HB-1077',
    own_row: '2/4 hb 1077, ida',
    bounding_x: '1042',
  });
  // The run does not have the variable.
  expect(withPresentValues(find, () => undefined, toPlainWords).findTarget).toEqual(find.findTarget);
  const { text, href } = withVariableNames(find.findTarget, find.findOptions).selector;
  expect([text, href]).toEqual(['Open {{@user.title}}, not Note aBc', 'http://wiki/#{{@user.title}}']);
});

test.each([
  ['as a whole word', 'Open Note aB', [title]],
  ['not as a part of one', 'Note aBc', []],
  ['between signs that know no blanks', '「Note aB」を開く', [title]],
  ['the longest that fits', 'Note aB (old)', [tag]],
])('values are found %s', (_, text, shown) => {
  // Both values occur in "Note aB (old)", but the shorter one lies inside the longer and is not
  // reported.
  expect(findShownValues({ selector: { text } }, [title, tag])).toEqual(shown);
});

test('values of a letter or two stand everywhere', () => {
  // "12" stands here as a whole word and is still ignored, being only two characters long.
  expect(findShownValues({ text: 'Page 12' }, [{ variable: '{{@user.count}}', value: '12' }])).toEqual([]);
});
