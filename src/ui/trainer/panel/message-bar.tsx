import type { ReactNode } from 'react';
import type { ReplayResponse } from '../../../trainer/store/replay-response.ts';
import { classNames } from '../../kit/attributes.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { Icon } from '../../kit/icon.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './message-bar.module.css';

/** Something that takes a while, and that nobody can close. */
export const WaitingBar = ({ children }: { children: ReactNode }) => (
  <div role="status" className={classNames(styles.message, styles.waiting)}>
    <div>
      <Icon name="spinner" size="sm" ariaLabel="" />
      {children}
    </div>
  </div>
);

interface MessageBarProps {
  level?: ReplayResponse['level'];
  onClose: () => void;
  children: ReactNode;
}

export function MessageBar({ level = 'success', onClose, children }: MessageBarProps) {
  const text = useText('common');
  return (
    <div role={level === 'error' ? 'alert' : 'status'} className={classNames(styles.message, styles[level])}>
      <div>{children}</div>
      <IconButton iconName="close" size="sm" ariaLabel={text('alert.close.label')} onClick={onClose} />
    </div>
  );
}
