import { type CSSProperties, memo, useEffect, useRef, useState } from 'react';
import { indexEqual } from '../../../model/steps/index.ts';
import { classNames } from '../../kit/attributes.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { StepValidationIcon } from '../row/step-validation-icon.tsx';
import { TabStops } from '../row/tab-stops.ts';
import { useIsCurrentResult } from '../search/current-result.ts';
import { CursorRow } from './cursor-row.tsx';
import { StepListItemType } from './drop-rules.ts';
import { endFlowToName, isFlowToName } from './new-flow.ts';
import { RunSign } from './run-sign.tsx';
import { SelectStep } from './select-step.tsx';
import { tellIn } from './sentence-language.ts';
import { StepFacts } from './step-facts.tsx';
import { OpenStepMenu, useStepMenu } from './step-menu.tsx';
import styles from './step-row.module.css';
import type { StepRow } from './step-rows.ts';
import { StepSummary, useFlowNames } from './step-summary.tsx';
import { useEdgeDrag, useStepDrag } from './use-step-drag.ts';
import { useStepRun } from './use-step-runs.ts';
import { useLanguage } from './use-step-words.ts';

interface StepRowProps {
  row: StepRow;
  /** No row comes after it that could show the cursor. */
  isLast: boolean;
}

const types = {
  test_step: StepListItemType.STEP,
  start_flow: StepListItemType.START_FLOW,
  end_flow: StepListItemType.END_FLOW,
};

/** A step, or one of the two lines around the steps of a flow. */
export const StepRowView = memo(function StepRowView({ row, isLast }: StepRowProps) {
  const { stepIndex, humanizedStep, step, kind, depth, cursor } = row;
  const text = useText('trainer');
  const element = useRef<HTMLDivElement>(null);
  const [isDescribed, setDescribed] = useState(() => kind === 'start_flow' && isFlowToName(step));
  useEffect(() => {
    if (isDescribed) return endFlowToName;
  }, [isDescribed]);
  const side = useStepDrag(element, row, types[kind], isLast);
  const run = useStepRun(row);
  const isRunning = useAppSelector(({ replay: { runningStepIndex } }) =>
    Boolean(kind === 'test_step' && runningStepIndex && indexEqual(runningStepIndex, stepIndex)),
  );
  const isEnd = kind === 'end_flow';
  const isFound = useIsCurrentResult(stepIndex) && !isEnd;
  const look = classNames(
    'step-row',
    side === 'above' && 'step-row-droppable',
    side === 'below' && 'step-row-droppable-below',
    styles.row,
    side && styles[side],
    styles[kind],
    (stepIndex.length > 1 || isEnd) && styles.inFlow,
    step.isSelected && !isEnd && styles.selected,
    isFound && styles.found,
    !isEnd && (isRunning ? styles.running : run && styles[run.outcome]),
  );

  const menu = useStepMenu(row, () => setDescribed(true));
  const flowNameOf = useFlowNames();
  return (
    <TabStops value={cursor !== undefined}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the button in it opens the same menu */}
      <div
        ref={element}
        className={look}
        style={{ '--depth': depth } as CSSProperties}
        onContextMenu={menu.openAtPointer}
      >
        {cursor === 'above' && <CursorRow />}
        {isEnd ? (
          <span className={styles.end}>{text('trainer.flow.end', { name: flowNameOf(row) })}</span>
        ) : (
          <>
            <SelectStep row={row} />
            <div className={styles.content}>
              <StepSummary row={row} isDescribed={isDescribed} onDescribed={() => setDescribed(false)} />
              {isRunning && <FindAttempt />}
              {isRunning && <p className={styles.waiting}>{text('trainer.run.waiting')}</p>}
              <StepFacts row={row} run={run} />
            </div>
            <div className={styles.signs}>
              <StepValidationIcon validation={humanizedStep.validation} />
              <RunSign run={run} isRunning={isRunning} />
            </div>
            {!isDescribed && <OpenStepMenu {...menu} />}
            {kind === 'start_flow' && !humanizedStep.collapsed && <StartEdge row={row} />}
          </>
        )}
        {cursor === 'below' && isLast && <CursorRow isBelow />}
      </div>
    </TabStops>
  );
});

/** The other edge is the line that ends the flow. */
function StartEdge({ row }: { row: StepRow }) {
  const text = useText('trainer');
  const element = useRef<HTMLDivElement>(null);
  useEdgeDrag(element, row);
  return <div ref={element} className={styles.edge} title={text('trainer.flow.edge')} />;
}

function FindAttempt() {
  const language = useLanguage();
  const attempt = useAppSelector(state => state.replay.findAttempt);
  return attempt ? <p className={styles.attempt}>{tellIn(language, attempt)}</p> : null;
}
