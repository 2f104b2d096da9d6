/*
 * Shows the search field with its count of results and leads from one result to the next. The
 * query is kept twice, in local state for the field and in the store for others, while the
 * position among the results lives in the store alone. Results are worked out from the flow's
 * steps and not from the shown rows, so a result may have no row yet; showResult then opens its
 * flow first. The current step is reported upwards through onCurrentResult.
 */
import { type KeyboardEvent, type RefObject, useEffect, useMemo, useState } from 'react';
import type { VirtuosoHandle } from 'react-virtuoso';
import type { StepIndex } from '../../../model/steps/index.ts';
import { updateSearchStepsTableStateAction } from '../../../trainer/store/actions/step-search.ts';
import { getFlowSteps, getVariables } from '../../../trainer/store/selectors.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { TextField } from '../../kit/text-field.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { buildStepListEntries, type StepListEntry } from '../steps/list-entries.ts';
import type { StepRow } from '../steps/step-rows.ts';
import { useLanguage } from '../steps/use-step-words.ts';
import { findSteps, showResult } from './step-search.ts';
import styles from './step-search-bar.module.css';

interface StepSearchBarProps {
  /** The rows that are shown. */
  rows: readonly StepRow[];
  list: RefObject<VirtuosoHandle | null>;
  onCurrentResult: (stepIndex: StepIndex | undefined) => void;
}

/** No position is ever the cursor's: the search is for steps. */
const NOWHERE = [-1];

/** Finds steps by their text, also inside collapsed flows. */
export function StepSearchBar({ rows, list, onCurrentResult }: StepSearchBarProps) {
  const text = useText('trainer');
  const language = useLanguage();
  const dispatch = useAppDispatch();
  const variables = useAppSelector(getVariables);
  const flowSteps = useAppSelector(getFlowSteps);
  const { searchQuery, currentResultIndex } = useAppSelector(state => state.training.searchStepsTableState);
  // The store answers a moment later, and a field must not wait for that.
  const [query, setQuery] = useState(searchQuery);

  // Kept apart from the search below, so that typing runs only the search again and does not
  // rebuild the entries.
  const entries = useMemo(
    () => buildStepListEntries(variables, flowSteps, [], NOWHERE, undefined, true),
    [variables, flowSteps],
  );
  const results = useMemo(
    () => (query ? findSteps(entries, query, language) : []),
    [entries, query, language],
  );
  const count = results.length;
  // The stored position can lie beyond the end when the steps change: position 4 with 3 results
  // becomes 2. Without results it is -1, and there is no current step.
  const current = Math.min(currentResultIndex, count - 1);
  const currentStep = results[current]?.stepIndex;
  // The cleanup takes the report back, so that no step stays marked as current once the bar is
  // gone.
  useEffect(() => {
    onCurrentResult(currentStep);
    return () => onCurrentResult(undefined);
  }, [currentStep, onCurrentResult]);
  const show = (result: StepListEntry) => showResult(result, rows, list, dispatch);

  const search = (next: string) => {
    setQuery(next);
    dispatch(
      updateSearchStepsTableStateAction(
        next ? { currentResultIndex: 0, searchQuery: next, showSearchBar: true } : { searchQuery: '' },
      ),
    );
    // Searched anew for the text just typed, because the results of this render still belong to
    // the query before it.
    const [first] = next ? findSteps(entries, next, language) : [];
    if (first) show(first);
  };
  const move = (by: 1 | -1) => {
    if (!count) return;
    // Adding the count keeps the sum from being negative. Of 3 results, a step back from 0 gives
    // 2, and a step on from 2 gives 0.
    const next = (current + by + count) % count;
    // When the result lies in a collapsed flow, show only opens the flow and returns false. The
    // position then stays, and the next press gets there.
    if (show(results[next]!)) dispatch(updateSearchStepsTableStateAction({ currentResultIndex: next }));
  };
  const handleKey = (event: KeyboardEvent) => {
    // While an input method is composing, Enter and Escape belong to it and not to the search.
    if (event.nativeEvent.isComposing) return;
    if (event.key === 'Enter') move(event.shiftKey ? -1 : 1);
    // useSearchMarks reads the same flag and drops its marks along with the bar.
    if (event.key === 'Escape') dispatch(updateSearchStepsTableStateAction({ showSearchBar: false }));
  };

  return (
    <search className={styles.bar}>
      <TextField
        autoFocus
        placeholder={text('search.bar.placeholder')}
        ariaLabel={text('search.bar.placeholder')}
        value={query}
        onChange={event => search(event.target.value)}
        onKeyDown={handleKey}
      />
      <span className={styles.results} role="status">
        {count
          ? text('search.bar.results', { resultNumber: current + 1, totalResults: count })
          : query && text('search.bar.no.results')}
      </span>
      <IconButton
        size="sm"
        iconName="arrowUpward"
        ariaLabel={text('search.bar.previous')}
        disabled={!count}
        onClick={() => move(-1)}
      />
      <IconButton
        size="sm"
        iconName="arrowDownward"
        ariaLabel={text('search.bar.next')}
        disabled={!count}
        onClick={() => move(1)}
      />
    </search>
  );
}
