import { classNames } from '../../../kit/attributes.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import styles from './tabs.module.css';

interface CountedLabelProps {
  label: string;
  /** Of what is behind the tab; none is not worth a word. */
  count?: number | undefined;
  isBad?: boolean;
  /** Something is behind the tab that nobody counts. */
  isFilled?: boolean;
}

export function CountedLabel({ label, count, isBad = false, isFilled = false }: CountedLabelProps) {
  const text = useText('apiTestEditor');
  return (
    <span className={styles.label}>
      {label} {!!count && <span className={classNames(styles.count, isBad && styles.bad)}>{count}</span>}
      {isFilled && <span className={styles.filled} title={text('tab.filled')} />}
    </span>
  );
}
