import type {
  AttributeDetails,
  ElementSelector,
  FindDescriptor,
  OrdinalPreference,
  PropertyPreferences,
} from '../model/page/index.ts';
import type {
  FindResultLogDestination,
  FindResultLogSeverity,
  FindResultLogType,
} from './match/constants.ts';
import type { FindLevel } from './match/selector-variants.ts';
import type { FindConfidence, FindDetails, FindDigest, FindSummaryPrototype } from './report/types.ts';
import type { OtherName } from './selectors/types.ts';

export type { AttributeDetails, PropertyPreferences };

/** Where a find says what it does. `Logger` keeps it. */
export interface FindLog {
  log(
    severity: FindResultLogSeverity,
    type: FindResultLogType,
    destination: FindResultLogDestination,
    message: string,
    context?: FindResultLogContext,
  ): this;
  logTrace(source: string, message: string, ...values: unknown[]): this;
  logInternal(
    source: string,
    type: FindResultLogType,
    severity: FindResultLogSeverity,
    message: string,
    context?: FindResultLogContext,
  ): this;
}

/** Remembers what locators have come across. `CandidateTracker` is one. */
export interface LocatedElements {
  trackCandidatesLocatedBy(
    located: CandidateSet,
    selector: ElementSelector,
    locatorId: string,
    propertiesUsed: readonly string[],
  ): void;
}

/** The clock of one find, what it has seen, and where it says what it does: a `FindExecutionConfiguration`. */
export interface FindConditions {
  readonly findStartTimeMs: number;
  readonly candidateTracker: LocatedElements;
  readonly logger: FindLog;
  waitTimeRemainingMs(limit?: number): number;
}

export interface FindModelAttribute {
  /** The canonical id of an attribute. */
  attribute_id: string;
  selector_key?: string;
  attribute_name?: string;
  is_expected_exact_phase: boolean;
  is_expected_consistent_phase: boolean;
  /** From 0 to 1. */
  stability?: number;
  differentiation_weight?: number;
  percent_changes_from_first_found?: number;
  average_target_match_similarity?: number;
}

export interface FindModelAppStateAttribute {
  attribute_id: string;
  is_expected?: boolean;
  stability?: number;
  value_type?: 'string' | 'number';
  recent_values?: string[];
  expected_value?: number;
  standard_deviation?: number;
  is_value_truncated?: boolean;
  average_target_match_similarity?: number;
}

/** What earlier finds taught about the element. */
export interface FindModel {
  attributes?: FindModelAttribute[];
  app_state_attributes?: FindModelAppStateAttribute[];
  exact_phase_timeout_ms?: number;
  consistent_phase_timeout_ms?: number;
  model_generation_version?: number;
  digest_count?: number;
  model_variant_id?: string;
  workspace_id?: string;
  selector_invariant_id?: string;
  environment_id?: string;
  created_time?: number;
  last_updated_time?: number;
}

/** The service's judgement of one candidate's text against the recorded one. */
export interface FindCandidateTextSimilarity {
  id: string;
  text: string;
  match?: boolean;
  similarity?: number;
}

export interface MatchWeight {
  weight: number;
  matchCategory: FindAttributeMatchType;
}

/** `semantic`: not the recorded text matched but one that the service judged similar to it. */
export type FindAttributeMatchType = 'selector' | 'semantic' | 'none';

/** Judges one kind of attribute: does a live element carry the recorded value, and how closely. */
export interface Matcher {
  canMatchBy(recorded: ElementSelector | undefined, preferences?: PropertyPreferences): boolean;
  /** Lowers the weight by the number of candidates that match. */
  adjustWeightBySpecificity(
    weight: number,
    candidates: readonly ScoredCandidate[],
    recorded: ElementSelector,
    preferences?: PropertyPreferences,
  ): number;
  getMatchedCandidates(
    recorded: ElementSelector,
    candidates: readonly ScoredCandidate[],
    preferences?: PropertyPreferences,
  ): ScoredCandidate[];
  getMatchedCandidatesCount(
    recorded: ElementSelector,
    candidates: readonly ScoredCandidate[],
    preferences?: PropertyPreferences,
  ): number;
  supportsComparator(key: string, preferences?: PropertyPreferences): boolean;
  getPropertiesUsed(): readonly string[];
  matchWeight(
    descriptor: FindDescriptor,
    candidate: ElementSelector,
    similarityAsWeight?: boolean,
  ): MatchWeight;
  areMatched(
    recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
    preferences?: PropertyPreferences,
  ): boolean;
  /** From 0 to 1. */
  similarity(
    recorded: ElementSelector | undefined,
    candidate: ElementSelector | undefined,
    preferences?: PropertyPreferences,
  ): number;
  getMatcherId(): string;
  getAttributeDetails(): AttributeDetails;
}

/** Located elements, in the order in which they were located. Nobody changes a set that was handed over. */
export type CandidateSet = ReadonlySet<Element>;

/** One query against the page. No answer gives no verdict; an empty list says that nothing matches. */
export type PropertyBy = (
  selector: ElementSelector,
  logger: FindLog,
  preferences?: PropertyPreferences,
  limitByTag?: boolean,
) => Element[] | undefined;

export type ElementFilter = (element: Element) => boolean;
export interface ResultSetConstraint {
  (candidates: CandidateSet | undefined): CandidateSet;
  /** A larger set becomes an empty one, so nobody needs to complete it. */
  maxResults?: number;
}
export type LocatorDecorator = (locator: ElementLocator) => ElementLocator;
/** Repeats an attempt to locate until its result will do or its time is over. */
export type LocatorWait = (attempt: () => CandidateSet | undefined) => Promise<CandidateSet | undefined>;

/** Proposes the elements of the page that may be the recorded one. The class behind it is `Locator`. */
export interface ElementLocator {
  readonly matcher: Matcher;
  readonly hasWaitDecorator: boolean;
  /** Waits as its wait decorator says; without one it tries once. */
  locate(
    selector: ElementSelector,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): Promise<CandidateSet | undefined>;
  canLocateBy(selector: ElementSelector | undefined, preferences?: PropertyPreferences): boolean;
  locateNoWait(
    selector: ElementSelector,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): CandidateSet | undefined;
  locateBase(
    selector: ElementSelector,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): CandidateSet | undefined;
  applyElementConstraints(candidates: CandidateSet | undefined): CandidateSet | undefined;
  getLocatedInDom(
    selector: ElementSelector,
    limitByTag: boolean,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): Element[];
  countLocatedInDom(
    selector: ElementSelector,
    limitByTag: boolean,
    logger: FindLog,
    preferences?: PropertyPreferences,
  ): number;
  getLocatorId(): string;
  getPropertiesUsed(): readonly string[];
  getLocatorAttributeDetails(): AttributeDetails;
  setTracker(tracker: LocatedElements): this;
  addElementFilter(key: string, filter: ElementFilter): this;
  removeElementFilter(key: string): this;
  clearElementFilter(): this;
  addResultSetConstraint(key: string, constraint: ResultSetConstraint): this;
  removeResultSetConstraint(key: string): this;
  clearResultSetConstraint(): this;
  setWait(wait: LocatorWait): this;
  decorate(decorators: readonly LocatorDecorator[], copy?: boolean): ElementLocator;
  copy(): ElementLocator;
}

export interface LocatorDetails extends AttributeDetails {
  readonly locatorCreator: (decorators?: readonly LocatorDecorator[], limitByTag?: boolean) => ElementLocator;
  /** The locator serves only through its matcher and is never asked for candidates. */
  readonly canOnlyMatch: boolean;
}

export interface WeightedLocator extends LocatorDetails {
  readonly weight: number;
}

export interface WeightedMatcher {
  matcher: Matcher;
  weight: number;
}

export interface WeightedConfiguration {
  locators: ElementLocator[];
  matchers: Matcher[];
  /** By matcher id. */
  matcherWeights: Record<string, number>;
}

/** The road of a find that every strategy offers, alone or made of others. */
export interface FindStrategy {
  /** An element that nothing has happened to is found without all the rest. */
  findUnchanged?: ((descriptor: FindDescriptor) => FindResult | undefined) | undefined;
  find(
    descriptor: FindDescriptor,
    configuration: FindConditions,
    useTimeout?: boolean,
    level?: FindLevel,
  ): Promise<FindResult>;
  findWithOverrides(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindConditions,
    level?: FindLevel,
  ): Promise<FindResult>;
  findByDescriptor(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindConditions,
    level?: FindLevel,
  ): Promise<FindResult>;
  findValidCandidates(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindConditions,
  ): Promise<EvaluatedCandidates>;
  isApplicable(descriptor: FindDescriptor, configuration: FindConditions): boolean;
  isActive(descriptor: FindDescriptor, configuration: FindConditions): boolean;
  /** Present when the strategy picks by position instead of score. */
  getMatchOrdinalPreference(
    descriptor: FindDescriptor,
    configuration: FindConditions,
  ): OrdinalPreference | undefined;
  getStrategyId(): string;
  getInstanceId(): string;
  setWaitTimeout(waitTimeoutMs: number): this;
  setPollPeriod(pollPeriodMs: number): this;
  setMaxSelectorAttempts(maxSelectorAttempts: number): this;
  setStrategyId(strategyId: string): this;
}

/** One element that a strategy considered. */
export interface ScoredCandidate {
  candidate: Element;
  score: number;
  /** What further signs of the recorded place would add to the score. */
  placeSurplus?: number;
  xpath: string;
  /** The selector read from the element when it was located. */
  attributes: ElementSelector;
  /** The selector variant of the descriptor with which the element was located. */
  selectorVariantId: string;
  /** In memory only; no result that leaves the engine carries it. */
  findStrategy?: FindStrategy;
  /** For a target found inside an ancestor: the ancestor. */
  auxiliaryCandidates?: ScoredCandidate[];
}

export interface EvaluatedCandidates {
  validCandidates: ScoredCandidate[];
  invalidCandidates: ScoredCandidate[];
  /** 0 for none. */
  minimumScore: number;
  targetFindStrategy?: FindStrategy;
  ancestorFindStrategy?: FindStrategy;
}

/** Several elements have the values that the user asks for, and nothing else tells which one is meant. */
export interface Alike {
  count: number;
  /** Of the one that was taken, counted from 1 in the order of the page. */
  position: number;
}

/** The answer of every strategy and of the whole find. */
export interface FindResult {
  findDescriptor?: FindDescriptor;
  findCandidates: EvaluatedCandidates;
  findDetails?: FindDetails;
  findSummary?: FindSummaryPrototype;
  /** Stays when the result is turned into a failed one later. */
  foundCandidate?: ScoredCandidate;
  foundElement?: Element;
  foundSelector?: ElementSelector;
  /** The element is the recorded one, but a recorded property changed. */
  isUpdate: boolean;
  /** The element is not the one that was recorded. */
  isHeal: boolean;
  /** The element looks as it did, and the box around it has got another name. */
  otherName?: OtherName;
  alike?: Alike;
  primarySelectorUuid?: string;
  strategyId: string;
  success: boolean;
  meetsCriteriaForAdvancedAutoHeal: boolean;
  /** The ancestor's result, under the uuid of its selector. */
  auxiliaryFindResults?: Record<string, FindResult>;
  findDigest?: FindDigest;
  findConfidence?: FindConfidence;
  advancedAutoHealInput?: AdvancedAutoHealInput;
  logs?: FindResultLogEntry[];
}

export interface AdvancedAutoHealInput {
  primaryTextAttribute?: { id: string; value: string };
  candidatesTextForEvaluation?: { id: string; text: string }[];
  attributesForEvaluation?: { id: string; value: string }[];
}

export interface FindResultLogEntry {
  uuid: string;
  severity: FindResultLogSeverity;
  type: FindResultLogType;
  message: string;
  logDestination: FindResultLogDestination;
  context?: FindResultLogContext;
  timestampMillis: number;
}

export interface FindResultLogContext {
  targetSelector?: ElementSelector;
  ancestorSelector?: ElementSelector;
  [key: string]: unknown;
}
