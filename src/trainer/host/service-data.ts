import { allPages, type VornApiWrapper } from '../../api/client/index.ts';
import { RollbarUtil } from '../../model/page/index.ts';
import { trainerPorts } from './ports.ts';

/** A session can be trained without what could not be fetched, and nobody is left waiting for it. */
export async function orNone<Item>(
  what: string,
  query: (api: VornApiWrapper) => Promise<Item[]>,
): Promise<Item[]> {
  try {
    return await query(await trainerPorts().service.api());
  } catch (error) {
    RollbarUtil.error(`The ${what} of the workspace could not be fetched`, error);
    return [];
  }
}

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
