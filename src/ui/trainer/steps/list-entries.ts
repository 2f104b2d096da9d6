import {
  getStepsForFlow,
  type HumanizedStep,
  indexEqual,
  type StepIndex,
  type StepTree,
  StepType,
  type StepVariables,
} from '../../../model/steps/index.ts';
import { humanizeLevel, keyOfFlow } from '../../../trainer/store/sentences-of-steps.ts';

/** One entry of the step list as it is shown. */
export interface StepListEntry {
  /** Of the step; for the cursor the position between steps at which it stands. */
  stepIndex: StepIndex;
  stepDataType: 'cursor' | 'start_flow' | 'end_flow' | 'test_step';
  /** Of the flow's step. */
  isExpanded: boolean;
  /** Absent for the cursor; both ends of a flow have that of the flow's step. */
  humanizedStep?: HumanizedStep;
}

/**
 * The entries of one level: the test's own list, or the steps of a flow. `includeCollapsed` also opens the collapsed
 * flows of this level.
 */
export function buildStepListEntries(
  variables: StepVariables,
  flowSteps: StepTree,
  parentIndex: StepIndex,
  cursor: StepIndex,
  flowId?: string,
  includeCollapsed = false,
): StepListEntry[] {
  const steps = flowId === undefined ? flowSteps.steps : getStepsForFlow(flowSteps, flowId);
  const entries: StepListEntry[] = [];
  const putCursorAt = (index: StepIndex) => {
    if (!indexEqual(cursor, index)) return;
    entries.push({ stepIndex: cursor, stepDataType: 'cursor', isExpanded: false });
  };

  for (const humanizedStep of humanizeLevel(parentIndex, steps, variables)) {
    const { stepIndex, stepType, isExpanded, collapsed } = humanizedStep;
    putCursorAt(stepIndex);
    if (stepType !== StepType.EXECUTE_FLOW) {
      entries.push({ stepIndex, stepDataType: 'test_step', isExpanded: false, humanizedStep });
      continue;
    }
    entries.push({ stepIndex, stepDataType: 'start_flow', isExpanded, humanizedStep });
    if (collapsed && !includeCollapsed) continue;
    const inside = buildStepListEntries(variables, flowSteps, stepIndex, cursor, keyOfFlow(humanizedStep));
    // One by one: a call takes only so many arguments, a flow as many steps as it likes.
    for (const entry of inside) entries.push(entry);
    entries.push({ stepIndex, stepDataType: 'end_flow', isExpanded, humanizedStep });
  }
  putCursorAt([...parentIndex, steps.length]);
  return entries;
}
