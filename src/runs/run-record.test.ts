/*
 * Checks how RunRecord keeps the service informed: how often it sends, what it adds at the end,
 * and what it does when the service fails. The service is a pair of mocks, and the clock is faked
 * so that a minute of silence passes at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { VornApiWrapper } from '../api/client/index.ts';
import { StepStatus } from '../execution/contract.ts';
import type { RanStep } from '../execution/runs/run-test.ts';
import { setErrorReporter } from '../model/page/index.ts';
import { RunRecord } from './run-record.ts';

const recordTestRun = vi.fn(async () => ({}));
const updateTestRun = vi.fn(async (_id: string, _changes: any) => ({}));
const api = { testRuns: { recordTestRun, updateTestRun } } as unknown as VornApiWrapper;
const plan = ['a', 'b', 'c', 'd'].map((description, at) => ({
  number: at + 1,
  shownNumber: `1.${at + 1}`,
  description,
}));
/**
 * Step numbers start at 1 and the plan's places at 0. What is given in more replaces the defaults.
 */
const ran = (number: number, more: Partial<RanStep> = {}): RanStep => ({
  ...plan[number - 1]!,
  outcome: 'passed',
  result: { status: StepStatus.Passed, logInfo: '' },
  startedAt: 0,
  durationMs: 5,
  ...more,
});

beforeEach(() => {
  // Has to come before a RunRecord is made, since its constructor already sets a timer.
  vi.useFakeTimers();
  // Forgets the calls but not the answers that a test has set, so a later test must set its own.
  vi.clearAllMocks();
  const ignore = () => {};
  setErrorReporter({ critical: ignore, error: ignore, warning: ignore, info: ignore });
});
afterEach(() => {
  vi.useRealTimers();
  setErrorReporter();
});

test('the service hears of a run while it goes on, and at its end of what never ran', async () => {
  const record = new RunRecord(api, { id: 'r' });
  record.planned(plan);
  expect(recordTestRun).toHaveBeenCalledWith({ id: 'r', status: 'running' });
  // Ten steps, 300 ms apart, take 3 seconds. The first step sets a timer of 1,001 ms, the fifth,
  // at 1,200 ms, one of 1,005 ms, so two updates go out and not ten.
  for (let step = 0; step < 10; step++) {
    record.add(ran(1));
    await vi.advanceTimersByTimeAsync(300);
  }
  expect(updateTestRun.mock.calls.length).toBeGreaterThanOrEqual(2);
  updateTestRun.mockClear();
  // No step is added in this minute, so the updates come from the timer for long silences.
  await vi.advanceTimersByTimeAsync(61_000);
  expect(updateTestRun.mock.calls.length).toBeGreaterThanOrEqual(2);

  const failedStep = ran(3, { outcome: 'failed', reason: 'It is off.' });
  record.add(failedStep);
  const result = { message: 'It is off.', failedStep, steps: [], durationMs: 1 };
  expect(await record.end({ outcome: 'failed', ...result })).toBeUndefined();
  const [, last] = updateTestRun.mock.lastCall!;
  expect(last).toMatchObject({
    status: 'failed',
    outcome: 'failed',
    failure_summary: { step_number: 3, step_id_in_test: '1.3', error: 'It is off.' },
  });
  // Step 1 was added ten times and stays so; the last four entries show that step 2 was put in
  // before step 3, and step 4 after it.
  const steps = last.step_runs.slice(-4).map((step: RanStep) => `${step.number} ${step.outcome}`);
  expect(steps).toEqual(['1 passed', '2 skipped', '3 failed', '4 skipped']);
  // A timer left over would send another update after the final one.
  expect(vi.getTimerCount()).toBe(0);
});

test('a service that cannot be reached does not disturb the run, and is told of at its end', async () => {
  updateTestRun.mockRejectedValue(new Error('offline'));
  const record = new RunRecord(api, { id: 'r' });
  record.add(ran(1));
  await vi.advanceTimersByTimeAsync(5_000);
  // The failure comes back as a value; end does not reject.
  expect(await record.end({ outcome: 'passed', steps: [], durationMs: 1 })).toBe('offline');
});

test('a run that could not be recorded when it began is recorded as soon as the service answers', async () => {
  recordTestRun.mockRejectedValueOnce(new Error('offline'));
  // Replaces the rejection that the test before has left on this mock.
  updateTestRun.mockResolvedValue({});
  const record = new RunRecord(api, { id: 'r' });
  expect(await record.end({ outcome: 'passed', steps: [], durationMs: 1 })).toBeUndefined();
  // Once from the constructor, which fails, and once more from end, which then also clears the
  // earlier failure.
  expect(recordTestRun).toHaveBeenCalledTimes(2);
});
