/*
 * Turns the events of a run into lines of its log in the store, which the run's window shows.
 * Everything goes through note, which adds the time and the run's id. For each step begins comes
 * first, then looks as often as the search changes, then isOver; ends closes the run. Between
 * calls only the latest step number and the sentence last shown are kept.
 */
import type { PlannedStep, RanStep, TestRunResult } from '../execution/runs/run-test.ts';
import type { Phrase } from '../model/page/index.ts';
import type { Flow } from '../model/steps/index.ts';
import { translate } from '../shell/texts/translate.ts';
import { addLogLineToLocalRunOutput, type LogLine } from '../trainer/store/slices/output.ts';
import { dispatch } from '../trainer/store/store.ts';

/**
 * An outcome that is not listed here leaves its line without a color.
 */
const colors: Partial<Record<RanStep['outcome'], string>> = {
  passed: 'green',
  healed: 'yellow',
  failed: 'red',
};

/** Tells in the run's window what happens. */
export class RunOutput {
  /** The number of the step that has begun last. */
  private latest = '1';
  /**
   * Undefined at the start of a step and again once a search is over.
   */
  private lookedFor: Phrase | undefined;

  constructor(private readonly runId: string) {}

  note(text: string, more: Partial<LogLine> = {}): void {
    const line = { logLine: text, timestamp: Date.now(), ...more };
    dispatch(addLogLineToLocalRunOutput(line, this.runId));
  }

  /** The window shows it as long as nothing follows. */
  begins(step: PlannedStep): void {
    this.latest = step.shownNumber;
    // Otherwise a step that looks for the same thing as the one before would not show it.
    this.lookedFor = undefined;
    this.underWay(step);
  }

  /** Nothing: the search is over. */
  looks(step: PlannedStep, sentence?: Phrase): void {
    // Repeated attempts with the same sentence add no lines. For the sentences A, A and then
    // nothing, the first call draws a remark, the second is dropped, and the third shows the step
    // without a remark.
    if (sentence === this.lookedFor) return;
    this.lookedFor = sentence;
    this.underWay(step, sentence ? { remark: { about: 'attempt', reason: sentence } } : {});
  }

  isOver(step: RanStep): void {
    const { outcome, because, goesOn } = step;
    const color = colors[outcome];
    // A step that simply passed gets no remark; one that healed or failed does, and so does a
    // passed one that has something to explain.
    this.note(step.description, {
      said: step.sentence,
      stepNumberPrefix: prefixOf(step),
      ...(color && { color }),
      ...((outcome !== 'passed' || because) && { remark: { about: outcome, reason: because, goesOn } }),
    });
  }

  /** A flow of which nothing ran has no line of a step. */
  passesOver({ description }: Flow, reason: Phrase): void {
    this.note(description ?? '', { remark: { about: 'told', reason } });
  }

  ends({ outcome, because, failedStep, steps }: TestRunResult): void {
    // A run can pass although steps failed. With outcomes passed, failed, passed in a run that
    // passed, this is 1, and the closing line mentions it; hence that case is asked for before the
    // plain pass.
    const warnings = steps.filter(step => step.outcome === 'failed').length;
    if (outcome === 'stopped') {
      // Names the step that began last, or 1 when none had begun.
      this.note(translate('common:run.stopped', { number: this.latest }), { isStop: true });
    } else if (outcome === 'passed' && warnings) {
      this.note(translate('common:run.passed.warnings', { count: warnings }), { color: 'green' });
    } else if (outcome === 'unmet') this.note(translate('common:run.nothing'));
    else if (outcome === 'passed') this.note(translate('common:run.passed'), { color: 'green' });
    else if (failedStep) {
      // If no step is to blame, the last branch gives the reason of the run itself.
      this.note(translate('common:run.failed.in', { number: failedStep.shownNumber }), { color: 'red' });
    } else this.note('', { color: 'red', remark: { about: 'failed', reason: because } });
  }

  private underWay(step: PlannedStep, more: Partial<LogLine> = {}): void {
    const line = { said: step.sentence, stepNumberPrefix: prefixOf(step), color: 'cyan', isUnderWay: true };
    this.note(step.description, { ...line, ...more });
  }
}

/**
 * The space separates the number from the description: “1.2” becomes “1.2 ”.
 */
const prefixOf = ({ shownNumber }: PlannedStep) => `${shownNumber} `;
