import type { ApiTestFormValues } from '../../../../api-tests/document/types.ts';

/** The test no longer runs the flow there; the flow itself stays where others run it. */
export function removeFlowPosition(flowIndex: number, values: ApiTestFormValues): ApiTestFormValues {
  const without = <Value>(list: readonly Value[] = []) => list.toSpliced(flowIndex, 1);
  const flowId = values.flowInstances[flowIndex]?.flowReferenceId ?? '';
  const flowInstances = without(values.flowInstances);
  const { [flowId]: removed, ...others } = values.flows;
  const isStillRun = flowInstances.some(({ flowReferenceId }) => flowReferenceId === flowId);
  return {
    ...values,
    test: { ...values.test, flows: without(values.test.flows ?? []) },
    flows: removed && isStillRun ? values.flows : others,
    flowInstances,
  };
}
