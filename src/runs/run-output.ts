import type { PlannedStep, RanStep, TestRunResult } from '../execution/run-test.ts';
import { translate } from '../shell/texts/translate.ts';
import { addLogLineToLocalRunOutput, type LogLine } from '../trainer/store/slices/output.ts';
import { dispatch } from '../trainer/store/store.ts';

const colors: Partial<Record<RanStep['outcome'], string>> = {
  passed: 'green',
  healed: 'yellow',
  failed: 'red',
};

/** Tells in the run's window what happens. Below a step's sentence stands what there is to say about it. */
export class RunOutput {
  /** The number of the step that has begun last. */
  private latest = '1';

  constructor(private readonly runId: string) {}

  note(text: string, more: Partial<LogLine> = {}): void {
    const line = { logLine: text, timestamp: Date.now(), ...more };
    dispatch(addLogLineToLocalRunOutput(line, this.runId));
  }

  /** The window shows it as long as nothing follows. */
  begins(step: PlannedStep): void {
    this.latest = step.shownNumber;
    this.note(step.description, { stepNumberPrefix: prefixOf(step), color: 'cyan', isUnderWay: true });
  }

  isOver(step: RanStep): void {
    const remark = remarkOn(step);
    const color = colors[step.outcome];
    this.note(remark ? `${step.description}\n${remark}` : step.description, {
      stepNumberPrefix: prefixOf(step),
      ...(color && { color }),
    });
  }

  ends({ outcome, message = '', failedStep }: TestRunResult): void {
    if (outcome === 'stopped') {
      this.note(translate('common:run.stopped', { number: this.latest }), { isStop: true });
    } else if (outcome === 'passed') this.note(translate('common:run.passed'), { color: 'green' });
    else {
      const text = failedStep
        ? translate('common:run.failed.in', { number: failedStep.shownNumber })
        : translate('common:run.failed', { reason: message });
      this.note(text, { color: 'red' });
    }
  }
}

const prefixOf = ({ shownNumber }: PlannedStep) => `${shownNumber} `;

function remarkOn({ outcome, reason, goesOn }: RanStep): string | undefined {
  switch (outcome) {
    case 'healed':
      return translate('common:run.healed', { element: reason });
    case 'unmet':
      return translate('common:run.unmet');
    case 'failed': {
      const failure = translate('common:run.failed', { reason });
      return goesOn ? `${failure} ${translate('common:run.goes.on')}` : failure;
    }
    default:
      return undefined;
  }
}
