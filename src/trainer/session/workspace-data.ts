/*
 * Loads two lists of a workspace into the store, snippets and database connections. Each thunk
 * marks its list as requested, then gives fetchList the query, the receiver and a thunk for asking
 * again. Snippets that arrive for the first time are also dispatched one by one, together with the
 * variables of the present test.
 */
import { allPages, type VornApiWrapper } from '../../api/client/index.ts';
import type { Snippet } from '../../api/models/index.ts';
import { fetchList } from '../host/service-data.ts';
import type { Thunk } from '../store/action.ts';
import { getPresentVariableState, isListMissing } from '../store/selectors.ts';
import {
  receiveDatabaseConnections,
  requestDatabaseConnections,
} from '../store/slices/database-connection.ts';
import {
  receiveNewSnippet,
  receiveSnippetsByWorkspace,
  requestSnippetsByWorkspace,
} from '../store/slices/snippets.ts';

export const fetchSnippetsInWorkspace =
  (workspaceId: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    // Must be read before the request is dispatched, so that it tells how the list stood before
    // this fetch.
    const wasMissing = isListMissing(getState(), 'snippets');
    dispatch(requestSnippetsByWorkspace());
    const query = (api: VornApiWrapper) =>
      allPages(
        cursor => api.snippets.querySnippets(workspaceId, undefined, undefined, undefined, cursor),
        page => page.snippets,
      );
    const receive = (snippets: Snippet[]) => {
      dispatch(receiveSnippetsByWorkspace(snippets));
      // When the list was there before, it is only replaced; the steps are not gone through again.
      if (!wasMissing) return;
      // The steps of the test were read without them.
      const { variables } = getPresentVariableState(getState());
      // The variables are read once, after the list is in the store, so each snippet is matched
      // with the same set.
      for (const snippet of snippets) dispatch(receiveNewSnippet(snippet, variables));
    };
    const again = () => fetchSnippetsInWorkspace(workspaceId);
    await dispatch(fetchList('snippets', { query, receive, again }));
  };

export const fetchDatabaseConnections =
  (workspaceId: string): Thunk<Promise<void>> =>
  async dispatch => {
    dispatch(requestDatabaseConnections());
    const query = async (api: VornApiWrapper) => {
      // One call without a cursor, unlike the snippets; an answer without a list counts as no
      // connections.
      const answer = await api.databaseConnections.queryDatabaseConnections(workspaceId);
      return answer.database_connections ?? [];
    };
    await dispatch(
      fetchList('databases', {
        query,
        receive: connections => dispatch(receiveDatabaseConnections(connections)),
        again: () => fetchDatabaseConnections(workspaceId),
      }),
    );
  };
