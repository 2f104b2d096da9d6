import { classNames } from '../../../kit/attributes.ts';
import styles from './tabs.module.css';

interface CountedLabelProps {
  label: string;
  /** Of what is behind the tab; none is not worth a word. */
  count?: number | undefined;
  isBad?: boolean;
}

export const CountedLabel = ({ label, count, isBad = false }: CountedLabelProps) => (
  <span className={styles.label}>
    {label} {!!count && <span className={classNames(styles.count, isBad && styles.bad)}>{count}</span>}
  </span>
);
