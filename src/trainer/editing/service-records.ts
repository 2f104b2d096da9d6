import type { DatabaseQueryExecution } from '../../api/models/index.ts';
import { messageOf, RollbarUtil } from '../../model/page/index.ts';
import { trainerPorts } from '../host/ports.ts';
import type { Thunk } from '../store/action.ts';
import { answer } from '../store/background-requests.ts';
import {
  backgroundCreateDatabaseQueryExecution,
  backgroundGetDatabaseQueryExecution,
  DatabaseActionTypes,
} from '../store/slices/database-connection.ts';
import { receiveDeployment, requestDeployment } from '../store/slices/deployments.ts';

const fetchDeployment =
  ({ deploymentId }: { deploymentId: string }): Thunk<Promise<void>> =>
  async dispatch => {
    const { deployments } = await trainerPorts().service.api();
    dispatch(receiveDeployment(await deployments.getDeployment(deploymentId)));
  };

/** The service runs the query against the workspace's database; windows ask for the result until it is there. */
const createQueryExecution =
  ({ request }: { request: DatabaseQueryExecution }): Thunk<Promise<void>> =>
  async dispatch => {
    dispatch({ type: DatabaseActionTypes.START_QUERY_EXECUTION, request });
    try {
      const { databaseQueryExecutions } = await trainerPorts().service.api();
      const execution = await databaseQueryExecutions.runDatabaseQuery(request);
      dispatch({ type: DatabaseActionTypes.RECEIVE_QUERY_EXECUTION, execution });
    } catch (error) {
      RollbarUtil.error('A database query could not be started', error);
      dispatch({ type: DatabaseActionTypes.QUERY_EXECUTION_FAILED, error: messageOf(error) });
    }
  };

const refreshQueryExecution =
  ({ id }: { id: string }): Thunk<Promise<void>> =>
  async dispatch => {
    try {
      const { databaseQueryExecutions } = await trainerPorts().service.api();
      const execution = await databaseQueryExecutions.getQueryExecution(id);
      dispatch({ type: DatabaseActionTypes.RECEIVE_QUERY_EXECUTION, execution });
    } catch (error) {
      // The next request may succeed.
      RollbarUtil.warning(`The state of a database query could not be read: ${messageOf(error)}`);
    }
  };

export function answerServiceRecordRequests(): void {
  answer(requestDeployment, fetchDeployment);
  answer(backgroundCreateDatabaseQueryExecution, createQueryExecution);
  answer(backgroundGetDatabaseQueryExecution, refreshQueryExecution);
}
