/*
 * Draws the strip at the edge of a row where steps and flows can be added or dropped. InsertPlace
 * registers the strip as a drop target and combines that with the kind of item being dragged,
 * which comes from the context. StepInsertDivider then shows either a drop line or the add button,
 * with a menu if there is more than one choice.
 */
import { useContext, useRef } from 'react';
import type { DropTarget } from '../../../../api-tests/flow-operations/moving-steps.ts';
import { classNames } from '../../../kit/attributes.ts';
import { IconButton } from '../../../kit/buttons.tsx';
import { DropupAwareDropdown } from '../../../kit/dropdown.tsx';
import type { DropdownItem } from '../../../kit/types.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { API_TEST_FLOWS, useAccountFeature } from '../../frame/account-features.tsx';
import { DragTypeContext, useDropTarget } from './step-drag.ts';
import styles from './step-insert-divider.module.css';

interface StepInsertDividerProps {
  addStep: () => void;
  addNewFlow?: () => void;
  addExistingFlow?: () => void;
  inReusableFlow: boolean;
  isDraggingOver: boolean;
}

/** Between two steps: puts something there. */
function StepInsertDivider({
  addStep,
  addNewFlow,
  addExistingFlow,
  inReusableFlow,
  isDraggingOver,
}: StepInsertDividerProps) {
  const text = useText('apiTestEditor');
  const control = useRef<HTMLDivElement>(null);
  // The hook stands first in the && so that it runs whatever inReusableFlow is.
  const canAddFlows = useAccountFeature(API_TEST_FLOWS) && !inReusableFlow;
  // Stays below the hooks, because React needs the same hooks to run whether or not something is
  // dragged over.
  if (isDraggingOver) return <div className={styles.drop} />;

  // Gives a list of one or none, so an option without a handler disappears when spread into the
  // menu.
  const option = (key: string, label: string, onClick?: () => void): DropdownItem[] =>
    onClick ? [{ key, label: text(label), onClick }] : [];
  const options = [
    ...option('insert-step', 'api.test.editor.step.add', addStep),
    ...(canAddFlows
      ? [
          ...option('insert-new-flow', 'api.test.editor.flow.new', addNewFlow),
          ...option('insert-existing-flow', 'api.test.editor.flow.existing', addExistingFlow),
        ]
      : []),
  ];
  // Where flows cannot be added, only the step option remains, and the button adds a step directly
  // instead of opening a menu with one entry.
  const hasMenu = options.length > 1;
  const button = (
    <IconButton
      iconName="addCircle"
      size="xs"
      className={styles.add ?? ''}
      ariaLabel={text(hasMenu ? 'api.test.editor.insert.here' : 'api.test.editor.step.add')}
      {...(!hasMenu && { onClick: addStep })}
    />
  );
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard has the button in it
    // biome-ignore lint/a11y/noStaticElementInteractions: a larger target for the button in it
    <div
      ref={control}
      className={styles.divider}
      onClick={event => {
        // Passes on a click on the bare strip only. The click made here bubbles back up with the
        // button as its target, so it is not passed on a second time.
        if (event.target === event.currentTarget) control.current?.querySelector('button')?.click();
      }}
    >
      {hasMenu ? (
        <DropupAwareDropdown trainerHeight={window.innerHeight} toggle={button} items={options} />
      ) : (
        button
      )}
    </div>
  );
}

interface InsertPlaceProps extends Omit<StepInsertDividerProps, 'isDraggingOver'> {
  target: DropTarget;
  /** Below its line, not above. */
  isBelow?: boolean;
}

/** The edge of a line of the list: takes what is dragged there, and what the divider adds. */
export function InsertPlace({ target, isBelow = false, ...divider }: InsertPlaceProps) {
  const element = useRef<HTMLDivElement>(null);
  const isOver = useDropTarget(element, target);
  // useDropTarget tells only that something of the list is over this place, not what, so the kind
  // is needed to hold back the drop line for a flow over a place in a reusable flow.
  const dragType = useContext(DragTypeContext);
  // No flow stands inside a shared one.
  const isRefused = divider.inReusableFlow && dragType === 'flow';
  return (
    <div
      ref={element}
      className={classNames(styles.place, isBelow && styles.below, dragType && styles.dragging)}
    >
      <StepInsertDivider {...divider} isDraggingOver={isOver && dragType !== undefined && !isRefused} />
    </div>
  );
}
