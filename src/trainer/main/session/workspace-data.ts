/*
 * Thunks that bring a workspace's snippets and database connections into the state. Each announces
 * the request, fetches through a shared helper and dispatches what was received. A failed fetch is
 * reported and ends as an empty list, so the announced request is followed by a receipt either
 * way.
 */
import type { VornApiWrapper } from '../../../api/client/index.ts';
import type { Snippet } from '../../../api/models/index.ts';
import { RollbarUtil } from '../../../model/page/index.ts';
import type { Thunk } from '../../store/actions.ts';
import {
  receiveDatabaseConnections,
  requestDatabaseConnections,
} from '../../store/slices/database-connection.ts';
import { receiveSnippetsByWorkspace, requestSnippetsByWorkspace } from '../../store/slices/snippets.ts';
import { trainerPorts } from '../ports.ts';

export const fetchSnippetsInWorkspace =
  (workspaceId: string): Thunk<Promise<void>> =>
  async dispatch => {
    dispatch(requestSnippetsByWorkspace());
    const snippets = await orNone('snippets', async api => {
      const found: Snippet[] = [];
      let cursor: string | undefined;
      do {
        const page = await api.snippets.querySnippets(workspaceId, undefined, undefined, undefined, cursor);
        found.push(...(page.snippets ?? []));
        // Null and an empty cursor both end the loop. Pages with the cursors a, b and null take
        // three queries, sent with undefined, a and b.
        cursor = page.cursor || undefined;
      } while (cursor);
      return found;
    });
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

/** A session can be trained without them, and nobody is left waiting for them. */
async function orNone<Item>(what: string, query: (api: VornApiWrapper) => Promise<Item[]>): Promise<Item[]> {
  try {
    // The inner await matters: without it a rejected query would leave this function past the
    // catch.
    return await query(await trainerPorts().service.api());
  } catch (error) {
    RollbarUtil.error(`The ${what} of the workspace could not be fetched`, error);
    // Pages fetched before the failure are lost too, because the query gathers them in a list of
    // its own.
    return [];
  }
}
