/*
 * Chooses an option of a select element by value, text, position or index, and reports success or
 * a message for the user. `selectOption` fills variables into the wanted texts and sends the
 * events, while `choose` tries the ways in that order and sets the selection. The change event is
 * sent only after an option was taken.
 */
import { humanizeOrdinal } from '../../../find/index.ts';
import {
  compactWhitespace,
  getIntegerFromString,
  getVariableNameFromLoneVariablePattern,
  PATTERN_REGEXP,
  QUOTED_BRACES,
  resolveVariableValue,
} from '../../../model/page/index.ts';

interface OptionSelector {
  value?: string;
  text?: string;
  /** Counted from 1. */
  position?: string | number;
  /**
   * Counted from 0, so position 3 and index 2 are the same option.
   */
  index?: number;
}

type SelectionResult = { success: true } | { success: false; message: string };

type Variables = Readonly<Record<string, { value?: unknown }>>;

/** Chooses an option as a person would, and lets the page know. */
export function selectOption(
  select: HTMLSelectElement,
  selectOptionType: 'any' | 'exact',
  selector: OptionSelector,
  variables: Variables = {},
): SelectionResult {
  const resolved = (text: string) =>
    text.replace(PATTERN_REGEXP, pattern => {
      if (pattern === QUOTED_BRACES) return '{{';
      const name = getVariableNameFromLoneVariablePattern(pattern);
      // Only null and undefined leave the pattern as it was written; a value of 0 becomes "0".
      return String((name && resolveVariableValue(name, variables)) ?? pattern);
    });
  select.focus();
  select.dispatchEvent(new Event('input', { bubbles: true }));
  const problem = choose(select, selectOptionType, selector, resolved);
  if (problem) return { success: false, message: problem };
  select.dispatchEvent(new Event('change', { bubbles: true }));
  select.blur();
  return { success: true };
}

/** Gives what went wrong. What is named first counts; the others are for pages that have changed. */
function choose(
  select: HTMLSelectElement,
  type: 'any' | 'exact',
  { value, text, position, index }: OptionSelector,
  resolved: (text: string) => string,
): string | undefined {
  const options = [...select.options];
  let isChosen = false;
  let lastTried: unknown;
  // Ignores places that do not exist, among them the -1 of a search without a result, so that the
  // next way gets its turn.
  const take = (at: number) => {
    if (at < 0 || at >= options.length) return;
    select.selectedIndex = at;
    isChosen = true;
  };
  // Moves away from the first option if there is another, so that the choice is a change: from 0
  // to 1, from 3 to 0.
  if (type === 'any') take(options.length > 1 && select.selectedIndex === 0 ? 1 : 0);
  if (value) {
    lastTried = resolved(value);
    take(options.findIndex(option => option.value === lastTried));
  }
  if (!isChosen && text) {
    lastTried = resolved(text);
    const wanted = compactWhitespace(String(lastTried));
    take(options.findIndex(option => compactWhitespace(option.text) === wanted));
  }
  if (!isChosen && position) {
    const written = resolved(String(position));
    const place = getIntegerFromString(written);
    // Ends the search at once, even if an index is given.
    if (place === null) return `Could not parse "${written}" into int`;
    lastTried = `${humanizeOrdinal(place, true)} option`;
    take(place - 1);
  }
  // Tested by type, because 0 is a valid index and would fail a test for truth.
  if (!isChosen && typeof index === 'number') {
    take(index);
    return isChosen ? undefined : `Could not select index "${index}"`;
  }
  return isChosen ? undefined : `Could not select "${lastTried ?? ''}"`;
}
