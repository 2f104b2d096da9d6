/*
 * Spreads the result of one step over tabs for request, response, assertions, errors and console.
 * Two early returns deal with a step that has no result and one that was stopped. Otherwise all
 * five tabs are listed, those with nothing to show disabled, and the response is selected at
 * first.
 */
import { failuresOf } from '../../../../api-tests/document/responses.ts';
import type { ApiTestError, StepExecutionResult } from '../../../../api-tests/document/types.ts';
import type { PickValue } from '../../../kit/code-view/code-view.tsx';
import { TabGroup } from '../../../kit/tab-group.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { CountedLabel } from '../tabs/counted-label.tsx';
import tabStyles from '../tabs/tabs.module.css';
import { AssertionResultList } from './assertion-result-list.tsx';
import { ConsoleLogsPanel } from './console-logs-panel.tsx';
import { toLogLine } from './log-line.ts';
import { ResponseTabs } from './response-tabs.tsx';
import styles from './results.module.css';
import { SentRequestTabs } from './sent-request-tabs.tsx';
import { StepErrorList } from './step-error-list.tsx';
import type { StepMetrics } from './step-metric-series.ts';

export interface ApiStepResult extends StepMetrics {
  apiStepExecutionResult: StepExecutionResult | undefined;
  apiTestError: ApiTestError | undefined;
  /** Somebody points at a value of the answer. */
  onPick?: PickValue;
}

/**
 * What is left in "answer", the metrics and onPick, concerns the response alone and goes only
 * there.
 */
export function ApiStepResultTabs({
  apiStepExecutionResult: execution,
  apiTestError,
  ...answer
}: ApiStepResult) {
  const text = useText('apiTestEditor');
  // An error without an execution still gets the tabs: request and assertions are then disabled,
  // and the response tab receives the error.
  if (!execution && !apiTestError) {
    return <p className={styles.waiting}>{text('api.step.result.click.send.button')}</p>;
  }
  // Comes before the tabs, so a stopped step shows this note even if it has a response or errors.
  if (execution?.wasStopped) return <p className={styles.waiting}>{text('api.step.result.stopped')}</p>;
  // The same list enables the errors tab, gives its count and fills its panel, so the three cannot
  // disagree.
  const failures = failuresOf(execution);
  const logs = execution?.vornConsoleEvents ?? [];
  // The extras are spread last so they can replace a default, as the errors tab does with its
  // counted label.
  const tab = (key: string, more = {}) => ({ label: text(`api.step.result.${key}`), tabKey: key, ...more });
  const notes = execution?.unsetVariables?.map(name => text('request.unset', { name }));
  // The panels carry no tab key of their own, so their order has to stay that of the headers:
  // request, response, assertions, errors, console.
  return (
    <>
      {notes && <p className={styles.note}>{notes.join(' ')}</p>}
      <TabGroup
        showDivider
        headerVariant="scrollable"
        ariaLabel={text('api.test.response.results')}
        className={tabStyles.tabs ?? ''}
        trackingDetails={{ tabGroup: 'apiStepResult' }}
        headers={[
          tab('request', { disabled: !execution }),
          tab('response', { selected: true }),
          tab('assertions', { disabled: !execution }),
          tab('errors', {
            disabled: !failures.length,
            label: <CountedLabel isBad label={text('api.step.result.errors')} count={failures.length} />,
          }),
          tab('console.logs', { disabled: !logs.length }),
        ]}
      >
        <SentRequestTabs apiStepExecutionResult={execution} />
        <ResponseTabs
          response={execution?.response}
          apiStepError={execution?.requestError}
          apiTestError={apiTestError}
          {...answer}
        />
        <AssertionResultList
          assertions={execution?.assertions ?? []}
          hasAnswer={execution?.response !== undefined}
        />
        <StepErrorList failures={failures} />
        <ConsoleLogsPanel logLines={logs.map(toLogLine)} />
      </TabGroup>
    </>
  );
}
