import { mappers } from '../define.ts';
import * as snippets from '../snippets.ts';

// biome-ignore format: one definition a line
export const {
  SnippetParameterFromJSON, SnippetParameterFromJSONTyped, SnippetParameterToJSON, instanceOfSnippetParameter,
  SnippetTypeEnumFromJSON, SnippetTypeEnumFromJSONTyped, SnippetTypeEnumToJSON,
  SnippetFromJSON, SnippetFromJSONTyped, SnippetToJSON, instanceOfSnippet,
  SnippetQueryResultFromJSON, SnippetQueryResultFromJSONTyped, SnippetQueryResultToJSON, instanceOfSnippetQueryResult,
  SnippetReferenceFromJSON, SnippetReferenceFromJSONTyped, SnippetReferenceToJSON, instanceOfSnippetReference,
  ExecutableSnippetFromJSON, ExecutableSnippetFromJSONTyped, ExecutableSnippetToJSON, instanceOfExecutableSnippet,
} = mappers(snippets);
