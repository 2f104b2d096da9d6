import { ElementSelectorStore } from '../../../find/selectors/index.ts';
import {
  addUserNamespace,
  findVariables,
  getVariableNameFromLoneVariablePattern,
  mapTemplates,
  PATTERN_REGEXP,
  QUOTED_BRACES,
  replaceVariables,
} from '../../page/index.ts';
import { FLOW_PARAMETER_NAME_PREFIX } from '../../page/template/index.ts';
import { variablesCalled, ZerezuzezoImporter } from '../importer.ts';
import { AssertVariableStep } from '../kinds/assert-variable.ts';
import { isCreateVariableStep } from '../kinds/create-variable.ts';
import { isOnDevice } from '../readable-step.ts';
import {
  isVornStepAdapter,
  parseStatements,
  readYamlStep,
  type VornStep,
  writeCall,
} from '../script/index.ts';
import { isSnippetStep, type Snippet } from '../snippets.ts';
import { toMobileScriptStep } from '../step-lines.ts';
import type { TrainerStep } from '../trainer-step.ts';
import type { FlowParameter } from './flow-parameters.ts';

type Change = (text: string) => string;

/**
 * The steps of a flow as the test's own, which have no parameters: what the flow was given stands in their place. A
 * value that cannot stand there, such as a random one that several steps share, becomes a variable of the test.
 * `known`: the steps whose variables keep their names.
 */
export function withParametersGiven(
  steps: readonly TrainerStep[],
  parameters: readonly FlowParameter[],
  known: readonly TrainerStep[],
): TrainerStep[] {
  if (!parameters.length) return [...steps];
  const given = parameters.map(({ overrideValue, defaultValue }) => overrideValue || defaultValue || '');
  const textsOfSteps = steps.map(textsOf);
  const texts = [...textsOfSteps.flat(), ...given];
  const checked = steps.map(step => (step instanceof AssertVariableStep ? step.variable?.name : undefined));
  const taken = new Set(known.flatMap(variablesOf));

  const values = new Map<string, string>();
  const names = new Map<string, string>();
  const put: Change = text =>
    text.replace(PATTERN_REGEXP, expression => {
      const value = values.get(getVariableNameFromLoneVariablePattern(expression) ?? '');
      return value ?? replaceVariables(expression, (_, name) => `@${renamed(name, names)}`);
    });

  const created = parameters.flatMap(({ name }, at) => {
    const parameter = FLOW_PARAMETER_NAME_PREFIX + name;
    const value = put(given[at]!);
    const other = getVariableNameFromLoneVariablePattern(value);
    if (other) names.set(parameter, other);
    else if (isPlain(value) && !checked.includes(parameter) && texts.every(standsAlone(parameter)))
      values.set(parameter, value);
    else if (texts.some(text => findVariables(text).some(read => isOf(read, parameter)))) {
      const variable = freeName(name, taken);
      names.set(parameter, addUserNamespace(variable));
      const line = `${writeCall('generate_random_string', [value])}.${writeCall('as', [variable])}`;
      return parseStatements(line).map(statement => toTrainerStep(statement));
    }
    return [];
  });
  const isConcerned = (at: number) => textsOfSteps[at]!.some(text => put(text) !== text);
  return [...created, ...steps.map((step, at) => (isConcerned(at) ? withTexts(step, put) : step))];
}

const isOf = (name: string, parameter: string): boolean =>
  name === parameter || name.startsWith(`${parameter}.`) || name.startsWith(`${parameter}[`);

function renamed(name: string, names: ReadonlyMap<string, string>): string {
  const parameter = [...names.keys()].find(each => isOf(name, each));
  return parameter ? names.get(parameter) + name.slice(parameter.length) : name;
}

/** Whether no calculation has the parameter in it, in which a text would be read as something else. */
const standsAlone = (parameter: string) => (text: string) =>
  [...text.matchAll(PATTERN_REGEXP)].every(
    ([expression]) =>
      getVariableNameFromLoneVariablePattern(expression) === parameter ||
      !findVariables(expression).some(name => isOf(name, parameter)),
  );

/** Whether the text says the same wherever it stands: it makes nothing up, and reads no clock. */
const isPlain = (text: string): boolean =>
  [...text.matchAll(PATTERN_REGEXP)].every(
    ([expression]) =>
      expression === QUOTED_BRACES || getVariableNameFromLoneVariablePattern(expression) !== undefined,
  );

const variablesOf = (step: TrainerStep): string[] => [
  ...(step.inputVariables() ?? []),
  ...(isCreateVariableStep(step) && step.variable ? [step.variable.name] : []),
];

function freeName(name: string, taken: Set<string>): string {
  let free = name;
  for (let number = 2; taken.has(addUserNamespace(free)); number++) free = `${name}${number}`;
  taken.add(addUserNamespace(free));
  return free;
}

function textsOf(step: TrainerStep): string[] {
  const texts: string[] = [];
  readScript(step, text => {
    texts.push(text);
    return text;
  });
  return texts;
}

/** What a save would keep of the step, with other texts. */
function readScript(step: TrainerStep, change: Change): VornStep | undefined {
  if (isVornStepAdapter(step) || isOnDevice(step))
    return readYamlStep(mapTemplates(toMobileScriptStep(step).getFormattedStep(true), change));
  return step.willGenerateZerezuzezo()
    ? parseStatements(step.generateZerezuzezo(), undefined, change)[0]
    : undefined;
}

function withTexts(step: TrainerStep, change: Change): TrainerStep {
  const { snippet } = isSnippetStep(step) ? step.snippetUse() : {};
  const changed = toTrainerStep(
    readScript(step, change)!,
    snippet?.invariant_id ? { [snippet.invariant_id]: snippet } : {},
  );
  changed.annotations = step.annotations;
  changed.setDisabled(step.disabled);
  const id = step.stepId();
  if (id) changed.setStepId(id);
  return changed;
}

function toTrainerStep(scriptStep: VornStep, snippets: Record<string, Snippet> = {}): TrainerStep {
  const steps = { steps: [], flowSelectors: new ElementSelectorStore() };
  const variables = variablesCalled(scriptStep.getInputVariables());
  return new ZerezuzezoImporter(steps, variables, snippets).toTrainerStep(scriptStep);
}
