import { useState } from 'react';
import { WalkthroughMessage } from '../../../trainer/store/walkthrough-messages.ts';
import { PrimaryButton, SecondaryButton } from '../../kit/buttons.tsx';
import { ModalDialog } from '../../kit/modal-dialog.tsx';
import { RichText } from '../../shell/texts/rich-text.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './walkthrough-dialog.module.css';

const parts = {
  // biome-ignore lint/a11y/useHeadingContent: the text brings its content
  heading: <h2 />,
  paragraph: <p />,
};

const focus = (button: HTMLElement | null) => button?.focus();

/** A click on "End tour" may have been a slip. */
export function EndWalkthrough({ onResume }: { onResume: () => void }) {
  const text = useText('trainer');
  const [isEnding, setEnding] = useState(false);
  return (
    <ModalDialog
      open
      ariaLabel={text('trainer.walkthrough.close')}
      maxWidth="xs"
      onClose={isEnding ? undefined : onResume}
      className={styles.dialog ?? ''}
    >
      <div className={styles.question}>
        <RichText namespace="trainer" textKey="trainer.walkthrough.close.confirm" components={parts} />
        <div className={styles.buttons}>
          <PrimaryButton
            ref={focus}
            size="large"
            label={text('trainer.walkthrough.close.confirm.resume')}
            disabled={isEnding}
            onClick={onResume}
          />
          <SecondaryButton
            size="large"
            label={text('trainer.walkthrough.close.confirm.end')}
            disabled={isEnding}
            onClick={() => {
              setEnding(true);
              window.desktopApi.send(WalkthroughMessage.CANCEL_WALKTHROUGH);
            }}
          />
        </div>
      </div>
    </ModalDialog>
  );
}
