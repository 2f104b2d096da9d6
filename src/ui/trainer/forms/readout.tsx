import { EMPTY_VARIABLE_VALUE_PLACEHOLDER } from '../../../model/page/template/index.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './fields.module.css';

interface ReadoutProps {
  label: string;
  value: string;
  /** Shows the value where it has room. */
  onOpen?: () => void;
}

/** What a page, a snippet or an answer says now: read and never typed, so without the edge of a field. */
export function Readout({ label, value, onOpen }: ReadoutProps) {
  const text = useText('trainer');
  const gap = value === EMPTY_VARIABLE_VALUE_PLACEHOLDER ? 'unknown' : !value && 'empty';
  return (
    <div className={styles.readout}>
      <span className={styles.label}>{label}</span>
      <span className={styles.value}>{gap ? <i>{text(`form.value.${gap}`)}</i> : value}</span>
      {onOpen && (
        <IconButton iconName="open_in_new" size="sm" tooltip={text('form.value.open')} onClick={onOpen} />
      )}
    </div>
  );
}
