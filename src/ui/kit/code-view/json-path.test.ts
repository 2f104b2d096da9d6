/*
 * Prints sample JSON with two-space indents, cuts it into lines, and checks for each line that
 * shows a whole value that the path worked out for it leads `readHttpAnswer` back to that value,
 * with and without a leading `$`.
 */
import { expect, test } from 'vitest';
import { readHttpAnswer } from '../../../model/steps/index.ts';
import { pathAt } from './json-path.ts';
import { lineAt, toLines } from './text-lines.ts';

const record = {
  total: 0,
  long: 'a'.repeat(12_000),
  'first.name': 'Ann',
  items: [{ id: 1, tags: [[], ['a', 'b']] }, { id: 2, 'na me': { deep: [true, null, {}] } }, 3],
  last: 'x: "y", {',
};

test.each([record, [record, 'text', [record]]])('each value of the lines is found under its path', json => {
  const lines = toLines(JSON.stringify(json, null, 2));
  let checked = 0;
  for (const at of lines.starts.keys()) {
    const [, shown] =
      /^ *(?:"(?:[^"\\]|\\.)*": )?(".*"|\d+|true|null|\[\]|\{\}),?$/.exec(lineAt(lines, at)) ?? [];
    // Lines that open or close a filled object or array show no whole value, and neither do the
    // pieces of a cut line.
    if (!shown) continue;
    const path = pathAt(lines, at);
    const answer = { status: 200, headers: [], json };
    expect(readHttpAnswer(answer, 'json', path), path).toEqual(JSON.parse(shown));
    expect(readHttpAnswer(answer, 'json', path.startsWith('[') ? `$${path}` : `$.${path}`)).toEqual(
      JSON.parse(shown),
    );
    checked++;
  }
  // Keeps the loop from passing with nothing checked; the first sample alone has 12 such lines.
  expect(checked).toBeGreaterThan(10);
});
