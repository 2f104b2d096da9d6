import type { ApiFlowInstance } from '../document/types.ts';

/** The overrides of flow parameters, which belong to one position each. All give new lists. */

type Overrides = Record<string, unknown>;

function withOverrides(
  instances: ApiFlowInstance[],
  isMeant: (instance: ApiFlowInstance, position: number) => boolean,
  change: (overrides: Overrides) => Overrides,
): ApiFlowInstance[] {
  return instances.map((instance, position) => {
    if (!isMeant(instance, position)) return instance;
    const { flowConfiguration } = instance;
    const parameters = change({ ...flowConfiguration?.parameters });
    return { ...instance, flowConfiguration: { ...flowConfiguration, parameters } };
  });
}

const runs = (key: string) => (instance: ApiFlowInstance) => instance.flowReferenceId === key;

const without = (overrides: Overrides, name: string): Overrides =>
  Object.fromEntries(Object.entries(overrides).filter(([key]) => key !== name));

/** An empty value takes the override away. */
export const setParameterOverride = (
  instances: ApiFlowInstance[],
  flowIndex: number,
  name: string,
  value: string,
): ApiFlowInstance[] =>
  withOverrides(
    instances,
    (_, position) => position === flowIndex,
    overrides => (value === '' ? without(overrides, name) : { ...overrides, [name]: value }),
  );

/** At every position that runs the flow. */
export const removeParameterOverrides = (
  instances: ApiFlowInstance[],
  flowKey: string,
  name: string,
): ApiFlowInstance[] => withOverrides(instances, runs(flowKey), overrides => without(overrides, name));

/** At every position that runs the flow; an empty new name drops them. */
export const renameParameterOverrides = (
  instances: ApiFlowInstance[],
  flowKey: string,
  name: string,
  newName: string,
): ApiFlowInstance[] =>
  withOverrides(instances, runs(flowKey), overrides => {
    const others = without(overrides, name);
    return newName && name in overrides ? { ...others, [newName]: overrides[name]! } : others;
  });
