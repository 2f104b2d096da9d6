import type { VornApiWrapper } from '../../../api/client/index.ts';
import { RollbarUtil } from '../../../model/page/index.ts';
import { trainerPorts } from '../ports.ts';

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

/** The items of all pages that a query has. */
export async function allPages<Page extends { cursor?: string | null }, Item>(
  query: (cursor: string | undefined) => Promise<Page>,
  itemsOf: (page: Page) => Item[] | null | undefined,
): Promise<Item[]> {
  const found: Item[] = [];
  let cursor: string | undefined;
  do {
    const page = await query(cursor);
    found.push(...(itemsOf(page) ?? []));
    cursor = page.cursor || undefined;
  } while (cursor);
  return found;
}
