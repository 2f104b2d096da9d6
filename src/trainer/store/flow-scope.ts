import { FLOW_PARAMETER_NAME_PREFIX } from '../../model/page/template/index.ts';
import {
  type Flow,
  getLastStepForIndex,
  isStepWithReusableFlow,
  type StepIndex,
  type StepTree,
} from '../../model/steps/index.ts';

type Parameters = NonNullable<Flow['parameters']>;

const none: Parameters = [];

/** What the flow around a position declares. */
export function parametersAround(tree: StepTree, position: StepIndex): Parameters {
  const around = getLastStepForIndex(tree, position.slice(0, -1));
  return (isStepWithReusableFlow(around) && around.flow?.parameters) || none;
}

/** A flow's parameters exist for its own steps, and for no others. */
export const isInReach = (variable: string, parameters: Parameters): boolean =>
  !variable.startsWith(FLOW_PARAMETER_NAME_PREFIX) ||
  parameters.some(({ name }) => FLOW_PARAMETER_NAME_PREFIX + name === variable);
