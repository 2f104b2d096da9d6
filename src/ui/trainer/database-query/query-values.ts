import {
  type InlineSnippetDescriptor,
  isInlineSnippetDescriptor,
  isReusableSnippetDescriptor,
  type ReusableSnippetDescriptor,
  type SnippetParameterOverride,
} from '../../../model/page/index.ts';
import type { DatabaseQueryStep, Snippet } from '../../../model/steps/index.ts';
import { OnFailure } from '../../../model/steps/script/index.ts';
import type { Option } from '../../../trainer/store/http-step-options.ts';
import { isReusable } from '../../../trainer/store/snippet-functions.ts';
import { type CheckRow, toCheckRow, toVariableRow, type VariableRow } from '../answers/row-values.ts';

/** In place of the identifier of a query that the workspace keeps. */
export const ONE_TIME_QUERY = 'one-time-query';

/** What a check or a variable reads: a cell of the rows, or a fact about the result as a whole. */
export const QUERY_SOURCES: readonly Option[] = [
  { value: 'result', label: 'Result' },
  { value: 'metadata', label: 'Metadata' },
];

export const METADATA_TARGETS: readonly Option[] = [
  'row_count',
  'column_count',
  'rows_affected',
  'status',
  'duration',
  'message',
  'error_message',
].map(value => ({ value, label: value }));

export type QueryDescriptor = InlineSnippetDescriptor | ReusableSnippetDescriptor;

/** What the editor of database queries edits of a step. */
export interface QueryStepValues {
  databaseConnectionId: string;
  snippetInvariantId: string;
  snippetDescriptor?: QueryDescriptor | undefined;
  queryAssertions: CheckRow[];
  queryVariables: VariableRow[];
  options: { onFailure: string; [more: string]: unknown };
}

const newQueryStep = (databaseConnectionId = ''): QueryStepValues => ({
  databaseConnectionId,
  snippetInvariantId: ONE_TIME_QUERY,
  queryAssertions: [],
  queryVariables: [],
  options: { onFailure: OnFailure.FailImmediately },
});

/** `reusableSnippet` is the query that the workspace keeps, if the step has such a one. */
export function getDatabaseQueryStepFormValues(
  step: DatabaseQueryStep,
  reusableSnippet = step.reusableSnippet,
): QueryStepValues {
  const { snippetDescriptor, queryAssertions = [], queryVariables = [], stepOptions } = step;
  const isKept = isReusableSnippetDescriptor(snippetDescriptor);
  const snippet = isKept ? reusableSnippet : snippetDescriptor?.inlineSnippet;
  return {
    databaseConnectionId: snippet?.database_connection_id ?? '',
    snippetInvariantId: isKept ? snippetDescriptor.snippetInvariantId : ONE_TIME_QUERY,
    snippetDescriptor,
    queryAssertions: queryAssertions.map(check => toCheckRow(check, QUERY_SOURCES)),
    queryVariables: queryVariables.map(variable => ({
      ...toVariableRow(variable, QUERY_SOURCES),
      value: '',
    })),
    options: { onFailure: OnFailure.FailImmediately, ...stepOptions },
  };
}

export interface QueryEditorState {
  /** Whether the step is edited, or the query itself. */
  mode: 'step-editor' | 'query-editor';
  /** Nothing while a new one is written. */
  editedQuery?: Snippet | undefined;
  /** Stays at hand while another query is chosen. */
  oneTimeQuery: InlineSnippetDescriptor | undefined;
  initialFormState: QueryStepValues;
}

export const startingState = (
  step: DatabaseQueryStep | undefined,
  snippet: Snippet | undefined,
  connectionId: string | undefined,
): QueryEditorState => ({
  mode: 'step-editor',
  oneTimeQuery: isInlineSnippetDescriptor(step?.snippetDescriptor) ? step.snippetDescriptor : undefined,
  initialFormState: step ? getDatabaseQueryStepFormValues(step, snippet) : newQueryStep(connectionId),
});

/** The step as it goes on with a query that has been chosen or written. */
export function getQueryEditorStateFromSnippet(
  snippet: Snippet,
  parameterOverrides: SnippetParameterOverride[] = [],
  saved: { oneTimeQuery: InlineSnippetDescriptor | undefined; formValues: QueryStepValues },
): QueryEditorState {
  const { id = '', invariant_id = '', database_connection_id } = snippet;
  const isKept = isReusable(snippet);
  const oneTimeQuery = isKept ? saved.oneTimeQuery : { inlineSnippet: toInline(snippet), parameterOverrides };
  const { queryAssertions, queryVariables, options } = saved.formValues;
  return {
    mode: 'step-editor',
    oneTimeQuery,
    initialFormState: {
      databaseConnectionId: database_connection_id ?? '',
      snippetInvariantId: isKept ? invariant_id : ONE_TIME_QUERY,
      snippetDescriptor: isKept
        ? { snippetId: id, snippetInvariantId: invariant_id, parameterOverrides }
        : oneTimeQuery,
      queryAssertions,
      queryVariables,
      options,
    },
  };
}

const inlineFields = ['snippet_type', 'body', 'parameters', 'name', 'description', 'database_connection_id'];

const toInline = (snippet: Snippet): Snippet =>
  Object.fromEntries(inlineFields.filter(field => snippet[field]).map(field => [field, snippet[field]]));
