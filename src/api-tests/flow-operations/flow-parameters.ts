import type { ApiFlowInstance } from '../document/types.ts';
import { unbuilt } from '../document/unbuilt.ts';

/** The overrides of flow parameters, which belong to one position each. All give new lists. */

/** An empty value takes the override away. */
export function setParameterOverride(
  _instances: ApiFlowInstance[],
  _flowIndex: number,
  _name: string,
  _value: string,
): ApiFlowInstance[] {
  return unbuilt('setParameterOverride');
}

/** At every position that runs the flow. */
export function removeParameterOverrides(
  _instances: ApiFlowInstance[],
  _flowKey: string,
  _name: string,
): ApiFlowInstance[] {
  return unbuilt('removeParameterOverrides');
}

/** At every position that runs the flow; an empty new name drops them. */
export function renameParameterOverrides(
  _instances: ApiFlowInstance[],
  _flowKey: string,
  _name: string,
  _newName: string,
): ApiFlowInstance[] {
  return unbuilt('renameParameterOverrides');
}
