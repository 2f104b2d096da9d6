/*
 * Draws the button that plays or pauses the test, and next to it a menu with more ways to run it.
 * Whether a replay runs, where the cursor stands and what is unsaved come in as props, and clicks
 * go back out through callbacks, so the control changes nothing by itself. A quick edit replaces
 * all of this with a single button for a local run, or with nothing.
 */
import { classNames } from '../../kit/attributes.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { DropupAwareDropdown } from '../../kit/dropdown.tsx';
import { Icon } from '../../kit/icon.tsx';
import { Tip } from '../../kit/tip.tsx';
import type { DropdownItem } from '../../kit/types.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './play-control.module.css';

interface PlayControlProps {
  /**
   * Holds back the runs outside of the trainer, but not the playback inside it.
   */
  hasUnsavedChanges: boolean;
  /** There is no step left to play. */
  isAtEndOfFlow: boolean;
  isPlayingBack: boolean;
  /** The session edits a test inside the web application. */
  isQuickEdit: boolean;
  isSaveInProgress: boolean;
  onStartPlayback: (fromStart: boolean) => void;
  onPausePlayback: () => void;
  /**
   * Absent when such a run is not on offer: the menu then has no entry for it, and a quick edit
   * shows no control.
   */
  onRunTestLocally?: () => void;
  onRunTestInCloud?: () => void;
}

/** Plays from the cursor, and from the start when the cursor has come to the end. */
export function PlayControl({
  hasUnsavedChanges,
  isAtEndOfFlow,
  isPlayingBack,
  isQuickEdit,
  isSaveInProgress,
  onStartPlayback,
  onPausePlayback,
  onRunTestLocally,
  onRunTestInCloud,
}: PlayControlProps) {
  // Both hooks stay above the early return for a quick edit, as React needs the same hooks in the
  // same order on each render.
  const text = useText('trainer');
  const trainerHeight = useAppSelector(state => state.mainUI.trainerHeight);

  // A run outside of the trainer takes the test as it was saved last.
  const unsaved = hasUnsavedChanges || isSaveInProgress;
  if (isQuickEdit) {
    // Without a test browser beside the trainer, only the saved test can run.
    const label = text(unsaved ? 'trainer.run.save.first' : 'trainer.run.local');
    return onRunTestLocally ? (
      <PlayButton label={label} disabled={unsaved} onClick={onRunTestLocally} />
    ) : null;
  }
  // Gives a list of one entry or of none, so that spreading it into `items` leaves no gap where a
  // callback is absent. An unsaved test keeps the entry in view, but disabled and with a hint to
  // save first.
  const run = (key: string, icon: string, onClick: (() => void) | undefined): DropdownItem[] =>
    onClick
      ? [
          {
            key,
            icon,
            label: text(`trainer.run.${key}`),
            disabled: unsaved,
            ...(unsaved && { hint: text('trainer.run.save.first') }),
            onClick,
          },
        ]
      : [];

  return (
    <span className={styles.control}>
      {isPlayingBack ? (
        <Tip text={text('trainer.play.pause')}>
          <button
            type="button"
            aria-label={text('trainer.play.pause')}
            data-pendo-id="trainer-pause-button"
            className={classNames(styles.play, styles.playing)}
            onClick={onPausePlayback}
          >
            <Icon name="pause" ariaLabel="" iconClassName={styles.filled ?? ''} />
          </button>
        </Tip>
      ) : (
        <PlayButton
          label={text(isAtEndOfFlow ? 'trainer.play.again' : 'trainer.play.start')}
          onClick={() => onStartPlayback(isAtEndOfFlow)}
        />
      )}
      <DropupAwareDropdown
        trainerHeight={trainerHeight}
        disabled={isPlayingBack}
        ariaLabel={text('trainer.run.more')}
        toggle={
          <IconButton
            iconName="arrowDropDown"
            size="xs"
            ariaLabel={text('trainer.run.more')}
            className={styles.more ?? ''}
          />
        }
        items={[
          {
            key: 'start',
            icon: 'fast-backward',
            label: text('trainer.play.from.start'),
            // Starts over wherever the cursor stands, while the main button does so only at the
            // end.
            onClick: () => onStartPlayback(true),
          },
          ...run('local', 'monitor', onRunTestLocally),
          ...run('cloud', 'cloud_upload', onRunTestInCloud),
        ]}
      />
    </span>
  );
}

interface PlayButtonProps {
  label: string;
  disabled?: boolean;
  onClick: () => void;
}

/**
 * What remains beside `label` is spread onto the button, so a new prop would reach the DOM element
 * too. The label is both tooltip and accessible name, as the icon's own is empty.
 */
const PlayButton = ({ label, ...button }: PlayButtonProps) => (
  <Tip text={label}>
    <button
      type="button"
      aria-label={label}
      data-pendo-id="trainer-play-button"
      className={styles.play}
      {...button}
    >
      <Icon name="play" ariaLabel="" iconClassName={styles.filled ?? ''} />
    </button>
  </Tip>
);
