import { useRef } from 'react';
import { flowKeyOf, getLastStepForIndex } from '../../../model/steps/index.ts';
import { positionOfNewStep } from '../../../trainer/store/opening-steps.ts';
import { getFlowSteps, getNextStepIndex, isReplayActive } from '../../../trainer/store/selectors.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import { classNames } from '../../kit/attributes.ts';
import { Tip } from '../../kit/tip.tsx';
import { useAppSelector, useIsRecordingSteps, useNextStepIndex } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './cursor-row.module.css';
import { StepListItemType } from './drop-rules.ts';
import { useStepDrag } from './use-step-drag.ts';

/** Other tests get the next step, too, where it goes into a flow that they share. */
function otherTestsAtCursor(state: RootState): number {
  const around = getNextStepIndex(state).slice(0, -1);
  const flow = around.length ? getLastStepForIndex(getFlowSteps(state), around) : undefined;
  return state.flows.flowJourneys[flowKeyOf(flow) ?? '']?.count ?? 0;
}

/** The step that opens the page, while the cursor stands before it: what is done in the page comes after it all the same. */
export function openingStepAhead(state: RootState): number | undefined {
  const position = positionOfNewStep(state, true);
  return position === getNextStepIndex(state) ? undefined : position[0];
}

/** Where the next step goes in, or which one runs next: a line between two rows, which takes no room of its own. */
export function CursorRow({ isBelow = false }: { isBelow?: boolean }) {
  const text = useText('trainer');
  const isRunning = useAppSelector(isReplayActive);
  const isRecording = useIsRecordingSteps() && !isRunning;
  const stepIndex = useNextStepIndex();
  const otherTests = useAppSelector(otherTestsAtCursor);
  const opening = useAppSelector(openingStepAhead);
  const place = !isRecording
    ? text('trainer.cursor.off')
    : opening
      ? text('trainer.cursor.recording.after', { step: opening })
      : text('trainer.cursor.recording');
  const element = useRef<HTMLDivElement>(null);
  const side = useStepDrag(element, { kind: 'cursor', stepIndex }, StepListItemType.CURSOR);
  return (
    <div
      ref={element}
      data-testid="cursor"
      className={classNames(
        'step-row',
        side && (isBelow ? 'step-row-droppable-below' : 'step-row-droppable'),
        styles.cursor,
        isBelow && styles.below,
        isRecording && !opening && styles.recording,
        isRunning && styles.running,
        side && styles.over,
      )}
    >
      <Tip text={isRunning ? undefined : text(opening ? 'trainer.cursor.opening' : 'trainer.cursor.move')}>
        <span className={styles.label}>
          <span>{otherTests ? text('trainer.cursor.others', { place, count: otherTests }) : place}</span>
        </span>
      </Tip>
    </div>
  );
}
