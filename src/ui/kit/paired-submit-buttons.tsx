/*
 * Draws a confirming button and, if there is a handler for it, a cancel button before it. The
 * confirming one is of type submit, so it can work through the surrounding form alone, through
 * handleSubmit, or through both. The flag disabled is handed on as such, while incomplete only
 * adds aria-disabled: the button is announced as unavailable, but the handler stays attached and
 * has to cope with a press on an unfinished form.
 */
import { useText } from '../shell/texts/use-text.ts';
import { classNames } from './attributes.ts';
import { PrimaryButton, SecondaryButton } from './buttons.tsx';
import styles from './paired-submit-buttons.module.css';
import type { PairedSubmitButtonsProps } from './types.ts';

/** The end of each form of the trainer. */
export function PairedSubmitButtons({
  handleSubmit,
  handleCancel,
  disabled = false,
  incomplete = false,
  cancelText,
  saveComponent,
  saveTestId = 'paired-save-button',
  cancelTestId = 'paired-cancel-button',
  rowClass,
}: PairedSubmitButtonsProps) {
  const text = useText('common');
  return (
    <div className={classNames(styles.row, rowClass)}>
      {handleCancel && (
        <div className="cancel paired-button">
          <SecondaryButton
            fullWidth
            label={cancelText ?? text('button.cancel')}
            data={{ testid: cancelTestId }}
            onClick={handleCancel}
            // A field that is being edited is not left, and so not saved, before the form is.
            onMouseDown={event => event.preventDefault()}
          />
        </div>
      )}
      <div className="apply paired-button">
        <PrimaryButton
          fullWidth
          type="submit"
          label={saveComponent ?? text('button.ok')}
          disabled={disabled}
          {...(incomplete && { 'aria-disabled': true })}
          data={{ testid: saveTestId, 'pendo-id': 'trainer-save-cancel-pair-ok' }}
          {...(handleSubmit && { onClick: handleSubmit })}
        />
      </div>
    </div>
  );
}
