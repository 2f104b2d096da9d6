import { request } from '../background-requests.ts';
import type { SessionConfigurationSelection } from '../variables/session-configuration.ts';

/** What the service gave, or the status with which it refused. */
export type Answered<Value> = { value: Value } | { problem: string };

/** The answer says whether they stand in the session now. */
export const fetchConfigurationOptions = request('B_FETCH_CONFIGURATION_OPTIONS');
export const fetchDataTables = request('B_FETCH_DATA_TABLES', (workspaceId: string) => ({ workspaceId }));
export const fetchScenarios = request('B_FETCH_SCENARIOS', (tableId: string) => ({ tableId }));

/** Takes effect from the next step that runs, or not at all. */
export const changeSessionConfiguration = request(
  'B_CHANGE_SESSION_CONFIGURATION',
  (selection: SessionConfigurationSelection) => ({ selection }),
);
