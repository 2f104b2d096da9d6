/*
 * Describes how the chosen candidate compares with the rest of one find: scores, counts, the
 * runners-up and, on request, a similarity matrix. Valid and invalid candidates are first joined
 * into one list, and most figures are taken from that list. The next best score is also available
 * on its own, for callers that need no full details.
 */
import { DefaultSelectorEvaluator } from '../match/default-evaluators.ts';
import { isEqual, isGreaterThanOrEqual, max } from '../selectors/numbers.ts';
import type { EvaluatedCandidates, ScoredCandidate } from '../types.ts';
import type { FindDetails } from './types.ts';

const mostBestCandidates = 5;
const mostNextCandidates = 4;

/** How the chosen candidate stood among the others. */
export function toFindDetails(
  evaluated: EvaluatedCandidates,
  chosen: ScoredCandidate,
  withSimilarityMatrix = false,
): FindDetails {
  const { validCandidates, minimumScore } = evaluated;
  const all = allCandidates(evaluated);
  // The chosen candidate counts among the best when it is in the list, so a count above 1 means a
  // tie.
  const best = all.filter(({ score }) => isEqual(score, chosen.score));
  const nextMatchScore = getNextBestScore(evaluated, chosen);
  // Runners-up are sorted by score, whereas the matrix takes the first five in list order, valid
  // ones before invalid. The optional keys are left out altogether, not set to undefined.
  return {
    minimumMatchScore: minimumScore,
    bestMatchScore: chosen.score,
    ...(nextMatchScore !== undefined && { nextMatchScore }),
    allCandidateCount: all.length,
    validCandidateCount: validCandidates.length,
    qualifiedCandidateCount: all.filter(({ score }) => isGreaterThanOrEqual(score, minimumScore)).length,
    bestCandidateCount: best.length,
    bestCandidateAttributesList: best.slice(0, mostBestCandidates).map(({ attributes }) => attributes),
    chosenCandidate: chosen,
    nextCandidates: othersThan(chosen, all)
      .sort((a, b) => b.score - a.score)
      .slice(0, mostNextCandidates),
    ...(withSimilarityMatrix && {
      similarityMatrix: new DefaultSelectorEvaluator().toSimilarityMatrix(
        chosen.attributes,
        all.slice(0, mostBestCandidates).map(({ attributes }) => attributes),
      ),
    }),
  };
}

export function getNextBestScore(
  evaluated: EvaluatedCandidates,
  chosen: ScoredCandidate | undefined,
): number | undefined {
  // Another candidate with the same score still counts: with 0.9 chosen and 0.9 and 0.4 beside it,
  // the result is 0.9.
  return chosen && max(othersThan(chosen, allCandidates(evaluated)).map(({ score }) => score));
}

export function allCandidates({
  validCandidates,
  invalidCandidates,
}: EvaluatedCandidates): ScoredCandidate[] {
  // Builds a new array, so callers may reorder it without disturbing the evaluated lists.
  return [...validCandidates, ...invalidCandidates];
}

function othersThan(chosen: ScoredCandidate, candidates: ScoredCandidate[]): ScoredCandidate[] {
  // Compares the candidate itself, not the scored wrapper, so a second entry for the same element
  // is not taken for a rival.
  return candidates.filter(({ candidate }) => candidate !== chosen.candidate);
}
