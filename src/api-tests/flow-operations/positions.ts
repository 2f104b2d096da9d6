import { flowKey } from '../document/form-values.ts';
import { duplicateItem } from '../document/items.ts';
import { createEmptyApiFlow } from '../document/new-flows.ts';
import type { ApiFlow, ApiFlowInstance, ApiTestFormValues, PostmanItem } from '../document/types.ts';

/** The values with other positions; the list of keys follows them. */
export function withPositions(
  values: ApiTestFormValues,
  flowInstances: ApiFlowInstance[],
  flows = values.flows,
): ApiTestFormValues {
  const keys = flowInstances.map(({ flowReferenceId }) => flowReferenceId);
  return { ...values, test: { ...values.test, flows: keys }, flows, flowInstances };
}

export const positionsOf = (flowInstances: ApiFlowInstance[], key: string): number =>
  flowInstances.filter(({ flowReferenceId }) => flowReferenceId === key).length;

export const stepsOf = (flow: ApiFlow | undefined): PostmanItem[] => flow?.api_steps?.item ?? [];

/** A copy of the flow with other steps. */
export const withSteps = (flow: ApiFlow, item: PostmanItem[]): ApiFlow =>
  structuredClone({ ...flow, api_steps: { ...flow.api_steps, item } });

/** A flow without steps leaves the test, at all its positions, unless other tests share it. */
export function withoutEmptyFlows(values: ApiTestFormValues, keys: Iterable<string>): ApiTestFormValues {
  const emptied = new Set(
    [...keys].filter(key => !values.flows[key]?.reusable && !stepsOf(values.flows[key]).length),
  );
  const stay = values.flowInstances.filter(({ flowReferenceId }) => !emptied.has(flowReferenceId));
  return stay.length === values.flowInstances.length ? values : withPositions(values, stay);
}

/**
 * A flow like this one with other steps, for a part that is to stand on its own: it logs in and prepares its requests
 * in the same way, and knows the files that they send.
 */
export function newFlowLike(flow: ApiFlow, item: PostmanItem[]): ApiFlow {
  const empty = createEmptyApiFlow(flow.workspace_id ?? flow.organization_id ?? undefined);
  const { api_steps, file_references } = withSteps(flow, item);
  return {
    ...empty,
    api_steps: { ...api_steps, info: empty.api_steps!.info!, item: api_steps!.item! },
    ...(file_references && { file_references }),
  };
}

/** Steps that go on in another flow, too, get ids of their own. */
export const withOwnIds = (items: PostmanItem[]): PostmanItem[] => items.map(item => duplicateItem(item));

/** Steps that move to another flow bring the references of their files; saving drops those that no step names. */
export function addFileReferences(to: ApiFlow, from: ApiFlow | undefined): ApiFlow {
  const known = to.file_references ?? [];
  const added = (from?.file_references ?? []).filter(({ id }) => !known.some(own => own.id === id));
  return added.length ? { ...to, file_references: [...known, ...added] } : to;
}

export const byKey = (...flows: (ApiFlow | undefined)[]): Record<string, ApiFlow> =>
  Object.fromEntries(flows.flatMap(flow => (flow ? [[flowKey(flow), flow]] : [])));
