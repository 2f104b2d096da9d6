import { statusOf } from '../../api/client/failure-status.ts';
import type { PlanRun, PlanRunScripts } from '../../api/models/index.ts';
import { inEnglish, RollbarUtil, say } from '../../model/page/index.ts';
import { reasonOf } from '../../shell/windows/dialogs.ts';
import { makeRequestWithRetry } from '../host/service-requests.ts';
import type { Thunk } from '../store/action.ts';
import { sendUserToVornApp } from '../store/actions/web-application.ts';
import { trainerConfiguration } from '../store/configuration.ts';
import { getCurrentBranch } from '../store/entity-versions.ts';
import { told } from '../store/replay-response.ts';
import { getTrainingSessionState } from '../store/selectors.ts';
import type { Branch } from '../store/slices/branches.ts';
import { setReplayResponse } from '../store/slices/replay.ts';

/** The one member of the service's enum that runs tests side by side. */
export const PARALLEL = 'parallel';

/** A row of a data table, by whose values the test runs. */
interface DataRow {
  id?: string | null | undefined;
}

const parametersFor = (row: DataRow | undefined) =>
  row?.id ? { parameters: [{ type: 'variable_row', value: row.id }] } : {};

/** The service has taken the run and will not carry it out. */
class RunRefused extends Error {}

/** Why a service on this computer refuses. */
const noMachines = say`The local service has no machines to run tests on.`;

/** Starts a single run of a test; nothing when the service has made none of it. */
async function runTestInCloud(
  workspaceId: string | undefined,
  testId: string | undefined,
  url: string | undefined,
  branch: Partial<Branch>,
  credentialsId?: string,
  deploymentId?: string,
  dataRow?: DataRow,
): Promise<PlanRunScripts | undefined> {
  const stage = {
    concurrency: PARALLEL,
    ignore_datatables: !dataRow,
    journeys: testId ? [{ journey_id: testId, ...parametersFor(dataRow) }] : [],
  };
  const run = await makeRequestWithRetry<PlanRun | undefined>(
    '/planRuns/',
    {
      ad_hoc_run_info: { is_ad_hoc_run: true },
      plan_overrides: {
        organization_id: workspaceId,
        uri: url,
        browser_types: ['chrome'],
        execution_stages: [stage],
        ...(credentialsId && { credentials_id: credentialsId, credentials_required: true }),
        ...(deploymentId && { deployment_ids: [deploymentId] }),
      },
      ...(branch.name && { source_control_tag_override: branch.name }),
    },
    undefined,
    'POST',
  );
  if (run?.status === 'failed') throw new RunRefused(run.status_cause ?? '');
  return run?.scripts?.[0];
}

/** Where the web application shows what a run has written. */
const createTestRunLogsURL = (workspaceId: string, runId: string): string =>
  `${trainerConfiguration.BASE_URL}/workspaces/${encodeURIComponent(workspaceId)}/results/tests/${encodeURIComponent(runId)}/logs`;

/** Runs the test as it was last saved. */
export const runInCloud = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const state = getState();
  const { credentials_id, deployment, journey, organizationId = '', url } = getTrainingSessionState(state);
  if (!journey?.invariantId) {
    dispatch(
      setReplayResponse({ level: 'error', ...told(say`Save the test before you run it in the cloud.`) }),
    );
    return;
  }
  try {
    const run = await runTestInCloud(
      organizationId,
      journey.invariantId,
      url,
      getCurrentBranch(state),
      credentials_id,
      deployment?.id ?? undefined,
      journey.parameters?.user_variables,
    );
    if (!run?.id) throw new Error('The service has started no run');
    const appLink = createTestRunLogsURL(organizationId, run.id);
    dispatch(setReplayResponse({ level: 'success', ...told(say`Started test run in cloud `), appLink }));
    dispatch(sendUserToVornApp(appLink, false, false));
  } catch (error) {
    RollbarUtil.error('A test run could not be started in the cloud', error, { journeyId: journey.id });
    const isOfRequest = statusOf(error) !== undefined;
    const cause = error instanceof RunRefused ? error.message : isOfRequest && reasonOf(error);
    const reason = cause === inEnglish(noMachines) ? noMachines : cause;
    const said = reason
      ? say`The test run could not be started in the cloud. ${reason}`
      : say`The test run could not be started in the cloud.`;
    dispatch(setReplayResponse({ level: 'error', ...told(said) }));
  }
};
