import { MousePointerClick, Play } from 'lucide-react';
import { Fragment, useCallback, useContext, useEffect, useRef, useState } from 'react';
import { TrainerMessageToUiAction, VornAppAction } from '../../shell/channels/web-application.ts';
import { Sentence } from '../../ui/trainer/steps/sentence.tsx';
import { isInDesktop, onDesktopMessage, tellDesktop } from './desktop.ts';
import { Link } from './link.tsx';
import { type NewTest, NewTestForm } from './new-test.tsx';
import { editApiTest, newApiTest } from './open-api-test.ts';
import { editMobileTest, newMobileTest } from './open-mobile-test.ts';
import {
  type ApiRequest,
  type FlowRecord,
  isApiTest,
  isMobileTest,
  readAll,
  requestsOf,
  type Step,
  stepsOf,
  type TestRecord,
  type Workspace,
} from './records.ts';
import { navigate, type Place, workspacePath } from './routes.ts';
import { RecentRuns, RunPage } from './run-page.tsx';
import type { Session } from './session.ts';
import { TestList } from './test-list.tsx';
import { useTestRun } from './test-runs.ts';
import { type Language, LanguageContext, useText } from './texts.ts';
import { setTrainerNotice, useTrainerNotice } from './trainer-notice.ts';

interface Props {
  session: Session;
  workspace: Workspace;
  place: Place;
  language: Language;
}

export function WorkspacePage({ session, workspace, place, language }: Props) {
  const text = useText();
  const [tests, setTests] = useState<TestRecord[]>();
  const [flows, setFlows] = useState<FlowRecord[]>([]);
  const [hasFailed, setFailed] = useState(false);
  const [isCreating, setCreating] = useState(false);
  /** When the person last asked for a run. */
  const [askedAt, setAskedAt] = useState(0);
  const notice = useTrainerNotice();
  const { branch, testId, runId } = place;

  const query = `organization_id=${encodeURIComponent(workspace.id)}&branch=${encodeURIComponent(branch)}`;
  const shown = useRef(query);
  const load = useCallback(async () => {
    try {
      const [loadedTests, loadedFlows] = await Promise.all([
        readAll<TestRecord>(session, `/test/journeys?${query}`, 'journeys'),
        readAll<FlowRecord>(session, `/flows?${query}`, 'flows'),
      ]);
      // Another branch may have been chosen meanwhile.
      if (shown.current !== query) return;
      setTests(loadedTests.sort((a, b) => b.last_updated_time - a.last_updated_time));
      setFlows(loadedFlows);
      setFailed(false);
    } catch {
      if (shown.current === query) setFailed(true);
    }
  }, [session, query]);

  useEffect(() => {
    shown.current = query;
    void load();
  }, [load, query]);
  useEffect(
    () =>
      onDesktopMessage(({ action, pushPath }) => {
        if (action === TrainerMessageToUiAction.TRAINER_SAVE_REFRESH) void load();
        if (action === TrainerMessageToUiAction.TRAINER_NAV_EVENT) {
          navigate(String(pushPath));
          void load();
        }
      }),
    [load],
  );

  const common = { organizationId: workspace.id, branchName: branch };
  const opening = { session, workspaceId: workspace.id, branchName: branch };
  function start({ kind, target, ...test }: NewTest) {
    setCreating(false);
    if (kind === 'api') {
      void newApiTest(opening, test);
      return;
    }
    setTrainerNotice('trainer.initializing');
    if (target) {
      newMobileTest(opening, test, target);
      return;
    }
    tellDesktop(VornAppAction.START_TRAINING_SESSION, { ...common, ...test, testType: 'browser' });
  }
  const startTour = () =>
    start({
      kind: 'browser',
      testName: text('tour.test'),
      url: place.tourAddress,
      guidedWalkthroughConfig: { pendoGuideId: 'first-test' },
    });
  function edit(test: TestRecord, quickEditMode = false) {
    if (isApiTest(test)) {
      void editApiTest(opening, test);
      return;
    }
    setTrainerNotice('trainer.initializing');
    if (isMobileTest(test)) {
      editMobileTest(opening, test, quickEditMode).catch(() => setTrainerNotice('trainer.error'));
      return;
    }
    const { id, name, url, environment_id, credentials_id } = test;
    const settings = { environmentId: environment_id, credentialsId: credentials_id };
    const fields = { testId: id, testName: name, url, testType: 'browser', ...settings };
    tellDesktop(VornAppAction.EDIT_TRAINING_SESSION, { ...common, ...fields, quickEditMode });
  }

  function factsOf(test: TestRecord): string {
    const { device_name, app_file_name } = test.mobile_training_info ?? {};
    const facts = isApiTest(test)
      ? [text('test.type.api'), test.api_url]
      : isMobileTest(test)
        ? [text('test.type.mobile'), app_file_name, device_name]
        : [text('test.type'), test.url];
    return facts.filter(Boolean).join(' · ');
  }

  function run({ id, name }: TestRecord) {
    setAskedAt(Date.now());
    const fields = { testId: id, testName: name, headless: true, showOutput: true };
    tellDesktop(VornAppAction.START_LOCAL_RUN, { ...common, ...fields });
  }

  const isReader = workspace.role === 'viewer';
  const canTrain = isInDesktop() && !isReader;
  const canTakeTour = canTrain && place.tourAddress !== '';
  useEffect(() => {
    if (!place.isTourWanted) return;
    navigate(workspacePath(workspace.id, branch));
    if (canTakeTour) startTour();
  });
  const shownRun = useTestRun(session, runId);
  const wantedId = runId ? shownRun.run?.test_id : testId;
  // Nobody has saved the samples.
  const isNew = tests?.every(test => !test.last_updated_by_id) === true;
  // Who asks for no test in particular sees the one that was saved last, and at first how to train one.
  const selected =
    wantedId || runId
      ? tests?.find(test => test.id === wantedId || test.invariant_id === wantedId)
      : isNew && canTakeTour
        ? undefined
        : tests?.[0];
  // Where there is no room for both, the list makes way for what was asked for.
  const isListInFront = !isCreating && !testId && !runId;

  return (
    <>
      <div className="notices">
        {!isInDesktop() && <p className="notice">{text('desktop.needed')}</p>}
        {isInDesktop() && isReader && <p className="notice">{text('readOnly')}</p>}
        {notice && (
          <p className={notice === 'trainer.error' ? 'notice bad' : 'notice passing'} role="status">
            {text(notice)}
          </p>
        )}
        {hasFailed && (
          <p className="notice bad" role="alert">
            {text('service.failed')}
            <button type="button" onClick={load}>
              {text('retry')}
            </button>
          </p>
        )}
      </div>
      <aside className={isListInFront ? '' : 'behind'}>
        <div className="top">
          <h2>{text('tests')}</h2>
          <button type="button" className="primary" disabled={!canTrain} onClick={() => setCreating(true)}>
            {text('tests.new')}
          </button>
        </div>
        {tests && (
          <TestList
            tests={tests}
            flows={flows}
            selected={isCreating ? undefined : selected}
            workspaceId={workspace.id}
            branch={branch}
            language={language}
            onChoose={() => setCreating(false)}
          />
        )}
        {tests?.length === 0 && <p className="empty">{text(canTrain ? 'tests.empty' : 'tests.reader')}</p>}
      </aside>
      <main className={isListInFront ? 'behind' : ''}>
        {isCreating ? (
          <NewTestForm
            session={session}
            workspaceId={workspace.id}
            exampleAddress={place.exampleAddress}
            onStart={start}
            onCancel={() => setCreating(false)}
          />
        ) : (
          <>
            <Link className="back" to={workspacePath(workspace.id, branch)}>
              {text('tests')}
            </Link>
            {runId ? (
              <RunPage shown={shownRun} workspaceId={workspace.id} language={language} />
            ) : selected ? (
              <>
                <h1>{selected.name}</h1>
                <p className="meta">{factsOf(selected)}</p>
                <div className="bar">
                  <button
                    type="button"
                    className="primary"
                    disabled={!canTrain}
                    onClick={() => edit(selected)}
                  >
                    {text(isApiTest(selected) ? 'test.edit.api' : 'test.edit')}
                  </button>
                  {!isApiTest(selected) && !isMobileTest(selected) && (
                    <button type="button" disabled={!canTrain} onClick={() => run(selected)}>
                      <Play size={16} aria-hidden="true" />
                      {text('test.run')}
                    </button>
                  )}
                  {!isApiTest(selected) && (
                    <button
                      type="button"
                      title={text('test.quick.help')}
                      disabled={!canTrain}
                      onClick={() => edit(selected, true)}
                    >
                      {text('test.quick')}
                    </button>
                  )}
                </div>
                <RecentRuns
                  session={session}
                  workspaceId={workspace.id}
                  testId={selected.invariant_id}
                  branch={branch}
                  askedAt={askedAt}
                  language={language}
                />
                {isApiTest(selected) ? (
                  <Requests requests={requestsOf(selected, flows)} />
                ) : (
                  <Steps steps={stepsOf(selected, flows)} />
                )}
              </>
            ) : (
              tests && (
                <Nothing
                  isMissing={testId !== undefined}
                  canTrain={canTrain}
                  onTour={canTakeTour ? startTour : undefined}
                />
              )
            )}
          </>
        )}
      </main>
    </>
  );
}

/** Above the first step of a shared flow. */
function FlowName({ number, name }: { number: string; name: string | undefined }) {
  if (name === undefined) return null;
  return (
    <li className="flow">
      <span className="number">{number.split('.')[0]}</span>
      <b>{name}</b>
    </li>
  );
}

function Steps({ steps }: { steps: Step[] }) {
  const text = useText();
  const language = useContext(LanguageContext);
  if (!steps.length) return <p className="meta">{text('test.noSteps')}</p>;
  return (
    <ol className="steps">
      {steps.map(({ number, flowName, sentence, description, isDisabled }) => (
        <Fragment key={number}>
          <FlowName number={number} name={flowName} />
          <li>
            <span className="number">{number}</span>
            <span className={isDisabled ? 'disabled' : ''}>
              <Sentence {...{ sentence, description, language }} />
            </span>
          </li>
        </Fragment>
      ))}
    </ol>
  );
}

function Requests({ requests }: { requests: ApiRequest[] }) {
  const text = useText();
  if (!requests.length) return <p className="meta">{text('test.noSteps')}</p>;
  const haveNames = requests.some(({ name }) => name);
  return (
    <ol className="steps">
      {requests.map(({ number, flowName, name, method, address }) => (
        <Fragment key={number}>
          <FlowName number={number} name={flowName} />
          <li className="request">
            <span className="number">{number}</span>
            {haveNames && <b className="title">{name}</b>}
            <code className="method">{method}</code>
            <span>
              {address.split(/\{\{@?([^{}]+)\}\}/).map((part, index) =>
                // biome-ignore lint/suspicious/noArrayIndexKey: a part has no identity but its place
                index % 2 ? <code key={index}>{part}</code> : part,
              )}
            </span>
          </li>
        </Fragment>
      ))}
    </ol>
  );
}

interface NothingProps {
  isMissing: boolean;
  canTrain: boolean;
  onTour: (() => void) | undefined;
}

function Nothing({ isMissing, canTrain, onTour }: NothingProps) {
  const text = useText();
  if (isMissing || !canTrain) {
    return (
      <div className="welcome">
        <h1>{text(isMissing ? 'test.missing' : 'tests.reader')}</h1>
      </div>
    );
  }
  return (
    <div className="welcome">
      <MousePointerClick color="var(--accent)" size={24} aria-hidden="true" />
      <h1>{text('tests.none')}</h1>
      <p>{text(onTour ? 'tour.offer' : 'tests.none.text')}</p>
      {onTour && (
        <button type="button" className="primary" onClick={onTour}>
          {text('tour.start')}
        </button>
      )}
    </div>
  );
}
