import {
  canonicalizeVariablePatternsInObject,
  humanizeVariablePatternsInObject,
} from '../../../model/page/index.ts';
import {
  type ExecuteFlowStep,
  FIELD__FLOW_PARAMETERS,
  type Flow,
  type FlowConfiguration,
  type IterationConfiguration,
  type StepVariables,
} from '../../../model/steps/index.ts';
import { invalid } from '../../kit/form.tsx';
import { wrongVariableName } from '../forms/variable-name.ts';
import type { FlowParameterRow } from './flow-parameters.tsx';

export interface FlowOptionsValues {
  [FIELD__FLOW_PARAMETERS]: FlowParameterRow[];
  iterationType: string;
  iterationCount: string;
  /** By the name that people know. */
  iterationVariable: string;
}

export function startingFlowOptions(step: ExecuteFlowStep, variables: StepVariables): FlowOptionsValues {
  const { flow, flowConfiguration, iterationConfig } = step;
  const given = flowConfiguration?.parameters ?? {};
  const rows = (flow?.parameters ?? []).map(({ name, default_value }) => ({
    name,
    defaultValue: String(default_value ?? ''),
    overrideValue: Object.hasOwn(given, name) ? (given[name] ?? '') : '',
  }));
  const { iteration_type: type = 'none', iteration_value: value = '' } = iterationConfig ?? {};
  return {
    [FIELD__FLOW_PARAMETERS]: humanizeVariablePatternsInObject(variables, rows),
    iterationType: type,
    iterationCount: type === 'fixed' ? String(value) : '',
    iterationVariable: type === 'variable' ? String(value) : '',
  };
}

function readIterations(
  values: FlowOptionsValues,
  step: ExecuteFlowStep,
): IterationConfiguration | undefined {
  const { iterationType, iterationCount, iterationVariable } = values;
  switch (iterationType) {
    case 'fixed':
      return { iteration_type: iterationType, iteration_value: Number(iterationCount) };
    case 'variable':
      return { iteration_type: iterationType, iteration_value: iterationVariable };
    case 'none':
      return step.iterationConfig && { iteration_type: iterationType, iteration_value: '' };
    default:
      return step.iterationConfig;
  }
}

/** The flow with its own parameters, and what this use of it gives to them. */
export function readFlowOptions(
  values: FlowOptionsValues,
  step: ExecuteFlowStep,
  variables: StepVariables,
): { flow: Flow; flowConfiguration: FlowConfiguration } {
  const rows: FlowParameterRow[] = canonicalizeVariablePatternsInObject(
    variables,
    values[FIELD__FLOW_PARAMETERS],
  );
  const given = rows.filter(({ overrideValue }) => overrideValue !== '');
  const iterations = readIterations(values, step);
  const declared = step.flow?.parameters ?? [];
  /** A default that nobody changed stays the number or the like that it is. */
  const toParameter = ({ name, defaultValue }: FlowParameterRow) => {
    const before = declared.find(parameter => parameter.name === name);
    const isKept = before && String(before.default_value ?? '') === defaultValue;
    return isKept ? before : { ...before, name, default_value: defaultValue };
  };
  return {
    flow: {
      ...step.flow!,
      ...((rows.length > 0 || step.flow?.parameters) && {
        parameters: rows.map(toParameter),
      }),
    },
    flowConfiguration: {
      ...((given.length > 0 || step.flowConfiguration?.parameters) && {
        parameters: Object.fromEntries(given.map(({ name, overrideValue }) => [name, overrideValue])),
      }),
      ...(iterations && { iterations }),
    },
  };
}

export function validateFlowOptions(
  values: FlowOptionsValues,
): Partial<Record<keyof FlowOptionsValues, string>> {
  const { iterationType, iterationCount, iterationVariable } = values;
  if (iterationType === 'variable')
    return iterationVariable ? {} : { iterationVariable: invalid('required') };
  const isCount = /^[1-9]\d*$/.test(iterationCount);
  return iterationType !== 'fixed' || isCount ? {} : { iterationCount: invalid('trainer:flow.loop.invalid') };
}

export const isNameRepeated = (rows: readonly { name: string }[], name: string): boolean =>
  name !== '' && rows.filter(row => row.name === name).length > 1;

/** Of the names of a flow's parameters, by their place. */
export const nameErrors = (rows: readonly { name: string }[]): (string | undefined)[] =>
  rows.map(({ name }) => {
    if (!name) return invalid('required');
    if (isNameRepeated(rows, name)) return invalid('trainer:flow.parameter.unique');
    return wrongVariableName(name);
  });
