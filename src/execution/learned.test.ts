/*
 * Runs `loadLearned` against a stubbed service with three sources: models, summaries that come in
 * pages, and overrides. Entries are expected to be merged by element id, to include later pages,
 * and to lose only the part whose request failed.
 */
import { expect, test } from 'vitest';
import type { ServiceAccess } from './contract.ts';
import { loadLearned } from './learned.ts';

/**
 * The first page carries a cursor and the second none, which marks the end.
 */
const summaryPages = [
  { findsummaries: [{ selector_id: 'button', findsummaries: [{ validMatches: 1 }] }], cursor: 'next' },
  { findsummaries: [{ selector_id: 'field', findsummaries: [{ validMatches: 2 }] }] },
];
const accepted = { accepted: true, selector: { tagName: 'A' } };
const api = {
  findModels: {
    getTestFindModels: async () => ({ findModels: [{ selector_invariant_id: 'button', digest_count: 3 }] }),
  },
  findSummarys: {
    // Any cursor that is not empty leads to the second page, so asking again without it would give
    // the first page once more.
    queryFindSummarys: async (_test: string, _environment: string, _limit: unknown, cursor?: string) =>
      summaryPages[cursor ? 1 : 0],
  },
  zerezuzezoOverrides: {
    getTestScriptOverrides: async () => ({
      overrides: [{ selector_id: 'button', selector_overrides: [{ accepted: false }, accepted] }],
    }),
  },
};
const load = (changes: object) =>
  loadLearned({ api: { ...api, ...changes } } as unknown as ServiceAccess, 'test', 'environment');

test('What the service has learned is gathered by element, from all pages', async () => {
  const learned = await load({});
  expect(learned.get('button')).toEqual({
    findModel: { selector_invariant_id: 'button', digest_count: 3 },
    findSummaries: [{ validMatches: 1 }],
    overrides: [accepted],
  });
  // `field` is on the second page only, so it is missing unless the cursor has been followed.
  expect(learned.get('field')).toEqual({ findSummaries: [{ validMatches: 2 }] });
});

test('A service that fails takes away only what it did not give', async () => {
  // Replaces the whole `findModels` group, while the summaries and overrides still answer.
  const failing = { getTestFindModels: () => Promise.reject(new Error('503')) };
  const learned = await load({ findModels: failing });
  expect(learned.get('button')).toEqual({ findSummaries: [{ validMatches: 1 }], overrides: [accepted] });
  expect((await loadLearned(undefined, 'test', 'environment')).size).toBe(0);
});
