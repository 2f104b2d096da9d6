import { requestsIn } from '../document/saved-form.ts';
import type { PostmanItem, StepExecutionResult } from '../document/types.ts';
import type { FlowRun, RunPlan } from './contract.ts';
import { iterationCount, keepingFailures } from './iterations.ts';
import { changedVariables, type RunState, runFlow, type ScriptHost } from './run-flow.ts';

type OnStep = (flowInstanceId: string, stepId: string, result: StepExecutionResult) => void;

/** A flow of the plan, and the step that it begins with: the first when absent. */
interface Place {
  position: number;
  stepId?: string;
}

/**
 * Runs the flows one after the other. Whom a script asks for next is looked for in all of them: how steps are grouped
 * makes no difference to what is sent.
 */
export async function runTest(
  plan: RunPlan,
  state: RunState,
  host: ScriptHost,
  onStep: OnStep,
): Promise<void> {
  for (let place: Place | undefined = { position: 0 }; place && plan.flows[place.position]; ) {
    const wanted = await runTurns(place, plan, state, host, onStep);
    if (wanted === undefined) place = { position: place.position + 1 };
    else place = wanted === null ? undefined : findStep(plan.flows, wanted, place.position);
  }
}

/** As often as the flow is to run, or until a script leads out of it. */
async function runTurns(
  { position, stepId }: Place,
  plan: RunPlan,
  state: RunState,
  host: ScriptHost,
  onStep: OnStep,
): Promise<string | null | undefined> {
  const flow = plan.flows[position]!;
  const { flowInstanceId, iterations = {}, variables, environment } = flow;
  const count = iterationCount(iterations, { ...variables, ...environment, ...changedVariables(state) });
  const results = keepingFailures((id, result) => onStep(flowInstanceId, id, result));
  for (let number = 1; number <= count; number++) {
    const rest = number === 1 && stepId ? beginningWith(flow, stepId) : flow;
    const turn = { number, of: count };
    const wanted = await runFlow(rest, state, { ...plan, turn }, host, results.next(number, count));
    if (wanted !== undefined) return wanted;
  }
  return undefined;
}

/**
 * By id or name. Of several requests with the name it is the last one, as within a flow; where its flow runs more than
 * once, the next time. Nothing when there is no such step.
 */
function findStep(flows: FlowRun[], wanted: string, from: number): Place | undefined {
  const places = flows.flatMap((flow, position) =>
    requestsIn(flow.collection.item ?? []).map(({ id, name }) => ({ position, id, name })),
  );
  const stepId = (places.find(({ id }) => id === wanted) ?? places.findLast(({ name }) => name === wanted))
    ?.id;
  if (!stepId) return undefined;
  const runs = places.filter(({ id }) => id === stepId);
  const { position } = runs.find(run => run.position >= from) ?? runs[0]!;
  return { position, stepId };
}

function beginningWith(flow: FlowRun, stepId: string): FlowRun {
  let hasBegun = false;
  const rest = (items: PostmanItem[]): PostmanItem[] =>
    items.flatMap(item => {
      if (Array.isArray(item.item)) return [{ ...item, item: rest(item.item) }];
      hasBegun ||= item.id === stepId;
      return hasBegun ? [item] : [];
    });
  return { ...flow, collection: { ...flow.collection, item: rest(flow.collection.item ?? []) } };
}
