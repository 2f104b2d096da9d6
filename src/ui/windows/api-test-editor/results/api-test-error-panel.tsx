import type { ApiTestError } from '../../../../api-tests/document/types.ts';
import styles from './results.module.css';

export const ApiTestErrorPanel = ({
  apiTestError: { code, message, stack },
}: {
  apiTestError: ApiTestError;
}) => (
  <div role="alert" className={styles.error}>
    {!stack && code && (
      <p>
        <code>{code}:</code>
      </p>
    )}
    <pre>{stack ?? message}</pre>
  </div>
);
