import { type CustomContentProps, SnackbarContent, SnackbarProvider, useSnackbar } from 'notistack';
import { type ReactNode, type Ref, useCallback } from 'react';
import { useText } from '../shell/texts/use-text.ts';
import { classNames } from './attributes.ts';
import { IconButton } from './buttons.tsx';
import { Icon } from './icon.tsx';
import type { IconName } from './icons.ts';
import styles from './notices.module.css';

type NoticeKind = 'info' | 'success' | 'warning' | 'error';

const signs: Record<NoticeKind, IconName> = {
  info: 'info',
  success: 'check_circle',
  warning: 'warning',
  error: 'error',
};

interface NoticeOptions {
  kind?: NoticeKind;
  /** Stays until it is closed. */
  persist?: boolean;
  /** The same text is not shown twice at a time. */
  preventDuplicate?: boolean;
  action?: ReactNode;
}

/**
 * Says something in a corner of the window: `notify(text('saved'), { kind: 'success' })`. What that gives takes it back
 * once it is no longer true.
 */
export function useNotice(): (message: ReactNode, options?: NoticeOptions) => () => void {
  const { enqueueSnackbar, closeSnackbar } = useSnackbar();
  return useCallback(
    (message, { kind = 'info', persist = false, preventDuplicate = true, action } = {}) => {
      const shown = { variant: kind, persist, preventDuplicate, action };
      const key = enqueueSnackbar(message as string, shown);
      return () => closeSnackbar(key);
    },
    [enqueueSnackbar, closeSnackbar],
  );
}

/** Shows the notices of everything inside it, at most three at a time. */
export const NoticeStack = ({ children }: { children: ReactNode }) => (
  <SnackbarProvider
    maxSnack={3}
    autoHideDuration={6000}
    anchorOrigin={{ vertical: 'bottom', horizontal: 'center' }}
    Components={{ info: Notice, success: Notice, warning: Notice, error: Notice }}
  >
    {children}
  </SnackbarProvider>
);

function Notice({ id, message, variant, action, ref }: CustomContentProps & { ref?: Ref<HTMLDivElement> }) {
  const text = useText('common');
  const { closeSnackbar } = useSnackbar();
  const kind = variant as NoticeKind;
  return (
    <SnackbarContent
      ref={ref as never}
      role={kind === 'error' ? 'alert' : 'status'}
      className={classNames(styles.notice, styles[kind])}
    >
      <Icon name={signs[kind]} ariaLabel="" iconClassName={styles.sign ?? ''} />
      <span className={styles.message}>{message}</span>
      {typeof action === 'function' ? action(id) : action}
      <IconButton
        iconName="close"
        size="sm"
        ariaLabel={text('alert.close.label')}
        className={styles.close ?? ''}
        onClick={() => closeSnackbar(id)}
      />
    </SnackbarContent>
  );
}
