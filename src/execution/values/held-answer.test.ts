/*
 * Checks that an answer gives the same values and comparisons whether it is held in this process
 * or in a thread, and that a very long one is shown in part but still read in full. Each test ends
 * with `release`, which stops the thread if there is one.
 */
import { expect, test } from 'vitest';
import { holdAnswer } from './held-answer.ts';

const json = { headers: { 'content-type': 'application/json' } };

test.each([
  ['short', 10],
  ['long', 60_000],
])('a %s answer is read and compared in the same way', async (_, count) => {
  // 60,000 such items come to about 890,000 bytes, above the 500,000 beyond which a thread takes
  // over; ten stay far below.
  const items = Array.from({ length: count }, (_, id) => `{ "id": ${id} }`);
  const text = `{ "long": 12345678901234567890, "none": null, "items": [${items}] }`;
  const answer = await holdAnswer(new Response(text, { ...json, status: 201 }));
  const compare = (source: string, target: string | undefined, assertion: string, expected: string) =>
    answer.compare({ source, target }, assertion, expected);
  expect(await answer.read('json', '$.items[7].id')).toBe(7);
  // A double cannot hold these 20 digits exactly, so the number comes as text.
  expect(await answer.read('json', 'long')).toBe('12345678901234567890');
  expect(await answer.read('json', 'items.x')).toBeUndefined();
  expect(await answer.read('header', 'Content-Type')).toBe('application/json');
  expect(await answer.read('response')).toMatchObject({ status: 201, json: { none: null } });
  expect(await compare('status', undefined, 'equals', '201')).toMatchObject({ mismatch: undefined });
  expect(await compare('json', 'none', 'equals', 'x')).toEqual({ mismatch: 'different', actual: '' });
  expect(await compare('json', 'gone', 'equals', '')).toMatchObject({ mismatch: 'missing' });
  // The body is compared without the spaces that the text above has.
  expect((await compare('body', undefined, 'starts_with', '{"long":12345678901234567890,')).mismatch).toBe(
    undefined,
  );
  expect((await compare('body', undefined, 'matches_regex', '"id":9}')).mismatch).toBe(undefined);
  await expect(compare('body', undefined, 'matches_regex', '(.*)*(.*)*\\1\\2x')).rejects.toThrow(
    'takes too long',
  );
  answer.release();
});

test('of a very long answer only the beginning is shown, and nothing in it is another value', async () => {
  const items = Array.from({ length: 300_000 }, (_, id) => ({ id, name: `Item ${id}` }));
  const answer = await holdAnswer(new Response(JSON.stringify({ items }), json));
  const { isCut, json: shown, body } = await answer.show();
  const { items: first } = shown as { items: object[] };
  expect({ isCut, body }).toEqual({ isCut: true, body: undefined });
  expect(first.length).toBeGreaterThan(10_000);
  // The last item kept may have lost its name to the limit, so it is left out of the comparison.
  expect(first.slice(0, -1)).toEqual(items.slice(0, first.length - 1));
  expect(await answer.read('json', 'items[299999].name')).toBe('Item 299999');
  answer.release();
});
