/*
 * Shows a workspace as notices, a list of tests, and a main area with the form for a new test, the
 * choice of a device, a run, a test or a welcome, in this order of precedence. The address decides
 * which test or run is selected, while local state holds the open form and the test that lacks a
 * device. Starting or editing hands over to the API or mobile functions or sends a message to the
 * desktop. What follows comes back as the shared trainer notice, which hides or closes the form,
 * and as desktop messages, which reload the list.
 */
import { useEffect, useState } from 'react';
import { TrainerMessageToUiAction, VornAppAction } from '../../shell/channels/web-application.ts';
import { isInDesktop, onDesktopMessage, tellDesktop } from './desktop.ts';
import { DeviceChoice } from './device-choice.tsx';
import { Link } from './link.tsx';
import { type NewTest, NewTestForm, proposedSize } from './new-test.tsx';
import { editApiTest, newApiTest } from './open-api-test.ts';
import { editMobileSteps, editMobileTest, findTarget, newMobileTest } from './open-mobile-test.ts';
import { isApiTest, isMobileTest, type TestRecord, type Workspace } from './records.ts';
import { navigate, type Place, workspacePath } from './routes.ts';
import { RunPage } from './run-page.tsx';
import type { Session } from './session.ts';
import { TestList } from './test-list.tsx';
import { TestPage } from './test-page.tsx';
import { useTestRun } from './test-runs.ts';
import { useTests } from './tests.ts';
import { type Language, useText } from './texts.ts';
import { endTrainerError, setTrainerNotice, useTrainerNotice } from './trainer-notice.ts';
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
  /** What the person wants to edit, and whose device or app is gone. */
  const [withoutDevice, setWithoutDevice] = useState<TestRecord>();
  const notice = useTrainerNotice();
  // Who starts in vain finds the form as it was.
  const isFormShown = isCreating && notice !== 'trainer.initializing';
  // Only a start that succeeded gives up the form. While the trainer is initializing the form is
  // hidden but stays mounted, so after "trainer.error" it reappears with everything that was
  // typed.
  useEffect(() => {
    if (notice === 'trainer.started') setCreating(false);
  }, [notice]);
  const { branch, testId, runId } = place;

  const { tests, hasFailed, reading, reload } = useTests({ session, workspaceId: workspace.id, branch });
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  // The arrow returns what onDesktopMessage returns, which React calls as the clean-up before it
  // subscribes again with another reload.
  useEffect(
    () =>
      onDesktopMessage(({ action, pushPath }) => {
        if (action === TrainerMessageToUiAction.TRAINER_SAVE_REFRESH) reload();
        // The list is read again as well as the address changed, because the test that the path
        // leads to may not be in the list yet.
        if (action === TrainerMessageToUiAction.TRAINER_NAV_EVENT) {
          navigate(String(pushPath));
          reload();
        }
      }),
    [reload],
  );

  const common = { organizationId: workspace.id, branchName: branch };
  // The same workspace and branch as above under other names, plus the session, for the functions
  // that open API and mobile tests. The object above goes into messages to the desktop.
  const opening = { session, workspaceId: workspace.id, branchName: branch };
  // Kind and target are taken out here because they just choose the way; the rest is passed on as
  // the description of the test.
  function start({ kind, target, ...test }: NewTest) {
    // This way sets no notice, so the effect that waits for "trainer.started" cannot be relied on
    // to close the form. It is closed here.
    if (kind === 'api') {
      setCreating(false);
      void newApiTest(opening, test);
      return;
    }
    // Set before anything is sent, so a notice that comes back later is not overwritten by this
    // one.
    setTrainerNotice('trainer.initializing');
    if (target) {
      newMobileTest(opening, test, target);
      return;
    }
    tellDesktop(VornAppAction.START_TRAINING_SESSION, { ...common, ...test, testType: 'browser' });
  }
  // Takes the same way as the form but without showing it, with an address from the place and the
  // proposed size.
  const startTour = () =>
    start({
      kind: 'browser',
      testName: text('tour.test'),
      url: place.tourAddress,
      ...proposedSize(),
      guidedWalkthroughConfig: { pendoGuideId: 'first-test' },
    });
  function edit(test: TestRecord, quickEditMode = false) {
    if (isApiTest(test)) {
      void editApiTest(opening, test);
      return;
    }
    setTrainerNotice('trainer.initializing');
    // Editing the steps alone needs no device. The full edit first has to find the one to run on,
    // which is asynchronous.
    if (isMobileTest(test)) {
      if (quickEditMode) editMobileSteps(opening, test);
      else void editOnDevice(test);
      return;
    }
    // Records use names with underscores, and the desktop expects others, so the fields are
    // renamed one by one. The size is not taken from the record but proposed anew.
    const { id, name, url, environment_id, credentials_id } = test;
    const settings = { environmentId: environment_id, credentialsId: credentials_id };
    const fields = { testId: id, testName: name, url, testType: 'browser', ...settings, ...proposedSize() };
    tellDesktop(VornAppAction.EDIT_TRAINING_SESSION, { ...common, ...fields, quickEditMode });
  }

  // The notice already says "initializing" when this begins, so each way out has to deal with it.
  // A target found leaves it standing for the trainer, no target clears it and asks for a device,
  // and a failed search turns it into an error.
  async function editOnDevice(test: TestRecord) {
    try {
      const target = await findTarget(opening, test);
      if (target) return editMobileTest(opening, test, target);
      setTrainerNotice(undefined);
      setWithoutDevice(test);
    } catch {
      setTrainerNotice('trainer.error');
    }
  }

  const isReader = workspace.role === 'viewer';
  const canTrain = isInDesktop() && !isReader;
  // An empty tour address means that there is no tour to offer, even to somebody who can train.
  const canTakeTour = canTrain && place.tourAddress !== '';
  // Runs after every render, as it has no dependencies. The wish must therefore leave the address
  // before the tour starts, or the render caused by the new notice could start a second one.
  // Somebody who cannot take the tour is moved on all the same.
  useEffect(() => {
    if (!place.isTourWanted) return;
    navigate(workspacePath(workspace.id, branch));
    if (canTakeTour) startTour();
  });
  // Called without a run, too, since React needs its hooks in the same order on each render.
  const shownRun = useTestRun(session, runId);
  // With a run in the address, the selected test is the one it ran. Until the run is loaded this
  // is undefined, and the check for runId below keeps the first test from being selected instead.
  // While the tests themselves are loading, isNew is false.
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
  const isListInFront = !isFormShown && !testId && !runId;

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
          <button
            type="button"
            className="primary"
            disabled={!canTrain}
            onClick={() => {
              // An error from an earlier attempt would otherwise stand above the fresh form.
              endTrainerError();
              setCreating(true);
            }}
          >
            {text('tests.new')}
          </button>
        </div>
        {tests && (
          <TestList
            key={branch}
            tests={tests}
            selected={isFormShown ? undefined : selected}
            workspaceId={workspace.id}
            branch={branch}
            language={language}
            scroller={scroller}
            onChoose={() => {
              // The form and the choice of a device both take precedence over a test in the main
              // area, so both must go or the chosen test would stay covered.
              endTrainerError();
              setCreating(false);
              setWithoutDevice(undefined);
            }}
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
        {isCreating && (
          <div hidden={!isFormShown}>
            <NewTestForm
              session={session}
              workspaceId={workspace.id}
              exampleAddress={place.exampleAddress}
              onStart={start}
              onCancel={() => setCreating(false)}
            />
          </div>
        )}
        {isFormShown ? undefined : withoutDevice ? (
          <DeviceChoice
            session={session}
            workspaceId={workspace.id}
            test={withoutDevice}
            onStart={target => {
              // Clearing the state does not change the variable that this closure holds, so the
              // call below still gets the test.
              setWithoutDevice(undefined);
              setTrainerNotice('trainer.initializing');
              editMobileTest(opening, withoutDevice, target);
            }}
            onCancel={() => setWithoutDevice(undefined)}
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
