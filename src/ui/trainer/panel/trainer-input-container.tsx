import type { KeyboardEvent, ReactNode } from 'react';
import { showCloseConfirmationWindow } from '../../../trainer/store/actions/secondary-windows.ts';
import { focusInputContainer, INPUT_DIV_ID } from '../../../trainer/store/actions/step-list.ts';
import { closeAndResetTraining } from '../../../trainer/store/requests/saving.ts';
import { getPresentRecordingState, hasWorkToSave, isReplayActive } from '../../../trainer/store/selectors.ts';
import {
  bulkDeleteSteps,
  clearAllSelectedSteps,
  selectAllSteps,
} from '../../../trainer/store/slices/recording-state/actions.ts';
import { resetReplayResponse } from '../../../trainer/store/slices/replay.ts';
import { classNames } from '../../kit/attributes.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { cursorKeys } from './cursor-keys.ts';
import { historyKey } from './history-keys.ts';
import styles from './trainer-steps-panel.module.css';

interface TrainerInputContainerProps {
  children: (handlers: { onClose: () => void; onResetResponse: () => void }) => ReactNode;
}

/** Around the step list and its bars: it has the keyboard whenever nothing inside takes it. */
export function TrainerInputContainer({ children }: TrainerInputContainerProps) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const isRunning = useAppSelector(isReplayActive);
  const hasWork = useAppSelector(hasWorkToSave);
  const hasSelection = useAppSelector(
    state => getPresentRecordingState(state).bulkEditSteps.selectedCount > 0,
  );

  const handleKey = (event: KeyboardEvent<HTMLElement>) => {
    const edit = historyKey(event);
    if (edit && !event.defaultPrevented && !hasOwnKeys(event)) {
      event.preventDefault();
      dispatch(edit);
      return;
    }
    if (isSelectAll(event) && !event.defaultPrevented && !hasOwnKeys(event)) {
      event.preventDefault();
      dispatch(selectAllSteps());
      return;
    }
    if (event.key === 'Escape' && hasSelection && !event.defaultPrevented && !hasOwnKeys(event)) {
      dispatch(clearAllSelectedSteps());
      return;
    }
    if (
      event.key === 'Delete' &&
      hasSelection &&
      !isRunning &&
      !event.defaultPrevented &&
      !hasOwnKeys(event)
    ) {
      dispatch(bulkDeleteSteps());
      return;
    }
    const move = Object.hasOwn(cursorKeys, event.key) && cursorKeys[event.key];
    const hasModifier = event.altKey || event.ctrlKey || event.metaKey || event.shiftKey;
    if (!move || hasModifier || isRunning || event.defaultPrevented || hasOwnKeys(event)) return;
    event.preventDefault();
    // The control that had the focus is not at the cursor any more.
    if (event.target !== event.currentTarget) focusInputContainer();
    dispatch(move());
  };

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset brings a look and a legend of its own
    <div
      id={INPUT_DIV_ID}
      role="group"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: its arrow keys move the cursor of the list
      tabIndex={0}
      aria-label={text('trainer.keyboard')}
      aria-description={text('trainer.keyboard.more')}
      className={classNames('input-container', styles.container)}
      onKeyDown={handleKey}
    >
      {children({
        // Without changes there is nothing to ask about.
        onClose: () => {
          if (hasWork) dispatch(showCloseConfirmationWindow());
          else dispatch(closeAndResetTraining());
        },
        onResetResponse: () => {
          dispatch(resetReplayResponse());
          // The button that was pressed goes with the message.
          focusInputContainer();
        },
      })}
    </div>
  );
}

const isSelectAll = ({ key, altKey, ctrlKey, metaKey, shiftKey }: KeyboardEvent): boolean =>
  key.toLowerCase() === 'a' && (ctrlKey || metaKey) && !altKey && !shiftKey;

/** Fields have a cursor and a history of their own, menus a mark; and what floats above the panel is none of its parts. */
function hasOwnKeys({ target, currentTarget }: KeyboardEvent<HTMLElement>): boolean {
  const element = target as HTMLElement;
  return (
    !currentTarget.contains(element) ||
    element.closest('input:not([type=checkbox]), textarea, [role=menu]') !== null
  );
}
