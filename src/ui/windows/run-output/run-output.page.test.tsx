import { Provider } from 'react-redux';
import { Route, Routes } from 'react-router';
import { expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click } from '../../../../test/page/person.ts';
import { show } from '../../../../test/page/show.tsx';
import { createTrainerStore } from '../../../trainer/store/create-store.ts';
import {
  addLogLineToLocalRunOutput,
  LocalRunStatus,
  type LogLine,
  type StepRemark,
  setCurrentTrainingSessionParentRunId,
  setLocalRunStatus,
} from '../../../trainer/store/slices/output.ts';
import { setReplayResponse, setTargetIndex, stopPlay } from '../../../trainer/store/slices/replay.ts';
import { RunOutputWindow } from './run-output-window.tsx';

const send = vi.fn();
vi.stubGlobal('desktopApi', { send });

async function showOutput(path: string, lines: LogLine[] = []) {
  const store = createTrainerStore();
  store.dispatch(setLocalRunStatus('r', LocalRunStatus.Running));
  for (const line of lines) store.dispatch(addLogLineToLocalRunOutput(line, 'r'));
  const place = await show(
    <Provider store={store as never}>
      <Routes location={path}>
        <Route path="/output/:runType/:runId" element={<RunOutputWindow />} />
      </Routes>
    </Provider>,
  );
  return { store, place, texts: () => [...place.querySelectorAll('li')].map(line => line.textContent) };
}

test('lines are shown as they are told, and a step under way only until it is over', async () => {
  const step = { logLine: 'Click', stepNumberPrefix: '7. ' };
  const { store, place, texts } = await showOutput('/output/run/r', [
    { logLine: 'Begins', timestamp: new Date(2027, 0, 1, 15, 4, 5).getTime(), color: 'blue' },
    { ...step, isUnderWay: true },
  ]);
  expect(texts()).toEqual(['3:04:05 PM - Begins', '7. Click']);
  const say = (remark: StepRemark, more: object) =>
    store.dispatch(addLogLineToLocalRunOutput({ ...step, ...more, remark }, 'r'));
  say({ about: 'attempt', reason: 'Looking for it' }, { isUnderWay: true });
  await vi.waitFor(() => expect(texts().at(-1)).toMatch(/Click\nLooking for it$/));
  say({ about: 'failed', reason: 'it is "off"' }, { color: 'red' });
  await vi.waitFor(() => expect(texts()).toEqual(['3:04:05 PM - Begins', '7. Click\nFailed: it is “off”']));
  expect(place.querySelectorAll('[role=img]')).toHaveLength(1);
  expect(place.textContent).toContain('Running');
  store.dispatch(addLogLineToLocalRunOutput({ logLine: 'Over', color: 'red' }, 'r'));
  store.dispatch(setLocalRunStatus('r', LocalRunStatus.Complete));
  await vi.waitFor(() => expect(place.textContent).toMatch(/outputFailed/));
});

test('a run is stopped once; a session has nothing to stop', async () => {
  const { store, place } = await showOutput('/output/run/r');
  const stop = place.querySelector('button')!;
  await click('Stop');
  expect(stop.disabled).toBe(true);
  stop.click();
  store.dispatch(setLocalRunStatus('r', LocalRunStatus.Running));
  expect(send.mock.calls).toEqual([['local-run-stop', {}]]);

  const session = await showOutput('/output/training/r');
  expect([session.place.querySelector('h1')!.textContent, session.place.querySelector('button')]).toEqual([
    'Output of the training session',
    null,
  ]);
  const starting = await showOutput('/output/run/undefined');
  expect(starting.texts()).toEqual(['local environment starting up...']);
  expect(starting.place.querySelector('button')!.disabled).toBe(true);
});

test('a training session shows its replays, the newest first, and folds away what went as it should', async () => {
  const { store, texts, place } = await showOutput('/output/training/r');
  expect(place.textContent).toContain('Nothing has run yet');
  store.dispatch(setCurrentTrainingSessionParentRunId('r'));
  const step = (at: number, more: object = { color: 'green' }) =>
    store.dispatch(
      setReplayResponse({ sessionLine: { logLine: `Step ${at}`, stepNumberPrefix: `${at} `, ...more } }),
    );
  const replay = (...steps: (() => void)[]) => {
    store.dispatch(setTargetIndex(9));
    for (const run of steps) run();
    store.dispatch(stopPlay());
    store.dispatch(stopPlay());
  };
  const missed = { color: 'red', remark: { about: 'told', reason: 'Gone' } };
  replay(
    () => step(1),
    () => step(2, missed),
  );
  await vi.waitFor(() => expect(texts()[0]).toMatch(/ 2 Step 2\nGone$/));
  expect(place.querySelector('details')!.open).toBe(false);
  replay(
    () => step(1),
    () => step(2),
  );
  await vi.waitFor(() =>
    expect(
      [...place.querySelectorAll('h2, summary')].map(each => each.firstChild!.nextSibling!.textContent),
    ).toEqual(['Passed', '2 steps', 'Failed in step 2', '1 step before, passed']),
  );
  expect(place.querySelector('details')!.open).toBe(true);
  expect(await faults()).toEqual([]);
});
