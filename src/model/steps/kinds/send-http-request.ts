import { humanizeUrl, humanizeValue, listOf } from '../../../find/selectors/index.ts';
import {
  addUserNamespace,
  buildStepArgumentString,
  compactWhitespace,
  LegacyVariableSource,
  type Part,
  type Phrase,
  phraseOf,
  quoted,
  say,
  stringify,
  variableNamed,
} from '../../page/index.ts';
import { EMPTY_VARIABLE_VALUE_PLACEHOLDER } from '../../page/template/index.ts';
import { comparisonPhrase } from '../comparison.ts';
import type { ItemWith } from '../flow-item.ts';
import {
  type HttpRequest,
  type OutputVariable,
  type ResponseAssertion,
  type SendHttpRequestStep as ScriptSendHttpRequestStep,
  withoutAbsentMembers,
} from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import type { RebuildContext } from '../step-with-find.ts';
import { type StepVariable, variablesReferencedIn } from '../variable-lookup.ts';
import { PlainStep } from './plain-step.ts';

/** The kind of the variables that are taken from an HTTP response. */
export const API_VARIABLE_TYPE = { value: 'api' } as const;

export type { HttpRequest };

export interface ResponseVariable extends OutputVariable {
  /** What the last response gave; sample data, which stays out of scripts. */
  value?: unknown;
}

/** Sends a request of the user's, checks the response and keeps values of it. */
export class SendHttpRequestStep extends PlainStep {
  static override readonly type = StepType.SEND_HTTP_REQUEST;

  request: HttpRequest;
  responseAssertions: ResponseAssertion[] | undefined;
  responseVariables: ResponseVariable[] | undefined;
  advancedOptions: Record<string, unknown> | undefined;
  /** The last response, kept for the editor. */
  response: unknown;
  variables: StepVariable[] | undefined;

  constructor(
    request: HttpRequest = {},
    responseAssertions?: ResponseAssertion[],
    responseVariables?: ResponseVariable[],
    advancedOptions?: Record<string, unknown>,
    response?: unknown,
    variables?: StepVariable[],
  ) {
    super();
    this.options = { editable: true };
    this.request = request;
    this.responseAssertions = responseAssertions;
    this.responseVariables = responseVariables;
    this.advancedOptions = advancedOptions;
    this.response = response;
    this.variables = variables;
  }

  static generateStepFromVornStep(
    scriptStep: ScriptSendHttpRequestStep,
    context: RebuildContext,
  ): SendHttpRequestStep {
    const { assertions, variables, options, ...request } = scriptStep.descriptor;
    const records = (variables ?? []).map(({ name }: OutputVariable) => ({
      name: addUserNamespace(name),
      humanizedName: name,
      variableType: API_VARIABLE_TYPE.value,
      source: LegacyVariableSource.API,
      value: EMPTY_VARIABLE_VALUE_PLACEHOLDER,
    }));
    for (const record of records) context.variables[record.name] ??= { ...record };
    return new SendHttpRequestStep(
      request,
      assertions ?? undefined,
      variables ?? undefined,
      options,
      undefined,
      records,
    );
  }

  override generateZerezuzezo(): string {
    const record = withoutAbsentMembers({
      ...this.request,
      assertions: this.responseAssertions,
      variables: this.responseVariables?.map(({ value: _, ...variable }) => variable),
      options: this.advancedOptions,
    });
    return `send_http_request(${buildStepArgumentString({ params: record, legacy: true })})`;
  }

  override inputVariables(): string[] {
    const targets = this.responseVariables?.map(({ target }) => target);
    return variablesReferencedIn(this.request, this.responseAssertions, targets);
  }
}

const listLimit = 2;
const valueLimit = 20;

function sentenceOf(step: SendHttpRequestStep): Phrase {
  const { method = 'GET', url = '' } = step.request;
  const address = quoted(compactWhitespace(humanizeUrl(url)));
  const verb = method.toUpperCase();
  const [one, more] = [...assertionsOf(step), ...variablesOf(step)];
  if (one && more) return say`<b>Send</b> ${verb} request to ${address}; ${one}; and ${more}`;
  return one
    ? say`<b>Send</b> ${verb} request to ${address} and ${one}`
    : say`<b>Send</b> ${verb} request to ${address}`;
}

function assertionsOf({ responseAssertions = [] }: SendHttpRequestStep): Phrase[] {
  const count = responseAssertions.length;
  if (count > listLimit) return [say`make ${count} assertions against the response`];
  const claims = responseAssertions.map(({ source, target, assertion, value }) => {
    const expected = quoted(compactWhitespace(humanizeValue(stringify(value), valueLimit)));
    return comparisonPhrase(partOfResponse(source, target ?? ''), assertion, expected);
  });
  return count ? [say`assert ${listOf(claims)}`] : [];
}

function variablesOf({ responseVariables = [] }: SendHttpRequestStep): Phrase[] {
  if (responseVariables.length > listLimit) {
    const names = listOf(responseVariables.map(({ name }) => variableNamed(name)));
    return [say`create variables ${names} from the response`];
  }
  const kept = responseVariables.map(
    ({ source, target, name }) =>
      say`${partOfResponse(source, target ?? '')} in ${say`variable ${variableNamed(name)}`}`,
  );
  return kept.length ? [say`store ${listOf(kept)}`] : [];
}

/** What an assertion or a variable reads of a response. */
function partOfResponse(source: string | undefined, target: string): Part {
  if (source === 'header') return say`header ${quoted(compactWhitespace(target))}`;
  if (source !== 'json') return phraseOf(`the ${source}`);
  return target ? say`${quoted(compactWhitespace(target))} of ${say`the JSON body`}` : say`the JSON body`;
}

export const sendHttpRequestKind = defineKind({
  step: SendHttpRequestStep,
  sentence: sentenceOf,
  translators: {
    'send-http-request': (item: ItemWith<Partial<SendHttpRequestStep>>) =>
      new SendHttpRequestStep(
        item.request,
        item.responseAssertions,
        item.responseVariables,
        item.advancedOptions,
        item.response,
        item.variables,
      ),
  },
  scriptSteps: ['SendHttpRequest'],
});
