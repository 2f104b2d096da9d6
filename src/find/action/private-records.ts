import type { FindResult, ScoredCandidate } from '../types.ts';
import { stripDescriptorReferences, stripSelectorReferences } from './strip-references.ts';

/** Copies records and lists at every depth; page nodes inside them stay the same nodes. */
export function copyRecords<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(copyRecords) as Value;
  if (!isRecord(value)) return value;
  return Object.fromEntries(
    Object.entries(value).map(([key, member]) => [key, copyRecords(member)]),
  ) as Value;
}

function isRecord(value: unknown): value is object {
  if (typeof value !== 'object' || value === null) return false;
  const prototype = Object.getPrototypeOf(value);
  return prototype === null || Object.getPrototypeOf(prototype) === null;
}

/** Takes strategies and search contexts out of a result that leaves the engine. Its elements stay. */
export function removeReferences(result: FindResult): void {
  if (result.foundSelector) result.foundSelector = stripSelectorReferences(result.foundSelector);
  if (result.findDescriptor) result.findDescriptor = stripDescriptorReferences(result.findDescriptor);
  const { findCandidates, foundCandidate, findDetails } = result;
  delete findCandidates.targetFindStrategy;
  delete findCandidates.ancestorFindStrategy;
  const candidates = [...findCandidates.validCandidates, ...findCandidates.invalidCandidates];
  if (foundCandidate) candidates.push(foundCandidate);
  if (findDetails) candidates.push(findDetails.chosenCandidate);
  candidates.forEach(removeCandidateReferences);
  Object.values(result.auxiliaryFindResults ?? {}).forEach(removeReferences);
}

function removeCandidateReferences(candidate: ScoredCandidate): void {
  delete candidate.findStrategy;
  delete candidate.attributes.currentContextNode;
  candidate.auxiliaryCandidates?.forEach(removeCandidateReferences);
}
