import type { VornApiWrapper } from '../api/client/index.ts';
import type { TestRun } from '../api/models/index.ts';
import type { PlannedStep, RanStep, TestRunResult } from '../execution/runs/run-test.ts';
import { type Phrase, RollbarUtil } from '../model/page/index.ts';
import { reasonOf } from '../shell/windows/dialogs.ts';

/** While a run goes on, the service hears of it at most so often, and at least so often. */
const shortestPauseMs = 1_000;
const longestSilenceMs = 30_000;

/** A step as the service keeps it with its run. */
interface StepRunRecord extends PlannedStep {
  outcome: RanStep['outcome'] | 'skipped';
  /** In English, for whoever reads the record; windows draw `because` in their language. */
  reason?: string | undefined;
  because?: Phrase | undefined;
  duration_ms?: number;
}

const outcomes = {
  passed: { status: 'completed', termination_reason: 'execution_complete' },
  failed: { status: 'failed', termination_reason: 'execution_complete' },
  unmet: { status: 'completed', termination_reason: 'execution_complete' },
  stopped: { status: 'terminated', termination_reason: 'stop_requested' },
} as const;

/** Keeps the service's record of a run up to date. A service that cannot be reached does not disturb the run. */
export class RunRecord {
  private readonly steps: StepRunRecord[] = [];
  private plan: readonly PlannedStep[] = [];
  private timer: NodeJS.Timeout | undefined;
  private isNewsDue = false;
  /** The service has the run, and can be told how it goes on. */
  private isKept = false;
  private saving: Promise<unknown>;
  private failure: string | undefined;

  constructor(
    private readonly api: VornApiWrapper,
    private readonly run: Partial<TestRun> & { id: string },
  ) {
    this.saving = this.save();
    this.saveIn(longestSilenceMs);
  }

  planned(steps: readonly PlannedStep[]): void {
    this.plan = steps;
  }

  add({ number, shownNumber, description, sentence, outcome, reason, because, durationMs }: RanStep): void {
    const step = { number, shownNumber, description, sentence, outcome, reason, because };
    this.steps.push({ ...step, duration_ms: durationMs });
    if (this.isNewsDue) return;
    this.isNewsDue = true;
    // All steps go along each time, and a run with loops can have thousands.
    this.saveIn(shortestPauseMs + this.steps.length);
  }

  /** Gives the reason why the service does not have the run, if there is one. */
  async end({ outcome, message, because, failedStep }: TestRunResult): Promise<string | undefined> {
    clearTimeout(this.timer);
    await this.saving;
    const failure = outcome === 'failed' && {
      failure_summary: {
        step_number: failedStep?.number,
        step_id_in_test: failedStep?.shownNumber,
        error: message,
        because,
      },
    };
    await this.save({
      ...outcomes[outcome],
      outcome,
      completed_time: Date.now(),
      step_runs: withSkipped(this.steps, this.plan),
      ...failure,
    });
    return this.failure;
  }

  private saveIn(delayMs: number): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => {
      this.isNewsDue = false;
      this.saving = this.saving.then(() => this.save({ step_runs: this.steps }));
      this.saveIn(longestSilenceMs);
    }, delayMs).unref();
  }

  private async save(changes?: object): Promise<void> {
    const { testRuns } = this.api;
    try {
      if (!this.isKept) await testRuns.recordTestRun({ ...this.run, status: 'running' });
      this.isKept = true;
      if (changes) await testRuns.updateTestRun(this.run.id, changes as TestRun);
      this.failure = undefined;
    } catch (error) {
      this.failure = reasonOf(error);
      RollbarUtil.warning(`A run could not be kept in the service: ${this.failure}`, { id: this.run.id });
    }
  }
}

/** The lines that never ran stand where they would have. */
function withSkipped(ran: readonly StepRunRecord[], plan: readonly PlannedStep[]): StepRunRecord[] {
  const numbers = new Set(ran.map(({ number }) => number));
  const all = [...ran];
  for (const step of plan) {
    if (numbers.has(step.number)) continue;
    const next = all.findIndex(({ number }) => number > step.number);
    all.splice(next < 0 ? all.length : next, 0, { ...step, outcome: 'skipped' });
  }
  return all;
}
