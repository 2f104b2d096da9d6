import { allPages, type VornApiWrapper } from '../../api/client/index.ts';
import { RollbarUtil } from '../../model/page/index.ts';
import type { BackgroundRequest, Thunk } from '../store/action.ts';
import { getTrainingSessionState, isListMissing, watchSession } from '../store/selectors.ts';
import { updateTrainingSession, type WorkspaceList } from '../store/slices/training.ts';
import { trainerPorts } from './ports.ts';

type Query<Item> = (api: VornApiWrapper) => Promise<Item[]>;

/** A session can be trained without what could not be fetched, and nobody is left waiting for it. */
export async function orNone<Item>(what: string, query: Query<Item>, onFailure = () => {}): Promise<Item[]> {
  try {
    return await query(await trainerPorts().service.api());
  } catch (error) {
    RollbarUtil.error(`The ${what} of the workspace could not be fetched`, error);
    onFailure();
    return [];
  }
}

const nextAttemptMs = 10_000;

/** The same for what forms offer: they can tell that it is missing, and it is fetched `again` until it is there. */
export const listOrNone =
  <Item>(
    list: WorkspaceList,
    query: Query<Item>,
    again: () => BackgroundRequest | Thunk<unknown>,
  ): Thunk<Promise<Item[]>> =>
  async (dispatch, getState) => {
    const isSessionOpen = watchSession(getState);
    let isMissing = false;
    const items = await orNone(list, query, () => {
      isMissing = true;
    });
    if (!isSessionOpen()) return items;
    if (isListMissing(getState(), list) !== isMissing) {
      const others = (getTrainingSessionState(getState()).missingLists ?? []).filter(other => other !== list);
      dispatch(updateTrainingSession({ missingLists: isMissing ? [...others, list] : others }));
    }
    if (isMissing) {
      setTimeout(() => isSessionOpen() && dispatch(again() as BackgroundRequest), nextAttemptMs).unref();
    }
    return items;
  };

/** Where tests and flows lie. */
export interface Place {
  workspaceId: string;
  branchName: string;
}

export const queryAllFlows =
  ({ workspaceId, branchName }: Place, { flowType, reusable }: { flowType?: string; reusable?: boolean }) =>
  ({ flows }: VornApiWrapper) =>
    allPages(
      cursor =>
        flows.queryFlows(
          workspaceId,
          flowType,
          reusable,
          undefined,
          undefined,
          branchName,
          undefined,
          undefined,
          cursor,
        ),
      page => page.flows,
    );

export const queryAllTests =
  ({ workspaceId, branchName }: Place) =>
  ({ tests }: VornApiWrapper) =>
    allPages(
      cursor =>
        tests.queryTests(
          workspaceId,
          undefined,
          undefined,
          undefined,
          branchName,
          undefined,
          undefined,
          cursor,
        ),
      page => page.journeys,
    );
