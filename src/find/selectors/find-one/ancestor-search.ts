/*
 * Rates the nearest ancestors of an element by how well each is found in the page and how well the
 * element is then found inside it. findBestAncestor walks the ancestors, lets
 * calculateJointFindability rate those that can still beat the leader, and keeps the results
 * sorted through insertCandidate. preferTableRow has the last word and may put a row in front of a
 * better candidate. The search object carries the clock that can cut the walk short and the
 * selector cache that the ratings share.
 */
import { getAncestorElements, membersOf } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { maybeGetShadowRootAsDocumentFragment } from '../../locate/shadow-dom.ts';
import { getDefaultSelectorEvaluator } from '../../match/default-evaluators.ts';
import type { Resemblance } from '../../match/selector-evaluator.ts';
import type { Logger } from '../../report/logger.ts';
import type { CandidateSet } from '../../types.ts';
import { createSelectorUsingAncestor } from '../found-selectors.ts';
import { isTableRow } from './element-areas.ts';
import { insertCandidate, type SelectorSearch } from './search.ts';
import type { JointSelectorCandidate } from './types.ts';

export const MAXIMUM_ANCESTOR_DEPTH = 7;
export const IGNORED_TAGS_FOR_ANCESTOR = ['html', 'body'];
/** The least findability of a table row that is taken before better ancestors. */
const minimumTableRowFindability = 0.7;

/** By how much an ancestor has to beat what is already there. */
export const FINDABILITY_MARGIN = 0.001;

/**
 * best is missing when no ancestor was rated, be it for lack of ancestors or of time. didTimeout
 * can be true together with a best, which then comes from the ancestors rated before the cut.
 */
interface AncestorSearchResult {
  best?: JointSelectorCandidate;
  others: JointSelectorCandidate[];
  didTimeout: boolean;
}

/** Looks among the nearest ancestors for the one that makes the target most findable. */
export function findBestAncestor(
  search: SelectorSearch,
  target: Element,
  targetSelector: ElementSelector,
  alike: Resemblance,
): AncestorSearchResult {
  const evaluator = getDefaultSelectorEvaluator();
  let found: JointSelectorCandidate[] = [];
  let didTimeout = false;
  for (const ancestor of getAncestorElements(target, MAXIMUM_ANCESTOR_DEPTH, IGNORED_TAGS_FOR_ANCESTOR)) {
    didTimeout = search.hasExpired;
    // The clock is read between ancestors, so a rating that has begun is finished, and what was
    // found up to here is still returned.
    if (didTimeout) break;
    const ancestorSelector = search.toSelector(ancestor);
    const upperBound = evaluator.maxPossibleFindability(ancestorSelector);
    // The bound is worked out from the selector alone and saves a costly rating. With a leader at
    // 0.88, a bound of 0.8805 is skipped because 0.8795 is not above 0.88, while a bound of 0.89
    // goes on. An ancestor skipped here is also out of reach for preferTableRow.
    if (found[0] && upperBound - FINDABILITY_MARGIN <= found[0].ancestorFindability) continue;
    const joint = calculateJointFindability(
      search,
      { element: ancestor, selector: ancestorSelector },
      { element: target, selector: targetSelector },
      alike,
    );
    found = insertCandidate(found, joint);
  }
  return { ...preferTableRow(found), didTimeout };
}

/** People tell the cells of a table by their row, as long as the row holds only one such element. */
function preferTableRow(found: JointSelectorCandidate[]): Omit<AncestorSearchResult, 'didTimeout'> {
  const [best, ...others] = found;
  // The others are sorted, so this is the most findable row among them.
  const row = others.find(({ ancestor }) => isTableRow(ancestor));
  // The weaker half decides. A row at 0.8 with the target at 0.75 inside it counts 0.75 and moves
  // to the front, while 0.95 with 0.6 counts 0.6 and stays where it is. Without a row the value is
  // 0.
  const rowFindability = Math.min(row?.ancestorFindability ?? 0, row?.targetFindability ?? 0);
  if (!best || !row || rowFindability <= minimumTableRowFindability) return { best, others };
  return { best: row, others: [best, ...others.filter(other => other !== row)] };
}

interface ElementWithSelector {
  element: Element;
  selector: ElementSelector;
}

function calculateJointFindability(
  search: SelectorSearch,
  ancestor: ElementWithSelector,
  target: ElementWithSelector,
  alike: Resemblance,
): JointSelectorCandidate {
  const evaluator = getDefaultSelectorEvaluator();
  const { logger, selectorCache } = search;
  const root = maybeGetShadowRootAsDocumentFragment(target.element) ?? document;
  const selector = createSelectorUsingAncestor(target.selector, ancestor.selector);
  let ancestorCandidates: CandidateSet = new Set();
  let ancestorFindability = 0;
  let targetCandidates: CandidateSet = new Set();
  let targetFindability = 0;
  // The two halves are tried apart, so a selector that throws leaves its own findability at 0 and
  // the other half is still rated and reported.
  try {
    const { candidates, sharedValues } = evaluator.findCandidates(ancestor, logger, root);
    ancestorFindability = evaluator.calculateFindability(
      candidates,
      ancestor,
      root,
      logger,
      selectorCache,
      sharedValues,
    );
    ancestorCandidates = candidates;
  } catch (error) {
    logFailedEvaluation(search, ancestor.selector, ':', String(error));
  }
  try {
    const inside = findInside(ancestor.element, target, alike, logger);
    // Set before the rating, so the similar elements are kept even if calculateFindability throws.
    targetCandidates = inside.candidates;
    targetFindability = evaluator.calculateFindability(
      targetCandidates,
      target,
      ancestor.element,
      logger,
      selectorCache,
      inside.sharedValues,
    );
  } catch (error) {
    logFailedEvaluation(search, selector[0], 'relative to', ancestor.selector, ':', String(error));
  }
  // The product asks for both halves: an ancestor at 0.9 with a target at 0.5 gives 0.45.
  return {
    selector,
    findability: ancestorFindability * targetFindability,
    ancestor: ancestor.element,
    ancestorSelector: ancestor.selector,
    ancestorFindability,
    ancestorSimilarCandidates: without(ancestorCandidates, ancestor.element),
    targetSelector: target.selector,
    targetFindability,
    targetSimilarCandidates: without(targetCandidates, target.element),
  };
}

/** What too many elements of the page carry may still be rare inside the ancestor. */
function findInside(
  ancestor: Element,
  target: ElementWithSelector,
  { candidates, sharedValues }: Resemblance,
  logger: Logger,
): Resemblance {
  if (sharedValues.size > 0) {
    const inside = getDefaultSelectorEvaluator().findCandidates(target, logger, ancestor);
    // The target is added by hand, so it is among the candidates it is compared with even if the
    // new query leaves it out.
    return { ...inside, candidates: new Set([...inside.candidates, target.element]) };
  }
  // Without shared values no new query is made; the candidates of the whole page are narrowed to
  // those inside the ancestor.
  return {
    candidates: new Set([...candidates].filter(one => membersOf(ancestor).contains(one))),
    sharedValues,
  };
}

export function logFailedEvaluation({ logger }: SelectorSearch, ...parts: unknown[]): void {
  logger.logTrace('createFindOneSelector', 'cannot evaluate findability of', ...parts);
}

export function without(candidates: CandidateSet, element: Element): CandidateSet {
  return new Set([...candidates].filter(candidate => candidate !== element));
}
