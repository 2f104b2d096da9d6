/*
 * Draws the closing line of an open flow, with a button that collapses the flow and one or two
 * places to insert. The place on its upper edge is still inside the flow, behind its last step,
 * while the one on its lower edge lies outside, and is drawn only if this is the last line.
 */
import { memo } from 'react';
import { classNames } from '../../../kit/attributes.ts';
import { Icon } from '../../../kit/icon.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import type { ListRow } from './outline.ts';
import { InsertPlace } from './step-insert-divider.tsx';
import styles from './step-list.module.css';
import type { ListActions } from './use-list-actions.ts';

interface FlowEndControlProps {
  row: Extract<ListRow, { kind: 'end' }>;
  actions: ListActions;
  isLast: boolean;
  onToggleCollapse: (flowInstanceId: string) => void;
}

/** The line under the steps of an open flow. */
export const FlowEndControl = memo(function FlowEndControl({
  row: { flowIndex, flowInstanceId, isReusable, count },
  actions,
  isLast,
  onToggleCollapse,
}: FlowEndControlProps) {
  const text = useText('apiTestEditor');
  // Without a stepIndex the position lies between flows. For a flow at index 2 with 3 steps, the
  // upper place adds at flow 2, step 3, and the lower one at flow 3.
  const place = (at: { flowIndex: number; stepIndex?: number }) => ({
    addStep: () => actions.addStep(at),
    addNewFlow: () => actions.addNewFlow(at),
    addExistingFlow: () => actions.addExistingFlow(at),
  });
  return (
    <div className={classNames(styles.row, styles.inFlow, styles.end)}>
      <InsertPlace
        target={{ flowInstanceId, stepIndex: count }}
        inReusableFlow={isReusable}
        {...place({ flowIndex, stepIndex: count })}
      />
      <button type="button" onClick={() => onToggleCollapse(flowInstanceId)}>
        <Icon name="arrowDropUp" size="xs" ariaLabel="" />
        {text('flow.control.end.flow')}
      </button>
      {isLast && (
        <InsertPlace
          isBelow
          target={{ flowInstanceId, afterFlow: true }}
          inReusableFlow={false}
          {...place({ flowIndex: flowIndex + 1 })}
        />
      )}
    </div>
  );
});
