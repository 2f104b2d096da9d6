import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { startLocalService } from '../../../test/local-service.ts';
import { setErrorReporter } from '../../model/page/index.ts';
import { FakeDesktop } from '../../platform/testing/fake-desktop.ts';
import { NetworkSetting } from '../../shell/channels/settings.ts';
import { setDesktop } from '../../shell/desktop.ts';
import { makeRequest, type ServiceRequest } from '../../shell/http/requests.ts';
import { uploadBytes } from '../../shell/http/upload.ts';
import { setNetworkMode } from '../../shell/settings/settings.ts';
import { setTrainerPorts } from '../host/ports.ts';
import { createMainStore } from '../main/create-main-store.ts';
import { answerPdfRequests } from '../pdf/pdf-testing.ts';
import { recordTrainedStep } from '../recording/record-trained-step.ts';
import { unpauseRecording } from '../recording/recording-toggle.ts';
import { answerSaveRequests } from '../save/requests.ts';
import { INITIALIZE_TRAINING_SESSION } from '../store/action.ts';
import {
  cancelPdfPreparation,
  detectedPdfPopup,
  prepareDroppedPdf,
  replayPdfTesting,
  startPdfTestingPopup,
} from '../store/actions/pdf-testing.ts';
import { SAVE_AND_CONTINUE, saveTrainingToAPI } from '../store/requests/saving.ts';
import { getRecordedSteps, getTrainingSessionState } from '../store/selectors.ts';
import { setTargetIndex } from '../store/slices/replay.ts';
import { getTrainingSessionInitialState } from '../store/slices/training.ts';
import { bindStore, type TrainerStore } from '../store/store.ts';
import { fakeTrainerPorts } from '../testing/fake-ports.ts';
import { fetchFileUploadsInWorkspace, fetchUploadFilesForReplay, uploadFiles } from './uploads.ts';

const workspace = 'sample-workspace';
let service: Awaited<ReturnType<typeof startLocalService>>;
let store: TrainerStore;
const warning = vi.fn();
const fetchUpload = vi.fn(async (url: string, { id, name }: { id: string; name: string }) => {
  expect(await (await fetch(url)).text()).toBe('a;b;c');
  return `/cache/${id}/${name}`;
});
const downloadPdfFile = vi.fn(async () => new TextEncoder().encode('%PDF'));
const openTab = vi.fn(async (_request: any, done?: () => void) => done?.());

beforeAll(async () => {
  service = await startLocalService();
});
afterAll(async () => {
  setErrorReporter();
  await service.close();
});
beforeEach(() => {
  vi.clearAllMocks();
  for (const level of ['debug', 'log', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  setErrorReporter({ critical: vi.fn(), error: vi.fn(), warning, info: vi.fn() });
  setDesktop(new FakeDesktop());
  setNetworkMode(NetworkSetting.node);
  const ask = (request: ServiceRequest) =>
    makeRequest({ ...request, baseUrl: service.addresses.api + request.baseUrl });
  const readFromPage = async (address: string) => {
    if (address !== 'blob:here') throw new Error('The page has gone.');
    return new TextEncoder().encode('a;b;c');
  };
  setTrainerPorts(
    fakeTrainerPorts({
      service: { api: async () => service.api, makeRequest: ask, downloadPdfFile, uploadBytes } as never,
      testBrowser: { readFromPage, recordStepWithOpenTabAction: openTab } as never,
      downloadFolder: { fetchUpload },
    }),
  );
  store = createMainStore();
  bindStore(store);
  const trainingSession = { ...getTrainingSessionInitialState(), organizationId: workspace };
  store.dispatch({
    type: INITIALIZE_TRAINING_SESSION,
    trainingSessionState: { trainingSession, journeyName: 'Orders' },
  });
  answerPdfRequests();
});

test('a file chosen in a page becomes an upload of the workspace, and comes to this machine for a replay', async () => {
  const files = [
    { name: 'orders.csv', url: 'blob:here', type: 'text/csv', size: 5 },
    { name: 'film.mp4', url: 'blob:here', size: 101 * 1024 ** 2 },
    { name: 'gone.csv', url: 'blob:gone' },
  ];
  const [upload, ...refused] = await uploadFiles(workspace, { files });
  expect(upload).toMatchObject({ id: expect.any(String), name: 'orders.csv', content_type: 'text/csv' });
  expect(refused).toEqual([
    { level: 'error', message: 'File size exceeds maximum upload size of: 100 MB' },
    { level: 'error', message: 'The page has gone.' },
  ]);

  const id = upload!.id!;
  await store.dispatch(fetchFileUploadsInWorkspace(workspace));
  expect(store.getState().uploads.byOrganization[workspace]?.[id]?.file_size).toBe(5);

  const setFiles = (file: string) =>
    `find_one({tag_name: "input"}).set_files({id: "${file}", name: "orders.csv"})`;
  const script = [id, id, 'deleted'].map(setFiles).join('\n');
  const flows = ['unreadable(', script].map(text => ({ flow_type: 'zerezuzezo', script: text }));
  await store.dispatch(fetchUploadFilesForReplay(flows));
  expect(fetchUpload).toHaveBeenCalledOnce();
  expect(store.getState().uploads.files).toEqual({ [id]: `/cache/${id}/orders.csv` });
  expect(warning).toHaveBeenCalledTimes(2);
});

function choose(url: string): Promise<void> {
  const files = [{ name: 'orders.csv', url, type: 'text/csv' }];
  const elementSelectors = { uuid: '', tag_name: 'input', xpath: '//input' };
  return recordTrainedStep({ listener: 'set-files', files, elementSelectors, multiple: true });
}

test('a save waits for a file that is on its way, and for what was done meanwhile', async () => {
  answerSaveRequests();
  store.dispatch(unpauseRecording());
  await choose('blob:here');
  const click = recordTrainedStep({ listener: 'click', elementSelectors: { tag_name: 'button' } as never });
  await store.dispatch(saveTrainingToAPI(workspace, SAVE_AND_CONTINUE, { name: 'master' }));
  await click;
  const { id } = getTrainingSessionState(store.getState()).journey;
  const { flows } = await service.api.tests.getFlowsInTest(id!);
  expect(flows![0]!.script).toMatch(/set_files.*\n.*click/s);
});

test('a file input that somebody fills becomes a step, once the service has its files', async () => {
  store.dispatch(unpauseRecording());
  const steps = () => getRecordedSteps(store.getState());
  const message = () => store.getState().replay.replayResponse.message;
  await choose('blob:here');
  expect([steps(), message()]).toEqual([[], 'Multi-file inputs not supported']);
  const sent = recordTrainedStep({ listener: 'click', elementSelectors: { tag_name: 'button' } as never });
  expect(message()).toContain('Uploading the chosen file');
  await sent;
  expect(steps()).toMatchObject([
    { files: [{ name: 'orders.csv', id: expect.any(String) }] },
    { stepType: 'click' },
  ]);
  expect(message()).toBeUndefined();

  await choose('blob:gone');
  await vi.waitFor(() => expect(message()).toBe('The page has gone.'));
  expect(steps()).toHaveLength(2);
});

const pdf = 'https://shop.example/invoice.pdf';
const pdfs = () => store.getState().pdfs;

test('a PDF goes through the service into a tab that steps can test', async () => {
  store.dispatch(detectedPdfPopup(pdf));
  await store.dispatch(startPdfTestingPopup());
  expect(downloadPdfFile).toHaveBeenCalledWith(expect.objectContaining({ sourcePdfUrl: pdf }));
  const { flowItem } = openTab.mock.calls[0]![0];
  expect(await (await fetch(flowItem.url)).text()).toBe('%PDF');
  expect(pdfs()).toEqual({ pdfPreparationState: 'NOT_STARTED', uploadedPdfUuid: flowItem.tabUuid });
});

test('a PDF that the user brings needs no download', async () => {
  const copy = join(import.meta.dirname, 'files.test.ts');
  fetchUpload.mockResolvedValueOnce(copy);
  await store.dispatch(prepareDroppedPdf('invoice.pdf', 'data:application/pdf;base64,JVBERg=='));
  expect(downloadPdfFile).not.toHaveBeenCalled();
  const { flowItem } = openTab.mock.calls[0]![0];
  expect(flowItem.detectedDownloadEvent).toMatchObject({ file_name: 'invoice.pdf', file_path_local: copy });
  expect(await (await fetch(flowItem.url)).text()).toBe(readFileSync(copy, 'utf8'));
});

test.each([
  ['is cancelled', async () => store.dispatch(cancelPdfPreparation()), 'NOT_STARTED'],
  ['gives way to the next PDF', async () => store.dispatch(detectedPdfPopup(`${pdf}?2`)), 'DETECTED'],
  ['fails', () => Promise.reject(new Error('No connection')), 'NOT_STARTED'],
])('a preparation that %s while the PDF is fetched opens no tab', async (_, during, state) => {
  downloadPdfFile.mockImplementationOnce(async () => {
    await during();
    return new Uint8Array(4);
  });
  store.dispatch(setTargetIndex([1]));
  store.dispatch(detectedPdfPopup(pdf));
  await store.dispatch(startPdfTestingPopup());
  expect(openTab).not.toHaveBeenCalled();
  expect(pdfs().pdfPreparationState).toBe(state);
});

test('a replayed step whose PDF cannot be had says so', async () => {
  downloadPdfFile.mockRejectedValueOnce(new Error('No connection'));
  store.dispatch(detectedPdfPopup(pdf));
  await store.dispatch(replayPdfTesting({ file_name: 'invoice.pdf' } as never, 'the-step'));
  expect(store.getState().replay.replayResponse).toMatchObject({
    level: 'error',
    message: 'The PDF "invoice.pdf" could not be prepared.',
  });
});
