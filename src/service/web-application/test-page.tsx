import { Play } from 'lucide-react';
import { useState } from 'react';
import { VornAppAction } from '../../shell/channels/web-application.ts';
import { tellDesktop } from './desktop.ts';
import { type FlowRecord, isApiTest, isMobileTest, requestsOf, stepsOf, type TestRecord } from './records.ts';
import { RecentRuns } from './run-page.tsx';
import type { Session } from './session.ts';
import { Requests, Steps } from './test-lines.tsx';
import { type Language, useText } from './texts.ts';

interface Props {
  session: Session;
  test: TestRecord;
  flows: FlowRecord[];
  workspaceId: string;
  branch: string;
  language: Language;
  canTrain: boolean;
  onEdit: (test: TestRecord, quickEditMode?: boolean) => void;
}

/** Some sites open only with one, which nobody who sees the screen has to know. */
const loginInAddress = /\/\/[^/?#]*@/;

/** One test: what can be done with it, its last runs, and its steps or requests. */
export function TestPage({ session, test, flows, workspaceId, branch, language, canTrain, onEdit }: Props) {
  const text = useText();
  /** When the person last asked for a run. */
  const [askedAt, setAskedAt] = useState(0);
  const isApi = isApiTest(test);
  const isMobile = isMobileTest(test);
  const { device_name, app_file_name } = test.mobile_training_info ?? {};
  const facts = isApi
    ? [text('test.type.api'), test.api_url]
    : isMobile
      ? [text('test.type.mobile'), app_file_name, device_name]
      : [text('test.type'), test.url?.replace(loginInAddress, '//')];
  function run() {
    setAskedAt(Date.now());
    const { id: testId, name: testName } = test;
    const place = { organizationId: workspaceId, branchName: branch };
    tellDesktop(VornAppAction.START_LOCAL_RUN, {
      ...place,
      testId,
      testName,
      headless: true,
      showOutput: true,
    });
  }
  return (
    <>
      <h1>{test.name}</h1>
      <p className="meta">{facts.filter(Boolean).join(' · ')}</p>
      <div className="bar">
        <button type="button" className="primary" disabled={!canTrain} onClick={() => onEdit(test)}>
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
            disabled={!canTrain}
            onClick={() => onEdit(test, true)}
          >
            {text('test.quick')}
          </button>
        )}
      </div>
      <RecentRuns
        session={session}
        workspaceId={workspaceId}
        testId={test.invariant_id}
        branch={branch}
        askedAt={askedAt}
        language={language}
      />
      {isApi ? <Requests requests={requestsOf(test, flows)} /> : <Steps steps={stepsOf(test, flows)} />}
    </>
  );
}
