import type { ReactNode } from 'react';
import { classNames } from '../../kit/attributes.ts';
import logo from '../../shell/logo.svg';
import styles from './message-screen.module.css';

interface MessageScreenProps {
  /** The product's logo without it. */
  picture?: ReactNode;
  /** Something goes on meanwhile. */
  isWaiting?: boolean;
  children: ReactNode;
  /** At the left, away from the others. */
  buttonApart?: ReactNode;
  buttons: ReactNode;
}

/** What has come up, and what the user can do about it, in place of the step list or in a window of its own. */
export const MessageScreen = ({
  picture,
  isWaiting = false,
  children,
  buttonApart,
  buttons,
}: MessageScreenProps) => (
  <div className={styles.screen}>
    <div className={styles.message}>
      {picture ?? (
        <img
          src={logo}
          alt=""
          className={classNames('bouncing-vorn', styles.bouncing, isWaiting && styles.waiting)}
        />
      )}
      {children}
    </div>
    <div className={styles.buttons}>
      {buttonApart && <div className={styles.apart}>{buttonApart}</div>}
      {buttons}
    </div>
  </div>
);
