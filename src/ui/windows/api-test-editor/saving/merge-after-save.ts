import type { ApiFlow, ApiTestFormValues } from '../../../../api-tests/document/types.ts';
import type { ApiTestSaveResult } from '../../../../api-tests/saving/save-test.ts';

/**
 * The document once a save is over. `saved` is what the service has of `sent`; what was typed meanwhile stays, and
 * only takes over the new ids.
 */
export function mergeAfterSave(
  now: ApiTestFormValues,
  sent: ApiTestFormValues,
  saved: ApiTestFormValues,
  { oldFlowIdToUpdatedFlowId }: Pick<ApiTestSaveResult, 'oldFlowIdToUpdatedFlowId'>,
): ApiTestFormValues {
  if (now === sent) return saved;
  const newKey = (key: string) => oldFlowIdToUpdatedFlowId[key] ?? key;
  const flows = Object.entries(now.flows).map(([key, flow]): [string, ApiFlow] => {
    const stored = saved.flows[newKey(key)];
    if (!stored) return [key, flow];
    if (flow === sent.flows[key]) return [newKey(key), stored];
    const { api_steps, description, parameters, file_references } = flow;
    return [newKey(key), { ...stored, api_steps, description, parameters, file_references } as ApiFlow];
  });
  const typed = Object.fromEntries(
    Object.entries(now.test).filter(([name, value]) => value !== sent.test[name as keyof typeof sent.test]),
  );
  return {
    ...saved,
    test: { ...saved.test, ...typed, flows: (now.test.flows ?? []).map(newKey) },
    flows: Object.fromEntries(flows),
    flowInstances: now.flowInstances.map(instance => ({
      ...instance,
      flowReferenceId: newKey(instance.flowReferenceId),
    })),
  };
}
