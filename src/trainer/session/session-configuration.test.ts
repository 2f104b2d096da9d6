import { beforeEach, expect, test, vi } from 'vitest';
import { CREDENTIALS_PLACEHOLDER } from '../../model/page/template/index.ts';
import { setTrainerPorts } from '../host/ports.ts';
import { createMainStore } from '../main/create-main-store.ts';
import { INITIALIZE_TRAINING_SESSION } from '../store/action.ts';
import { changeSessionConfiguration, fetchScenarios } from '../store/requests/session-configuration.ts';
import { getTrainingSessionState, getVariables } from '../store/selectors.ts';
import { getTrainingSessionInitialState, type TrainingSession } from '../store/slices/training.ts';
import {
  applySessionConfiguration,
  type SessionConfigurationSelection,
  summarizeDataDrivenVariableChanges,
} from '../store/variables/session-configuration.ts';
import { fakeTrainerPorts } from '../testing/fake-ports.ts';
import { answerConfigurationRequests } from './session-configuration.ts';

const first = { id: 's1', name: 'First', variables: [{ name: 'size', value: 'small' }] };
const second = { id: 's2', name: 'Second', variables: [{ name: 'size', value: 'big' }] };

const session: TrainingSession = {
  ...getTrainingSessionInitialState(),
  application: { id: 'shop' },
  credentials: { id: 'ann', properties: { username: 'ann' } },
  environment: { id: 'staging', variables: {} },
  journey: { ...getTrainingSessionInitialState().journey, parameters: { user_variables: first } },
  sessionConfigurationOptions: { applications: { blog: { id: 'blog', name: 'Blog' } } },
  url: 'https://shop.example',
};
const current: SessionConfigurationSelection = {
  applicationId: 'shop',
  credentialsId: 'ann',
  environmentId: 'staging',
  scenario: first,
  url: 'https://shop.example',
};

test.each<[string, SessionConfigurationSelection, object, { fetched?: unknown[]; changed?: true }]>([
  ['nothing', {}, {}, {}],
  ['another application', { applicationId: 'blog' }, { application: { id: 'blog', name: 'Blog' } }, {}],
  [
    'no log-in',
    { credentialsId: undefined },
    { credentials: CREDENTIALS_PLACEHOLDER, journey: { ...session.journey, credentials_id: '' } },
    { changed: true },
  ],
  ['no environment', { environmentId: undefined }, { environment: { id: 'staging', variables: {} } }, {}],
  [
    'another log-in and environment',
    { credentialsId: 'bob', environmentId: 'live' },
    { credentials: session.credentials, environment: session.environment },
    { fetched: ['bob', 'live'] },
  ],
  [
    'another scenario',
    { scenario: second },
    {
      journey: { ...session.journey, parameters: { user_variables: second }, datatable_row_id: 's2' },
    },
    { changed: true },
  ],
  ['another address', { url: 'https://x.example' }, { url: 'https://x.example' }, { changed: true }],
])('a selection with %s', (_, selected, expected, { fetched, changed }) => {
  const before = structuredClone(session);
  const fetchRecords = vi.fn();
  const onVariablesChanged = vi.fn();
  const selection = { ...current, ...selected };
  const next = applySessionConfiguration(selection, session, fetchRecords, onVariablesChanged);
  const { sessionConfiguration, ...rest } = next;
  expect(rest).toEqual({ ...session, ...expected });
  expect(sessionConfiguration).toMatchObject({ environmentId: selection.environmentId, url: selection.url });
  expect(fetchRecords.mock.calls).toEqual(fetched ? [fetched] : []);
  expect(onVariablesChanged).toHaveBeenCalledTimes(changed ? 1 : 0);
  expect(session).toEqual(before);
});

test('what has changed in the variables of the test', () => {
  const having = (...inputs: { name: string; default_value?: string }[]) => ({
    ...session,
    journey: { ...session.journey, id: 't', variables: { inputs } },
  });
  const before = having({ name: 'gone' }, { name: 'open' }, { name: 'set', default_value: '1' });
  const after = having(
    { name: 'open', default_value: '' },
    { name: 'set', default_value: '2' },
    { name: 'new' },
  );
  const summary = { added: 1, removed: 1, updated: 1, testId: 't' };
  expect(summarizeDataDrivenVariableChanges(before, after)).toEqual(summary);
  expect(summarizeDataDrivenVariableChanges(session, after)).toMatchObject({ added: 3, removed: 0 });
});

const getCredentials = vi.fn();
const service = {
  credentials: { getCredentials },
  environments: { getEnvironment: async (id: string) => ({ id, variables: { shipping: 'fast' } }) },
  dataTables: {
    queryScenarios: async (_: string, __: unknown, cursor?: string) =>
      cursor ? { scenarios: [second] } : { scenarios: [first], cursor: '1' },
  },
  findSummarys: { queryFindSummarys: async () => ({}) },
  zerezuzezoOverrides: { getTestScriptOverrides: async () => ({}) },
};

beforeEach(() => {
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockImplementation(() => {});
  setTrainerPorts(fakeTrainerPorts({ service: { api: async () => service } as never }));
  answerConfigurationRequests();
});

test('the session takes all of a selection, or nothing', async () => {
  const { dispatch, getState } = createMainStore();
  dispatch({ type: INITIALIZE_TRAINING_SESSION, trainingSessionState: { trainingSession: session } });
  const valueNow = (name: string) => getVariables(getState())[name]?.value;
  const before = getTrainingSessionState(getState());
  const selection = { ...current, credentialsId: 'bob', environmentId: 'live', scenario: second };

  getCredentials.mockRejectedValueOnce({ status: 403, statusText: 'Forbidden' });
  expect(await dispatch(changeSessionConfiguration(selection))).toEqual({ problem: '403 Forbidden' });
  expect(getTrainingSessionState(getState())).toBe(before);

  getCredentials.mockResolvedValueOnce({ id: 'bob', properties: { username: 'bob' } });
  await dispatch(changeSessionConfiguration(selection));
  expect(['user.size', 'user.shipping', 'web.defaults.credentials.username'].map(valueNow)).toEqual([
    'big',
    'fast',
    'bob',
  ]);
  expect(getTrainingSessionState(getState())).toMatchObject({
    credentials_id: 'bob',
    environment: { id: 'live' },
  });
  expect(await dispatch(fetchScenarios('t'))).toEqual({ value: [first, second] });
});
