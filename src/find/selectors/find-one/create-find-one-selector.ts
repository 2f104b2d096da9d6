/*
 * Rates an element by its own selector first and turns to its ancestors when that is not good
 * enough. createFindOneSelector returns early for an element that is clear, out of time or in a
 * menu; otherwise it gathers repeats, asks findBestAncestor and picks between the two. Beside the
 * chosen selector it may return a group, built from a recognised list, from the repeats of the
 * ancestor or from those of the element, in that order of preference. One SelectorSearch runs
 * through it all, so the steps share a time limit and a cache.
 */
import { createXPathFromElement, membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { maybeGetShadowRootAsDocumentFragment } from '../../locate/shadow-dom.ts';
import { getDefaultSelectorEvaluator } from '../../match/default-evaluators.ts';
import type { Resemblance } from '../../match/selector-evaluator.ts';
import { rowsBeside } from '../../recognition/rows/lists.ts';
import { isToldByPlace } from '../../recognition/rows/place-in-row.ts';
import { findListedRow, type ListedRow } from '../../recognition/rows/repeated-rows.ts';
import { withSigns } from '../../recognition/signs.ts';
import { Logger } from '../../report/logger.ts';
import type { CandidateSet } from '../../types.ts';
import { createSelectorUsingAncestor } from '../found-selectors.ts';
import { FINDABILITY_MARGIN, findBestAncestor, logFailedEvaluation, without } from './ancestor-search.ts';
import { isInNav, isInTable } from './element-areas.ts';
import { createSelectorBuilder, insertCandidate, SelectorSearch } from './search.ts';
import type { ElementSelectorCandidate, JointSelectorCandidate, SelectorSearchResult } from './types.ts';

/** An element that reaches it needs no ancestor to be found by. */
export const HIGH_QUALITY_SELECTOR_FINDABILITY = 0.88;
export const DEFAULT_FIND_SELECTOR_TIMEOUT_SECONDS = 5;

const MINIMUM_REPEATED_ELEMENTS = 3;
/** Comparing each with each takes long. */
const MAXIMUM_REPEATED_ELEMENTS = 100;
/** Each is described to the user. */
const MAXIMUM_LISTED_ROWS = 500;
/** The share of the target's repeats that have to lie inside the ancestor's. */
const minimumCoverage = 0.8;

/**
 * Decides how an element that is being recorded will be found again: by itself, or inside the ancestor that makes
 * it most findable. Also notices when the element is one of several that repeat each other.
 */
export function createFindOneSelector(
  element: Element,
  logger: Logger,
  toSelector = createSelectorBuilder(),
  findabilityThreshold = HIGH_QUALITY_SELECTOR_FINDABILITY,
  findTimeoutSeconds = DEFAULT_FIND_SELECTOR_TIMEOUT_SECONDS,
  /** Takes its time to see long lists whole. */
  withLongGroups = false,
): SelectorSearchResult {
  // The clock starts with this object, so describing the element already counts towards the time
  // limit.
  const search = new SelectorSearch(toSelector, logger, findTimeoutSeconds);
  const selector = withSigns(toSelector(element), element);
  const { own, alike } = evaluateAlone(search, element, selector);
  // The 1 is a mere filler: without a findability isClear is true, and the function returns before
  // comparing it.
  const findability = own.findability ?? 1;
  const isTabular = isInTable(element);
  // A good rating is not enough inside a table. At the default threshold an element with 0.9 is
  // clear elsewhere, but in a table its ancestors are still tried, so that its row can be chosen.
  const isClear = own.findability === undefined || (findability >= findabilityThreshold && !isTabular);
  const didTimeout = own.findability !== undefined && search.hasExpired;
  // Has to come before the early return, because a clear element or one that ran out of time still
  // gets its list group.
  const listed = withLongGroups ? findList(element) : undefined;
  const listGroup = listed && toListGroup(search, own, element, listed);
  if (isClear || didTimeout || isInNav(element)) return toResult(search, own, [], didTimeout, listGroup);

  const findRepeats = withLongGroups ? findAllRepeats : findFewRepeats;
  // The similar candidates are set here: evaluateAlone leaves them out only together with the
  // findability, and that case has returned above.
  const repeats = listed ? [] : findRepeats(own.targetSimilarCandidates!, selector, element);
  // The element itself is not among the similar candidates, so three repeats mean four elements
  // that are alike.
  const targetGroup = repeats.length >= MINIMUM_REPEATED_ELEMENTS ? toTargetGroup(own, repeats) : undefined;
  const { best, others, didTimeout: isCut } = findBestAncestor(search, element, selector, alike);
  // The ancestor's own findability is compared, not the joint one. An element at 0.5 gives way to
  // an ancestor at 0.88 even if the product of the pair is lower than that. In a table the best
  // ancestor is taken without this comparison.
  if (best && (isTabular || best.ancestorFindability - FINDABILITY_MARGIN > findability)) {
    // A recognised list settles the matter, even when toListGroup gave no group because the list
    // is too long. Otherwise repeats too few for a group are passed on as an empty list, so they
    // cannot stand in the way of a group of ancestors.
    const group = listed
      ? listGroup
      : (toAncestorGroup(best, targetGroup ? repeats : [], findRepeats) ?? targetGroup);
    return toResult(search, best, insertCandidate<ElementSelectorCandidate>(others, own), isCut, group);
  }
  // The element stays the choice, and the ancestors are handed on as alternatives with the best in
  // front.
  return toResult(search, own, best ? [best, ...others] : [], isCut, listed ? listGroup : targetGroup);
}

function toResult(
  search: SelectorSearch,
  chosen: ElementSelectorCandidate,
  others: ElementSelectorCandidate[],
  didTimeout: boolean,
  group?: ElementSelectorCandidate,
): SelectorSearchResult {
  return {
    chosenElementSelectorCandidate: chosen,
    ...(group && { chosenGroupSelectorCandidate: group }),
    didTimeout,
    otherElementSelectorCandidates: others,
    timeTakenMillis: search.timeTakenMillis,
  };
}

/** Without a findability, when the page cannot be asked for the element's own selector. */
function evaluateAlone(
  search: SelectorSearch,
  element: Element,
  selector: ElementSelector,
): { own: ElementSelectorCandidate; alike: Resemblance } {
  const evaluator = getDefaultSelectorEvaluator();
  const { logger, selectorCache } = search;
  const root = maybeGetShadowRootAsDocumentFragment(element) ?? document;
  try {
    const alike = evaluator.findCandidates({ selector }, logger, root);
    const { candidates, sharedValues } = alike;
    const findability = evaluator.calculateFindability(
      candidates,
      { selector },
      root,
      logger,
      selectorCache,
      sharedValues,
    );
    const targetSimilarCandidates = without(candidates, element);
    return { own: { selector, findability, targetSimilarCandidates }, alike };
  } catch (error) {
    logFailedEvaluation(search, selector, ':', String(error));
    // The missing findability is the mark of a failed evaluation that createFindOneSelector looks
    // for, so no number may be filled in here.
    return { own: { selector }, alike: { candidates: new Set(), sharedValues: new Set() } };
  }
}

type RepeatFinder = (similar: CandidateSet, selector: ElementSelector, element: Element) => Element[];

const findFewRepeats: RepeatFinder = (similar, selector) => [
  ...getDefaultSelectorEvaluator().filterToRepeatedElements(similar, selector),
];

const findAllRepeats: RepeatFinder = (similar, selector, element) => {
  const root = maybeGetShadowRootAsDocumentFragment(element) ?? document;
  // The wide search writes to a logger of its own, so its messages do not mix with those of the
  // search.
  const alike = getDefaultSelectorEvaluator().findAllAlike({ selector }, new Logger(), root);
  const all = new Set([...similar, ...without(alike, element)]);
  // Above the limit the empty list fails the next check, and the narrow search over the similar
  // candidates is used instead.
  const repeats = all.size <= MAXIMUM_REPEATED_ELEMENTS ? findFewRepeats(all, selector, element) : [];
  // A few that happen to be in line are no group.
  return repeats.length >= minimumCoverage * all.size ? repeats : findFewRepeats(similar, selector, element);
};

function toTargetGroup(own: ElementSelectorCandidate, repeats: Element[]): ElementSelectorCandidate {
  return { ...own, selector: withRepeats(own.selector as ElementSelector, repeats) };
}

/** A field that offers a choice is no menu. */
function findList(element: Element): ListedRow | undefined {
  // A select counts as a menu in isInNav, so the check starts at its parent; otherwise no select
  // could belong to a list. The row is still looked up from the element itself.
  const isField = membersOf(element).localName === 'select';
  const outside = isField ? parentElementOf(element) : element;
  return outside && !isInNav(outside) ? findListedRow(element) : undefined;
}

/** What people see as one list, whatever the page calls its rows. */
function toListGroup(
  search: SelectorSearch,
  own: ElementSelectorCandidate,
  element: Element,
  listed: ListedRow,
): ElementSelectorCandidate | undefined {
  const { row, others, rowOf } = listed;
  if (others.length > MAXIMUM_LISTED_ROWS) return undefined;
  const selector = own.selector as ElementSelector;
  // The element is the row, so its own selector takes the repeats and no pair is needed.
  if (row === element) return { ...own, selector: { ...withRepeats(selector, others), row_of: rowOf } };
  const ancestorSelector = { ...withRepeats(search.toSelector(row), others), row_of: rowOf };
  const [target] = createSelectorUsingAncestor(selector, ancestorSelector);
  const path = target.relative_xpath;
  // The path from the row is missing when the row is not on the element's path. The place is noted
  // only if there is a path and the element is told by it.
  const placed = path && isToldByPlace(element, listed, path) ? { ...target, place_in_row: path } : target;
  // Findability and similar candidates are still those of the element alone; only the selectors
  // are replaced.
  return { ...own, ancestorSelector, selector: [placed, ancestorSelector] };
}

/** The ancestor's repeats stand for the target's when most of those lie inside them. */
function toAncestorGroup(
  best: JointSelectorCandidate,
  targetRepeats: Element[],
  findRepeats: RepeatFinder,
): ElementSelectorCandidate | undefined {
  // Rows may have nothing in common but their list.
  const similar = findRepeats === findAllRepeats ? rowsBeside(best.ancestor) : [];
  // The set drops rows that were also among the similar candidates.
  const candidates = new Set([...best.ancestorSimilarCandidates, ...similar]);
  const repeats = findRepeats(candidates, best.ancestorSelector, best.ancestor);
  if (repeats.length < MINIMUM_REPEATED_ELEMENTS) return undefined;
  const covered = targetRepeats.filter(target => repeats.some(repeat => membersOf(repeat).contains(target)));
  // Of 10 repeats of the target at least 8 have to lie inside repeats of the ancestor. With an
  // empty list the check is 0 < 0, so the ancestor's repeats suffice.
  if (covered.length < minimumCoverage * targetRepeats.length) return undefined;
  const ancestorSelector = withRepeats(best.ancestorSelector, repeats);
  return { ...best, ancestorSelector, selector: [best.selector[0], ancestorSelector] };
}

function withRepeats(selector: ElementSelector, repeats: Element[]): ElementSelector {
  // Returns a copy, because the selector passed in is still used by the candidate without a group.
  return { ...selector, repeat_xpaths: repeats.map(createXPathFromElement) };
}
