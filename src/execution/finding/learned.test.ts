/*
 * Runs `loadLearned` against a stubbed service: a model and an override list that carry the same
 * element id must meet in one entry, and a rejected request must cost only its own share of that
 * entry.
 */
import { expect, test } from 'vitest';
import type { ServiceAccess } from '../contract.ts';
import { loadLearned } from './learned.ts';

const accepted = { accepted: true, selector: { tagName: 'A' } };
const api = {
  findModels: {
    getTestFindModels: async () => ({ findModels: [{ selector_invariant_id: 'button', digest_count: 3 }] }),
  },
  zerezuzezoOverrides: {
    // One override of the two is accepted, so the entry must keep a list of one.
    getTestScriptOverrides: async () => ({
      overrides: [{ selector_id: 'button', selector_overrides: [{ accepted: false }, accepted] }],
    }),
  },
};
const load = (changes: object) =>
  loadLearned({ api: { ...api, ...changes } } as unknown as ServiceAccess, 'test', 'environment');

test('What the service has learned is gathered by element', async () => {
  const learned = await load({});
  expect(learned.get('button')).toEqual({
    findModel: { selector_invariant_id: 'button', digest_count: 3 },
    overrides: [accepted],
  });
});

test('A service that fails takes away only what it did not give', async () => {
  // Only this request rejects. The one for overrides settles on its own, so the entry lacks
  // nothing but `findModel`.
  const failing = { getTestFindModels: () => Promise.reject(new Error('503')) };
  const learned = await load({ findModels: failing });
  expect(learned.get('button')).toEqual({ overrides: [accepted] });
  expect((await loadLearned(undefined, 'test', 'environment')).size).toBe(0);
});
