/*
 * Puts a query and its result into two side tabs, next to the button that runs it. The result's
 * tab appears with the first execution and then stays, even if the execution goes away again.
 * Effects bring the fitting tab to the front when an execution starts, ends up missing or gets
 * another identifier; between those moments people switch as they like.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Icon } from '../../kit/icon.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { SideTabs } from '../answers/side-tabs.tsx';
import { RunQueryButton } from './run-query-button.tsx';

const QUERY = 0;
const RESULT = 1;

interface QueryTabGroupProps {
  executionId: string | null | undefined;
  isStale: boolean;
  isRunning: boolean;
  isRunDisabled: boolean;
  onRun: () => void;
  onStop: () => void;
  query: ReactNode;
  result: ReactNode;
}

/** The query and, once it has run, what it gave. */
export function QueryTabGroup({
  executionId,
  isStale,
  isRunning,
  isRunDisabled,
  onRun,
  onStop,
  query,
  result,
}: QueryTabGroupProps) {
  const text = useText('database');
  const [tab, setTab] = useState(executionId ? RESULT : QUERY);
  const [hasRun, setHasRun] = useState(Boolean(executionId));
  // An execution that has just been started has no identifier yet.
  const hasExecution = Boolean(executionId) || isRunning;
  // Fires only when the flag flips. With no identifier and nothing running the query comes back to
  // the front, but `hasRun` is not taken back.
  useEffect(() => {
    setTab(hasExecution ? RESULT : QUERY);
    if (hasExecution) setHasRun(true);
  }, [hasExecution]);
  // Needed when one identifier replaces another: `hasExecution` stays true then, so the effect
  // above doesn't fire.
  useEffect(() => {
    if (executionId) setTab(RESULT);
  }, [executionId]);

  const resultLabel = (
    <>
      {text('query.result')}
      {isStale && (
        <Icon
          name="warning"
          size="xs"
          ariaLabel={text('database.stale.result.message')}
          tooltip={text('database.stale.result.message')}
        />
      )}
    </>
  );
  return (
    <SideTabs
      side="left"
      headers={[
        { tabKey: 'Query', label: text('query') },
        ...(hasRun ? [{ tabKey: 'Result', label: resultLabel }] : []),
      ]}
      tab={hasRun ? tab : QUERY}
      onTab={setTab}
      contentRight={
        <RunQueryButton disabled={isRunDisabled} isRunning={isRunning} onRun={onRun} onStop={onStop} />
      }
    >
      {query}
      {hasRun && result}
    </SideTabs>
  );
}
