/*
 * Starts saved tests on this machine and stops them. Each run gets an id that ties together its
 * window, its lines in the store and its record in the service. carryOut prepares the test and
 * hands runTest callbacks that feed both the window and the record. The map underWay links
 * starting and stopping: a stop aborts the controller found there, and the final status is read
 * from that same signal.
 */
import { handleAccessibilityResults } from '../browser/session/accessibility-results.ts';
import { forgetOnceUnseen } from '../browser/session/unseen-output.ts';
import { runTest } from '../execution/runs/run-test.ts';
import { RollbarUtil, uuidV4 } from '../model/page/index.ts';
import { getCurrentApiClient } from '../shell/http/service-client.ts';
import type { LocalRuns } from '../shell/surroundings.ts';
import { translate } from '../shell/texts/translate.ts';
import { reasonOf } from '../shell/windows/dialogs.ts';
import { openOutputWindow } from '../shell/windows/output-window.ts';
import { LocalRunStatus, setLocalRunStatus } from '../trainer/store/slices/output.ts';
import { dispatch } from '../trainer/store/store.ts';
import { type LocalRunMessage, prepareRun } from './prepare-run.ts';
import { RunOutput } from './run-output.ts';
import { RunRecord } from './run-record.ts';

/** The runs under way, the newest last. Each has a browser of its own. */
const underWay = new Map<string, AbortController>();

/** Runs a saved test. It settles when the run is over, and rejects only when there is no window to tell of a failure. */
async function startLocalRun(message: LocalRunMessage): Promise<void> {
  const runId = uuidV4();
  const stop = new AbortController();
  const output = new RunOutput(runId);
  // Left out, showOutput counts as yes; only an explicit false goes without a window.
  const hasWindow = message.showOutput !== false;
  // Entered before anything is awaited, so a stop finds the run even while its test is still being
  // read; runTest then receives a signal that is already aborted.
  underWay.set(runId, stop);
  dispatch(setLocalRunStatus(runId, LocalRunStatus.Running));
  if (hasWindow) openOutputWindow('run', runId);
  try {
    await carryOut(runId, message, output, stop.signal);
  } catch (error) {
    RollbarUtil.error('A local run could not be started', error, { testId: message.testId });
    // Without a window the caller has to hear of the error. The finally block below still runs.
    if (!hasWindow) throw error;
    output.note(translate('common:run.not.started', { reason: reasonOf(error) }), { color: 'red' });
  } finally {
    underWay.delete(runId);
    // Tells only whether somebody stopped the run: one whose test failed, or that could not start,
    // is Complete too.
    const status = stop.signal.aborted ? LocalRunStatus.Stopped : LocalRunStatus.Complete;
    dispatch(setLocalRunStatus(runId, status));
    forgetOnceUnseen(runId);
  }
}

async function carryOut(runId: string, message: LocalRunMessage, output: RunOutput, signal: AbortSignal) {
  const service = getCurrentApiClient();
  // A test that is refused throws here, before the record is made, so the service gets no entry
  // for it.
  const { journey, context, launch } = await prepareRun(runId, message, service);
  const name = journey.name ?? message.testName ?? '';
  output.note(translate('common:run.opening', { name }));
  const record = new RunRecord(service.api, {
    id: runId,
    workspace_id: journey.organization_id,
    journey_id: journey.id,
    test_id: journey.invariant_id,
    test_name: name,
    test_type: 'browser',
    started_time: Date.now(),
    browser: 'chrome',
    ad_hoc_run_info: { is_ad_hoc_run: true },
    ...(message.branchName && { source_control: { branch: message.branchName } }),
  } as never);
  const result = await runTest(journey, context, {
    launch,
    service,
    signal,
    // The record needs the plan at the end, to list the steps that never ran.
    onPlan: steps => record.planned(steps),
    onStepStart: step => output.begins(step),
    onAttempt: (step, sentence) => output.looks(step, sentence),
    onIdleFlow: (flow, reason) => output.passesOver(flow, reason),
    onStep(step) {
      output.isOver(step);
      record.add(step);
      const found = step.result.data?.axeCoreResults;
      if (found) handleAccessibilityResults({ checkEngineResults: found }, false, runId);
    },
  });
  // The window tells the outcome before the service is waited for. Trouble with the record adds a
  // yellow line and leaves the outcome as it is.
  output.ends(result);
  const problem = await record.end(result);
  if (problem) output.note(translate('common:run.not.kept', { reason: problem }), { color: 'yellow' });
}

/** The run whose window asks; without a window of its own, the one that was started last. */
function stopLocalRun(windowAddress = ''): void {
  // A Map keeps the order of insertion, so the last key is the newest run. With runs A and B
  // started in that order, an address that contains A's id picks A, and a call without an address
  // picks B.
  const runId =
    [...underWay.keys()].findLast(id => windowAddress.includes(id)) ?? [...underWay.keys()].at(-1);
  // With nothing under way no controller is found, and the call does nothing.
  underWay.get(runId ?? '')?.abort(new Error('The run was stopped.'));
}

export const localRuns: LocalRuns = { startLocalRun, stopLocalRun };
