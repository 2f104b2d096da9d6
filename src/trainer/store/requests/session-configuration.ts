import type { DataTable, Scenario } from '../../../api/models/index.ts';
import { request } from '../background-requests.ts';
import type { SessionConfigurationSelection } from '../variables/session-configuration.ts';

/** What the service gave, or the status with which it refused. */
export type Answered<Value> = { value: Value } | { problem: string };

/** The answer says whether they stand in the session now. */
export const fetchConfigurationOptions = request('B_FETCH_CONFIGURATION_OPTIONS').answers<Answered<object>>();
export const fetchDataTables = request('B_FETCH_DATA_TABLES', (workspaceId: string) => ({
  workspaceId,
})).answers<Answered<DataTable[]>>();
export const fetchScenarios = request('B_FETCH_SCENARIOS', (tableId: string) => ({ tableId })).answers<
  Answered<Scenario[]>
>();

/** Takes effect from the next step that runs, or not at all. */
export const changeSessionConfiguration = request(
  'B_CHANGE_SESSION_CONFIGURATION',
  (selection: SessionConfigurationSelection) => ({ selection }),
).answers<Answered<object>>();
