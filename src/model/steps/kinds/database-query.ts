import { listOf } from '../../../find/selectors/index.ts';
import {
  addUserNamespace,
  buildStepArgumentString,
  type InlineSnippetDescriptor,
  isInlineSnippetDescriptor,
  isReusableSnippetDescriptor,
  LegacyVariableSource,
  ownMember,
  type Phrase,
  phraseOf,
  quoted,
  type ReusableSnippetDescriptor,
  say,
  VariableType,
  variableNamed,
} from '../../page/index.ts';
import { EMPTY_VARIABLE_VALUE_PLACEHOLDER } from '../../page/template/index.ts';
import { BaseStep } from '../base-step.ts';
import { deepCopy } from '../copy.ts';
import type { ItemWith } from '../flow-item.ts';
import type {
  OutputVariable,
  ResponseAssertion,
  DatabaseQueryStep as ScriptDatabaseQueryStep,
} from '../script/index.ts';
import { type Snippet, type SnippetUse, type StepWithSnippet, snippetInputVariables } from '../snippets.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import type { RebuildContext } from '../step-with-find.ts';
import { type StepVariable, variablesReferencedIn } from '../variable-lookup.ts';

type QueryDescriptor = InlineSnippetDescriptor | ReusableSnippetDescriptor;

/** Runs a query of the user's against a database, checks the result and keeps values of it. */
export class DatabaseQueryStep extends BaseStep implements StepWithSnippet {
  snippetDescriptor: QueryDescriptor | undefined;
  queryAssertions: ResponseAssertion[] | undefined;
  queryVariables: OutputVariable[] | undefined;
  stepOptions: Record<string, unknown> | undefined;
  /** The last result, kept for the editor. */
  queryResult: unknown;
  variables: StepVariable[] | undefined;
  reusableSnippet: Snippet | undefined;

  constructor(
    snippetDescriptor?: QueryDescriptor,
    queryAssertions?: ResponseAssertion[],
    queryVariables?: OutputVariable[],
    stepOptions?: Record<string, unknown>,
    queryResult?: unknown,
    variables?: StepVariable[],
    reusableSnippet?: Snippet,
  ) {
    super(StepType.DATABASE_QUERY);
    this.options = { editable: true };
    this.snippetDescriptor = snippetDescriptor;
    this.queryAssertions = queryAssertions;
    this.queryVariables = queryVariables;
    this.stepOptions = stepOptions;
    this.queryResult = queryResult;
    this.variables = variables;
    this.reusableSnippet = reusableSnippet;
  }

  static getStepType(): StepType {
    return StepType.DATABASE_QUERY;
  }

  static generateStepFromVornStep(
    scriptStep: ScriptDatabaseQueryStep,
    context: RebuildContext,
  ): DatabaseQueryStep {
    const { descriptor } = scriptStep;
    const { snippet, options } = descriptor;
    // Other writers say null of lists that they leave out.
    const assertions = descriptor.assertions ?? undefined;
    const variables = descriptor.variables ?? undefined;
    const { snippets = {}, variables: known } = context;
    const records = (variables ?? []).map(({ name }: OutputVariable) => ({
      name: addUserNamespace(name),
      humanizedName: name,
      variableType: VariableType.DATABASE,
      source: LegacyVariableSource.DATABASE_QUERY,
      value: EMPTY_VARIABLE_VALUE_PLACEHOLDER,
      query: descriptor,
    }));
    for (const record of records) known[record.name] = { ...record };
    const id = isReusableSnippetDescriptor(snippet) ? snippet.snippetInvariantId : '';
    const reusable = ownMember(snippets, id);
    return new DatabaseQueryStep(snippet, assertions, variables, options, undefined, records, reusable);
  }

  snippetUse(): SnippetUse {
    return { descriptor: this.snippetDescriptor, snippet: this.reusableSnippet };
  }

  getSnippetInvariantId(): string | undefined {
    const { snippetDescriptor } = this;
    return isReusableSnippetDescriptor(snippetDescriptor) ? snippetDescriptor.snippetInvariantId : undefined;
  }

  override generateZerezuzezo(): string {
    const record = {
      snippet: this.snippetDescriptor,
      assertions: this.queryAssertions,
      variables: this.queryVariables,
      options: this.stepOptions,
    };
    return `database_query(${buildStepArgumentString({ params: record })})`;
  }

  override inputVariables(): string[] {
    const read = variablesReferencedIn(this.queryAssertions, this.queryVariables);
    return [...new Set([...(this.inputVariablesFromSnippet() ?? []), ...read])];
  }

  inputVariablesFromSnippet(): string[] | undefined {
    return snippetInputVariables(this);
  }
}

/** The step, bound to the new version of its reusable query. */
export function createDatabaseQueryStepWithUpdatedReusableSnippet(
  step: DatabaseQueryStep,
  snippet: Snippet,
): DatabaseQueryStep {
  const { snippetDescriptor } = step;
  const { id, invariant_id } = snippet;
  const isConcerned =
    isReusableSnippetDescriptor(snippetDescriptor) && snippetDescriptor.snippetInvariantId === invariant_id;
  if (!isConcerned || !id) return step;
  return new DatabaseQueryStep(
    { ...deepCopy(snippetDescriptor), snippetInvariantId: invariant_id, snippetId: id },
    step.queryAssertions,
    step.queryVariables,
    step.stepOptions,
    step.queryResult,
    step.variables,
    snippet,
  );
}

function sentenceOf(step: DatabaseQueryStep): Phrase {
  const { snippetDescriptor, reusableSnippet } = step;
  const isInline = isInlineSnippetDescriptor(snippetDescriptor);
  const kind = `${isInline ? 'one-time ' : reusableSnippet ? 'reusable ' : ''}database query`;
  const name = isInline ? snippetDescriptor.inlineSnippet?.name : reusableSnippet?.name;
  const query = name ? phraseOf(`${kind} {}`, quoted(name)) : phraseOf(kind);
  const [one, more] = [...assertionsOf(step), ...variablesOf(step)];
  if (one && more) return say`<b>Execute</b> ${query}, ${one}, and ${more}`;
  return one ? say`<b>Execute</b> ${query} and ${one}` : say`<b>Execute</b> ${query}`;
}

function assertionsOf({ queryAssertions = [] }: DatabaseQueryStep): Phrase[] {
  const count = queryAssertions.length;
  if (count === 1) return [say`make ${count} assertion against the result`];
  return count ? [say`make ${count} assertions against the result`] : [];
}

function variablesOf({ queryVariables = [] }: DatabaseQueryStep): Phrase[] {
  const names = listOf(queryVariables.map(({ name }) => variableNamed(name)));
  if (queryVariables.length === 1) return [say`create variable ${names} from it`];
  return queryVariables.length ? [say`create variables ${names} from it`] : [];
}

export const databaseQueryKind = defineKind({
  step: DatabaseQueryStep,
  sentence: sentenceOf,
  translators: {
    'database-query': (item: ItemWith<Partial<DatabaseQueryStep>>) => {
      const { snippetDescriptor, queryAssertions, queryVariables, queryResult, variables } = item;
      const reusable = isReusableSnippetDescriptor(snippetDescriptor)
        ? (item.snippet ?? item.reusableSnippet)
        : undefined;
      return new DatabaseQueryStep(
        snippetDescriptor,
        queryAssertions,
        queryVariables,
        // Of a step that is edited, `options` are the trainer's own.
        item.stepOptions ??
          (item.stepType ? undefined : (item.options as Record<string, unknown> | undefined)),
        queryResult,
        variables,
        reusable,
      );
    },
  },
  scriptSteps: ['DatabaseQuery'],
});
