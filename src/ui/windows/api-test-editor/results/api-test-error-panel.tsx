/*
 * Draws an error as an alert, led by its plain reason if there is one. A stack takes the place of
 * the message, and the code is shown only when there is no stack.
 */
import type { ApiTestError } from '../../../../api-tests/document/types.ts';
import styles from './results.module.css';

interface ApiTestErrorPanelProps {
  apiTestError: ApiTestError;
  /** What it means, in plain words. */
  reason?: string | undefined;
}

export const ApiTestErrorPanel = ({
  apiTestError: { code, message, stack },
  reason,
}: ApiTestErrorPanelProps) => (
  <div role="alert" className={styles.error}>
    {reason && <p className={styles.reason}>{reason}</p>}
    {!stack && code && (
      <p>
        <code>{code}:</code>
      </p>
    )}
    <pre>{stack ?? message}</pre>
  </div>
);
