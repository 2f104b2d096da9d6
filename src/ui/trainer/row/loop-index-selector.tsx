/*
 * Shows at which iteration a repeating flow stands and, where there is something to choose, opens
 * a menu from that badge. The state function gathers the index and the total for one step, and the
 * component makes labels and menu items of them. A choice goes to the parent as a number; nothing
 * is dispatched here.
 */
import { shallowEqual } from 'react-redux';
import type { StepIndex } from '../../../model/steps/index.ts';
import {
  getIterationConfigurationForStep,
  getIterationContextForStep,
  getTotalLoopCount,
  ORDINAL_CURRENT_LOOP_INDEX,
} from '../../../trainer/store/iterations.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import { DropupAwareDropdown } from '../../kit/dropdown.tsx';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { Badge } from './badge.tsx';

/**
 * Typed as unknown so that `includes` accepts whatever the configuration holds, undefined among
 * it. A step with another iteration type, or with none, gets no badge.
 */
const types: unknown[] = ['fixed', 'variable'];

/** A variable can say anything, and nobody looks through more. */
const MOST_LOOPS_OFFERED = 1000;

/** Where a flow that repeats stands. Without a count that can be told, nothing but its configuration is offered. */
function mapLoopIndexState(state: RootState, journeyStepIndex: StepIndex) {
  const { step, iterationContext } = getIterationContextForStep(state, journeyStepIndex);
  return {
    flowInstanceId: step?.instanceId,
    loopBadgeVisible: types.includes(
      getIterationConfigurationForStep(state, journeyStepIndex)?.iteration_type,
    ),
    currentLoopIndex: iterationContext?.[ORDINAL_CURRENT_LOOP_INDEX] ?? 0,
    totalLoops: getTotalLoopCount(state, journeyStepIndex),
  };
}

interface LoopIndexSelectorProps {
  journeyStepIndex: StepIndex;
  /** 0 stands for the configuration, any other number for the iteration. */
  handleValueChange: (value: number) => void;
  /** The configuration can be opened. */
  canConfigure?: boolean;
}

export function LoopIndexSelector({
  journeyStepIndex,
  handleValueChange,
  canConfigure = true,
}: LoopIndexSelectorProps) {
  const text = useText('trainer');
  const trainerHeight = useAppSelector(state => state.mainUI.trainerHeight);
  // The mapping builds a new object on each call. Without shallowEqual every change in the store
  // would count as a new result and render the badge again.
  const { loopBadgeVisible, currentLoopIndex, totalLoops } = useAppSelector(
    state => mapLoopIndexState(state, journeyStepIndex),
    shallowEqual,
  );
  if (!loopBadgeVisible) return null;
  // A total that is not known appears as "X" in the label.
  const label = (loop: number) => text('trainer.loop', { loop, total: totalLoops ?? 'X' });
  // Counts from 1, as 0 is taken by the configuration. A total of 3 gives 1, 2, 3; a total of 5000
  // stops at 1000, though the labels still name 5000; no total gives an empty list.
  const loops = Array.from({ length: Math.min(totalLoops ?? 0, MOST_LOOPS_OFFERED) }, (_, at) => at + 1);
  // With neither configuration nor iterations the menu would be empty, so the badge stands alone.
  if (!canConfigure && !loops.length) return <Badge className="loop-badge">{label(currentLoopIndex)}</Badge>;
  return (
    <DropupAwareDropdown
      alignRight
      id="loop-index-selector"
      className="badge-dropdown"
      trainerHeight={trainerHeight}
      ariaLabel={text('trainer.loop.label')}
      toggle={
        <Badge className="loop-badge" data={{ testid: 'loop-index-selector' }}>
          {label(currentLoopIndex)}
        </Badge>
      }
      items={[
        ...(canConfigure
          ? [{ key: 'configuration', label: text('trainer.loop.edit'), onClick: () => handleValueChange(0) }]
          : []),
        ...loops.map(loop => ({
          key: String(loop),
          label: label(loop),
          onClick: () => handleValueChange(loop),
        })),
      ]}
    />
  );
}
