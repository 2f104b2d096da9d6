import { type LegacyVariable, LegacyVariableSource, VariableType } from '../variables/kinds.ts';
import { removeUserNamespace, sanitizeUserVariableName } from '../variables/user-namespace.ts';
import { stringify } from '../variables/value-functions.ts';
import { EMPTY_VARIABLE_VALUE_PLACEHOLDER, type TemplateVariables } from './evaluate.ts';
import { mentionsConcealed, safelyGeneratePatternPreview } from './preview.ts';

interface DeclaredInput {
  name: string;
  default_value?: string | null;
}

/** A test or flow as far as it declares variables. */
export interface DeclaringFlow {
  invariant_id?: string;
  flow_type?: string;
  parameters?: DeclaredInput[] | null;
  variables?: { inputs?: DeclaredInput[] | null; outputs?: { name: string }[] | null } | null;
}

type SessionVariables = NonNullable<TemplateVariables>;

/**
 * Adds the inputs that a test or flow declares to the session's variables. Gives copies of what was added; a
 * variable that the session already has stays as it is.
 */
export function importAndGetUserDefinedVariables(
  flow: DeclaringFlow,
  variables: SessionVariables,
): Record<string, LegacyVariable> {
  const added: Record<string, LegacyVariable> = {};
  for (const { name: declaredName, default_value } of flow.variables?.inputs ?? []) {
    // Tests that were not made here may hold numbers.
    const unresolvedValue = stringify(default_value);
    const name = sanitizeUserVariableName(declaredName);
    if (!name || (Object.hasOwn(variables, 'user') && Object.hasOwn(variables, name))) continue;
    variables[name] = {
      name,
      humanizedName: removeUserNamespace(name),
      variableType: VariableType.INPUT,
      flowStepIndex: [],
      source: LegacyVariableSource.JOURNEY_VAR,
      unresolvedValue,
      readOnly: false,
      value: safelyGeneratePatternPreview(unresolvedValue, variables) || EMPTY_VARIABLE_VALUE_PLACEHOLDER,
      ...(mentionsConcealed(unresolvedValue, variables) && { maskDisplay: true }),
    };
    added[name] = structuredClone(variables[name]);
  }
  return added;
}

export const FLOW_PARAMETER_NAME_PREFIX = 'flow.';

/** What every flow parameter has in common as a variable. */
const FLOW_PARAMETER_TEMPLATE: LegacyVariable = {
  flowStepIndex: [],
  humanizedName: `${FLOW_PARAMETER_NAME_PREFIX}param`,
  maskDisplay: false,
  name: `${FLOW_PARAMETER_NAME_PREFIX}param`,
  readOnly: true,
  source: LegacyVariableSource.FLOW_PARAMETER,
  value: '',
  variableType: VariableType.INPUT,
};

export function convertFlowParameterToVariable(parameter: {
  name: string;
  value?: LegacyVariable['value'];
}): LegacyVariable {
  const name = FLOW_PARAMETER_NAME_PREFIX + parameter.name;
  return { ...FLOW_PARAMETER_TEMPLATE, flowStepIndex: [], name, humanizedName: name, value: parameter.value };
}

/**
 * Adds the parameters that a reusable flow declares, under "flow.". What a use of the flow gives to one takes the place
 * of its default, unless it comes to nothing.
 */
export function importFlowParametersFromFlow(
  variables: SessionVariables,
  flow: DeclaringFlow,
  given: Readonly<Record<string, string>> = {},
): void {
  const resolve = (text: string) => safelyGeneratePatternPreview(text, variables);
  for (const { name, default_value } of flow.parameters ?? []) {
    const override = stringify(Object.hasOwn(given, name) ? given[name] : '');
    const overriding = resolve(override);
    const unresolvedValue = overriding ? override : stringify(default_value);
    variables[FLOW_PARAMETER_NAME_PREFIX + name] = {
      ...convertFlowParameterToVariable({ name, value: overriding || resolve(unresolvedValue) }),
      unresolvedValue,
      maskDisplay: mentionsConcealed(unresolvedValue, variables),
    };
  }
}
