import type { ApiTestFormValues } from '../../../../api-tests/document/types.ts';
import { computeStepNumbers, GROUP, isNumberedAsGroup, positionKey } from './step-numbers.ts';

interface Place {
  key: string;
  flowIndex: number;
  /** The flow's key. */
  flowId: string;
  flowInstanceId: string;
  /** Its steps stand between a line with its name and one at its end. */
  isGroup: boolean;
  isReusable: boolean;
}

export type ListRow = Place &
  (
    | {
        kind: 'start';
        number: string;
        count: number;
        isOpen: boolean;
        /** The position before it, and how many steps it has where a step can go on there. */
        previousId: string | undefined;
        previousCount: number | undefined;
      }
    | { kind: 'step'; number: string; stepIndex: number; stepId: string }
    | { kind: 'end'; count: number }
  );

/** The lines of the step list. It depends only on which steps there are, not on what is in them. */
export function toListRows(
  { test, flows, flowInstances }: Pick<ApiTestFormValues, 'test' | 'flows' | 'flowInstances'>,
  closed: ReadonlySet<string>,
): ListRow[] {
  const numbers = computeStepNumbers(
    flowInstances.map(({ flowReferenceId }) => flows[flowReferenceId]),
    test.name,
  );
  return flowInstances.flatMap(({ id: flowInstanceId, flowReferenceId: flowId }, flowIndex): ListRow[] => {
    const flow = flows[flowId];
    if (!flow) return [];
    const own = numbers.get(positionKey(flowIndex));
    const numberOf = (at: number | typeof GROUP) => String(own?.get(at)?.stepNumber ?? '');
    const items = flow.api_steps?.item ?? [];
    const isGroup = isNumberedAsGroup(flow, test.name);
    const place = { flowIndex, flowId, flowInstanceId, isGroup, isReusable: Boolean(flow.reusable) };
    const steps = items.map(({ id: stepId = '' }, stepIndex): ListRow => {
      const key = `${flowInstanceId} ${stepId}`;
      return { ...place, kind: 'step', key, number: numberOf(stepIndex), stepIndex, stepId };
    });
    if (!isGroup) return steps;
    const isOpen = !closed.has(flowInstanceId);
    const count = items.length;
    const previous = flowInstances[flowIndex - 1];
    const previousFlow = previous && flows[previous.flowReferenceId];
    return [
      {
        ...place,
        kind: 'start',
        key: `${flowInstanceId} start`,
        number: numberOf(GROUP),
        count,
        isOpen,
        previousId: previous?.id,
        previousCount:
          previousFlow && !isNumberedAsGroup(previousFlow, test.name)
            ? previousFlow.api_steps?.item?.length
            : undefined,
      },
      ...(isOpen
        ? [...steps, { ...place, kind: 'end', key: `${flowInstanceId} end`, count } satisfies ListRow]
        : []),
    ];
  });
}
