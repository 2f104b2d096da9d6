import type {
  AppStateAttribute,
  ElementSelector,
  FindDescriptor,
  PropertyComparator,
} from '../../model/page/index.ts';
import type { FindDescriptorType, FindElementSelectorType, SelectorUpdateType } from '../match/constants.ts';
import type { FindAttributeMatchType, ScoredCandidate } from '../types.ts';

/** What the service and the log are told of a find. */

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
