import {
  findVariables,
  isValidUserVariableName,
  ownMember,
  removeUserNamespace,
  USER_NAMESPACE,
} from '../../model/page/index.ts';
import type { Flow, FlowConfiguration, TrainerStep } from '../../model/steps/index.ts';
import type { VariableRecord } from '../store/slices/variables.ts';
import { variablesCreatedBy } from './created-variables.ts';

/** What a flow takes in, by full name: the session's own records as far as it has them. */
export type InputVariables = Map<string, VariableRecord>;

/** The session's variables by full name. */
type VariablesByName = Readonly<Record<string, VariableRecord>>;

/** First the names that are stored, then those that people see. */
const namespaces = ['user', 'flow', 'web', 'mobile', 'app', 'device', 'loop'];

/**
 * A reference, or the beginning of one into a variable's value, as a variable of the wanted namespace. Names without
 * a namespace get it; nothing comes of references to other namespaces.
 */
export function normalizeAndValidate(reference: string, [wanted]: readonly [string]): string | undefined {
  const [head = '', ...rest] = reference.split('.');
  const isQualified = rest.length > 0 && namespaces.includes(head);
  if (isQualified && head !== wanted) return undefined;
  const [name = ''] = (isQualified ? rest[0]! : head).split('[');
  return isValidUserVariableName(name) ? `${wanted}.${name}` : undefined;
}

function setInputVariablesFromVariable(
  collection: InputVariables,
  name: string,
  variables: VariablesByName,
): void {
  if (collection.has(name)) return;
  collection.set(name, ownMember(variables, name) ?? { name, humanizedName: removeUserNamespace(name) });
}

function setInputVariablesFromPattern(
  collection: InputVariables,
  text: string | null | undefined,
  variables: VariablesByName,
): void {
  for (const reference of findVariables(text)) {
    const name = normalizeAndValidate(reference, ['user']);
    if (name) setInputVariablesFromVariable(collection, name, variables);
  }
}

/** Steps read parameters of the flow, whose values refer to variables in their turn. */
export function setInputVariablesFromFlowParameters(
  collection: InputVariables,
  steps: readonly TrainerStep[],
  variables: VariablesByName,
  flow: Pick<Flow, 'parameters'>,
  flowConfiguration?: FlowConfiguration,
): void {
  for (const reference of steps.flatMap(step => step.inputVariables?.() ?? [])) {
    const parameterName = normalizeAndValidate(reference, ['flow'])?.split('.')[1];
    const parameter = flow.parameters?.find(({ name }) => name === parameterName);
    if (!parameter) continue;
    setInputVariablesFromPattern(collection, parameter.default_value, variables);
    const overrides = flowConfiguration?.parameters ?? {};
    if (Object.hasOwn(overrides, parameter.name)) {
      setInputVariablesFromPattern(collection, overrides[parameter.name], variables);
    }
  }
}

/** What a step reads before any step of the list has created it comes from outside. */
export function setInputVariablesUsedInSteps(
  collection: InputVariables,
  steps: readonly TrainerStep[],
  variables: VariablesByName,
): void {
  const created = new Set<string>();
  for (const step of steps) {
    for (const reference of step.inputVariables?.() ?? []) {
      const name = normalizeAndValidate(reference, ['user']);
      if (name && !created.has(name)) setInputVariablesFromVariable(collection, name, variables);
    }
    for (const { name } of variablesCreatedBy(step)) {
      created.add(name.startsWith(USER_NAMESPACE) ? name : USER_NAMESPACE + name);
    }
  }
}
