/*
 * Checks how a find's confidence is scored and when it condemns a heal. The helpers build a bare
 * find result from candidate attributes, a model and page similarities, and pass it to the real
 * scoring code with nothing mocked. One shared model sits exactly on the learning threshold, so a
 * test can change a single condition and watch the verdict flip.
 */
import { expect, test } from 'vitest';
import type { FindModel, FindResult } from '../types.ts';
import { calculateFindConfidence, harmonicMean } from './find-confidence.ts';
import type { FindCandidateAttribute, FindDigest } from './types.ts';

/**
 * The weight serves as both similarity and match weight and defaults to 1 even when the values
 * differ, so a test must pass a low weight itself where the mismatch has to count.
 */
const attribute = (
  attribute_id: string,
  target: string,
  found: string,
  weight = 1,
): FindCandidateAttribute => ({
  attribute_id,
  target_value: target,
  found_value: found,
  target_comparator: 'equals',
  is_user_intended: false,
  did_match_target: target === found,
  target_match_similarity: weight,
  target_match_weight: weight,
  target_match_type: 'selector',
});

const expectedIds = ['id', 'name', 'class', 'title', 'alt'];
const pageIds = ['innerTextLength', 'elementCount', 'urlPathname'];
/**
 * Five digests is the smallest count that lets a heal fail; the verdict test lowers it to 4 to
 * cross that edge.
 */
const model: FindModel = {
  digest_count: 5,
  attributes: ['innerText', ...expectedIds].map(attribute_id => ({
    attribute_id,
    is_expected_exact_phase: true,
    is_expected_consistent_phase: true,
    stability: 1,
  })),
  app_state_attributes: pageIds.map(attribute_id => ({ attribute_id, is_expected: true })),
};

function resultWith(
  attributes: FindCandidateAttribute[],
  findModel: FindModel,
  page = [0.5, 0.9, 0],
): FindResult {
  // Similarities pair with the ids by position: by default innerTextLength gets 0.5, elementCount
  // 0.9 and urlPathname 0.
  const app_state_attributes = pageIds.map((attribute_id, index) => ({
    attribute_id,
    value_type: 'number' as const,
    found_value: 1,
    target_match_similarity: page[index]!,
  }));
  // Holds just the parts of a digest that the scoring needs, hence the cast through unknown below.
  const findDigest = { id: 'digest', chosen_candidate: { attributes }, app_state_attributes };
  return {
    findDescriptor: { selector: {}, findModel },
    findDigest: findDigest as unknown as FindDigest,
    findCandidates: { validCandidates: [], invalidCandidates: [], minimumScore: 0 },
    isHeal: true,
    isUpdate: false,
    success: true,
    strategyId: 'PropertyWeightedFindOneStrategy',
    meetsCriteriaForAdvancedAutoHeal: false,
  };
}

test('Seven factors make the score; the best measure counts, and no factor counts less than the floor', () => {
  const confidence = calculateFindConfidence(
    resultWith(
      [
        attribute('selector_bounding_x', '100', '150'),
        attribute('selector_bounding_y', '200px', '260px'),
        attribute('selector_bounding_width', '200', '180'),
        attribute('selector_bounding_height', '20', '20'),
        ...expectedIds.map((id, index) => attribute(id, 'a', index < 3 ? 'a' : 'b')),
        attribute('innerText', 'Save', 'Store', 0.25),
      ],
      model,
    ),
  );
  // The undefined factor drops out and the 0 is raised to 20, so 6 / (1/90 + 1/100 + 1/60 + 1/25 +
  // 1/50 + 1/20) = 40.6, rounded to 41.
  expect(confidence).toMatchObject({ score: 41, level: 'medium', should_fail: false });
  // Rows follow the order in which the factors are built. 60 stands for three matches among five
  // expected attributes, and 25 for the text weight of 0.25. The sixth is undefined because the
  // page carries no input, anchor or heading counts.
  expect(confidence.factors.map(({ score, level }) => [score, level])).toEqual([
    [90, 'high'],
    [100, 'high'],
    [60, 'medium'],
    [25, 'low'],
    [50, 'medium'],
    [undefined, 'not_applicable'],
    [0, 'low'],
  ]);
});

test('A hopeless heal fails, once the model knows the element', () => {
  const strange = [
    attribute('selector_bounding_x', '0', '900'),
    attribute('selector_bounding_width', '10', '900'),
    ...expectedIds.map(id => attribute(id, 'a', 'b')),
    attribute('innerText', 'Save', 'Imprint', 0),
  ];
  // The changes are spread last, so they override the flags that resultWith sets, such as isHeal.
  const verdict = (findModel: FindModel, changes: Partial<FindResult> = {}) =>
    calculateFindConfidence({ ...resultWith(strange, findModel, [0, 0, 0]), ...changes }).should_fail;
  expect(verdict(model)).toBe(true);
  expect(verdict({ ...model, digest_count: 4 })).toBe(false);
  expect(verdict(model, { isHeal: false })).toBe(false);
  // The second opinion that it asks for may never come.
  expect(verdict(model, { meetsCriteriaForAdvancedAutoHeal: true })).toBe(true);
});

test('Without anything to judge by, the score is undecided', () => {
  // Dropping the digest and passing an empty model leaves neither element nor page factors with a
  // score.
  const { findDigest: _, ...result } = resultWith([], {});
  expect(calculateFindConfidence(result)).toMatchObject({ score: 50, level: 'not_applicable' });
  expect(harmonicMean([], 20)).toBeUndefined();
});
