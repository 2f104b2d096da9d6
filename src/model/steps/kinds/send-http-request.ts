import { humanizeUrl, humanizeValue, humanizeValueArray } from '../../../find/selectors/index.ts';
import {
  addUserNamespace,
  buildStepArgumentString,
  compactWhitespace,
  LegacyVariableSource,
  stringify,
} from '../../page/index.ts';
import { EMPTY_VARIABLE_VALUE_PLACEHOLDER } from '../../page/template/index.ts';
import { getAssertionHumanizedText } from '../assertion-types.ts';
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

function humanizeSendHttpRequestStep(step: SendHttpRequestStep): string {
  const { method, url } = step.request;
  const parts = [
    `Send ${(method ?? 'GET').toUpperCase()} request to "${humanizeUrl(url ?? '')}"`,
    humanizeResponseAssertions(step, listLimit),
    humanizeResponseVariables(step, listLimit),
  ];
  return compactWhitespace(humanizeValueArray(parts.filter(Boolean), ';'));
}

function humanizeResponseAssertions({ responseAssertions = [] }: SendHttpRequestStep, limit: number): string {
  if (!responseAssertions.length) return '';
  if (responseAssertions.length > limit) {
    return `make ${responseAssertions.length} assertions against the response`;
  }
  const phrases = responseAssertions.map(({ source, target, assertion, value }) => {
    const expected = humanizeValue(stringify(value), valueLimit);
    return `${humanizeResponseTarget(source, target ?? '')} ${getAssertionHumanizedText(assertion)} "${expected}"`;
  });
  return `assert ${humanizeValueArray(phrases, ',')}`;
}

function humanizeResponseVariables({ responseVariables = [] }: SendHttpRequestStep, limit: number): string {
  if (!responseVariables.length) return '';
  if (responseVariables.length > limit) {
    const names = responseVariables.map(({ name }) => `"${name}"`);
    return `create variables ${humanizeValueArray(names)} from the response`;
  }
  const phrases = responseVariables.map(
    ({ source, target, name }) => `${humanizeResponseTarget(source, target ?? '')} in variable "${name}"`,
  );
  return `store ${humanizeValueArray(phrases)}`;
}

/** The part of a response that an assertion or a variable reads. */
function humanizeResponseTarget(source: string | undefined, target: string): string {
  if (source === 'header') return `header "${target}"`;
  if (source === 'json') return target ? `"${target}" of the JSON body` : 'the JSON body';
  return source === 'response' ? 'the response' : `the ${source}`;
}

export const sendHttpRequestKind = defineKind({
  step: SendHttpRequestStep,
  sentence: humanizeSendHttpRequestStep,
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
