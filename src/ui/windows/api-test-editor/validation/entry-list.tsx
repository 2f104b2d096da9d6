/*
 * Renders the entries as a list that can be reordered, with at most one card open, and matches
 * each assertion with its result from the last run. The list does not change its entries in place:
 * moving, editing and deleting each build a new array and pass it to onChange. Which card is open
 * is held here by id, so it survives a reorder.
 */
import { useState } from 'react';
import { describeAssertion } from '../../../../api-tests/document/assertions.ts';
import { checkAsText } from '../../../../api-tests/document/items.ts';
import type {
  Assertion,
  StepExecutionResult,
  VariableAssignment,
} from '../../../../api-tests/document/types.ts';
import { DraggableList, DraggableListItem } from '../../../kit/draggable-list.tsx';
import { reorderList } from '../../../kit/reorder-list.ts';
import { EntryCard } from './entry-card.tsx';
import styles from './validation.module.css';

export type Entry = Assertion | VariableAssignment;

interface EntryListProps {
  label: string;
  entries: readonly Entry[];
  onChange: (entries: Entry[]) => void;
  apiStepExecutionResult: StepExecutionResult | undefined;
  flowIndex: number;
  readOnly: boolean;
  /** Id of the entry that was just added. */
  added: string | undefined;
  empty: string | undefined;
}

/** Assertions, or variables that take a value of the answer. */
export function EntryList({
  label,
  entries,
  onChange,
  apiStepExecutionResult,
  flowIndex,
  readOnly,
  added,
  empty,
}: EntryListProps) {
  const [opened, setOpened] = useState<string>();
  // Starts out equal to added, so a list that mounts later does not reopen the entry that was
  // added before it mounted.
  const [seen, setSeen] = useState(added);
  // Adjusts the state while rendering instead of in an effect, so the cards are not first mounted
  // with the old state. A new card has to be open when it mounts, because its focus effect runs
  // just that once.
  if (added !== seen) {
    setSeen(added);
    setOpened(added);
  }
  // The owner passes no text in read-only mode, and an empty list then renders nothing at all.
  if (!entries.length) return empty ? <p className={styles.empty}>{empty}</p> : null;
  const outcomes = outcomesOf(entries, apiStepExecutionResult);
  return (
    <section aria-label={label}>
      <DraggableList
        className={styles.list ?? ''}
        length={entries.length}
        onMove={(from, to) => onChange(reorderList(entries, from, to))}
      >
        {entries.map((entry, index) => (
          <DraggableListItem
            key={entry.id}
            draggableId={entry.id}
            index={index}
            renderContent={handle => (
              <EntryCard
                {...{ entry, handle, readOnly, flowIndex, apiStepExecutionResult }}
                outcome={outcomes[index]}
                isOpen={opened === entry.id && !readOnly}
                setOpen={isOpen => setOpened(isOpen ? entry.id : undefined)}
                onChange={fields => onChange(entries.with(index, { ...entry, ...fields }))}
                onDelete={() => onChange(entries.toSpliced(index, 1))}
              />
            )}
          />
        ))}
      </DraggableList>
    </section>
  );
}

/** Results come under the names of their checks; equal names follow in their order. */
function outcomesOf(entries: readonly Entry[], result: StepExecutionResult | undefined) {
  // Without an answer nothing was checked.
  if (!result?.response) return [];
  // A copy, because matched results are taken out of it below and the execution result must stay
  // as it is.
  const left = [...result.assertions];
  // The checks as they were worded when the test ran, one per line; undefined if the result does
  // not carry them.
  const asRun = result.checks?.split('\n');
  return entries.map(entry => {
    // An assertion edited since the run is no longer among those lines and gets no outcome instead
    // of an outdated one. Without recorded lines the comparison with false fails, and matching
    // goes by name alone.
    if (!('assertType' in entry) || asRun?.includes(checkAsText(entry)) === false) return undefined;
    const name = describeAssertion(entry);
    const index = left.findIndex(({ assertion, error }) => (error?.test ?? assertion) === name);
    // Taking the result out makes equal names pair up in order: with results A, B, A, the first
    // entry named A gets the first result and the second gets the third.
    return index < 0 ? undefined : left.splice(index, 1)[0];
  });
}
