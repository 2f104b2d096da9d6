/*
 * Shows the body and the headers of the request that a step has sent, in two tabs. The body's view
 * is chosen by `SentBodyView`; the headers go straight to the table, which sorts and masks them.
 */
import type { PostmanRequest, StepExecutionResult } from '../../../../api-tests/document/types.ts';
import { TabGroup } from '../../../kit/tab-group.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import tabStyles from '../tabs/tabs.module.css';
import { KeyValueRowsTable } from './key-value-rows-table.tsx';
import { SentBodyView } from './sent-body-view.tsx';

interface SentRequestTabsProps {
  apiStepExecutionResult: StepExecutionResult | undefined;
}

/** The request as it was sent, its variables replaced. */
export function SentRequestTabs({ apiStepExecutionResult }: SentRequestTabsProps) {
  const text = useText('apiTestEditor');
  // Without a result an empty request stands in, so both tabs remain and each says that there is
  // nothing to show.
  const request: PostmanRequest = apiStepExecutionResult?.request ?? {};
  const tab = (key: string) => ({ label: text(`sent.request.tab.content.${key}`), tabKey: key });
  return (
    <TabGroup
      tabVariant="pill"
      ariaLabel={text('api.step.result.request')}
      className={tabStyles.pills ?? ''}
      trackingDetails={{ tabGroup: 'apiStepResult-requestTab' }}
      headers={[tab('body'), tab('headers')]}
    >
      <SentBodyView request={request} />
      <KeyValueRowsTable rows={request.header ?? []} />
    </TabGroup>
  );
}
