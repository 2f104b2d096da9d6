/*
 * Shows a picture, a heading and a message when there are no steps, with other words in a mobile
 * session.
 */
import { isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './trainer-zero-state.module.css';
import illustration from './zero-state.svg';

const ILLUSTRATION = 'trainer-zero-state-illustration';

/** In place of the step list of a test without steps. */
export function TrainerZeroState() {
  const text = useText('trainer');
  const isMobile = useAppSelector(isMobileTrainingSession);
  // Heading and message are chosen as a pair, so the two cannot come from different kinds of
  // session. The picture has an empty alt text because these words already say everything.
  const [heading, message] = isMobile
    ? ['trainer.mobile.zero.heading', 'trainer.mobile.zero.message']
    : ['trainer.zero.heading', 'trainer.zero.message.combined'];
  return (
    <div className={styles.place}>
      <div data-pendo-id="zero-state-trainer-content">
        <img id="zero-state-illustration" src={illustration} alt="" data-pendo-id={ILLUSTRATION} />
        <h2 data-pendo-id={ILLUSTRATION}>{text(heading)}</h2>
        <p>{text(message)}</p>
      </div>
    </div>
  );
}
