import type { Flow } from '../../../../api/models/index.ts';
import { createNewApiFlow } from '../../../../api-tests/document/new-flows.ts';
import type { ApiFlow } from '../../../../api-tests/document/types.ts';

interface StepNumber {
  stepNumber: number | string;
  /** Of the selector that the line of a script refers to. */
  selectorId?: string | undefined;
}

type NumberedFlow = Flow | ApiFlow;

/** By the step's index; a flow that is numbered as a group has its own number under `GROUP`. */
type StepNumbers = Map<number | typeof GROUP, StepNumber>;
export const GROUP = 'group';

export const positionKey = (flowIndex: number): string => `position ${flowIndex}`;

/** Its steps count as parts of one: a shared flow, and one that somebody has named. */
export const isNumberedAsGroup = (
  { reusable, description }: NumberedFlow,
  testName?: string | null,
): boolean => Boolean(reusable || (description && !givenNames(testName ?? '').includes(description)));

let given: { testName: string; names: (string | null | undefined)[] } | undefined;

/** The names that new flows have from the start, and that of the test itself. */
function givenNames(testName: string) {
  if (given?.testName !== testName) {
    const names = [undefined, testName].map(name => createNewApiFlow(undefined, name).description);
    given = { testName, names: [...names, testName] };
  }
  return given.names;
}

/** For each flow, under its position's key and under its id. */
export function computeStepNumbers(
  flows: readonly (NumberedFlow | null | undefined)[],
  testName?: string | null,
): Map<string, StepNumbers> {
  const numbers = new Map<string, StepNumbers>();
  let next = 1;
  for (const [index, flow] of flows.entries()) {
    if (!flow) continue;
    const steps = stepsOf(flow);
    if (!steps) {
      numbers.set(positionKey(index), new Map());
      continue;
    }
    const own: StepNumbers = new Map();
    const isGroup = flow.flow_type !== 'visual_page_validation' && isNumberedAsGroup(flow, testName);
    if (isGroup) own.set(GROUP, { stepNumber: next });
    for (const [at, selectorId] of steps.entries()) {
      own.set(at, { stepNumber: isGroup ? `${next}.${at + 1}` : next++, ...(selectorId && { selectorId }) });
    }
    if (isGroup) next++;
    numbers.set(positionKey(index), own);
    if (flow.id) numbers.set(flow.id, own);
  }
  return numbers;
}

/** One entry a step: its selector, where it has one. */
function stepsOf(flow: NumberedFlow): (string | undefined)[] | undefined {
  if (flow.flow_type === 'visual_page_validation') return (flow.page_urls ?? []).map(() => undefined);
  if (flow.flow_type === 'api') return flow.api_steps?.item?.map(() => undefined);
  const lines = flow.script?.split('\n') ?? [];
  return (flow.script_description?.split('\n') ?? []).map(
    (_, at) => lines[at]?.match(/"uuid":\s*"([^"]+)"/)?.[1],
  );
}
