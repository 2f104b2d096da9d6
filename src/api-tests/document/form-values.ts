import type { ApiFlow, ApiTestFormValues } from './types.ts';
import { FLOW_NAMESPACE } from './vocabulary.ts';

/** The key of a flow in `flows` and in `test.flows`. */
export function flowKey({
  reusable,
  id,
  invariant_id,
}: Pick<ApiFlow, 'reusable' | 'id' | 'invariant_id'>): string {
  return (reusable ? invariant_id : id) ?? '';
}

const comparable = (values: ApiTestFormValues): string =>
  JSON.stringify(values, (key, value) => (key === 'ephemeralState' ? undefined : value));

/** Whether there is something to save: all but "ephemeralState" counts, the order of keys included. */
export function formValuesDiffer(one: ApiTestFormValues, other: ApiTestFormValues): boolean {
  return one !== other && comparable(one) !== comparable(other);
}

/**
 * What a request at the flow position sees, by name: the test's inputs, the current values over them, then the flow's
 * parameters and the position's overrides, both under `FLOW_NAMESPACE`. The hook `useFlowInstanceVariableValues`
 * stands on it.
 */
export function variableValuesAt(
  { test, flows, flowInstances }: Pick<ApiTestFormValues, 'test' | 'flows' | 'flowInstances'>,
  currentValues: Record<string, string>,
  flowIndex?: number,
): Record<string, string> {
  const values = new Map<string, string>();
  for (const { name, default_value } of test.variables?.inputs ?? []) values.set(name, default_value ?? '');
  for (const [name, value] of Object.entries(currentValues)) values.set(name, value);
  const instance = flowIndex === undefined ? undefined : flowInstances[flowIndex];
  if (instance) {
    for (const { name, default_value } of flows[instance.flowReferenceId]?.parameters ?? []) {
      values.set(FLOW_NAMESPACE + name, default_value ?? '');
    }
    const overrides = instance.flowConfiguration?.parameters ?? {};
    for (const [name, value] of Object.entries(overrides)) values.set(FLOW_NAMESPACE + name, String(value));
  }
  return Object.fromEntries(values);
}
