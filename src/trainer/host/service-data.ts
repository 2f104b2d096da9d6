import type { VornApiWrapper } from '../../api/client/index.ts';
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
