import { expect, test } from 'vitest';
import type { AppStateAttribute } from '../index.ts';
import { type AppStateModelAttribute, appStateAttributeMatch } from './app-state-match.ts';

const path = (found: string): AppStateAttribute => ({
  attribute_id: 'urlPathname',
  value_type: 'string',
  found_value: found,
});
const count = (found?: number): AppStateAttribute => ({
  attribute_id: 'elementCount',
  value_type: 'number',
  ...(found !== undefined && { found_value: found }),
});
const recent = { recent_values: ['/a', '/b'] };

test.each<[string, AppStateAttribute, AppStateModelAttribute | undefined, object | undefined]>([
  ['a recent text', path('/b'), recent, { targetValue: '/b', isMatch: true, similarity: 1 }],
  ['another text', path('/c'), recent, { targetValue: '/a', isMatch: false, similarity: 0 }],
  ['near the expected number', count(120), { expected_value: 100 }, { isMatch: true, similarity: 0.6 }],
  ['beyond the range', count(140), { expected_value: 100 }, { isMatch: false, similarity: 0.2 }],
  ['far away', count(160), { expected_value: 100 }, { isMatch: false, similarity: 0 }],
  [
    'a number that varies a lot',
    count(190),
    { expected_value: 100, standard_deviation: 30 },
    { isMatch: true, similarity: 0.4 },
  ],
  ['within 3 of none', count(3), { expected_value: 0 }, { isMatch: true, similarity: 0.4 }],
  ['more than 3 of none', count(4), { expected_value: 0 }, { isMatch: false }],
  ['no number captured', count(), { expected_value: 7 }, { targetValue: 7, isMatch: false, similarity: 0 }],
  ['nothing learned', count(3), undefined, undefined],
  ['a text without recent values', path('/a'), { expected_value: 3, recent_values: [] }, undefined],
])('%s', (_, captured, learned, expected) => {
  const match = appStateAttributeMatch(captured, learned);
  if (expected === undefined) expect(match).toBeUndefined();
  else expect({ ...match, similarity: Number(match!.similarity.toFixed(9)) }).toMatchObject(expected);
});
