import type { StepFailure } from '../../../../api-tests/document/types.ts';
import { useMasked } from './masking.tsx';
import styles from './results.module.css';

export function StepErrorList({ failures }: { failures: readonly StepFailure[] }) {
  const masked = useMasked();
  return (
    <ul className={styles.list}>
      {failures.map(
        ({ at, error }, index) =>
          error && (
            // biome-ignore lint/suspicious/noArrayIndexKey: the same can go wrong twice
            <li key={index}>
              {masked(`${error.name}: ${error.message}`)}
              {at && <small>{masked(at)}</small>}
            </li>
          ),
      )}
    </ul>
  );
}
