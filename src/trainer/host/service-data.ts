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

interface ListFetch<Item> {
  query: Query<Item>;
  /** Nothing of another session comes here. */
  receive: (items: Item[]) => void | Promise<void>;
  again: () => BackgroundRequest | Thunk<unknown>;
}

const repetitions = new Map<WorkspaceList, NodeJS.Timeout>();

/** The same for what forms offer: they can tell that it is missing, and it is fetched `again` until it is there. */
export const fetchList =
  <Item>(list: WorkspaceList, { query, receive, again }: ListFetch<Item>): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isSessionOpen = watchSession(getState);
    let isMissing = false;
    const items = await orNone(list, query, () => {
      isMissing = true;
    });
    if (!isSessionOpen()) return;
    if (isListMissing(getState(), list) !== isMissing) {
      const others = (getTrainingSessionState(getState()).missingLists ?? []).filter(other => other !== list);
      dispatch(updateTrainingSession({ missingLists: isMissing ? [...others, list] : others }));
    }
    // Whoever has asked in between has begun no second row of repetitions.
    clearTimeout(repetitions.get(list));
    if (isMissing) {
      const repeat = () => isSessionOpen() && dispatch(again() as BackgroundRequest);
      repetitions.set(list, setTimeout(repeat, nextAttemptMs).unref());
    }
    await receive(items);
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
