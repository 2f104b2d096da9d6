import {
  addUserNamespace,
  ownMember,
  removeUserNamespace,
  type SnippetParameterOverride,
  textOf,
  VariableType,
} from '../../../model/page/index.ts';
import {
  EMPTY_VARIABLE_VALUE_PLACEHOLDER,
  resolveTemplateString,
  type TemplateVariables,
} from '../../../model/page/template/index.ts';
import type { CreateVariableStep, Snippet, StepIndex } from '../../../model/steps/index.ts';
import type { PageCookie, SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import {
  DEFAULT_PATTERN,
  GENERATED_VARIABLE_TYPE,
  VARIABLE_SOURCE_COOKIE,
  VARIABLE_SOURCE_ELEMENT_PROP,
  VARIABLE_SOURCE_JAVASCRIPT,
  VARIABLE_SOURCE_JOURNEY_VAR,
  VARIABLE_SOURCE_TEMPLATE,
  VARIABLE_SOURCE_VORN_MAIL,
  type VariableTypeOption,
} from '../../../trainer/store/variables/variable-kinds.ts';
import { invalid } from '../../kit/form.tsx';
import type { EditedStep } from '../forms/edited-step.ts';
import type { PropertyOption } from '../forms/property-options.ts';
import { wrongVariableName } from '../forms/variable-name.ts';

export interface VariableValues {
  variableType: VariableTypeOption | undefined;
  variableName: string;
  pattern: string;
  /** What the variable holds now. */
  value: unknown;
  elementProperty?: PropertyOption | undefined;
  target?: SelectionTarget | undefined;
  inputValue?: string | undefined;
  cookie?: PageCookie | undefined;
  /** What an older step reads of its cookie; new ones read the value. */
  cookieProperty?: keyof PageCookie | undefined;
  /** Of a variable that JavaScript computes. */
  snippet?: Snippet | undefined;
  parameterOverrides?: SnippetParameterOverride[] | undefined;
}

const isStructured = (value: unknown): boolean => typeof value === 'object' && value !== null;

/** A lone reference to a record or a list stands for it, everything else for a text. */
export const valueOfPattern = (pattern: string, variables: TemplateVariables): unknown =>
  resolveTemplateString(pattern, variables);

/** What each kind of variable adds to the record. */
const kinds: Partial<Record<string, (values: VariableValues, lastResult: unknown) => object>> = {
  [VariableType.VORN_MAILBOX]: () => ({ source: VARIABLE_SOURCE_VORN_MAIL }),
  [VariableType.INPUT]: ({ inputValue = '' }) => ({
    flowStepIndex: -1,
    value: inputValue,
    unresolvedValue: inputValue,
    source: VARIABLE_SOURCE_JOURNEY_VAR,
  }),
  [VariableType.GENERATED]: ({ pattern, value }) => ({
    pattern: pattern || '',
    ...(isStructured(value) && { value: JSON.stringify(value) }),
    source: VARIABLE_SOURCE_TEMPLATE,
  }),
  [VariableType.ELEMENT_PROPERTY]: ({ elementProperty, target }) => ({
    property: elementProperty?.value,
    target,
    source: VARIABLE_SOURCE_ELEMENT_PROP,
  }),
  [VariableType.JAVASCRIPT]: (_, lastResult) => ({ value: lastResult, source: VARIABLE_SOURCE_JAVASCRIPT }),
  [VariableType.COOKIE]: ({ cookie, cookieProperty = 'value' }) => ({
    value: cookie?.[cookieProperty],
    property: cookieProperty,
    source: VARIABLE_SOURCE_COOKIE,
  }),
};

/** The variable that the form describes. `lastResult` is what the loaded snippet gave last. */
export function buildVariable(
  values: VariableValues,
  flowStepIndex: StepIndex,
  lastResult?: unknown,
): VariableRecord {
  const { variableName, variableType, value } = values;
  const kind = variableType?.value ?? '';
  const build = ownMember(kinds, kind);
  if (!build) throw new Error(`Unexpected variable type [${kind}]`);
  return {
    flowStepIndex,
    humanizedName: variableName,
    name: addUserNamespace(variableName),
    value: value ?? '',
    variableType: kind,
    ...build(values, lastResult),
  };
}

export function startingVariableValues(
  step: CreateVariableStep | undefined,
  options: readonly VariableTypeOption[],
  variables: NonNullable<TemplateVariables>,
  /** What the step has made when it ran last. */
  known?: { value?: unknown },
): VariableValues {
  const optionOf = (kind: string | undefined) => options.find(({ value }) => value === kind);
  const variable = step?.variable;
  const pattern = variable?.pattern ?? (variable ? '' : DEFAULT_PATTERN);
  if (!step || !variable) {
    return {
      variableType: optionOf(GENERATED_VARIABLE_TYPE.value),
      variableName: '',
      pattern,
      value: valueOfPattern(pattern, variables),
    };
  }
  const { findDescriptor, findOptions } = step as EditedStep;
  const { property } = variable;
  const isCookie = variable.variableType === VariableType.COOKIE;
  return {
    variableType: optionOf(variable.variableType),
    variableName: removeUserNamespace(variable.name),
    pattern,
    value: known?.value ?? variable.value ?? '',
    ...(!isCookie && property && { elementProperty: { value: property, text: property } }),
    ...(!isCookie && findDescriptor && { target: { findDescriptor, findOptions } }),
    ...(isCookie && {
      cookie: {
        name: findDescriptor?.cookieSelector?.name,
        value: textOf(known?.value ?? EMPTY_VARIABLE_VALUE_PLACEHOLDER),
      },
      cookieProperty: property,
    }),
  };
}

type VariableErrors = Partial<Record<keyof VariableValues, string>>;

export function validateVariable(values: VariableValues): VariableErrors {
  const { variableType, variableName, pattern, elementProperty, cookie, target, snippet } = values;
  const required = invalid('required');
  const ofKind: Partial<Record<string, VariableErrors>> = {
    [VariableType.GENERATED]: pattern ? {} : { pattern: required },
    [VariableType.ELEMENT_PROPERTY]: {
      ...(!target && { target: invalid('trainer:variable.element.missing') }),
      ...(!elementProperty?.value && { elementProperty: required }),
    },
    [VariableType.JAVASCRIPT]: snippet ? {} : { snippet: invalid('trainer:javascript.missing') },
    [VariableType.COOKIE]:
      cookie?.name && cookie.value ? {} : { cookie: invalid('trainer:variable.cookie.missing') },
  };
  const nameError = variableName ? wrongVariableName(variableName) : required;
  return {
    ...(!variableType?.value && { variableType: required }),
    ...(nameError && { variableName: nameError }),
    ...ofKind[variableType?.value ?? ''],
  };
}
