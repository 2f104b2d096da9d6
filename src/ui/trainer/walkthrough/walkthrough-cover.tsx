import { returnToWalkthrough } from '../../../trainer/store/requests/walkthrough.ts';
import { ActiveWalkthroughContext } from '../../../trainer/store/slices/walkthrough.ts';
import { PrimaryButton, SecondaryButton } from '../../kit/buttons.tsx';
import { Icon } from '../../kit/icon.tsx';
import { Loading } from '../../kit/loading.tsx';
import {
  useActiveWalkthroughContext,
  useAppDispatch,
  useIsWalkthroughReplaying,
  useIsWalkthroughTransitioning,
} from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './walkthrough-cover.module.css';

/** The Tab key rests during a tour. */
const focus = (button: HTMLElement | null) => button?.focus();

/** Keeps the trainer from being used while the tour goes on elsewhere, and says where. */
export function WalkthroughCover() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const context = useActiveWalkthroughContext();
  const isReplaying = useIsWalkthroughReplaying();
  const isTransitioning = useIsWalkthroughTransitioning();
  if (isReplaying) {
    // The steps can be seen passing one after the other.
    return (
      <div className={styles.pane}>
        <p className={styles.note} role="status">
          <Icon name="spinner" size="sm" ariaLabel="" />
          {text('trainer.walkthrough.cover.replaying')}
        </p>
      </div>
    );
  }
  if (isTransitioning) {
    return (
      <div className={styles.cover}>
        <Loading message={text('trainer.walkthrough.cover.starting')} />
      </div>
    );
  }
  if (context === ActiveWalkthroughContext.TRAINER) return null;
  const isInBrowser = context === ActiveWalkthroughContext.BROWSER;
  const place = isInBrowser ? 'browser' : 'away';
  const BackToPage = isInBrowser ? SecondaryButton : PrimaryButton;
  return (
    <div className={styles.cover} role="status">
      <Icon name={isInBrowser ? 'click' : 'flag'} size="lg" ariaLabel="" />
      <h2>{text(`trainer.walkthrough.cover.${place}`)}</h2>
      <p>{text(`trainer.walkthrough.cover.${place}.text`)}</p>
      <BackToPage
        key={place}
        ref={focus}
        label={text(`trainer.walkthrough.cover.${place}.back`)}
        onClick={() => dispatch(returnToWalkthrough())}
      />
    </div>
  );
}
