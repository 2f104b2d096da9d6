import { beforeEach, expect, test, vi } from 'vitest';
import { createMainStore } from '../../main/create-main-store.ts';
import { placeFlowItem } from '../../recording/record-flow-item.ts';
import { CoreTrainerApis } from '../../store/apis/standalone-app-apis.ts';
import { setIsOnRootPath } from '../../store/slices/main-ui.ts';
import { setTargetIndex, stopPlay } from '../../store/slices/replay.ts';
import { bindStore, type TrainerStore } from '../../store/store.ts';
import { fakeTrainerPorts } from '../../testing/fake-ports.ts';
import { setTrainerPorts } from '../ports.ts';
import { trainingContext } from '../training-context.ts';
import {
  activateBackgroundListeners,
  createBackgroundListeners,
  deactivateBackgroundDownloadListenerForUpload,
  deactivateBackgroundListeners,
} from './groups.ts';

const recordTrainedStep = vi.fn(async () => {});
const { downloads, webNavigation } = CoreTrainerApis;
let store: TrainerStore;

beforeEach(() => {
  vi.clearAllMocks();
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.spyOn(console, 'info').mockImplementation(() => {});
  setTrainerPorts(fakeTrainerPorts());
  store = createMainStore();
  bindStore(store);
  trainingContext.setCurrentTab('initial');
  deactivateBackgroundListeners();
  createBackgroundListeners(recordTrainedStep);
});

const record = () => store.dispatch({ type: 'UNPAUSE_ACTIVE_RECORDING' });

test('navigations: typed addresses and reloads of tracked tabs are recorded', () => {
  activateBackgroundListeners();
  activateBackgroundListeners();
  const commit = (transitionType: string, transitionQualifiers: string[] = [], tabId = 'initial') =>
    webNavigation.onCommitted.dispatchEvent({
      tabId,
      frameId: 0,
      url: 'https://a.test/',
      transitionType,
      transitionQualifiers,
    });
  commit('link');
  commit('reload', [], 'untracked');
  commit('typed', ['forward_back']);
  expect(recordTrainedStep).not.toHaveBeenCalled();
  commit('typed');
  commit('link', ['from_address_bar']);
  commit('reload');
  const item = { action: 'record', listener: 'navigation' };
  const typed = { ...item, type: 'typed_url', url: 'https://a.test/' };
  const context = { frameId: 0, tabId: 'initial' };
  expect(recordTrainedStep.mock.calls).toEqual([
    [typed, context],
    [typed, context],
    [{ ...item, type: 'reload' }, context],
  ]);
});

test('a download becomes one step once its file is there, and none during an upload', () => {
  record();
  activateBackgroundListeners();
  const complete = { state: { current: 'complete' } };
  downloads.onCreated.dispatchEvent({ id: 1, finalUrl: 'https://a.test/x', fileSize: 12 });
  downloads.onChanged.dispatchEvent({ id: 1, ...complete });
  expect(recordTrainedStep).not.toHaveBeenCalled();
  downloads.onChanged.dispatchEvent({ id: 1, filename: { current: '/downloads/report.csv' } });
  const download = {
    id: 1,
    state: 'complete',
    file_name: 'report.csv',
    file_path_local: '/downloads/report.csv',
    file_size_bytes: 12,
    final_url: 'https://a.test/x',
    create_time: expect.any(Number),
    mod_time: expect.any(Number),
  };
  expect(recordTrainedStep.mock.calls).toEqual([
    [
      { action: 'record', listener: 'download', detectedDownloadEvent: download },
      undefined,
      undefined,
      true,
      false,
    ],
  ]);
  deactivateBackgroundDownloadListenerForUpload();
  downloads.onChanged.dispatchEvent({ id: 2, ...complete, filename: { current: '/downloads/b' } });
  expect(recordTrainedStep).toHaveBeenCalledTimes(1);
});

test('a PDF is offered for testing where the workspace may test PDFs', () => {
  record();
  activateBackgroundListeners();
  const finish = (id: number) =>
    downloads.onChanged.dispatchEvent({
      id,
      finalUrl: `https://a.test/${id}`,
      state: { current: 'complete' },
      filename: { current: '/downloads/bill.pdf' },
    });
  finish(1);
  expect(recordTrainedStep).toHaveBeenCalledTimes(1);
  store.dispatch({ type: 'RECEIVE_ACCOUNT', account: { effective_features: [{ id: 'pdf_steps' }] } });
  finish(2);
  expect(recordTrainedStep).toHaveBeenCalledTimes(1);
  expect(store.getState().mainUI.isOnRootPath).toBe(false);
  finish(3);
  expect(store.getState().pdfs).toMatchObject({
    mostRecentDetectedPdfRequest: { pdfUrl: 'https://a.test/3' },
    mostRecentPdfDownloadMetadata: { id: 3 },
  });
  store.dispatch(setIsOnRootPath(true));
  store.dispatch(setTargetIndex([1]));
  finish(4);
  // A step has started it, and it took its time.
  store.dispatch(stopPlay());
  finish(5);
  expect(store.getState().mainUI.isOnRootPath).toBe(true);
  store.dispatch(placeFlowItem({ listener: 'echo', message: '' }));
  finish(6);
  expect(store.getState().mainUI.isOnRootPath).toBe(false);
});
