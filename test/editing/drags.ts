import { isStepWithReusableFlow as isFlow } from '../../src/model/steps/index.ts';
import { getVariables } from '../../src/trainer/store/selectors.ts';
import { walkSteps } from '../../src/trainer/store/slices/recording-state/selection.ts';
import { planDrop, StepListItemType } from '../../src/ui/trainer/steps/drop-rules.ts';
import { buildStepListEntries } from '../../src/ui/trainer/steps/list-entries.ts';
import type { Edit } from './edits.ts';
import { anyOf, dispatch, idOf, state, tree, upTo } from './session.ts';

/** Steps, the headings of flows, which take their flow along, and the edges of open ones. */
const handles = {
  test_step: [StepListItemType.STEP],
  start_flow: [StepListItemType.START_FLOW, StepListItemType.START_EDGE],
  end_flow: [StepListItemType.END_FLOW],
};

/** Takes any row of the list and lets go over any other one. */
export function dragAnything(): Edit | undefined {
  const entries = buildStepListEntries(getVariables(state()) as never, tree(), [], [-1], undefined, true);
  const rows = entries.flatMap(({ stepDataType: kind, stepIndex }) =>
    kind === 'cursor' ? [] : { kind, stepIndex },
  );
  const [taken, place] = [anyOf(rows), anyOf(rows)];
  if (!taken || !place) return undefined;
  const { stepIndex } = taken;
  const types = handles[taken.kind];
  const item = { type: types[upTo(types.length)]!, stepIndex, originalIndex: stepIndex };
  const action = planDrop(tree(), item, place)?.action;
  const { step } = tree().toStepContext(stepIndex);
  const isWhole = item.type === StepListItemType.STEP || item.type === StepListItemType.START_FLOW;
  // With a selected step the others go, too.
  const along = step?.isSelected
    ? walkSteps(tree()).flatMap(other => (other.step.isSelected ? other.step : []))
    : [];
  if (!action || !step || (isFlow(step) && !step.flow)) return undefined;
  return { run: () => dispatch(action), moved: isWhole ? [step, ...along].map(idOf) : [] };
}
