import { dropTargetForElements } from '@atlaskit/pragmatic-drag-and-drop/element/adapter';
import { useEffect, useRef, useState } from 'react';
import type { StepIndex } from '../../../model/steps/index.ts';
import { classNames } from '../../kit/attributes.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { StepListItemType } from '../steps/drop-rules.ts';
import { stepDragItemOf } from '../steps/use-step-drag.ts';
import styles from './bulk-action-toolbar.module.css';

interface BulkDeleteDropTargetProps {
  /** After a drop with the index of the dragged step. */
  onAction: (stepIndex?: StepIndex) => void;
  className?: string;
  disabled?: boolean;
  testId: string;
  tooltipText: string;
}

/** A button that also takes a step which is dropped on it. */
export function BulkDeleteDropTarget({
  onAction,
  className,
  disabled = false,
  testId,
  tooltipText,
}: BulkDeleteDropTargetProps) {
  const place = useRef<HTMLSpanElement>(null);
  const [isOver, setOver] = useState(false);
  const latest = useRef(onAction);
  latest.current = onAction;

  useEffect(
    () =>
      dropTargetForElements({
        element: place.current!,
        canDrop: ({ source }) => stepDragItemOf(source)?.type === StepListItemType.STEP,
        getData: () => ({ dropHandled: true }),
        onDragEnter: () => setOver(true),
        onDragLeave: () => setOver(false),
        onDrop: ({ source }) => {
          setOver(false);
          latest.current(stepDragItemOf(source)?.originalIndex);
        },
      }),
    [],
  );
  return (
    <span ref={place} className={classNames(isOver && `drop-over ${styles.over}`, className)}>
      <IconButton
        iconName="delete"
        tooltip={tooltipText}
        tooltipPlacement="top"
        disabled={disabled}
        data={{ testid: testId }}
        onClick={() => onAction()}
      />
    </span>
  );
}
