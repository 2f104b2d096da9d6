import type { ConfidenceLevel, ElementSelector } from '../../../model/page/index.ts';
import type { CandidateSet } from '../../types.ts';

/** The target's selector, which knows its path from the ancestor, and the ancestor's. */
type JointSelector = [target: ElementSelector, ancestor: ElementSelector];

/** One way to find the recorded element again: by its own selector, or by an ancestor's and its own. */
export interface ElementSelectorCandidate {
  selector: ElementSelector | JointSelector;
  /** From 0 to 1; missing when it could not be evaluated. */
  findability?: number;
  /** The other elements that the target's selector located. */
  targetSimilarCandidates?: CandidateSet;
  ancestor?: Element;
  ancestorSelector?: ElementSelector;
  ancestorFindability?: number;
  ancestorSimilarCandidates?: CandidateSet;
  targetSelector?: ElementSelector;
  targetFindability?: number;
}

export type JointSelectorCandidate = Required<ElementSelectorCandidate> & { selector: JointSelector };

export interface SelectorSearchResult {
  chosenElementSelectorCandidate: ElementSelectorCandidate;
  /** For a user who means all the elements that repeat the recorded one. */
  chosenGroupSelectorCandidate?: ElementSelectorCandidate;
  didTimeout: boolean;
  /** The most findable ones first. */
  otherElementSelectorCandidates: ElementSelectorCandidate[];
  timeTakenMillis: number;
}

/** One shadow host on the way to an element. */
export interface ShadowParentEntry {
  target: Element;
  xpath: string;
  confidenceLevel: ConfidenceLevel;
}
