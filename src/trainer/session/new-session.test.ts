import { beforeEach, expect, test, vi } from 'vitest';
import type { VornApiWrapper } from '../../api/client/index.ts';
import { setErrorReporter } from '../../model/page/index.ts';
import { CreateVariableStep, createEvaluateJsStep, translateToZereZuzezo } from '../../model/steps/index.ts';
import { setTrainerPorts } from '../host/ports.ts';
import { createMainStore } from '../main/create-main-store.ts';
import { fetchReusableFlowsAndTheirJourneys } from '../store/requests/workspace-data.ts';
import {
  getPresentRecordingState,
  getRecordedSteps,
  getVariables,
  hasUnsavedChanges,
  isListMissing,
} from '../store/selectors.ts';
import { getTrainingSessionInitialState, type TrainingSessionPayload } from '../store/slices/training.ts';
import { bindStore, type TrainerStore } from '../store/store.ts';
import { fakeTrainerPorts } from '../testing/fake-ports.ts';
import { createNewTrainingSession } from './new-session.ts';
import { answerSupplementalDataRequests, mapOverridesBySelectorId } from './supplemental-data.ts';
import { fetchSnippetsInWorkspace } from './workspace-data.ts';

let store: TrainerStore;
const reported = vi.fn();

const flows = [{ id: 'r1', invariant_id: 'r', flow_type: 'zerezuzezo', reusable: true, script: 'wait(1)' }];
const login = { id: 'l1', invariant_id: 'l', flow_type: 'login' };
const tests = [
  { id: 'mine', flows: ['r'] },
  { id: 'a', flows: ['r', 'r'] },
  { id: 'b', flows: ['r', 'l'] },
  { id: 'c' },
];
const overrides = [
  { selector_id: 's', selector_overrides: [{ accepted: true, selector: 1 }, { accepted: false }] },
  { selector_id: 't' },
];
/** Two pages of tests; the service cannot tell of snippets. */
const service = {
  accounts: { getAccount: async (id: string) => ({ id, effective_features: [{ id: 'pdf_steps' }] }) },
  branchs: { queryBranches: async () => ({ branches: [{ name: 'fix' }] }) },
  databaseConnections: { queryDatabaseConnections: async () => ({ database_connections: [{ id: 'db' }] }) },
  fileUploads: {
    queryFileUploads: async (workspace: string) => ({
      fileUploads: [{ id: 'u', organization_id: workspace }],
    }),
  },
  findSummarys: {
    queryFindSummarys: async () => ({ findsummaries: [{ selector_id: 's', findsummaries: [7] }] }),
  },
  flows: {
    queryFlows: vi.fn(async (_: string, type?: string) => ({ flows: type === 'login' ? [login] : flows })),
  },
  snippets: {
    querySnippets: vi.fn(async (): Promise<object> => Promise.reject(new Error('No snippets today'))),
  },
  tests: {
    queryTests: async (...query: unknown[]) =>
      query.at(-1) ? { journeys: tests.slice(2) } : { journeys: tests.slice(0, 2), cursor: '2' },
  },
  zerezuzezoOverrides: { getTestScriptOverrides: async () => ({ overrides: structuredClone(overrides) }) },
};

beforeEach(() => {
  vi.clearAllMocks();
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  vi.spyOn(console, 'log').mockImplementation(() => {});
  setErrorReporter({ critical: reported, error: reported, warning: vi.fn(), info: vi.fn() });
  const api = async () => service as unknown as VornApiWrapper;
  setTrainerPorts(fakeTrainerPorts({ service: { api } as any }));
  answerSupplementalDataRequests();
  store = createMainStore();
  bindStore(store);
});

function payload(script: string): TrainingSessionPayload {
  const initial = getTrainingSessionInitialState();
  const own = { id: 'p1', invariant_id: 'p', flow_type: 'zerezuzezo', script };
  return {
    journeyName: 'Buy',
    trainingSession: {
      ...initial,
      accountId: 'acme',
      action: 'edit',
      organizationId: 'shop',
      branch: { name: 'fix' },
      environment: { id: 'staging', variables: { customer: '{{fake.person.firstName}}' } },
      journey: { ...initial.journey, id: 'mine', journeyFlows: [own] },
      trainFromApp: true,
    },
  };
}

test('a session starts with its test, as unchanged, and with what the service has around it', async () => {
  await createNewTrainingSession(payload('wait(1)\nwait(2)'));
  const { recordingState, variables, training, databaseConnection } = store.getState();
  expect(recordingState.present).toMatchObject({
    sessionName: 'Buy',
    testPristine: true,
    nextStepIndex: [0],
    flowSteps: { steps: [{ stepType: 'wait' }, { stepType: 'wait' }] },
  });
  expect([recordingState.past, variables.past, variables.present.variablesPristine]).toEqual([[], [], true]);
  expect(training.trainingSession.credentials?.properties?.username).toBe('[plan credentials placeholder]');
  expect(getVariables(store.getState())['user.customer']?.value).toMatch(/^\p{L}[^{}]+$/u);
  expect(databaseConnection.connections).toEqual({ db: { id: 'db' } });
  // The snippets that could not be fetched, and nothing else.
  expect(reported).toHaveBeenCalledOnce();
  expect(store.getState().snippets.isLoading).toBe(false);

  await vi.waitFor(() => expect(store.getState().flows.isLoading).toBe(false));
  const state = store.getState();
  expect(state.flows.flowJourneys).toEqual({ r: { count: 2 }, l: { count: 1 } });
  expect(state.flows.flowsByInvariantId.l).toMatchObject({ description: 'vorn Auto Login Flow' });
  expect(service.flows.queryFlows.mock.lastCall).toContain('fix');
  expect(state.billing.account.id).toBe('acme');
  expect(state.branches.branches.map(({ name }) => name)).toEqual(['master', 'fix']);
  expect(state.findSummaries).toEqual({ isLoading: false, summaries: { s: [7] } });
  expect(Object.keys(state.selectorOverrides.overrides)).toEqual(['s', 't']);
  expect(Object.keys(state.uploads.byOrganization.shop!)).toEqual(['u']);
});

test('what the service did not give is asked for again, and the steps that wait for it get it', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const isMissing = () => isListMissing(store.getState(), 'snippets');
  const javaScript = { snippetId: 's1', snippetInvariantId: 's', parameterOverrides: [] };
  const variable = { name: 'user.tax', humanizedName: 'tax', variableType: 'javascript', javaScript };
  const steps = [createEvaluateJsStep(javaScript), new CreateVariableStep(variable as never)];
  await createNewTrainingSession(payload(translateToZereZuzezo(steps)));
  expect(isMissing()).toBe(true);
  const snippet = {
    id: 's1',
    invariant_id: 's',
    version: 1,
    workspace_id: 'shop',
    name: 'Tax',
    parameters: [],
  };
  // Whoever asks in between gets one answer, and no further repetitions.
  await store.dispatch(fetchSnippetsInWorkspace('shop'));
  service.snippets.querySnippets.mockClear();
  service.snippets.querySnippets.mockResolvedValueOnce({ snippets: [snippet] });
  await vi.advanceTimersByTimeAsync(30_000);
  expect(service.snippets.querySnippets).toHaveBeenCalledOnce();
  vi.useRealTimers();
  expect(isMissing()).toBe(false);
  expect(getRecordedSteps(store.getState())[0]).toMatchObject({ snippet: { name: 'Tax' } });
  // The test is still the one that was opened.
  expect(hasUnsavedChanges(store.getState())).toBe(false);
});

test('flows that come late from a branch that was left do not take the place of the present ones', async () => {
  let answerLate = (_: { flows: typeof flows }) => {};
  service.flows.queryFlows.mockReturnValueOnce(
    new Promise(resolve => {
      answerLate = resolve;
    }),
  );
  const late = store.dispatch(fetchReusableFlowsAndTheirJourneys('shop', 'fix'));
  await vi.waitFor(() => expect(service.flows.queryFlows).toHaveBeenCalled());
  await store.dispatch(fetchReusableFlowsAndTheirJourneys('shop', 'master'));
  answerLate({ flows: [] });
  await late;
  expect(Object.keys(store.getState().flows.flowsByInvariantId)).toEqual(['r', 'l']);
});

test('a test that cannot be read ends the start', async () => {
  await expect(createNewTrainingSession(payload('no such step'))).rejects.toThrow('The flow import failed');
  expect(getPresentRecordingState(store.getState()).zerezuzezoLoadFailed).toBe(true);
  expect(reported).toHaveBeenLastCalledWith('Error creating new training session', expect.any(Error));
});

test('of the selector overrides only accepted ones count', () => {
  expect(mapOverridesBySelectorId(structuredClone(overrides) as any)).toEqual({
    s: { selector_id: 's', selector_overrides: [{ accepted: true, selector: 1 }] },
    t: { selector_id: 't', selector_overrides: [] },
  });
});
