/*
 * Shows a short label with a button whose tip holds an explanation and the limits in two
 * paragraphs. The button has no click handler of its own, and its type keeps it from submitting a
 * form around it.
 */
import { Icon } from '../../kit/icon.tsx';
import { Tip } from '../../kit/tip.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './find.module.css';

/** Why the form shows no elements of the page. */
export function QuickEditMessage() {
  const text = useText('trainer');
  return (
    <p className={styles.quickEdit}>
      <b>{text('find.quick.edit')}</b> |{' '}
      <Tip
        text={
          <>
            <p>{text('find.quick.edit.explanation')}</p>
            <p>{text('find.quick.edit.limits')}</p>
          </>
        }
      >
        <button type="button" className={styles.what}>
          {text('find.quick.edit.what')} <Icon name="info" size="xs" ariaLabel="" />
        </button>
      </Tip>
    </p>
  );
}
