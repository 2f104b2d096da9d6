import type { ElementSelector } from '../../../model/page/index.ts';
import type { SelectorRole } from './options.ts';

/** One of the elements like the picked one. */
export interface SelectionRepeat {
  index: number;
  targetSelector: ElementSelector;
  /** Absent where elements repeat by themselves, without a container. */
  ancestorSelector?: ElementSelector | undefined;
  /** Which of the two repeats. */
  groupSelectorRole: SelectorRole;
  chosen: boolean;
  /** What an assertion may check of it, with the values now. */
  availableAttrProps?: Record<string, unknown>;
}

/** One element, or the pair of it and the container around it. */
export type ChosenSelector = ElementSelector | ElementSelector[];

/** What the test browser says of an element that was picked there. */
export interface SelectorSearchResult {
  chosenElementSelectorCandidate?: { selector?: ChosenSelector | undefined };
  /** Of all elements that are like the picked one. */
  chosenGroupSelectorCandidate?: { selector?: ChosenSelector | undefined };
  selectionRepeats: SelectionRepeat[];
  /** There are several, and the user says which one is meant. */
  promptSelectionIntent?: boolean;
  didTimeout?: boolean;
  timeTakenMillis?: number;
  otherElementSelectorCandidates?: unknown[];
  targetType?: 'element' | 'tab';
  /** Made from a saved step, not from a pick. */
  reconstructed?: boolean;
  /** A saved configuration may still be given a position. */
  deferred?: boolean;
}
