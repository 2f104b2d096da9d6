import { mappers } from '../define.ts';
import * as issues from '../issues.ts';

// biome-ignore format: one definition a line
export const {
  IssueCreatedFromEntityFromJSON, IssueCreatedFromEntityFromJSONTyped, IssueCreatedFromEntityToJSON, instanceOfIssueCreatedFromEntity,
  IssueFromJSON, IssueFromJSONTyped, IssueToJSON, instanceOfIssue,
  IssueIdQueryResultFromJSON, IssueIdQueryResultFromJSONTyped, IssueIdQueryResultToJSON, instanceOfIssueIdQueryResult,
  IssueQueryResultFromJSON, IssueQueryResultFromJSONTyped, IssueQueryResultToJSON, instanceOfIssueQueryResult,
  IssueSchemaKeyFromJSON, IssueSchemaKeyFromJSONTyped, IssueSchemaKeyToJSON, instanceOfIssueSchemaKey,
  IssueSchemaFieldFromJSON, IssueSchemaFieldFromJSONTyped, IssueSchemaFieldToJSON, instanceOfIssueSchemaField,
  IssueSchemaFromJSON, IssueSchemaFromJSONTyped, IssueSchemaToJSON, instanceOfIssueSchema,
  IssueSuggestionsIssuesFromJSON, IssueSuggestionsIssuesFromJSONTyped, IssueSuggestionsIssuesToJSON, instanceOfIssueSuggestionsIssues,
  IssueSuggestionsFromJSON, IssueSuggestionsFromJSONTyped, IssueSuggestionsToJSON, instanceOfIssueSuggestions,
} = mappers(issues);
