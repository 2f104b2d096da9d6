/*
 * Tells the user that the PDF is being prepared and offers one way out, which is to cancel. It
 * holds no state and does not itself notice the end of the preparation.
 */
import { cancelPdfPreparation } from '../../../trainer/store/actions/pdf-testing.ts';
import { PrimaryButton } from '../../kit/buttons.tsx';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { MessageScreen } from '../forms/message-screen.tsx';
import styles from './pdf.module.css';

/** How long it takes shows only at its end, so the bar is always full. */
export default function PdfPreparingScreen() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  // The progress bar carries no value, so assistive technology takes it as indeterminate; the
  // status role lets the message be announced politely.
  return (
    <MessageScreen
      isWaiting
      buttons={
        <PrimaryButton
          label={text('common:button.cancel')}
          onClick={() => dispatch(cancelPdfPreparation())}
        />
      }
    >
      <p role="status">{text('pdf.preparing')}</p>
      <div role="progressbar" aria-label={text('pdf.preparing.bar')} className={styles.bar}>
        {text('pdf.preparing.bar')}
      </div>
    </MessageScreen>
  );
}
