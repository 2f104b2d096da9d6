import type {
  AppStateAttribute,
  AttributeDetails,
  ElementSelector,
  FindDescriptor,
  OrdinalPreference,
  PropertyComparator,
  PropertyPreferences,
} from '../model/page/index.ts';
import type { FindExecutionConfiguration } from './action/execution-configuration.ts';
import type { CandidateTracker } from './locate/candidate-tracker.ts';
import type {
  FindDescriptorType,
  FindElementSelectorType,
  FindResultLogDestination,
  FindResultLogSeverity,
  FindResultLogType,
  SelectorUpdateType,
} from './match/constants.ts';
import type { FindLevel } from './match/selector-variants.ts';
import type { Logger } from './report/logger.ts';

export type { AttributeDetails, PropertyPreferences };

// --- What the service knows of an element and hands in with its descriptor ---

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

// --- Attributes, matchers, locators ---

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
  logger: Logger,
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
    logger: Logger,
    preferences?: PropertyPreferences,
  ): Promise<CandidateSet | undefined>;
  canLocateBy(selector: ElementSelector | undefined, preferences?: PropertyPreferences): boolean;
  locateNoWait(
    selector: ElementSelector,
    logger: Logger,
    preferences?: PropertyPreferences,
  ): CandidateSet | undefined;
  locateBase(
    selector: ElementSelector,
    logger: Logger,
    preferences?: PropertyPreferences,
  ): CandidateSet | undefined;
  applyElementConstraints(candidates: CandidateSet | undefined): CandidateSet | undefined;
  getLocatedInDom(
    selector: ElementSelector,
    limitByTag: boolean,
    logger: Logger,
    preferences?: PropertyPreferences,
  ): Element[];
  countLocatedInDom(
    selector: ElementSelector,
    limitByTag: boolean,
    logger: Logger,
    preferences?: PropertyPreferences,
  ): number;
  getLocatorId(): string;
  getPropertiesUsed(): readonly string[];
  getLocatorAttributeDetails(): AttributeDetails;
  setTracker(tracker: CandidateTracker): this;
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

// --- Strategies and what they answer ---

/** The road of a find that every strategy offers, alone or made of others. */
export interface FindStrategy {
  find(
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
    useTimeout?: boolean,
    level?: FindLevel,
  ): Promise<FindResult>;
  findWithOverrides(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
    level?: FindLevel,
  ): Promise<FindResult>;
  findByDescriptor(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
    level?: FindLevel,
  ): Promise<FindResult>;
  findValidCandidates(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates>;
  isApplicable(descriptor: FindDescriptor, configuration: FindExecutionConfiguration): boolean;
  isActive(descriptor: FindDescriptor, configuration: FindExecutionConfiguration): boolean;
  /** Present when the strategy picks by position instead of score. */
  getMatchOrdinalPreference(
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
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

// --- Reports ---

export interface SimilarityMatrix {
  colKeys: string[];
  rowKeys: string[];
  matrix: number[][];
  /** The weighted mean of each row. */
  similarity: number[];
}

/** How the choice among the candidates came about. */
export interface FindDetails {
  minimumMatchScore: number;
  bestMatchScore: number;
  nextMatchScore?: number;
  allCandidateCount: number;
  validCandidateCount: number;
  qualifiedCandidateCount: number;
  bestCandidateCount: number;
  bestCandidateAttributesList: ElementSelector[];
  chosenCandidate: ScoredCandidate;
  nextCandidates: ScoredCandidate[];
  similarityMatrix?: SimilarityMatrix;
}

/** The chosen element, attribute by attribute, as the service receives it. */
export interface FindCandidate {
  id: string;
  xpath: string;
  selector: string;
  first_located_time: number;
  last_located_time: number;
  last_changed_time: number;
  score: number;
  attributes: FindCandidateAttribute[];
  evaluation_selector_variant_id?: string;
}

/** What was recorded of one attribute: the part of its record that needs no found element. */
export interface FindTargetAttribute {
  attribute_id: string;
  selector_key?: string;
  attribute_name?: string;
  target_value?: string;
  target_comparator: PropertyComparator;
  is_user_intended: boolean;
  total_target_matches_in_dom?: number;
  total_target_matches_in_dom_any_tag?: number;
  total_target_matches_in_candidates?: number;
}

export interface FindCandidateAttribute extends FindTargetAttribute {
  found_value?: string;
  is_found_value_truncated?: boolean;
  was_located_by?: boolean;
  did_change_from_first_found?: boolean;
  did_match_target: boolean;
  target_match_similarity: number;
  target_match_weight: number;
  target_match_type: FindAttributeMatchType;
  total_found_matches_in_dom?: number;
  total_found_matches_in_dom_any_tag?: number;
  total_found_matches_in_candidates?: number;
}

/** What the service learns from: one for the target and one for each ancestor of a find. */
export interface FindDigest {
  id: string;
  selector_invariant_id: string;
  selector_variant_id?: string;
  model_variant_id?: string;
  success: boolean;
  find_strategy_id: string;
  is_rejected: boolean;
  is_model_exact_match?: boolean;
  is_model_consistent_match?: boolean;
  is_advanced_auto_heal: boolean;
  selector_update_type: SelectorUpdateType;
  selector_type: FindElementSelectorType;
  find_descriptor_type: FindDescriptorType;
  chosen_candidate?: FindCandidate;
  top_alternative_candidates: FindCandidate[];
  candidate_count: number;
  valid_candidate_count: number;
  find_start_time: number;
  step_start_time: number;
  find_end_time: number;
  created_time: number;
  last_updated_time: number;
  chosen_candidate_score?: number;
  next_best_candidate_score?: number;
  app_state_attributes: DigestAppStateAttribute[];
  analytical_data?: FindAnalyticalData;
}

/** A captured attribute of the page, compared with what the model expects. */
export type DigestAppStateAttribute = AppStateAttribute & {
  target_value?: string | number;
  did_match_target?: boolean;
  target_match_similarity?: number;
};

/** How a repeated find compares with the one before it. */
interface FindAnalyticalData {
  original_find_digest?: FindDigest;
  evaluated_attributes?: NonNullable<FindDescriptor['evaluation']>['attributeEvaluation'];
  evaluated_text_similarity?: NonNullable<FindDescriptor['evaluation']>['candidatesTextEvaluation'];
  is_final_candidate_equal: boolean;
}

/** Which properties located the chosen element, and how many elements each locator proposed. */
export interface FindSummaryPrototype {
  selectorUuid: string;
  locatedWithProperties: string[];
  locatorsCandidateCount: Record<string, number>;
  matcherMismatches: string[];
  matcherCandidateCount: Record<string, number>;
  matcherSimilarity: Record<string, number>;
  selectorAttemptCount: number;
  candidateMatches: number;
  validMatches: number;
  firstFoundTime?: number;
}

export type FindConfidenceLevel = 'high' | 'medium' | 'low' | 'not_applicable';

export type FindConfidenceCategory =
  | 'element_rendering_location'
  | 'element_rendering_size'
  | 'element_attribute_matches'
  | 'element_text_similarity'
  | 'application_state_content'
  | 'application_state_element_types'
  | 'application_state_url';

export interface FindConfidenceAttribute {
  attribute_id: string;
  score?: number;
}

export interface FindConfidenceElementFactor {
  selector_type: FindElementSelectorType;
  selector_invariant_id: string;
  find_digest_id: string;
  category: FindConfidenceCategory;
  level: FindConfidenceLevel;
  score?: number;
  expected_value_text?: string;
  actual_value_text?: string;
  attributes?: FindConfidenceAttribute[];
}

/** An element factor carries `element_factors`, an application-state factor `attributes` and the two texts. */
export interface FindConfidenceFactor {
  category: FindConfidenceCategory;
  level: FindConfidenceLevel;
  score?: number;
  find_digest_id?: string;
  element_factors?: FindConfidenceElementFactor[];
  expected_value_text?: string;
  actual_value_text?: string;
  attributes?: FindConfidenceAttribute[];
}

export interface FindConfidence {
  find_id: string;
  level: FindConfidenceLevel;
  /** From 0 to 100. */
  score: number;
  confidence_threshold: number;
  should_fail: boolean;
  factors: FindConfidenceFactor[];
}
