/*
 * Shows whether steps are being generated, with one button to start or pause that. Text, icon,
 * label and action all follow from a single flag in the store, so they change together and only
 * once the store has changed, not at the click itself.
 */
import { startStepGeneration } from '../../../trainer/store/requests/ai.ts';
import { pauseStepLearning } from '../../../trainer/store/slices/test-generation.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './step-generation-bar.module.css';

/** Starts and pauses the generation of the steps for what the test's tasks say. */
export function StepGenerationBar() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  // Every status other than 'learning_steps' counts as ready and offers the start.
  const isLearning = useAppSelector(({ testGeneration }) => testGeneration.status === 'learning_steps');
  return (
    <div className={styles.bar} role="status">
      <span>{text(isLearning ? 'trainer.generation.running' : 'trainer.generation.ready')}</span>
      <IconButton
        iconName={isLearning ? 'pause' : 'play'}
        size="sm"
        ariaLabel={text(isLearning ? 'trainer.generation.pause' : 'trainer.generation.start')}
        onClick={() => dispatch(isLearning ? pauseStepLearning() : startStepGeneration())}
      />
    </div>
  );
}
