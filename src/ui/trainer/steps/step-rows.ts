import {
  CONDITIONAL_TYPE_ELSEIF,
  type ConditionalFields,
  getLastStepForIndex,
  type HumanizedStep,
  indexEqual,
  type StepIndex,
  type StepTree,
  StepType,
  type TrainerStep,
} from '../../../model/steps/index.ts';
import type { StepListEntry } from './list-entries.ts';
import { numberOf } from './step-identity.ts';

/** A line of the step list. The cursor has none: it is drawn between them, so that nothing moves when it does. */
export interface StepRow {
  /** The same wherever the step goes. */
  key: string;
  kind: 'start_flow' | 'end_flow' | 'test_step';
  stepIndex: StepIndex;
  humanizedStep: HumanizedStep;
  step: TrainerStep;
  /** In so many branches of conditions the step stands, in its own list. */
  depth: number;
  /** On which side of the row the cursor stands, where it stands beside it. */
  cursor: 'above' | 'below' | undefined;
}

/** Rows that are as they were before are the same objects, which React then leaves alone. */
export function toStepRows(
  entries: readonly StepListEntry[],
  flowSteps: StepTree,
  before: readonly StepRow[] = [],
): StepRow[] {
  const rows: StepRow[] = [];
  const branches = new Branches();
  let cursor: StepRow['cursor'];
  for (const { stepIndex, stepDataType: kind, humanizedStep } of entries) {
    const step = getLastStepForIndex(flowSteps, stepIndex);
    if (kind === 'cursor') {
      const above = rows.at(-1);
      if (above) above.cursor = 'below';
      cursor = 'above';
    } else if (humanizedStep && step) {
      const key = `${keyOf(flowSteps, stepIndex)}${kind === 'end_flow' ? '-end' : ''}`;
      const depth = kind === 'end_flow' ? branches.depthAt(stepIndex) : branches.enter(stepIndex, step);
      rows.push({ key, kind, stepIndex, humanizedStep, step, depth, cursor });
      cursor = undefined;
    }
  }
  const known = new Map(before.map(row => [row.key, row]));
  return rows.map(row => {
    const same = known.get(row.key);
    return same && isSame(same, row) ? same : row;
  });
}

const keyOf = (flowSteps: StepTree, index: StepIndex): string =>
  index.map((_, level) => numberOf(getLastStepForIndex(flowSteps, index.slice(0, level + 1))!)).join('/');

function isSame(a: StepRow, b: StepRow): boolean {
  const words = ({ humanizedStep: { step, validation } }: StepRow) =>
    [step, ...validation.map(({ humanized }) => humanized)].join('\n');
  return (
    a.step === b.step &&
    a.depth === b.depth &&
    a.cursor === b.cursor &&
    indexEqual(a.stepIndex, b.stepIndex) &&
    (a.humanizedStep === b.humanizedStep || words(a) === words(b))
  );
}

/** Follows the conditions of each list from its start. */
export class Branches {
  private readonly depths = new Map<string, number>();

  depthAt(index: StepIndex): number {
    // The steps of a flow begin as deep as the flow stands.
    return this.depths.get(listOf(index)) ?? (index.length > 1 ? this.depthAt(index.slice(0, -1)) : 0);
  }

  /** Gives how deep the step itself stands: what begins or ends a branch stands outside of it. */
  enter(index: StepIndex, step: TrainerStep & ConditionalFields): number {
    const depth = this.depthAt(index);
    const set = (next: number) => this.depths.set(listOf(index), next);
    if (step.disabled) return depth;
    if (step.stepType === StepType.CONDITIONAL_END) set(Math.max(0, depth - 1));
    else if (step.wrapInConditional && !beginsOtherBranch(step)) set(depth + 1);
    return beginsOtherBranch(step) ? Math.max(0, depth - 1) : Math.min(depth, this.depthAt(index));
  }
}

/** ELSE and ELSE IF, which a run passes over once it has taken a branch. */
export const beginsOtherBranch = (step: TrainerStep & ConditionalFields): boolean =>
  step.stepType === StepType.CONDITIONAL_ELSE ||
  (step.wrapInConditional === true && step.wrapInConditionalType === CONDITIONAL_TYPE_ELSEIF);

const listOf = (index: StepIndex): string => index.slice(0, -1).join('.');
