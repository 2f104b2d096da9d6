import { useEffect, useState } from 'react';
import { TrainerMessageToUiAction, VornAppAction } from '../../shell/channels/web-application.ts';
import { isInDesktop, onDesktopMessage, tellDesktop } from './desktop.ts';
import { Link } from './link.tsx';
import { type NewTest, NewTestForm } from './new-test.tsx';
import { editApiTest, newApiTest } from './open-api-test.ts';
import { editMobileTest, newMobileTest } from './open-mobile-test.ts';
import { isApiTest, isMobileTest, type TestRecord, type Workspace } from './records.ts';
import { navigate, type Place, workspacePath } from './routes.ts';
import { RunPage } from './run-page.tsx';
import type { Session } from './session.ts';
import { TestList } from './test-list.tsx';
import { TestPage } from './test-page.tsx';
import { useTestRun } from './test-runs.ts';
import { useTests } from './tests.ts';
import { type Language, useText } from './texts.ts';
import { setTrainerNotice, useTrainerNotice } from './trainer-notice.ts';
import { Welcome } from './welcome.tsx';

interface Props {
  session: Session;
  workspace: Workspace;
  place: Place;
  language: Language;
}

export function WorkspacePage({ session, workspace, place, language }: Props) {
  const text = useText();
  const [isCreating, setCreating] = useState(false);
  const notice = useTrainerNotice();
  const { branch, testId, runId } = place;

  const { tests, hasFailed, reading, reload } = useTests({ session, workspaceId: workspace.id, branch });
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  useEffect(
    () =>
      onDesktopMessage(({ action, pushPath }) => {
        if (action === TrainerMessageToUiAction.TRAINER_SAVE_REFRESH) reload();
        if (action === TrainerMessageToUiAction.TRAINER_NAV_EVENT) {
          navigate(String(pushPath));
          reload();
        }
      }),
    [reload],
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
            <button type="button" onClick={reload}>
              {text('retry')}
            </button>
          </p>
        )}
      </div>
      <aside ref={setScroller} className={isListInFront ? '' : 'behind'}>
        <div className="top">
          <h2>{text('tests')}</h2>
          <button type="button" className="primary" disabled={!canTrain} onClick={() => setCreating(true)}>
            {text('tests.new')}
          </button>
        </div>
        {tests && (
          <TestList
            key={branch}
            tests={tests}
            selected={isCreating ? undefined : selected}
            workspaceId={workspace.id}
            branch={branch}
            language={language}
            scroller={scroller}
            onChoose={() => setCreating(false)}
          />
        )}
        {!tests && !hasFailed && (
          <p className="empty" role="status">
            {text('tests.loading')}
          </p>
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
              <TestPage
                key={selected.invariant_id}
                session={session}
                summary={selected}
                reading={reading}
                workspaceId={workspace.id}
                branch={branch}
                language={language}
                canTrain={canTrain}
                onEdit={edit}
              />
            ) : (
              tests && (
                <Welcome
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
