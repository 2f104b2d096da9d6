/*
 * Supplies the node that a found element is judged from and a summary of how the candidate tracker
 * came to it. The summary combines the tracker's records for one selector and context node with
 * the counts from the find's details.
 */
import type { FindDescriptor } from '../../model/page/index.ts';
import { type FindExecutionConfiguration, getFindContextNode } from '../action/execution-configuration.ts';
import type { ScoredCandidate } from '../types.ts';
import type { FindDetails, FindSummaryPrototype } from './types.ts';

/** The node that the element was found in: its ancestor, where it was found through one. */
export function getDigestContextNode(
  descriptor: FindDescriptor,
  found: ScoredCandidate | undefined,
  configuration: FindExecutionConfiguration,
): Node | undefined {
  // Only the first auxiliary candidate is considered; without one, the context node comes from the
  // descriptor and configuration.
  return found?.auxiliaryCandidates?.[0]?.candidate ?? getFindContextNode(descriptor, configuration);
}

/** Which locators and properties led to the element: what a later find may reuse. */
export function toFindSummaryPrototype(
  { selector }: FindDescriptor,
  { candidateTracker }: FindExecutionConfiguration,
  { allCandidateCount, validCandidateCount }: FindDetails,
  chosen: ScoredCandidate | undefined,
  contextNode: Node | undefined,
): FindSummaryPrototype {
  // The same id keys both tracker queries below, so the properties and the counts refer to one
  // selector.
  const selectorUuid = selector.uuid ?? '';
  const firstFoundTime = chosen && candidateTracker.getFirstLocatedTime(chosen.candidate);
  // When nothing was chosen, the property list is empty and firstFoundTime is left out, but the
  // locator counts are still reported.
  return {
    selectorUuid,
    locatedWithProperties: chosen
      ? candidateTracker.getCandidateLocatedBy(chosen.candidate, selectorUuid, contextNode)
      : [],
    locatorsCandidateCount: candidateTracker.getLocatorsCandidateCount(selectorUuid, contextNode),
    matcherMismatches: [],
    matcherCandidateCount: {},
    matcherSimilarity: {},
    selectorAttemptCount: 1,
    candidateMatches: allCandidateCount,
    validMatches: validCandidateCount,
    ...(firstFoundTime !== undefined && { firstFoundTime }),
  };
}
