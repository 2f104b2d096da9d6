import type { ElementSelector, FindDescriptor } from '../../model/page/index.ts';
import { SELECTOR_CONTEXT_NODE_PROPERTY } from '../match/selector-variants.ts';
import type { FindResult, FindResultLogEntry, ScoredCandidate } from '../types.ts';

/** The selector without the live page node that a find put into it. */
export function stripSelectorReferences<Selector extends ElementSelector | undefined>(
  selector: Selector,
): Selector {
  if (!selector?.[SELECTOR_CONTEXT_NODE_PROPERTY]) return selector;
  const stripped = { ...selector };
  delete stripped[SELECTOR_CONTEXT_NODE_PROPERTY];
  return stripped;
}

export function stripDescriptorReferences<Descriptor extends FindDescriptor | undefined>(
  descriptor: Descriptor,
): Descriptor {
  if (!descriptor) return descriptor;
  const stripped = { ...descriptor, selector: stripSelectorReferences(descriptor.selector) };
  if (descriptor.originalSelector) {
    stripped.originalSelector = stripSelectorReferences(descriptor.originalSelector);
  }
  if (descriptor.overrides) {
    stripped.overrides = descriptor.overrides.map(override => ({
      ...override,
      selector: stripSelectorReferences(override.selector) ?? {},
    }));
  }
  if (descriptor.auxiliaryDescriptors) {
    stripped.auxiliaryDescriptors = descriptor.auxiliaryDescriptors.map(stripDescriptorReferences);
  }
  return stripped;
}

/** Changes the entries themselves. */
export function removeElementReferencesFromLogs(entries: FindResultLogEntry[]): void {
  for (const { context } of entries) {
    if (context?.ancestorSelector) {
      context.ancestorSelector = stripSelectorReferences(context.ancestorSelector);
    }
    if (context?.targetSelector) context.targetSelector = stripSelectorReferences(context.targetSelector);
  }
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
