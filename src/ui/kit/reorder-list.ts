/** A copy in which one item stands elsewhere. */
export function reorderList<Item>(list: readonly Item[], fromIndex: number, toIndex: number): Item[] {
  const copy = [...list];
  copy.splice(toIndex, 0, ...copy.splice(fromIndex, 1));
  return copy;
}
