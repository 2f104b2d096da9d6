import { CloseSecondaryWindowMessageEnum } from '../../../shell/channels/local-pages.ts';
import {
  WalkthroughFailureComponentVariant,
  WalkthroughMessage,
} from '../../../trainer/store/walkthrough-messages.ts';
import { PrimaryButton, SecondaryButton } from '../../kit/buttons.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './walkthrough-dialog.module.css';

/** The window that comes up when a guided tour cannot go on. */
export default function WalkthroughFailureScreen() {
  const text = useText('trainer');
  const variant = new URLSearchParams(window.location.search).get('variant');
  const hasNoAgent = variant === WalkthroughFailureComponentVariant.PENDO_AGENT;
  return (
    <div className={styles.screen}>
      <h2>{text('trainer.walkthrough.error.title')}</h2>
      <p>
        <b>{text(`trainer.walkthrough.error.${hasNoAgent ? 'pendo' : 'generic'}`)}</b>
      </p>
      {hasNoAgent && <p>{text('trainer.walkthrough.error.pendo.info')}</p>}
      <div className={styles.buttons}>
        <PrimaryButton
          size="large"
          label={text('trainer.walkthrough.error.button.retry')}
          onClick={() => window.desktopApi.send(WalkthroughMessage.RESTART_WALKTHROUGH)}
        />
        <SecondaryButton
          size="large"
          label={text('trainer.walkthrough.error.button.cancel')}
          onClick={() =>
            window.desktopApi.send(CloseSecondaryWindowMessageEnum.CLOSE_WALKTHROUGH_FAILED_MESSAGE)
          }
        />
      </div>
    </div>
  );
}
