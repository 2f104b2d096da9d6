/*
 * Shows whether recording is on and lets the user switch it. The state itself belongs to the
 * caller: a click only calls `toggleRecord`, and the look changes when the new `recording` prop
 * arrives. Kept here is just whether the button has been clicked, which decides on the animation.
 */
import { useState } from 'react';
import { classNames } from '../../kit/attributes.ts';
import { Tip } from '../../kit/tip.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './record-button.module.css';

interface RecordButtonProps {
  recording: boolean;
  /** A replay has the test browser for itself. */
  running: boolean;
  toggleRecord: () => void;
}

export function RecordButton({ recording, running, toggleRecord }: RecordButtonProps) {
  const text = useText('trainer');
  // Changes that the user has not asked for come without a show.
  const [isClicked, setClicked] = useState(false);
  return (
    <Tip text={text(recording ? 'trainer.record.stop' : 'trainer.record.start')}>
      <button
        type="button"
        disabled={running}
        aria-pressed={recording}
        data-pendo-id="trainer-record-button"
        className={classNames(
          'record-button',
          recording ? 'recording-badge' : 'not-recording-badge',
          isClicked ? 'animation' : 'no-animation',
          styles.button,
          recording && styles.recording,
          isClicked && styles.animated,
        )}
        onClick={() => {
          // Stays set while the button is mounted, so a recording already on at the first render
          // appears without animation.
          setClicked(true);
          toggleRecord();
        }}
      >
        <i />
        Rec
      </button>
    </Tip>
  );
}
