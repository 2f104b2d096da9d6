/*
 * Feeds `askForOpinion` with find results and a stubbed service, and compares the descriptor that
 * comes back. An opinion must land on the very descriptor whose result asked for it, the main one
 * or an auxiliary one, and without any opinion the answer is undefined.
 */
import { expect, test, vi } from 'vitest';
import type { ServiceAccess } from '../contract.ts';
import type { FindResultAsJson } from '../find-host/contract.ts';
import { askForOpinion } from './second-opinion.ts';

const texts = { attribute_id: 'innerText', candidate_text_matches: [{ id: 'c', text: 'Buy', match: true }] };
const analysiss = {
  evaluateFindAttributes: async () => ({ evaluated_attributes: [{ id: 'name', weight: 1 }] }),
  evaluateFindTextSimilarity: async () => texts,
};
const service = (changes = {}) =>
  ({ api: { analysiss: { ...analysiss, ...changes } } }) as unknown as ServiceAccess;
const row = { selector: { uuid: 'row' } };
const descriptor = { selector: { uuid: 'button' }, auxiliaryDescriptors: [row] };
/**
 * The presence of `primaryTextAttribute` is what makes a result ask; without it the service is not
 * called for that descriptor.
 */
const asking = { advancedAutoHealInput: { primaryTextAttribute: { id: 'innerText', value: 'Order' } } };
const ask = (result: object, changes?: object) =>
  askForOpinion(service(changes), 'run-7', descriptor, result as FindResultAsJson);
const evaluation = {
  primaryTextAttributeId: 'innerText',
  attributeEvaluation: [{ id: 'name', weight: 1 }],
  candidatesTextEvaluation: texts,
};

test('A heal that asks for an opinion is looked for again with it', async () => {
  expect(await ask(asking)).toEqual({ ...descriptor, evaluation });
  // The key `row` is the uuid of the auxiliary selector, by which its result is looked up. The
  // outer result asks nothing, so only the row gains an `evaluation`.
  const ofRow = await ask({ auxiliaryFindResults: { row: asking } });
  expect(ofRow).toEqual({ ...descriptor, auxiliaryDescriptors: [{ ...row, evaluation }] });
});

test('The service learns which run the opinion is for', async () => {
  const evaluateFindTextSimilarity = vi.fn(async () => texts);
  await ask(asking, { evaluateFindTextSimilarity });
  expect(evaluateFindTextSimilarity).toHaveBeenCalledWith(expect.objectContaining({ test_run_id: 'run-7' }));
});

test('Where nobody asks, or nobody can tell, the first verdict stands', async () => {
  expect(await ask({})).toBeUndefined();
  // One refusal is enough: both questions are awaited together, so the answer about the texts is
  // dropped with it.
  const refuse = () => Promise.reject(new Error('501'));
  expect(await ask(asking, { evaluateFindAttributes: refuse })).toBeUndefined();
});
