import type { ApiFlow, ApiTestFormValues, PostmanItem } from './types.ts';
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

/** Variables of the test are texts; those of a collection can be anything. */
export const textOfValue = (value: unknown): string | undefined =>
  value === undefined || value === null || typeof value === 'string'
    ? (value ?? undefined)
    : JSON.stringify(value);

/**
 * What a request at the flow position sees, by name: the test's inputs, those that only the flow's collection has, the
 * current values over them, then the flow's parameters and the position's overrides, both under `FLOW_NAMESPACE`. The
 * hook `useFlowInstanceVariableValues` stands on it.
 */
export function variableValuesAt(
  { test, flows, flowInstances }: Pick<ApiTestFormValues, 'test' | 'flows' | 'flowInstances'>,
  currentValues: Record<string, string>,
  flowIndex?: number,
): Record<string, string> {
  const values = new Map<string, string>();
  for (const { name, default_value } of test.variables?.inputs ?? []) values.set(name, default_value ?? '');
  const instance = flowIndex === undefined ? undefined : flowInstances[flowIndex];
  const flow = instance && flows[instance.flowReferenceId];
  for (const { key, id, value, disabled } of flow?.api_steps?.variable ?? []) {
    const name = key || id;
    const own = textOfValue(value);
    if (!name || disabled) continue;
    // A test can give a shared flow another address, say; two collections in one test each have their own.
    const isTold = flow!.reusable || own === undefined;
    if (!isTold || !values.get(name)) values.set(name, own ?? '');
  }
  for (const [name, value] of Object.entries(currentValues)) values.set(name, value);
  if (instance) {
    for (const { name, default_value } of flow?.parameters ?? []) {
      values.set(FLOW_NAMESPACE + name, default_value ?? '');
    }
    const overrides = instance.flowConfiguration?.parameters ?? {};
    for (const [name, value] of Object.entries(overrides)) values.set(FLOW_NAMESPACE + name, String(value));
  }
  return Object.fromEntries(values);
}

const settingCall = /(?:[vV]ariables|environment|globals)\.set\(\s*(['"`])([^'"`]+)\1/g;

/** Records never change, and somebody who types a letter asks again. */
const givenNames = new WeakMap<PostmanItem, string[]>();

/** The variables that requests give values to, in a form or in a script of their own. */
export const variablesOfRequests = (flows: Record<string, ApiFlow>): string[] => [
  ...new Set(
    Object.values(flows).flatMap(({ api_steps }) =>
      (api_steps?.item ?? []).flatMap(item => {
        const names = givenNames.get(item) ?? namesGivenBy(item);
        givenNames.set(item, names);
        return names;
      }),
    ),
  ),
];

const namesGivenBy = ({ event = [] }: PostmanItem): string[] =>
  event.flatMap(({ vornVariables = [], script }) => [
    ...vornVariables.flatMap(({ variableName }) => variableName || []),
    ...[...(script?.exec ?? []).join('\n').matchAll(settingCall)].map(([, , name]) => name!),
  ]);
