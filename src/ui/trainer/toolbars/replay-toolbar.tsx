/*
 * Lays out the trainer's toolbar: recording, going back to the start, playback, a single step,
 * undo and redo. Selectors decide which buttons are usable, and each click dispatches to the
 * store, whose change renders the bar anew. In an edit inside the web application only the
 * playback control, which then takes another form, and undo and redo remain.
 */
import { useEffect, useMemo } from 'react';
import { journeyRunDisabledMessage } from '../../../trainer/store/account-features.ts';
import { redoEdit, undoEdit } from '../../../trainer/store/actions/step-list.ts';
import { playNextStep } from '../../../trainer/store/requests/replay.ts';
import { toggleRecording } from '../../../trainer/store/requests/session.ts';
import { getActiveRecording, getFlowSteps, isReplayActive } from '../../../trainer/store/selectors.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { Icon } from '../../kit/icon.tsx';
import { useAppDispatch, useAppSelector, useIsEditInApp } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { FeatureGatedButton } from './feature-gate.tsx';
import { isAtEndOfTest, PlaybackControls, restart } from './playback-controls.tsx';
import { RecordButton } from './record-button.tsx';
import styles from './replay-toolbar.module.css';

/** `maintainFocus` is called after each change: a button that has become disabled has lost the keyboard. */
export function ReplayToolbar({ maintainFocus }: { maintainFocus: () => void }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const isRunning = useAppSelector(isReplayActive);
  const isRecording = useAppSelector(getActiveRecording);
  // Stepping stops at the end of the test, whereas the play button goes on to offer a new start.
  const isAtEnd = useAppSelector(isAtEndOfTest);
  const flowSteps = useAppSelector(getFlowSteps);
  // Read again only when `flowSteps` changes, so renders in between pass the same value to the
  // gate.
  const stepFeatureIds = useMemo(() => flowSteps.stepFeatureIds, [flowSteps]);
  // Undo and redo depend on the history alone: one past state is enough to undo, one future state
  // to redo.
  const canUndo = useAppSelector(state => state.recordingState.past.length > 0);
  const canRedo = useAppSelector(state => state.recordingState.future.length > 0);
  const isEditInApp = useIsEditInApp();
  // There is no dependency list, so this runs after every render of the bar, the first included;
  // an empty list would miss the buttons disabled later. React takes a returned function for a
  // cleanup, so `maintainFocus` should return nothing.
  useEffect(maintainFocus);

  return (
    <div className={`replay-toolbar ${styles.bar}`}>
      {!isEditInApp && (
        <RecordButton
          recording={isRecording}
          running={isRunning}
          toggleRecord={() => dispatch(toggleRecording())}
        />
      )}
      {!isEditInApp && (
        <IconButton
          iconName="fast-backward"
          tooltip={text('trainer.cursor.top')}
          disabled={isRunning}
          onClick={() => dispatch(restart())}
        />
      )}
      <PlaybackControls />
      {!isEditInApp && (
        <FeatureGatedButton
          showDisabled
          featureFlag={stepFeatureIds}
          disabledTooltipProducer={journeyRunDisabledMessage}
          disabled={isRunning || isAtEnd}
          variant="text"
          color="neutral"
          className={styles.step ?? ''}
          ariaLabel={text('trainer.cursor.forward')}
          tooltipText={text('trainer.cursor.forward')}
          onClick={() => dispatch(playNextStep())}
        >
          <Icon name="step-forward" ariaLabel="" />
        </FeatureGatedButton>
      )}
      <span id="undo-redo-buttons" className={styles.end}>
        <IconButton
          iconName="undo"
          tooltip={text('trainer.undo')}
          disabled={!canUndo}
          onClick={() => dispatch(undoEdit())}
        />
        <IconButton
          iconName="redo"
          tooltip={text('trainer.redo')}
          disabled={!canRedo}
          onClick={() => dispatch(redoEdit())}
        />
      </span>
    </div>
  );
}
