import type { TriggerMatcher } from './trigger-matcher.ts';

interface SuggestionRow {
  key: string;
  matchPrefix: string;
  /** The whole label, and what of it is still to be typed. */
  option: string;
  suggestion: string;
  trigger: string;
  optionSuffix: string;
}

/** Empty when there is nothing to offer. */
export interface SuggestionState {
  rowData?: SuggestionRow[];
  selectedIndex?: number;
}

/** What fits the text before the caret. The row that was selected stays so for as long as it is offered. */
export function buildAutosuggestRows(
  text: string,
  matcher: TriggerMatcher,
  previous: SuggestionState = {},
): SuggestionState {
  const selectedKey = previous.rowData?.[previous.selectedIndex ?? -1]?.key;
  const rowData = matcher.match(text).flatMap(({ id, matchPrefix, matchedOptionLabels, optionSuffix = '' }) =>
    matchedOptionLabels.map(option => ({
      key: `${id}-${option}`,
      matchPrefix,
      option,
      suggestion: option.slice(matchPrefix.length),
      trigger: id,
      optionSuffix,
    })),
  );
  if (!rowData.length) return {};
  const selectedIndex = rowData.findIndex(({ key }) => key === selectedKey);
  return { rowData, selectedIndex: Math.max(0, selectedIndex) };
}

export const rowHeight = 36;
const maxVisibleRows = 5;
const widthOfCharacter = 12;
const minWidth = 150;
const maxWidth = 400;

export function computeSuggestionListSize(rows: readonly { option: string }[]) {
  const longest = Math.max(0, ...rows.map(({ option }) => option.length));
  return {
    itemCount: rows.length,
    listHeight: Math.min(rows.length, maxVisibleRows) * rowHeight,
    listWidth: Math.min(maxWidth, Math.max(minWidth, longest * widthOfCharacter)),
  };
}
