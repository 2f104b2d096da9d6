import { mappers } from '../define.ts';
import * as findConfidence from '../find-confidence.ts';

// biome-ignore format: one definition a line
export const {
  FindConfidenceLevelFromJSON, FindConfidenceLevelFromJSONTyped, FindConfidenceLevelToJSON,
  FindConfidenceCategoryFromJSON, FindConfidenceCategoryFromJSONTyped, FindConfidenceCategoryToJSON,
  FindConfidenceAttributeFromJSON, FindConfidenceAttributeFromJSONTyped, FindConfidenceAttributeToJSON, instanceOfFindConfidenceAttribute,
  FindConfidenceElementFactorFromJSON, FindConfidenceElementFactorFromJSONTyped, FindConfidenceElementFactorToJSON, instanceOfFindConfidenceElementFactor,
  FindConfidenceFactorFromJSON, FindConfidenceFactorFromJSONTyped, FindConfidenceFactorToJSON, instanceOfFindConfidenceFactor,
  RunDetailsFromJSON, RunDetailsFromJSONTyped, RunDetailsToJSON, instanceOfRunDetails,
  FindConfidenceFromJSON, FindConfidenceFromJSONTyped, FindConfidenceToJSON, instanceOfFindConfidence,
  FindConfidenceBaseFactorFromJSON, FindConfidenceBaseFactorFromJSONTyped, FindConfidenceBaseFactorToJSON, instanceOfFindConfidenceBaseFactor,
} = mappers(findConfidence);
