import { mappers } from '../define.ts';
import * as states from '../states.ts';

// biome-ignore format: one definition a line
export const {
  AppStateAttributeFromJSON, AppStateAttributeFromJSONTyped, AppStateAttributeToJSON, instanceOfAppStateAttribute,
  AppStateModelAttributeFromJSON, AppStateModelAttributeFromJSONTyped, AppStateModelAttributeToJSON, instanceOfAppStateModelAttribute,
  AppStateNumberAttributeFromJSON, AppStateNumberAttributeFromJSONTyped, AppStateNumberAttributeToJSON, instanceOfAppStateNumberAttribute,
  AppStateStringAttributeFromJSON, AppStateStringAttributeFromJSONTyped, AppStateStringAttributeToJSON, instanceOfAppStateStringAttribute,
  StateDetectionUserMetadataFromJSON, StateDetectionUserMetadataFromJSONTyped, StateDetectionUserMetadataToJSON, instanceOfStateDetectionUserMetadata,
  StateDetectionFromJSON, StateDetectionFromJSONTyped, StateDetectionToJSON, instanceOfStateDetection,
  StateDetectionQueryResultFromJSON, StateDetectionQueryResultFromJSONTyped, StateDetectionQueryResultToJSON, instanceOfStateDetectionQueryResult,
  InsightFromJSON, InsightFromJSONTyped, InsightToJSON, instanceOfInsight,
  InsightQueryResultFromJSON, InsightQueryResultFromJSONTyped, InsightQueryResultToJSON, instanceOfInsightQueryResult,
  VisualChangeResultsFromJSON, VisualChangeResultsFromJSONTyped, VisualChangeResultsToJSON, instanceOfVisualChangeResults,
} = mappers(states);
