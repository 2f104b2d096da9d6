/*
 * Checks the matching of triggers and the building of rows as plain functions, with no input or
 * DOM. The first tests go through `TriggerMatcher` alone, the next feeds its matches into
 * `buildAutosuggestRows`, and the last covers the size of the list.
 */
import { expect, test } from 'vitest';
import { buildAutosuggestRows, computeSuggestionListSize } from './rows.ts';
import { type Triggerable, TriggerMatcher } from './trigger-matcher.ts';

/**
 * With no options given, only the place of the trigger and the prefix are of interest.
 */
const triggerable = (id: string, trigger: Triggerable['trigger'], options: string[] = []): Triggerable => ({
  id,
  trigger,
  options,
  getOptionLabel: option => option,
});

// In "a $b c $de" the "$" at 2 is followed by a space further on, so the search moves on to the
// one at 7 and leaves "de" as the prefix. An expected `undefined` stands for no match.
test.each([
  ['a text, followed by word characters only', '$', 'a $b c $de', { triggerStartsAt: 7, matchPrefix: 'de' }],
  [
    'a text that would mean something else as a pattern',
    '(',
    'f(x',
    { triggerStartsAt: 1, matchPrefix: 'x' },
  ],
  ['a text that is followed by something else', '$', '$a b', undefined],
  ['a pattern, whatever its flags', /#+/g, 'x ##ab', { trigger: '##', matchPrefix: 'ab' }],
  ['a function', () => ({ matchString: '@', matchIndex: 1 }), 'a@b', { triggerEndsAt: 2, matchPrefix: 'b' }],
  ['a function that finds no place', () => ({ matchString: '@', matchIndex: Number.NaN }), 'a@b', undefined],
])('a trigger can be %s', (_, trigger, text, expected) => {
  // Without `all` there is at most one match, and an empty result leaves `match` undefined.
  const [match] = new TriggerMatcher({ triggerables: [triggerable('t', trigger)] }).match(text);
  if (expected) expect(match).toMatchObject(expected);
  else expect(match).toBeUndefined();
});

test('the trigger that ends last wins, and of two that end together the longer one', () => {
  const matcher = new TriggerMatcher({
    triggerables: [triggerable('early', /a/), triggerable('short', '{'), triggerable('long', '{{')],
  });
  // "a" ends at 1, while "{" and "{{" both end at 4, so length decides between those two.
  expect(matcher.match('a {{').map(({ id }) => id)).toEqual(['long']);
  expect(matcher.match('a {{', true).map(({ id }) => id)).toEqual(['long', 'short', 'early']);
});

test('the selected row stays selected for as long as it is offered', () => {
  const matcher = new TriggerMatcher({ triggerables: [triggerable('v', '@', ['total', 'town', 'Tokyo'])] });
  const all = buildAutosuggestRows('@to', matcher);
  // "Tokyo" is missing because labels are compared with regard to case.
  expect(all.rowData?.map(({ suggestion }) => suggestion)).toEqual(['tal', 'wn']);
  const town = { ...all, selectedIndex: 1 };
  // "town" moves from index 1 to 0 as "total" drops out; the selection follows the row's key, not
  // its place.
  expect(buildAutosuggestRows('@tow', matcher, town)).toMatchObject({
    selectedIndex: 0,
    rowData: [{ option: 'town' }],
  });
  expect(buildAutosuggestRows('@t', matcher, town).selectedIndex).toBe(1);
  expect(buildAutosuggestRows('@x', matcher, town)).toEqual({});
});

// Eight rows are capped at five, 5 * 36 = 180. Widths count 12 per letter within 150 and 400: 10
// letters give 120, raised to 150; 50 give 600, cut to 400; 20 give 240 as it is.
test.each([
  [8, 10, { itemCount: 8, listHeight: 180, listWidth: 150 }],
  [2, 50, { itemCount: 2, listHeight: 72, listWidth: 400 }],
  [1, 20, { itemCount: 1, listHeight: 36, listWidth: 240 }],
])('a list of %i rows with %i letters', (count, letters, size) => {
  const rows = Array.from({ length: count }, () => ({ option: 'x'.repeat(letters) }));
  expect(computeSuggestionListSize(rows)).toEqual(size);
});
