import { messageOf } from '../../model/page/index.ts';
import { inBundles } from '../editor-window/in-bundles.ts';
import type { RunMessage, RunPlan, RunStep } from './contract.ts';
import { iterationCount, keepingFailures } from './iterations.ts';
import { takeTurnsAtOnce } from './quick-turns.ts';
import { rehearse } from './rehearsal.ts';
import { changedVariables, runFlow, ScriptHost, startState } from './run-flow.ts';
import { refuseBrokenAnswers } from './whole-answers.ts';

/** Runs one API test in a process of its own. Its scripts are anybody's, so nothing else is in here. */

takeTurnsAtOnce();
refuseBrokenAnswers();
const host = new ScriptHost();

// Without the application there is nobody to tell.
process.once('disconnect', () => process.exit());

const tell = (message: RunMessage): Promise<void> =>
  new Promise(resolve => {
    process.send!(message, () => resolve());
  });

/** A message costs about as much as a quick request. */
const bundleMs = 30;
const steps = inBundles<RunStep>(bundleMs, steps => void tell({ type: 'steps', steps }));

let isAsked = false;
// What goes wrong in it goes wrong in the run, too, which tells.
const rehearsal = rehearse(host, () => isAsked).catch(() => {});

process.once('message', async (plan: RunPlan) => {
  isAsked = true;
  await rehearsal;
  const state = startState(plan);
  const end = { variables: {}, cookies: undefined } as Extract<RunMessage, { type: 'end' }>;
  try {
    for (const flow of plan.flows) {
      const { flowInstanceId, iterations = {}, variables } = flow;
      const count = iterationCount(iterations, { ...variables, ...changedVariables(state) });
      const results = keepingFailures((stepId, result) => {
        steps.add({ flowInstanceId, stepId, result });
      });
      for (let number = 1; number <= count; number++) {
        await runFlow(flow, state, plan, host, results.next(number, count));
      }
    }
  } catch (error) {
    end.error = { message: messageOf(error) };
  }
  steps.flush();
  await tell({ ...end, type: 'end', variables: changedVariables(state), cookies: state.cookies.toJSON() });
  process.disconnect();
});
