import { failuresOf } from '../../../../api-tests/document/responses.ts';
import type { StepExecutionResult } from '../../../../api-tests/document/types.ts';
import { ownMember } from '../../../../model/page/index.ts';
import type { Text } from '../../../shell/texts/use-text.ts';
import { plainReason } from '../results/plain-reason.ts';

type RunStatus =
  | 'running'
  | 'awaiting_precondition'
  | 'completed'
  /** Variables had no value, and their names were sent. */
  | 'unset'
  /** There was an answer, and nobody has checked it. */
  | 'answered'
  /** The request has other checks by now. */
  | 'changed'
  | 'failed'
  | 'terminated';

export interface StepStatus {
  status: RunStatus;
  /** Of an answer that was not checked. */
  code?: number;
  failureDetail?: { reason: string };
  /** The variables that had no value. */
  names?: string;
}

/** How the step went; nothing for one that has not run. `checks` are those that it has now. */
export function getStepExecutionStatus(
  execution: StepExecutionResult | undefined,
  text: Text,
  checks = execution?.checks,
): StepStatus | undefined {
  if (!execution) return undefined;
  const failed = (reason: string): StepStatus => ({ status: 'failed', failureDetail: { reason } });
  const { assertions, response, wasStopped } = execution;
  if (wasStopped) return { status: 'terminated' };
  if (response && checks !== execution.checks) return { status: 'changed' };
  const broken = assertions.flatMap(({ error }) => error ?? []);
  // Without an answer there was nothing to check.
  if (broken[0] && response) {
    return failed(
      assertions.length === 1
        ? (plainReason({ message: broken[0].message }, text) ?? `${broken[0].name}: ${broken[0].message}`)
        : text('step.status.assertions.failed', { failed: broken.length, total: assertions.length }),
    );
  }
  const [failure] = failuresOf(execution);
  if (failure) {
    const { name: code, message } = failure.error;
    return failed(plainReason({ code, message }, text) ?? message);
  }
  const { unsetVariables } = execution;
  if (response && unsetVariables) return { status: 'unset', names: unsetVariables.join(', ') };
  if (response && !assertions.length) return { status: 'answered', code: response.code };
  return response && { status: 'completed' };
}

interface RunStatusDisplay {
  icon: string;
  style: 'default' | 'success' | 'danger' | 'warning';
  /** In English; `step.status.<status>` has it in the user's language. */
  displayText: string;
  spin: boolean;
}

const display = (
  icon: string,
  style: RunStatusDisplay['style'],
  displayText: string,
  spin = false,
): RunStatusDisplay => ({ icon, style, displayText, spin });

const displays: Readonly<Record<string, RunStatusDisplay>> = {
  running: display('sync', 'default', 'Running', true),
  queued: display('sync', 'default', 'Starting', true),
  awaiting_precondition: display('timelapse', 'default', 'Waiting'),
  completed: display('done', 'success', 'Passed'),
  unset: display('warning', 'warning', 'Variables without a value were sent'),
  answered: display('remove', 'default', 'Answered, nothing checked'),
  changed: display('remove', 'default', 'The checks have changed'),
  failed: display('close', 'danger', 'Failed'),
  terminating: display('sync', 'warning', 'Stopping', true),
  terminated: display('warning', 'warning', 'Stopped'),
  skipped: display('warning', 'warning', 'Skipped'),
  rate_limited: display('warning', 'warning', 'Rate limited'),
  defaultStyle: display('warning', 'default', ''),
};

export const getRunStatusDisplay = (status: string): RunStatusDisplay | undefined =>
  ownMember(displays, status);
