import { allPages, type VornApiWrapper } from '../../api/client/index.ts';
import type { DataTable, Scenario } from '../../api/models/index.ts';
import { messageOf, RollbarUtil } from '../../model/page/index.ts';
import { trainerPorts } from '../host/ports.ts';
import { type Thunk, trackSegmentEvent } from '../store/action.ts';
import { answer } from '../store/background-requests.ts';
import * as asked from '../store/requests/session-configuration.ts';
import { fetchFindSummaries, fetchSelectorOverrides } from '../store/requests/workspace-data.ts';
import { getTrainingSessionState, watchSession } from '../store/selectors.ts';
import { updateTrainingSession } from '../store/slices/training.ts';
import { initializeVariables } from '../store/slices/variables.ts';
import {
  applySessionConfiguration,
  getSessionConfigurationChanges,
  type SessionConfigurationSelection,
} from '../store/variables/session-configuration.ts';

async function askService<Value>(
  what: string,
  query: (api: VornApiWrapper) => Promise<Value>,
): Promise<asked.Answered<Value>> {
  try {
    return { value: await query(await trainerPorts().service.api()) };
  } catch (error) {
    RollbarUtil.error(`The ${what} could not be fetched`, error);
    const { status, statusText } = error as Partial<Response>;
    return { problem: status ? `${status} ${statusText ?? ''}`.trimEnd() : messageOf(error) };
  }
}

const loadDataTables =
  ({ workspaceId }: { workspaceId: string }): Thunk<Promise<asked.Answered<DataTable[]>>> =>
  () =>
    askService('data tables', ({ dataTables }) =>
      allPages(
        cursor => dataTables.queryDataTables(workspaceId, undefined, cursor),
        page => page.dataTables,
      ),
    );

const loadScenarios =
  ({ tableId }: { tableId: string }): Thunk<Promise<asked.Answered<Scenario[]>>> =>
  () =>
    askService('scenarios', ({ dataTables }) =>
      allPages(
        cursor => dataTables.queryScenarios(tableId, undefined, cursor),
        // A table may have thousands, and all of them go to the window, which knows whose they are.
        page => page.scenarios?.map(({ id, name, variables }) => ({ id, name, variables })),
      ),
    );

const byId = <Item extends { id?: string | null }>(items: Item[]) =>
  Object.fromEntries(items.map(item => [item.id, item]));

const loadOptions = (): Thunk<Promise<asked.Answered<object>>> => async (dispatch, getState) => {
  const { organizationId = '', sessionConfigurationOptions: given } = getTrainingSessionState(getState());
  const isSessionOpen = watchSession(getState);
  const answered = await askService('configurations', async api => {
    const [applications, credentials, deployments, environments] = await Promise.all([
      allPages(
        cursor => api.applications.queryApplications(organizationId, undefined, cursor),
        page => page.applications,
      ),
      allPages(
        cursor => api.credentials.queryCredentials(organizationId, undefined, undefined, cursor),
        page => page.credentials,
      ),
      allPages(
        cursor => api.deployments.queryDeployments(organizationId, undefined, undefined, undefined, cursor),
        page => page.deployments,
      ),
      allPages(
        cursor => api.environments.queryEnvironments(organizationId, undefined, cursor),
        page => page.environments,
      ),
    ]);
    return {
      applications: byId(applications),
      // Nobody needs the passwords of all log-ins to choose one.
      credentials: byId(credentials.map(({ id, name, type }) => ({ id, name, type }))),
      deployments: byId(deployments),
      environments: byId(environments.map(({ id, name }) => ({ id, name }))),
    };
  });
  if ('value' in answered && isSessionOpen()) {
    dispatch(updateTrainingSession({ sessionConfigurationOptions: { ...given, ...answered.value } }));
  }
  return answered;
};

const changeConfiguration =
  ({ selection }: { selection: SessionConfigurationSelection }): Thunk<Promise<asked.Answered<object>>> =>
  async (dispatch, getState) => {
    const session = getTrainingSessionState(getState());
    const isSessionOpen = watchSession(getState);
    let records: Promise<object> = Promise.resolve({});
    let isVariableChanged = false;
    const noteChange = () => {
      isVariableChanged = true;
    };
    const fetchRecords = (credentialsId?: string, environmentId?: string) => {
      records = fetchCredentialsAndEnvironment(session.organizationId, credentialsId, environmentId);
      noteChange();
    };
    const next = applySessionConfiguration(selection, session, fetchRecords, noteChange);
    const answered = await askService('chosen records', () => records);
    if ('problem' in answered || !isSessionOpen()) return answered;

    const { application, credentials, environment, journey, sessionConfiguration, url } = next;
    // Of the test, a save may have changed the rest meanwhile.
    const now = getTrainingSessionState(getState());
    const changed = Object.entries(journey).filter(([field, value]) => value !== session.journey[field]);
    dispatch(
      updateTrainingSession({
        application,
        credentials,
        environment,
        sessionConfiguration,
        journey: { ...now.journey, ...Object.fromEntries(changed) },
        ...(url !== undefined && { url }),
        ...answered.value,
        credentials_id: selection.credentialsId ?? '',
      }),
    );
    // The variables also tell whether there is something to save.
    if (isVariableChanged || application !== session.application)
      dispatch(initializeVariables(getTrainingSessionState(getState())));
    const changes = getSessionConfigurationChanges(session.sessionConfiguration, sessionConfiguration);
    dispatch(trackSegmentEvent('Razarevo Session Configuration Changed', changes));
    if (journey.id && selection.environmentId && changes.environmentChanged) {
      dispatch(fetchSelectorOverrides(journey.id, selection.environmentId));
      dispatch(fetchFindSummaries(journey.id, selection.environmentId));
    }
    return answered;
  };

async function fetchCredentialsAndEnvironment(
  workspaceId: string | undefined,
  credentialsId: string | undefined,
  environmentId: string | undefined,
): Promise<object> {
  const api = await trainerPorts().service.api();
  const [credentials, environment] = await Promise.all([
    credentialsId ? api.credentials.getCredentials(credentialsId) : undefined,
    environmentId ? api.environments.getEnvironment(environmentId, workspaceId) : undefined,
  ]);
  return { ...(credentials && { credentials }), ...(environment && { environment }) };
}

/** The window with the session's variables also changes what the session trains with. */
export function answerConfigurationRequests(): void {
  answer(asked.fetchConfigurationOptions, loadOptions);
  answer(asked.fetchDataTables, loadDataTables);
  answer(asked.fetchScenarios, loadScenarios);
  answer(asked.changeSessionConfiguration, changeConfiguration);
}
