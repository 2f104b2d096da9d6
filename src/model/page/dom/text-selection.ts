/** Compared by its ends: its text changes with what the page moves. */
export type SelectionEnds = readonly unknown[];

export function selectionEnds(): SelectionEnds {
  const { anchorNode, anchorOffset, focusNode, focusOffset } = getSelection() ?? {};
  return [anchorNode, anchorOffset, focusNode, focusOffset];
}

export const hasSelectedSince = (before: SelectionEnds = []): boolean =>
  getSelection()?.isCollapsed === false && selectionEnds().some((end, at) => end !== before[at]);
