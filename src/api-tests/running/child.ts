import { messageOf } from '../../model/page/index.ts';
import { inBundles } from '../editor-window/in-bundles.ts';
import { openSandbox, ScriptPort } from './closed-sandbox.ts';
import type { RunMessage, RunOrder, RunPlan, RunStep } from './contract.ts';
import { takeTurnsAtOnce } from './quick-turns.ts';
import { rehearse } from './rehearsal.ts';
import { changedVariables, ScriptHost, startState } from './run-flow.ts';
import { runTest } from './run-test.ts';
import { reachServersOnly } from './servers-only.ts';
import { refuseBrokenAnswers } from './whole-answers.ts';

/**
 * Sends the requests of one API test, in a process of its own. Its scripts are anybody's and run elsewhere, in the
 * browser's sandbox: nothing but their messages comes in here.
 */

takeTurnsAtOnce();
refuseBrokenAnswers();
reachServersOnly();

// Without the application there is nobody to tell.
process.once('disconnect', () => process.exit());

const tell = (message: RunMessage): Promise<void> =>
  new Promise(resolve => {
    process.send!(message, () => resolve());
  });

/** From so many letters on a text travels as bytes. */
const longText = 100_000;
const port = new ScriptPort(text => {
  void tell({ type: 'script', text: text.length > longText ? Buffer.from(text) : text });
});
const host = new ScriptHost(openSandbox(port));

/** A message costs about as much as a quick request. */
const bundleMs = 30;
const steps = inBundles<RunStep>(bundleMs, steps => void tell({ type: 'steps', steps }));

let isAsked = false;
// What goes wrong in it goes wrong in the run, too, which tells.
const rehearsal = rehearse(host, () => isAsked).catch(() => {});

process.on('message', (order: RunOrder) => {
  if (order.type === 'script') port.hear(order.text);
  else void run(order.plan);
});

async function run(plan: RunPlan): Promise<void> {
  isAsked = true;
  await rehearsal;
  const state = startState(plan);
  const end = { variables: {}, cookies: undefined } as Extract<RunMessage, { type: 'end' }>;
  try {
    await runTest(plan, state, host, (flowInstanceId, stepId, result) =>
      steps.add({ flowInstanceId, stepId, result }),
    );
  } catch (error) {
    end.error = { message: messageOf(error) };
  }
  steps.flush();
  await tell({ ...end, type: 'end', variables: changedVariables(state), cookies: state.cookies.toJSON() });
  process.disconnect();
}
