import { serializeStepArgumentValue } from '../../../model/page/index.ts';
import type { HttpRequest, SendHttpRequestStep } from '../../../model/steps/index.ts';
import { OnFailure } from '../../../model/steps/script/index.ts';
import {
  DEFAULT_ASSERTION,
  DEFAULT_HEADER,
  DEFAULT_METHOD,
  NO_AUTH,
  type Option,
  REQUEST_AUTH_TYPES,
  REQUEST_METHODS,
  RESPONSE_ASSERTION_SOURCES,
  RESPONSE_VARIABLE_SOURCES,
} from '../../../trainer/store/http-step-options.ts';
import {
  type CheckRow,
  chosenOption,
  fromCheckRow,
  fromVariableRow,
  toCheckRow,
  toVariableRow,
  type VariableRow,
} from '../answers/row-values.ts';
import { overStored } from '../forms/over-stored.ts';
import { asText } from './answer-text.ts';

/** What the editor of HTTP requests edits. */
export interface RequestValues {
  method: Option | undefined;
  url: string;
  headers: { name: string; value: string }[];
  /** Of all types that were filled in; the type says which count. */
  authorization: { type: Option; properties: Record<string, string> };
  body: string;
  assertions: CheckRow[];
  variables: VariableRow[];
  /** The last answer, or why there was none, as people read it. */
  response: string;
  advancedOptions: { loadResponseCookies: boolean; onFailure: string };
}

const usualOptions = { loadResponseCookies: false, onFailure: OnFailure.FailImmediately };

const newRequest = (): RequestValues => ({
  method: DEFAULT_METHOD,
  url: 'https://',
  headers: [{ ...DEFAULT_HEADER }],
  authorization: { type: NO_AUTH, properties: {} },
  body: '',
  assertions: [{ ...DEFAULT_ASSERTION }],
  variables: [],
  response: '',
  advancedOptions: usualOptions,
});

/** Without a step, those of a new one. */
export function valuesOfRequestStep(step?: SendHttpRequestStep): RequestValues {
  if (!step) return newRequest();
  const { request, responseAssertions = [], responseVariables = [], response, variables = [] } = step;
  const { method = DEFAULT_METHOD.value, url = '', headers, authorization, body = '' } = request;
  return {
    method: chosenOption(method, REQUEST_METHODS),
    url,
    headers: headers?.length ? headers.map(header => ({ ...header })) : [{ ...DEFAULT_HEADER }],
    authorization: {
      type: REQUEST_AUTH_TYPES.find(({ value }) => value === authorization?.type) ?? NO_AUTH,
      properties: { ...authorization?.properties },
    },
    body,
    assertions: responseAssertions.map(check => toCheckRow(check, RESPONSE_ASSERTION_SOURCES)),
    variables: responseVariables.map(variable => ({
      ...toVariableRow(variable, RESPONSE_VARIABLE_SOURCES),
      value: variables.find(({ humanizedName }) => humanizedName === variable.name)?.value,
    })),
    response: response ? asText(response) : '',
    advancedOptions: { ...usualOptions, ...step.advancedOptions },
  };
}

/** By type of authorization: what people fill in, and what of it is sent. */
export const authorizationProperties: Record<string, readonly string[]> = {
  basic: ['username', 'password'],
  bearer: ['token'],
};

export function requestOf({ method, url, headers, authorization, body }: RequestValues): HttpRequest {
  const { type, properties } = authorization;
  const used = authorizationProperties[type.value];
  return {
    url,
    ...(method && { method: method.value }),
    headers: headers.filter(({ name }) => name),
    body,
    ...(used && {
      authorization: {
        type: type.value,
        properties: Object.fromEntries(used.map(name => [name, properties[name] ?? ''])),
      },
    }),
  };
}

const partsOf = (values: RequestValues) => ({
  request: requestOf(values),
  responseAssertions: values.assertions.map(fromCheckRow),
  responseVariables: values.variables.map(fromVariableRow),
  advancedOptions: values.advancedOptions,
});
type RequestStepParts = Pick<
  SendHttpRequestStep,
  'request' | 'responseAssertions' | 'responseVariables' | 'advancedOptions'
>;

/** What the step keeps of the form. What nobody has touched comes out as it went in. */
export function requestStepParts(values: RequestValues, step?: SendHttpRequestStep): RequestStepParts {
  const edited = partsOf(values);
  if (!step) return edited;
  const opened = partsOf(valuesOfRequestStep(step));
  const { responseAssertions, responseVariables, advancedOptions } = step;
  const stored: RequestStepParts = {
    responseAssertions,
    responseVariables,
    advancedOptions,
    request: step.request,
  };
  return {
    ...overStored(stored, opened, edited),
    request: overStored(step.request, opened.request, edited.request),
  };
}

/** Whether the step would come out otherwise. What a trial has answered is no change. */
export function isRequestChanged(values: RequestValues, step?: SendHttpRequestStep): boolean {
  const written = (form: RequestValues) => {
    const { responseVariables, ...parts } = partsOf(form);
    const variables = responseVariables.map(({ value: _, ...variable }) => variable);
    return serializeStepArgumentValue({ ...parts, variables });
  };
  return written(values) !== written(valuesOfRequestStep(step));
}
