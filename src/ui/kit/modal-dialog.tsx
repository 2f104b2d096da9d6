/*
 * Wraps the MUI dialog in the kit's layout: a header with title and cross, the content, and a
 * footer if there are actions. The caller owns the open state; closing is only requested through
 * onClose. Without that callback there is no cross, and Escape or a click on the backdrop does
 * nothing. A subtitle appears only together with a title.
 */
import { Dialog } from '@mui/material';
import { useId } from 'react';
import { useText } from '../shell/texts/use-text.ts';
import { classNames } from './attributes.ts';
import { IconButton } from './buttons.tsx';
import styles from './modal-dialog.module.css';
import type { ModalDialogProps } from './types.ts';

export function ModalDialog({
  open,
  title,
  subtitle,
  children,
  actions,
  onClose,
  fixedHeight = false,
  fullWidth = true,
  maxWidth = 'sm',
  ariaLabel,
  className,
  closeButtonClassName,
  disableScrollLock = false,
  transitionDuration,
}: ModalDialogProps) {
  const text = useText('common');
  // Ties the heading to the dialog as its accessible name, with an id that differs between
  // dialogs. It is used only when ariaLabel is absent, because aria-labelledby would win over
  // aria-label if both were set.
  const titleId = useId();
  return (
    <Dialog
      open={open}
      onClose={() => onClose?.()}
      fullWidth={fullWidth}
      maxWidth={maxWidth}
      disableScrollLock={disableScrollLock}
      {...(transitionDuration !== undefined && { transitionDuration })}
      className={className ?? ''}
      slotProps={{
        paper: {
          className: classNames(styles.paper, fixedHeight && styles.fixedHeight),
          'aria-label': ariaLabel,
          'aria-labelledby': title && !ariaLabel ? titleId : undefined,
        },
      }}
    >
      {(title || onClose) && (
        <header className={styles.header}>
          {title && (
            <div className={styles.titles}>
              <h2 id={titleId}>{title}</h2>
              {subtitle && <p>{subtitle}</p>}
            </div>
          )}
          {onClose && (
            <IconButton
              iconName="close"
              ariaLabel={text('dialog.close.label')}
              onClick={onClose}
              className={classNames(styles.close, closeButtonClassName)}
            />
          )}
        </header>
      )}
      <div className={styles.content}>{children}</div>
      {actions && <footer className={styles.actions}>{actions}</footer>}
    </Dialog>
  );
}
