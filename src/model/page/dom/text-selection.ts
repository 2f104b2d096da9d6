/** Compared by its ends: its text changes with what the page moves. */
export type SelectionEnds = readonly unknown[];

export function selectionEnds(): SelectionEnds {
  const { anchorNode, anchorOffset, focusNode, focusOffset } = getSelection() ?? {};
  return [anchorNode, anchorOffset, focusNode, focusOffset];
}

export const hasSelectedSince = (before: SelectionEnds = []): boolean =>
  getSelection()?.isCollapsed === false && selectionEnds().some((end, at) => end !== before[at]);

/** The browser tells of what is selected in a field by the field alone, but for numbers and addresses. */
export function hasSelectedText(field: HTMLElement): boolean {
  const { selectionStart = null, selectionEnd } = field as HTMLInputElement;
  return selectionStart === null ? String(getSelection()) !== '' : selectionStart !== selectionEnd;
}
