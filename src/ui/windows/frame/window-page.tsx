import type { ReactNode } from 'react';
import logo from '../../shell/logo.svg';
import styles from './window-page.module.css';

interface WindowPageProps {
  /** Stays while the rest is scrolled; mostly a `WindowBar`. */
  header: ReactNode;
  children: ReactNode;
}

/** The whole of a secondary window. */
export const WindowPage = ({ header, children }: WindowPageProps) => (
  <main className={styles.page}>
    {header}
    <div className={styles.content}>{children}</div>
  </main>
);

interface WindowBarProps {
  title: ReactNode;
  /** What is going on, beside the title. It is read out when it changes. */
  note?: ReactNode;
  /** The window's controls, at the right end. */
  children?: ReactNode;
}

export const WindowBar = ({ title, note, children }: WindowBarProps) => (
  <header className={styles.bar}>
    <img src={logo} alt="" />
    <h1>{title}</h1>
    <span role="status" className={styles.note}>
      {note}
    </span>
    {children}
  </header>
);
