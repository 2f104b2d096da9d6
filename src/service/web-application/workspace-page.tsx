import { useCallback, useEffect, useState } from 'react';
import { TrainerMessageToUiAction, VornAppAction } from '../../shell/channels/web-application.ts';
import { isInDesktop, onDesktopMessage, tellDesktop } from './desktop.ts';
import { type NewTest, NewTestForm } from './new-test.tsx';
import { type FlowRecord, read, stepsOf, type TestRecord, type Workspace } from './records.ts';
import { navigate, type Place, testPath } from './routes.ts';
import { Sentence } from './sentence.tsx';
import type { Session } from './session.ts';
import { type Language, relativeTime, type TextKey, useText } from './texts.ts';

interface Props {
  session: Session;
  workspace: Workspace;
  place: Place;
  language: Language;
}

const trainerNotices: Partial<Record<TrainerMessageToUiAction, TextKey | undefined>> = {
  [TrainerMessageToUiAction.TRAINER_INITIALIZING_EVENT]: 'trainer.initializing',
  [TrainerMessageToUiAction.TRAINER_STARTED_EVENT]: 'trainer.started',
  [TrainerMessageToUiAction.TRAINER_ERROR_EVENT]: 'trainer.error',
  [TrainerMessageToUiAction.TRAINER_CLOSED_EVENT]: undefined,
  [TrainerMessageToUiAction.TRAINER_CANCELED_EVENT]: undefined,
};

export function WorkspacePage({ session, workspace, place, language }: Props) {
  const text = useText();
  const [tests, setTests] = useState<TestRecord[]>();
  const [flows, setFlows] = useState<FlowRecord[]>([]);
  const [hasFailed, setFailed] = useState(false);
  const [isCreating, setCreating] = useState(false);
  const [notice, setNotice] = useState<TextKey>();
  const { branch, testId } = place;

  const load = useCallback(async () => {
    const query = `organization_id=${encodeURIComponent(workspace.id)}&branch=${encodeURIComponent(branch)}`;
    try {
      const [testAnswer, flowAnswer] = await Promise.all([
        read<{ journeys: TestRecord[] }>(session, `/test/journeys?${query}`),
        read<{ flows: FlowRecord[] }>(session, `/flows?${query}`),
      ]);
      setTests(testAnswer.journeys.sort((a, b) => b.last_updated_time - a.last_updated_time));
      setFlows(flowAnswer.flows);
      setFailed(false);
    } catch {
      setFailed(true);
    }
  }, [session, workspace.id, branch]);

  useEffect(() => void load(), [load]);
  useEffect(
    () =>
      onDesktopMessage(({ action, pushPath }) => {
        if (action in trainerNotices) setNotice(trainerNotices[action]);
        if (action === TrainerMessageToUiAction.TRAINER_SAVE_REFRESH) void load();
        if (action === TrainerMessageToUiAction.TRAINER_NAV_EVENT) {
          navigate(String(pushPath));
          void load();
        }
      }),
    [load],
  );

  const common = { organizationId: workspace.id, branchName: branch };
  function start(test: NewTest) {
    setCreating(false);
    setNotice('trainer.initializing');
    tellDesktop(VornAppAction.START_TRAINING_SESSION, { ...common, ...test, testType: 'browser' });
  }
  function edit({ id, name, url, environment_id }: TestRecord) {
    setNotice('trainer.initializing');
    const fields = { testId: id, testName: name, url, environmentId: environment_id, testType: 'browser' };
    tellDesktop(VornAppAction.EDIT_TRAINING_SESSION, { ...common, ...fields });
  }

  const canTrain = isInDesktop() && workspace.role === 'editor';
  const selected = tests?.find(test => test.id === testId || test.invariant_id === testId);

  function stepCount(test: TestRecord): string {
    const count = stepsOf(test, flows).length;
    return count === 1 ? text('test.step') : text('test.steps', { count });
  }

  return (
    <>
      <aside>
        <div className="top">
          <h2>{text('tests')}</h2>
          <button type="button" className="primary" disabled={!canTrain} onClick={() => setCreating(true)}>
            {text('tests.new')}
          </button>
        </div>
        <nav aria-label={text('tests')}>
          {tests?.map(test => (
            <a
              key={test.invariant_id}
              className="row"
              href={testPath(workspace.id, test.invariant_id, branch)}
              aria-current={test === selected && !isCreating ? 'page' : undefined}
              onClick={event => {
                event.preventDefault();
                setCreating(false);
                navigate(event.currentTarget.href);
              }}
            >
              <b>{test.name}</b>
              <span>
                {stepCount(test)} ·{' '}
                {text('test.saved', { time: relativeTime(test.last_updated_time, language) })}
              </span>
            </a>
          ))}
          {tests?.length === 0 && <p className="empty">{text('tests.empty')}</p>}
        </nav>
      </aside>
      <main>
        {!isInDesktop() && <p className="notice">{text('desktop.needed')}</p>}
        {isInDesktop() && workspace.role === 'viewer' && <p className="notice">{text('readOnly')}</p>}
        {notice && (
          <p className={notice === 'trainer.error' ? 'notice bad' : 'notice'} role="status">
            {text(notice)}
          </p>
        )}
        {hasFailed && (
          <p className="notice bad" role="alert">
            {text('service.failed')}{' '}
            <button type="button" onClick={load}>
              {text('retry')}
            </button>
          </p>
        )}
        {isCreating ? (
          <NewTestForm
            exampleAddress={place.exampleAddress}
            onStart={start}
            onCancel={() => setCreating(false)}
          />
        ) : selected ? (
          <>
            <h1>{selected.name}</h1>
            <p className="meta">{[text('test.type'), selected.url].filter(Boolean).join(' · ')}</p>
            <div className="bar">
              <button type="button" className="primary" disabled={!canTrain} onClick={() => edit(selected)}>
                {text('test.edit')}
              </button>
            </div>
            <Steps sentences={stepsOf(selected, flows)} />
          </>
        ) : (
          tests && <Welcome hasTests={tests.length > 0} isMissing={testId !== undefined} />
        )}
      </main>
    </>
  );
}

function Steps({ sentences }: { sentences: string[] }) {
  const text = useText();
  if (!sentences.length) return <p className="meta">{text('test.noSteps')}</p>;
  return (
    <ol className="steps">
      {sentences.map((sentence, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a step has no identity here but its place
        <li key={at}>
          <span className="number">{at + 1}</span>
          <Sentence text={sentence} />
        </li>
      ))}
    </ol>
  );
}

function Welcome({ hasTests, isMissing }: { hasTests: boolean; isMissing: boolean }) {
  const text = useText();
  return (
    <div className="welcome">
      <h1>{text(isMissing ? 'test.missing' : hasTests ? 'tests.choose' : 'tests.none')}</h1>
      {!hasTests && <p>{text('tests.none.text')}</p>}
    </div>
  );
}
