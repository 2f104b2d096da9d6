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
