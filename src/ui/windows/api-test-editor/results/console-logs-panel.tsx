/*
 * Lists log lines a page at a time, masked and coloured by level. All lines are already in hand;
 * the button only raises how many are drawn, which keeps a long log from filling the page at once.
 */
import { useState } from 'react';
import { classNames } from '../../../kit/attributes.ts';
import { TextButton } from '../../../kit/buttons.tsx';
import { Loading } from '../../../kit/loading.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import type { LogLine } from './log-line.ts';
import { useMasked } from './masking.tsx';
import styles from './results.module.css';

interface ConsoleLogsPanelProps {
  logLines: readonly LogLine[];
  isLoading?: boolean;
  pageSize?: number;
  showMoreText?: string;
  variant?: 'text' | 'outlined';
  linesContainerClassName?: string | undefined;
}

/**
 * Levels not named here get no class and look like plain text.
 */
const looks: Partial<Record<LogLine['level'], string | undefined>> = { error: styles.bad, warn: styles.odd };

export function ConsoleLogsPanel({
  logLines,
  isLoading = false,
  pageSize = 100,
  showMoreText,
  variant = 'outlined',
  linesContainerClassName,
}: ConsoleLogsPanelProps) {
  const text = useText('test');
  const masked = useMasked();
  // The page size sets the start and each further step. With 250 lines and pages of 100, the list
  // shows 100, then 200, then all 250, as slice stops at the end; the count is then 300 and the
  // button goes. Lines added later leave the count as it is.
  const [count, setCount] = useState(pageSize);
  return (
    <section aria-label="Console logs panel" className={styles.logs}>
      {isLoading ? (
        <Loading />
      ) : (
        <>
          <ol className={classNames(styles.list, linesContainerClassName)}>
            {logLines.slice(0, count).map((line, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: lines are only added at the end
              <li key={index} className={looks[line.level]}>
                {masked(line.text)}
              </li>
            ))}
          </ol>
          {logLines.length > count && (
            <div className={styles.more}>
              <TextButton
                variant={variant}
                label={showMoreText ?? text('output.step.logs.show.more')}
                onClick={() => setCount(count + pageSize)}
              />
            </div>
          )}
        </>
      )}
    </section>
  );
}
