/*
 * Shows one step's request as a card that can be folded, with the name in the title, method and
 * address on top, and tabs for the rest. The parts receive a flow id and indexes instead of the
 * item, build document paths from them and read or write there themselves. So an edit in a tab
 * reaches the counts and marks on the tab headers through the document, not through callbacks.
 * Sending is the exception: runStep is handed down from the caller.
 */
import { hasScript, stepDisplayName } from '../../../../api-tests/document/items.ts';
import type {
  KeyValueRow,
  PostmanBody,
  PostmanEvent,
  StepExecutionResult,
} from '../../../../api-tests/document/types.ts';
import { PREREQUEST_LISTEN } from '../../../../api-tests/document/vocabulary.ts';
import { TabGroup } from '../../../kit/tab-group.tsx';
import { TextField } from '../../../kit/text-field.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { ExpandableCard } from '../../frame/expandable-card.tsx';
import {
  itemPath,
  useDerivedValue,
  useDocumentField,
  useDocumentValue,
  useItem,
  useStepKey,
} from '../document/use-document.ts';
import { ScriptEventTab } from '../scripts/script-event-tab.tsx';
import { CountedLabel } from '../tabs/counted-label.tsx';
import tabStyles from '../tabs/tabs.module.css';
import { AuthForm } from './auth-form.tsx';
import styles from './request.module.css';
import { RequestBasics } from './request-basics.tsx';
import { RequestBodyTab } from './request-body-tab.tsx';
import { RequestHeadersTab } from './request-headers-tab.tsx';
import { RequestParamsTab } from './request-params-tab.tsx';
import { RequestSettingsTab } from './request-settings-tab.tsx';

interface ApiRequestCardProps {
  apiStepExecutionResult: StepExecutionResult | undefined;
  flowIndex: number;
  stepIndex: number;
  /**
   * Takes no target, as the caller has already bound the flow and step index.
   */
  runStep: () => void;
  testIsRunning: boolean;
}

export function ApiRequestCard({ flowIndex, stepIndex, runStep, testIsRunning }: ApiRequestCardProps) {
  const text = useText('apiTestEditor');
  // The test lists flows by position, but their contents are addressed by id, hence this lookup
  // before any path is built.
  const flowId = useDocumentValue<string | undefined>(['flowInstances', flowIndex, 'flowReferenceId']) ?? '';
  const place = { flowId, flowIndex, stepIndex };
  // Used as a React key: when it changes, the name and basics are mounted anew. State held inside
  // them, such as the address remembered at focus, then can't carry over to another step.
  const key = useStepKey(flowIndex, stepIndex);
  return (
    <ExpandableCard
      renderTitle={isOpen => (
        <>
          <h2>{text('request.details')}</h2>
          {isOpen ? <StepName key={key} {...place} /> : <ClosedTitle {...place} />}
        </>
      )}
      content={
        <>
          <RequestBasics key={key} {...place} {...{ runStep, testIsRunning }} />
          <RequestTabs {...place} />
        </>
      }
    />
  );
}

/**
 * Both flow fields are needed: flowId leads to the contents of the step, flowIndex to its place in
 * the test.
 */
interface StepPlace {
  flowId: string;
  flowIndex: number;
  stepIndex: number;
}

function StepName({ flowId, stepIndex }: StepPlace) {
  const text = useText('apiTestEditor');
  // A step without a name gives an empty field with the placeholder. The default is only shown,
  // not written to the document.
  const [name = '', setName] = useDocumentField<string>(itemPath(flowId, stepIndex, 'name'));
  return (
    <TextField
      id="step-name"
      className={styles.title}
      ariaLabel={text('api.test.editor.request.name')}
      placeholder={text('api.test.editor.request.name')}
      value={name}
      onChange={event => setName(event.target.value)}
    />
  );
}

function ClosedTitle({ flowId, stepIndex }: StepPlace) {
  // There may be no item at this place, in which case the title stays empty.
  const item = useItem(flowId, stepIndex);
  return <span className={styles.closed}>{item && stepDisplayName(item)}</span>;
}

/**
 * Counts the rows that are switched on and have a key or a value. Of the rows a=1, a blank one and
 * a disabled b=2, only the first counts, giving 1. A missing list gives 0.
 */
const sent = (rows: KeyValueRow[] | undefined) =>
  rows?.filter(({ disabled, key, value }) => !disabled && (key || value)).length ?? 0;

function RequestTabs({ flowId, flowIndex, stepIndex }: StepPlace) {
  const text = useText('apiTestEditor');
  const headers = useDerivedValue(itemPath(flowId, stepIndex, 'request', 'header'), sent);
  const params = useDerivedValue(itemPath(flowId, stepIndex, 'request', 'url', 'query'), sent);
  // A body without a mode counts as none, just like a missing body, so neither marks the tab as
  // filled.
  const hasBody = useDerivedValue(
    itemPath(flowId, stepIndex, 'request', 'body'),
    (body?: PostmanBody) => (body?.mode ?? 'none') !== 'none',
  );
  // Looks only for a script that runs before the request; the tests that run after it don't mark
  // this tab.
  const isPrepared = useDerivedValue(itemPath(flowId, stepIndex, 'event'), (events?: PostmanEvent[]) =>
    hasScript(events, PREREQUEST_LISTEN),
  );
  const place = { flowId, stepIndex };
  const key = useStepKey(flowIndex, stepIndex);
  // The name serves both as the tab's key and as the ending of its text key, so a new tab needs a
  // text of the same name.
  const tab = (name: string, more: { count?: number; isFilled?: boolean } = {}) => ({
    tabKey: name,
    label: <CountedLabel label={text(`api.test.editor.tab.header.${name}`)} {...more} />,
  });
  // The six headers and the six children stand in the same order, and no child names its tab key.
  // A tab added, removed or moved in one list needs the same change in the other.
  return (
    <TabGroup
      showDivider
      headerVariant="scrollable"
      scrollButtons="auto"
      ariaLabel={text('request.details')}
      className={tabStyles.tabs ?? ''}
      headers={[
        tab('auth'),
        tab('params', { count: params }),
        tab('headers', { count: headers }),
        tab('body', { isFilled: hasBody }),
        tab('prerequest', { isFilled: isPrepared }),
        tab('settings'),
      ]}
    >
      <div key={key} className={styles.panel}>
        <AuthForm of="request" owner={itemPath(flowId, stepIndex)} />
      </div>
      <RequestParamsTab key={key} {...place} />
      <RequestHeadersTab key={key} {...place} />
      <RequestBodyTab key={key} {...place} />
      <ScriptEventTab listen="prerequest" flowIndex={flowIndex} stepIndex={stepIndex} />
      <RequestSettingsTab key={key} {...place} />
    </TabGroup>
  );
}
