import { quoted, say } from '../../model/page/index.ts';
import { describeIdleFlow, type Flow, type FlowConfiguration } from '../../model/steps/index.ts';
import { OnFailure } from '../../model/steps/script/index.ts';
import { isUnmet } from '../runs/branches.ts';
import { runFlow } from '../runs/flows.ts';
import { workspaceApi } from '../service-calls.ts';
import { StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import type { Verbs } from './verbs.ts';

/** What a flow may be called by in the step's record. */
const idNames = ['flowInvariantId', 'flow_invariant_id', 'invariant_id', 'flowId', 'flow_id', 'id'];

export const flowVerbs: Verbs<'evaluate_flow'> = {
  evaluate_flow: async ({ descriptor, config }, run) => {
    const id = idNames.map(name => descriptor[name]).find(value => typeof value === 'string');
    const flow = await findFlow(run, id as string | undefined);
    let count = 0;
    let isIdle = true;
    let failure: StepFailure | undefined;
    await runFlow(flow, config as FlowConfiguration | undefined, {
      variables: run.session.variables,
      perform: step => run.perform(step),
      report: (step, result) => {
        count++;
        if (isUnmet(step, result)) return true;
        isIdle = false;
        if (result.status !== 'Failed') return true;
        const { status, logInfo, said = say`${logInfo}`, ...details } = result;
        const { onFailure } = details;
        // What ends the test weighs more than what it goes on after, and that more than a warning.
        if (!failure || !onFailure || failure.result.onFailure === OnFailure.ContinueWithWarning)
          failure = new StepFailure(say`${step.getDescriptionForLogging()}: ${said}`, details);
        return onFailure !== undefined;
      },
    });
    if (failure) throw failure;
    const ran = flow.description ? say`Ran the flow ${quoted(flow.description)}` : say`Ran the flow`;
    const said = count === 1 ? say`${ran} with 1 step.` : say`${ran} with ${count} steps.`;
    return { said, ...(isIdle && { remark: describeIdleFlow(1) }) };
  },
};

async function findFlow(run: StepRun, id: string | undefined): Promise<Flow> {
  if (!id) throw new StepFailure(say`The step names no flow to run.`);
  const { flows } = run.session.context;
  const known = flows.find(flow => flow.id === id || flow.invariant_id === id);
  if (known) return known as Flow;
  const { api } = workspaceApi(run.session, say`Reusable flows`);
  try {
    return (await api.flows.getFlow(id)) as Flow;
  } catch {
    throw new StepFailure(say`The flow of this step could not be loaded; it may have been deleted.`);
  }
}
