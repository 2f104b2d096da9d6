import type { ApiFlow, ApiTestFormValues } from './types.ts';
import { unbuilt } from './unbuilt.ts';

/** The key of a flow in `flows` and in `test.flows`. */
export function flowKey({
  reusable,
  id,
  invariant_id,
}: Pick<ApiFlow, 'reusable' | 'id' | 'invariant_id'>): string {
  return (reusable ? invariant_id : id) ?? '';
}

/** Whether there is something to save: all but "ephemeralState" counts, the order of keys included. */
export function formValuesDiffer(_one: ApiTestFormValues, _other: ApiTestFormValues): boolean {
  return unbuilt('formValuesDiffer');
}

/**
 * What a request at the flow position sees, by name: the test's inputs, the current values over them, then the flow's
 * parameters and the position's overrides, both under `FLOW_NAMESPACE`. The hook `useFlowInstanceVariableValues`
 * stands on it.
 */
export function variableValuesAt(
  _values: Pick<ApiTestFormValues, 'test' | 'flows' | 'flowInstances'>,
  _currentValues: Record<string, string>,
  _flowIndex?: number,
): Record<string, string> {
  return unbuilt('variableValuesAt');
}
