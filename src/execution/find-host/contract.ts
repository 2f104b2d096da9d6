import type {
  EvaluatedCandidates,
  FindDetails,
  FindResult,
  PageInteractionSpeed,
  Question,
  ScoredCandidate,
  SimilarElement,
} from '../../find/index.ts';
import type { ElementSelector, FindDescriptor } from '../../model/page/index.ts';

/** The name under which the host stands in its script world. */
export const findHostGlobal = '__vornFindHost';

/**
 * Finds elements inside one frame. It runs in the page, since elements cannot leave it, and in the same script world
 * as the recorder: what one world sees of an element's handlers and properties, another may not.
 */
export interface FindInFrame {
  /** A failed find is an answer too; only what breaks after the find rejects. */
  find(request: FindRequest): Promise<FindAnswer>;
  /** What the latest find has tried last, as a sentence for people. */
  attempt(): string | undefined;
  /** The live element that was found, to act on. */
  element(resultKey: string): Element | undefined;
  /** Forgets a result. Until then the page keeps it. */
  release(resultKey: string): void;
  /** Makes the first find as quick as later ones, as soon as the page has nothing else to do. */
  rehearse(): void;
}

/** Times in milliseconds; 30000 is usual for both. */
export interface FindRequest {
  /** With everything already on it that the service knows: overrides, find summaries, find model, evaluation. */
  descriptor: FindDescriptor;
  timeoutMs: number;
  maxTotalWaitTimeMs: number;
  /** Ends the find after this time, whatever its phases would take. */
  atMostMs?: number;
  /** Off: without learned or default models, straight to healing. */
  useModel: boolean;
  /** The second attempt at healing, after the service has judged the first one. */
  advanced?: boolean;
  /** The strategies of a local run. */
  local?: boolean;
  pageInteractionSpeed?: PageInteractionSpeed;
  /** Of an element that nothing is done with. */
  question?: Question;
  /** Somebody keeps what the element of a step of an earlier version is known by now. */
  learns?: boolean;
  /** The first attempt, which the second one is compared with. */
  previousResultKey?: string;
}

export interface FindAnswer {
  resultKey: string;
  result: FindResultAsJson;
  /** What would be recorded of an element that is as it was, where that tells more than its step does. */
  learned?: ElementSelector;
  /** The element was not found on a page in another language than it was recorded on. */
  isInOtherLanguage?: boolean;
  /** What stands in the page in place of an element that was not found. */
  similar?: SimilarElement;
}

interface ScoredCandidateAsJson
  extends Omit<ScoredCandidate, 'candidate' | 'findStrategy' | 'auxiliaryCandidates'> {
  auxiliaryCandidates?: ScoredCandidateAsJson[];
}

interface EvaluatedCandidatesAsJson extends Pick<EvaluatedCandidates, 'minimumScore'> {
  validCandidates: ScoredCandidateAsJson[];
  invalidCandidates: ScoredCandidateAsJson[];
}

interface FindDetailsAsJson extends Omit<FindDetails, 'chosenCandidate' | 'nextCandidates'> {
  chosenCandidate: ScoredCandidateAsJson;
  nextCandidates: ScoredCandidateAsJson[];
}

/** All of a result but the page's nodes. */
export interface FindResultAsJson
  extends Omit<
    FindResult,
    'findCandidates' | 'findDetails' | 'foundCandidate' | 'foundElement' | 'auxiliaryFindResults'
  > {
  findCandidates: EvaluatedCandidatesAsJson;
  findDetails?: FindDetailsAsJson;
  foundCandidate?: ScoredCandidateAsJson;
  auxiliaryFindResults?: Record<string, FindResultAsJson>;
}
