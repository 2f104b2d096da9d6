/*
 * Draws the heading line of a flow, which opens and closes it, lets it be dragged as a whole and
 * holds its menu. Insert places here lie between flows, so adding uses a flow index alone. A drop
 * needs a different description, a target named after the position before this one, which the row
 * brings along as previousId and previousCount.
 */
import { memo, useRef } from 'react';
import { classNames } from '../../../kit/attributes.ts';
import { Icon } from '../../../kit/icon.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { flowPath, useDocumentValue } from '../document/use-document.ts';
import { FlowMenu } from '../flows/flow-menu.tsx';
import type { ListRow } from './outline.ts';
import { useDraggable } from './step-drag.ts';
import { InsertPlace } from './step-insert-divider.tsx';
import styles from './step-list.module.css';
import type { ListActions } from './use-list-actions.ts';

interface FlowStartControlProps {
  row: Extract<ListRow, { kind: 'start' }>;
  actions: ListActions;
  isLast: boolean;
  onToggleCollapse: (flowInstanceId: string) => void;
}

/** The line with the flow's name, over its steps. */
export const FlowStartControl = memo(function FlowStartControl({
  row,
  actions,
  isLast,
  onToggleCollapse,
}: FlowStartControlProps) {
  const { flowId, flowIndex, flowInstanceId, isOpen, previousId, previousCount } = row;
  const text = useText('apiTestEditor');
  // An empty description counts as no name too, hence || and not ??.
  const name = useDocumentValue<string | undefined>(flowPath(flowId, 'description')) || text('flow.unnamed');
  const element = useRef<HTMLDivElement>(null);
  useDraggable(element, { type: 'flow', flowIndex });

  // Adding at flowIndex puts something before this flow, and at flowIndex + 1 behind it. The
  // latter is needed only for a closed flow, since an open one has an end line after it.
  const place = (at: number) => ({
    inReusableFlow: false,
    addStep: () => actions.addStep({ flowIndex: at }),
    addNewFlow: () => actions.addNewFlow({ flowIndex: at }),
    addExistingFlow: () => actions.addExistingFlow({ flowIndex: at }),
  });
  // With nothing before this flow the drop goes to the start of the test. A previous flow drawn as
  // a group has no count, so the drop goes after it; one without its own lines, with 2 steps,
  // takes the drop at stepIndex 2. The check is against undefined because a count of 0 is a valid
  // index.
  const above = !previousId
    ? ({ testStart: true } as const)
    : previousCount === undefined
      ? ({ flowInstanceId: previousId, afterFlow: true } as const)
      : { flowInstanceId: previousId, stepIndex: previousCount };
  return (
    <div ref={element} className={classNames(styles.row, styles.flow)}>
      <InsertPlace target={above} {...place(flowIndex)} />
      <span className={styles.gutter}>
        <span className={styles.number}>{row.number}</span>
      </span>
      <button
        type="button"
        className={styles.step}
        aria-expanded={isOpen}
        data-row={row.key}
        onClick={() => onToggleCollapse(flowInstanceId)}
        onKeyDown={event => actions.moveByKey(event, row)}
      >
        <span className={styles.name}>
          <Icon name={isOpen ? 'expandMore' : 'keyboard_arrow_right'} size="sm" ariaLabel="" />
          {name}
        </span>
        <span className={styles.state}>
          {text(row.isReusable ? 'flow.shared' : 'flow.own', { count: row.count })}
        </span>
      </button>
      <div className={styles.tools}>
        <FlowMenu flowId={flowId} flowIndex={flowIndex} name={name} />
      </div>
      {isLast && (
        <InsertPlace isBelow target={{ flowInstanceId, afterFlow: true }} {...place(flowIndex + 1)} />
      )}
    </div>
  );
});
