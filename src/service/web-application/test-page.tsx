/*
 * Shows one test with its buttons, its recent runs and its lines. The summary is there from the
 * start and settles the name and kind, while the whole record with its flows is loaded afterwards.
 * Editing and the lines wait for that record. A run is only asked of the desktop, and the moment
 * of asking is handed on to the recent runs.
 */
import { Play } from 'lucide-react';
import { useState } from 'react';
import { VornAppAction } from '../../shell/channels/web-application.ts';
import { tellDesktop } from './desktop.ts';
import {
  isApiTest,
  isMobileTest,
  requestsOf,
  stepsOf,
  type TestRecord,
  type TestSummary,
} from './records.ts';
import { RecentRuns } from './run-page.tsx';
import type { Session } from './session.ts';
import { Requests, Steps } from './test-lines.tsx';
import { useWholeTest } from './tests.ts';
import { type Language, useText } from './texts.ts';

interface Props {
  session: Session;
  summary: TestSummary;
  /** Counts how often the tests have been read: another one shows what was changed. */
  reading: number;
  workspaceId: string;
  branch: string;
  language: Language;
  canTrain: boolean;
  onEdit: (test: TestRecord, quickEditMode?: boolean) => void;
}

/** Some sites open only with one, which nobody who sees the screen has to know. */
const loginInAddress = /\/\/[^/?#]*@/;

/** One test: what can be done with it, its last runs, and its steps or requests. */
export function TestPage(props: Props) {
  const { session, summary, reading, workspaceId, branch, language, canTrain, onEdit } = props;
  const text = useText();
  /** When the person last asked for a run. */
  const [askedAt, setAskedAt] = useState(0);
  // While a new reading is under way, or after it fails, the test found before stays on show. The
  // failure text therefore appears only when there is no test at all.
  const { found, hasFailed } = useWholeTest(session, summary.invariant_id, branch, reading);
  const { test, flows = [] } = found ?? {};
  const isApi = isApiTest(summary);
  const isMobile = isMobileTest(summary);
  const { device_name, app_file_name } = test?.mobile_training_info ?? {};
  // Facts that are undefined, as before the record has arrived, are filtered out when the line is
  // joined. From a browser test's address, what stands between the two slashes and the @ is cut;
  // an @ later in the path stays.
  const facts = isApi
    ? [text('test.type.api'), test?.api_url]
    : isMobile
      ? [text('test.type.mobile'), app_file_name, device_name]
      : [text('test.type'), test?.url?.replace(loginInAddress, '//')];
  // Opening the trainer hands over the whole record, so it needs more than the right to train. A
  // run sends only the id and name from the summary and need not wait.
  const canOpen = canTrain && test !== undefined;
  const edit = (quickEditMode?: boolean) => test && onEdit(test, quickEditMode);
  function run() {
    // Taken before the desktop is told, because useRecentRuns accepts a run as the awaited one
    // only if it started at this moment or later. The initial 0 lies so far back that no run is
    // awaited.
    setAskedAt(Date.now());
    const { id: testId, name: testName } = summary;
    const place = { organizationId: workspaceId, branchName: branch };
    tellDesktop(VornAppAction.START_LOCAL_RUN, {
      ...place,
      testId,
      testName,
      headless: true,
      showOutput: true,
    });
  }
  // An API test has only the edit button, a mobile test has quick editing as well, and a browser
  // test has all three.
  return (
    <>
      <h1>{summary.name}</h1>
      <p className="meta">{facts.filter(Boolean).join(' · ')}</p>
      <div className="bar">
        <button type="button" className="primary" disabled={!canOpen} onClick={() => edit()}>
          {text(isApi ? 'test.edit.api' : 'test.edit')}
        </button>
        {!isApi && !isMobile && (
          <button type="button" disabled={!canTrain} onClick={run}>
            <Play size={16} aria-hidden="true" />
            {text('test.run')}
          </button>
        )}
        {!isApi && (
          <button
            type="button"
            title={text('test.quick.help')}
            disabled={!canOpen}
            onClick={() => edit(true)}
          >
            {text('test.quick')}
          </button>
        )}
      </div>
      <RecentRuns
        session={session}
        workspaceId={workspaceId}
        testId={summary.invariant_id}
        branch={branch}
        askedAt={askedAt}
        language={language}
      />
      {test &&
        (isApi ? <Requests requests={requestsOf(test, flows)} /> : <Steps steps={stepsOf(test, flows)} />)}
      {!test && <p className="meta">{text(hasFailed ? 'service.failed' : 'test.loading')}</p>}
    </>
  );
}
