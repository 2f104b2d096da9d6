import { allPages } from '../../api/client/index.ts';
import { orNone } from '../host/service-data.ts';
import type { Thunk } from '../store/action.ts';
import {
  receiveDatabaseConnections,
  requestDatabaseConnections,
} from '../store/slices/database-connection.ts';
import { receiveSnippetsByWorkspace, requestSnippetsByWorkspace } from '../store/slices/snippets.ts';

export const fetchSnippetsInWorkspace =
  (workspaceId: string): Thunk<Promise<void>> =>
  async dispatch => {
    dispatch(requestSnippetsByWorkspace());
    const snippets = await orNone('snippets', api =>
      allPages(
        cursor => api.snippets.querySnippets(workspaceId, undefined, undefined, undefined, cursor),
        page => page.snippets,
      ),
    );
    dispatch(receiveSnippetsByWorkspace(snippets));
  };

export const fetchDatabaseConnections =
  (workspaceId: string): Thunk<Promise<void>> =>
  async dispatch => {
    dispatch(requestDatabaseConnections());
    const connections = await orNone('database connections', async api => {
      const answer = await api.databaseConnections.queryDatabaseConnections(workspaceId);
      return answer.database_connections ?? [];
    });
    dispatch(receiveDatabaseConnections(connections));
  };
