import { afterAll, beforeAll, beforeEach, vi } from 'vitest';
import { useRealTexts } from '../../../test/fake-shell.ts';
import { startLocalService } from '../../../test/local-service.ts';
import type { VornApiWrapper } from '../../api/client/index.ts';
import { setErrorReporter } from '../../model/page/index.ts';
import type { Flow } from '../../model/steps/index.ts';
import { FakeDesktop } from '../../platform/testing/fake-desktop.ts';
import { NetworkSetting } from '../../shell/channels/settings.ts';
import { setDesktop } from '../../shell/desktop.ts';
import { makeRequest, RequestFailedError, type ServiceRequest } from '../../shell/http/requests.ts';
import { setNetworkMode } from '../../shell/settings/settings.ts';
import { setTrainerPorts } from '../host/ports.ts';
import { answerApplicationRequests } from '../main/application-requests.ts';
import { createMainStore } from '../main/create-main-store.ts';
import { placeFlowItem } from '../recording/record-flow-item.ts';
import { answerSaveRequests } from '../save/requests.ts';
import { answerSupplementalDataRequests } from '../session/supplemental-data.ts';
import { INITIALIZE_TRAINING_SESSION } from '../store/action.ts';
import { configureTrainer } from '../store/configuration.ts';
import { SAVE_AND_CONTINUE, saveTrainingToAPI } from '../store/requests/saving.ts';
import {
  getPresentRecordingState,
  getTrainingSessionState,
  saveShouldBeDisabled,
} from '../store/selectors.ts';
import { getTrainingSessionInitialState } from '../store/slices/training.ts';
import { bindStore, type TrainerStore } from '../store/store.ts';
import { fakeTrainerPorts } from './fake-ports.ts';

/** Importing this gives each test a session that has just begun, beside a real local service. */
export const workspace = 'sample-workspace';
let local: Awaited<ReturnType<typeof startLocalService>>;
export let api: VornApiWrapper;
export let store: TrainerStore;
/** What the service was asked. */
export const sent: string[] = [];
/** What the web application was told. */
export const posted: { pushPath?: string; [field: string]: unknown }[] = [];
export const opened = vi.fn();
export const closeSession = vi.fn(async () => {});

/** How the service behaves in a test. */
interface Service {
  /** Tells for a request the status with which it fails instead. */
  fault: (request: ServiceRequest) => number | undefined;
  /** Tells for a request whether the service carries it out, but its answer gets lost. */
  isAnswerLost: (request: ServiceRequest) => boolean;
  /** From now on only the requests of a save reach it. */
  isGone: boolean;
  /** What answers in the service's place, for its own reasons. */
  stranger: unknown;
  /** As behind a hosted service; the local one only keeps the runs. */
  hasMachines: boolean;
}
const usual: Service = {
  fault: () => undefined,
  isAnswerLost: () => false,
  isGone: false,
  stranger: undefined,
  hasMachines: false,
};
export const service = { ...usual };

beforeAll(async () => {
  await useRealTexts();
  local = await startLocalService();
  api = local.api;
  configureTrainer({ BASE_URL: local.addresses.webApplication });
});
afterAll(async () => {
  setErrorReporter();
  await local.close();
});

beforeEach(() => {
  vi.clearAllMocks();
  for (const level of ['debug', 'log', 'error'] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
  setErrorReporter({ critical: vi.fn(), error: vi.fn(), warning: vi.fn(), info: vi.fn() });
  const desktop = new FakeDesktop();
  desktop.paths.userData = local.dataFolder;
  setDesktop(desktop);
  setNetworkMode(NetworkSetting.node);
  sent.length = 0;
  posted.length = 0;
  Object.assign(service, usual);
  const ask = async (request: ServiceRequest) => {
    sent.push(`${request.method} ${request.baseUrl.replace(/[\da-f]{8}-[-\da-f]+/g, 'id')}`);
    const status = service.fault(request);
    if (status !== undefined) throw new RequestFailedError('Refused', status);
    if (service.stranger !== undefined) return service.stranger;
    const answer = await makeRequest({ ...request, baseUrl: local.addresses.api + request.baseUrl });
    if (service.isAnswerLost(request)) throw new RequestFailedError('No response', 0);
    return service.hasMachines ? { ...(answer as object), status: 'queued' } : answer;
  };
  const reach = async () => {
    if (service.isGone) throw new RequestFailedError('No response', 0);
    return api;
  };
  setTrainerPorts(
    fakeTrainerPorts({
      service: { api: reach, makeRequest: ask } as never,
      webApplication: { post: message => posted.push(message as (typeof posted)[0]), focus: () => {} },
      trainerWindow: { send: () => true, openSecondaryWindow: opened, closeSession } as never,
    }),
  );
  openStore();
  answerApplicationRequests();
  answerSupplementalDataRequests();
  answerSaveRequests();
  begin();
});

/** As after a start of the application. */
function openStore(): void {
  store = createMainStore();
  bindStore(store);
}

function begin(organizationId = workspace): void {
  const trainingSession = {
    ...getTrainingSessionInitialState(),
    id: crypto.randomUUID(),
    organizationId,
    url: 'https://shop.example',
  };
  const trainingSessionState = { trainingSession, journeyName: 'Buy', journeyDescription: 'A purchase' };
  store.dispatch({ type: INITIALIZE_TRAINING_SESSION, trainingSessionState });
}

const record = (...messages: string[]) => {
  for (const message of messages) store.dispatch(placeFlowItem({ listener: 'echo', message }));
};
const session = () => getTrainingSessionState(store.getState());
const response = () => store.getState().replay.replayResponse;
const isUnsaved = () => !saveShouldBeDisabled(store.getState());
const steps = () =>
  getPresentRecordingState(store.getState()).flowSteps.steps.map(
    step => (step as { message?: string }).message,
  );
const save = (after = SAVE_AND_CONTINUE) =>
  store.dispatch(
    saveTrainingToAPI(session().organizationId!, after, store.getState().branches.currentBranch),
  );

/** The scripts of the test's flows as the service has them. */
async function stored(branch = 'master', id = session().journey.id!) {
  const { flows } = await api.tests.getFlowsInTest(id, branch);
  return flows!.map(({ script }) => script!.replace(/echo\("(\w+)"\)/g, '$1').replace(/\n/g, ' '));
}
const goTo = (stepIndex: number[]) => ({ type: 'GO_TO_STEP', stepIndex });
export const createFlow = (flow: Flow) =>
  api.flows.createFlow({
    organization_id: workspace,
    flow_type: 'zerezuzezo',
    ...flow,
  } as never) as Promise<Flow>;

/** Steps that are recorded, and in the stored test. */
async function recordAndSave(...messages: string[]): Promise<void> {
  record(...messages);
  await save();
}

/** Longer ones are limits of requests, which need their time, and so are those that know their connection. */
const longestPauseMs = 5_000;

/** A save that has to try again, without the pauses between. */
async function saveInNoTime(after?: string): Promise<void> {
  const { setTimeout: wait } = globalThis;
  const pauses = vi.spyOn(globalThis, 'setTimeout');
  pauses.mockImplementation(((act: () => void, ms = 0, ...given: []) =>
    wait(act, given.length || ms > longestPauseMs ? ms : 0, ...given)) as never);
  await save(after).finally(() => pauses.mockRestore());
}

/** The session, as its user sees and uses it. */
export const training = {
  begin,
  record,
  save,
  steps,
  isUnsaved,
  response,
  session,
  stored,
  goTo,
  openStore,
  recordAndSave,
  saveInNoTime,
};
