/*
 * Tables of texts for the three checks behind variable fields: whether brackets match, whether a
 * reference is being typed, and which reference will get no value.
 */
import { expect, test } from 'vitest';
import { doubtfulReference } from './doubtful-reference.ts';
import { matchingVariableBrackets } from './matching-brackets.ts';
import { matchVariableTrigger } from './variable-trigger.ts';

test.each([
  ['', true],
  ['no brackets', true],
  ['{{@a}} and {{@b}}', true],
  ['x {{@a}}{{@b}}', true],
  ['{{@a', false],
  ['a}}', false],
  ['}} {{@a}}', false],
  ['{{@a {{@b}}', false],
  ['{{date}} {{@a}}', false],
])('the brackets of "%s" match: %s', (text, isValid) => {
  expect(matchingVariableBrackets(text)).toBe(isValid);
});

// The match runs from the brackets to the "@" and leaves out the letters after it. In "a@b {{" the
// "@" stands before the brackets, so nothing has begun.
test.each([
  ['Hi {{@', { matchString: '{{@', matchIndex: 3 }],
  ['{{ @us', { matchString: '{{ @', matchIndex: 0 }],
  ['{{@a}} {{@b', { matchString: '{{@', matchIndex: 7 }],
  ['{{@a}}', undefined],
  ['a@b {{', undefined],
  ['{{@a b', undefined],
  ['@a', undefined],
])('a reference is begun in "%s"', (text, match) => {
  expect(matchVariableTrigger(text)).toEqual(match);
});

// Known are "order.total" and "city". A path may follow a known name, but "order" alone is
// unknown.
test.each([
  ['{{@order.total}} {{@order.total[0].x}} {{date}} a@b.test {{ @order.total + "@x" }}', undefined],
  ['{"a": {"b": {{@user.city}}}}', undefined],
  ['{{@order.total}} {{@ci', ['unfinished', '{{@ci']],
  ['{{@city} now', ['unfinished', '{{@city']],
  ['{{@order.totals}}', ['unknown', 'order.totals']],
  ['{{@order}}', ['unknown', 'order']],
  ['{{alphaLower:6}} {{ digit:3 }} {{fake.person.firstName}} {{date:iso}} {{name}} {{"{{"}}', undefined],
  ['{{alphaLowr:6}}', ['pattern', '{{alphaLowr:6}}']],
  ['{{digit: 3}}', ['pattern', '{{digit: 3}}']],
  ['{{Date}}', ['pattern', '{{Date}}']],
  ['{{fake.name}}', ['pattern', '{{fake.name}}']],
])('what becomes no value in "%s" is told', (text, doubt) => {
  const { kind, reference } = doubtfulReference(text, ['order.total', 'city']) ?? {};
  expect(kind && [kind, reference]).toEqual(doubt);
});
