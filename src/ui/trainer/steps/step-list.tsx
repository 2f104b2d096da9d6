import {
  type HTMLAttributes,
  type Ref,
  type RefObject,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
} from 'react';
import {
  type ItemProps,
  type ListProps,
  type StateSnapshot,
  Virtuoso,
  type VirtuosoHandle,
} from 'react-virtuoso';
import { getFlowSteps, getVariables } from '../../../trainer/store/selectors.ts';
import { useAppSelector, useNextStepIndex } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useTrainerSettings } from '../toolbars/trainer-settings.ts';
import { buildStepListEntries, type StepListEntry } from './list-entries.ts';
import styles from './step-list.module.css';
import { StepMenu } from './step-menu.tsx';
import { StepRowView } from './step-row.tsx';
import { type StepRow, toStepRows } from './step-rows.ts';

const ROW_HEIGHT = 34;

/** The entries that are shown, and their rows. */
export function useStepRows(): { entries: StepListEntry[]; rows: StepRow[] } {
  const variables = useAppSelector(getVariables);
  const flowSteps = useAppSelector(getFlowSteps);
  const cursor = useNextStepIndex();
  const before = useRef<StepRow[]>([]);
  return useMemo(() => {
    const entries = buildStepListEntries(variables, flowSteps, [], cursor);
    before.current = toStepRows(entries, flowSteps, before.current);
    return { entries, rows: before.current };
  }, [variables, flowSteps, cursor]);
}

interface StepListProps {
  rows: StepRow[];
  handle: RefObject<VirtuosoHandle | null>;
  /** Where the list was scrolled to when a form took its place. */
  lastPlace: RefObject<StateSnapshot | undefined>;
}

export function StepList({ rows, handle, lastPlace }: StepListProps) {
  useFollowCursor(rows, handle);
  useLayoutEffect(() => {
    const list = handle.current;
    return () =>
      list?.getState(place => {
        lastPlace.current = place;
      });
  }, [handle, lastPlace]);
  return (
    <StepMenu>
      <Virtuoso
        ref={handle}
        className={styles.list ?? ''}
        data={rows}
        components={components}
        defaultItemHeight={ROW_HEIGHT}
        increaseViewportBy={ROW_HEIGHT * 6}
        restoreStateFrom={lastPlace.current}
        computeItemKey={(_, row) => row.key}
        itemContent={(at, row) => <StepRowView row={row} isLast={at === rows.length - 1} />}
      />
    </StepMenu>
  );
}

/** Keeps the cursor in sight, unless the user has switched that off. What is in sight stays where it is. */
function useFollowCursor(rows: readonly StepRow[], handle: StepListProps['handle']): void {
  const { autoscroll } = useTrainerSettings();
  const at = rows.findIndex(row => row.cursor !== undefined);
  useEffect(() => {
    if (autoscroll && at >= 0) handle.current?.scrollIntoView({ index: at, behavior: 'auto' });
  }, [autoscroll, at, handle]);
}

const components = {
  List: ({ ref, ...list }: ListProps & { ref?: Ref<HTMLDivElement> }) => {
    const text = useText('trainer');
    return <ul {...list} ref={ref as Ref<any>} className={styles.rows} aria-label={text('trainer.steps')} />;
  },
  Item: ({ item: _, ...item }: ItemProps<StepRow>) => <li {...(item as HTMLAttributes<HTMLLIElement>)} />,
  Header: () => <div className={styles.edge} />,
  Footer: () => <div className={styles.edge} />,
};
