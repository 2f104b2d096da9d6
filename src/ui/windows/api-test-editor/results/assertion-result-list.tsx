import type { AssertionResult } from '../../../../api-tests/document/types.ts';
import { Icon } from '../../../kit/icon.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { useMasked } from './masking.tsx';
import { plainReason } from './plain-reason.ts';
import styles from './results.module.css';

export function AssertionResultList({ assertions }: { assertions: readonly AssertionResult[] }) {
  const text = useText('apiTestEditor');
  const masked = useMasked();
  if (!assertions.length) return <p className={styles.waiting}>{text('assertions.none')}</p>;
  return (
    <ul className={styles.list}>
      {assertions.map(({ assertion, error }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two checks can have the same name
        <li key={index}>
          <Icon
            size="xs"
            name={error ? 'close' : 'done'}
            ariaLabel={text(error ? 'step.status.failed' : 'step.status.completed')}
            iconClassName={(error ? styles.bad : styles.good) ?? ''}
          />
          {' \u00a0 '}
          {masked(error ? `${error.test}: ${plainReason(error, text) ?? error.message}` : assertion)}
        </li>
      ))}
    </ul>
  );
}
