/*
 * Shows a response in tabs for body, headers and, where there is metric data, performance. Without
 * a response it shows the error panel instead, or nothing if no error is known either. An error of
 * the whole test goes before one of the step's request.
 */
import { getResponseContentType } from '../../../../api-tests/document/responses.ts';
import type { ApiResponse, ApiTestError, StepExecutionResult } from '../../../../api-tests/document/types.ts';
import { classNames } from '../../../kit/attributes.ts';
import type { PickValue } from '../../../kit/code-view/code-view.tsx';
import { TabGroup } from '../../../kit/tab-group.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import tabStyles from '../tabs/tabs.module.css';
import { ApiTestErrorPanel } from './api-test-error-panel.tsx';
import { KeyValueRowsTable } from './key-value-rows-table.tsx';
import { plainReason } from './plain-reason.ts';
import { ResponseBodyViewer } from './response-body-viewer.tsx';
import styles from './results.module.css';
import { StepMetricChart } from './step-metric-chart.tsx';
import type { StepMetrics } from './step-metric-series.ts';

interface ResponseTabsProps extends StepMetrics {
  response: ApiResponse | undefined;
  apiStepError: StepExecutionResult['requestError'];
  apiTestError: ApiTestError | undefined;
  onPick?: PickValue;
}

/** The answer, or why there is none. */
export function ResponseTabs({
  response,
  apiStepError,
  apiTestError,
  apiStepMetricData,
  apiStepMetricDataIsLoading = false,
  apiStepMetricDataTestRunId,
  apiStepMetricDataWorkspaceId,
  onPick,
}: ResponseTabsProps) {
  const text = useText('apiTestEditor');
  if (!response) {
    // The raw error, not the one built below, goes to `plainReason`: its patterns are mostly tied
    // to the start of a message and would not fit a message wrapped in JSON.
    const reason = apiTestError ?? apiStepError ?? {};
    // A step error is reshaped for the panel: its message becomes the complete error as indented
    // JSON, and its code is added only if there is one. An error of the test is passed on
    // unchanged.
    const error =
      apiTestError ??
      (apiStepError && {
        ...(apiStepError.code && { code: apiStepError.code }),
        message: JSON.stringify(apiStepError, null, 2),
      });
    return error ? <ApiTestErrorPanel apiTestError={error} reason={plainReason(reason, text)} /> : null;
  }
  // One key serves both as the tab's identity and as the end of its text key: `body` reads
  // `api.step.result.body`. The headers follow the order of the children below, and the
  // performance tab and its chart depend on the same condition, so both lists stay in step.
  const tab = (key: string) => ({ label: text(`api.step.result.${key}`), tabKey: key });
  return (
    <TabGroup
      tabVariant="pill"
      ariaLabel={text('api.step.result.response')}
      className={classNames(tabStyles.pills, styles.answer)}
      trackingDetails={{ tabGroup: 'apiStepResult-responseTab' }}
      headers={[tab('body'), tab('headers'), ...(apiStepMetricData ? [tab('performance')] : [])]}
    >
      <ResponseBodyViewer
        ariaLabel={text('response.body')}
        contentData={response.stream.data}
        contentLength={response.responseSize}
        contentType={getResponseContentType(response)}
        onPick={onPick}
      />
      <KeyValueRowsTable rows={response.header} />
      {apiStepMetricData && (
        <StepMetricChart
          apiStepMetricData={apiStepMetricData}
          isLoading={apiStepMetricDataIsLoading}
          metricType="response_time"
          testRunId={apiStepMetricDataTestRunId}
          workspaceId={apiStepMetricDataWorkspaceId}
        />
      )}
    </TabGroup>
  );
}
