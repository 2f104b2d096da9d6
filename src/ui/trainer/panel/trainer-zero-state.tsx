import { useText } from '../../shell/texts/use-text.ts';
import styles from './trainer-zero-state.module.css';
import illustration from './zero-state.svg';

const ILLUSTRATION = 'trainer-zero-state-illustration';

/** In place of the step list of a test without steps. */
export function TrainerZeroState() {
  const text = useText('trainer');
  return (
    <div className={styles.place}>
      <div data-pendo-id="zero-state-trainer-content">
        <img id="zero-state-illustration" src={illustration} alt="" data-pendo-id={ILLUSTRATION} />
        <h2 data-pendo-id={ILLUSTRATION}>{text('trainer.zero.heading')}</h2>
        <p>{text('trainer.zero.message.combined')}</p>
      </div>
    </div>
  );
}
