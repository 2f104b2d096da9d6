import { PrimaryButton, SecondaryButton } from '../../kit/buttons.tsx';
import { useEscapeKey } from '../../kit/use-escape-key.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './variables.module.css';

interface PanelBarProps {
  title: string;
  note: string;
  /** Nothing has changed, or something is still missing. */
  isIdle: boolean;
  onBack: () => void;
}

/** What is changed in place of the list of variables, and both ways back to it. */
export function PanelBar({ title, note, isIdle, onBack }: PanelBarProps) {
  const text = useText('common');
  useEscapeKey(onBack);
  return (
    <div className={styles.bar}>
      <div className={styles.about}>
        <h2>{title}</h2>
        <p>{note}</p>
      </div>
      <SecondaryButton label={text('button.close')} onClick={onBack} />
      <PrimaryButton type="submit" label={text('button.apply')} disabled={isIdle} />
    </div>
  );
}
