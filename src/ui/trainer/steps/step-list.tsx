import {
  type HTMLAttributes,
  type Ref,
  type RefObject,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import {
  type ItemProps,
  type ListProps,
  type StateSnapshot,
  Virtuoso,
  type VirtuosoHandle,
} from 'react-virtuoso';
import { focusInputContainer } from '../../../trainer/store/actions/step-list.ts';
import {
  getFlowSteps,
  getVariables,
  isMobileTrainingSession,
  isReplayActive,
} from '../../../trainer/store/selectors.ts';
import { useAppSelector, useIsRecordingSteps, useNextStepIndex } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useTrainerSettings } from '../toolbars/trainer-settings.ts';
import { buildStepListEntries, type StepListEntry } from './list-entries.ts';
import { useMoveByKey } from './move-step.ts';
import { isFlowToName } from './new-flow.ts';
import styles from './step-list.module.css';
import { StepMenu } from './step-menu.tsx';
import { StepRowView } from './step-row.tsx';
import { type StepRow, toStepRows } from './step-rows.ts';

const ROW_HEIGHT = 34;
/** A new test begins with the size of its window and its address, or with the start of its app. */
const ownSteps = { browser: 2, mobile: 1 };
/** Until then a row that was out of sight counts with the usual height, and a long way ends a little off. */
const framesUntilMeasured = 4;
const framesUntilBack = 12;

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

/** Where the list was scrolled to, and the row with the cursor. */
export interface ListPlace extends StateSnapshot {
  cursor: number;
}

interface StepListProps {
  rows: StepRow[];
  handle: RefObject<VirtuosoHandle | null>;
  /** From when a form took the place of the list. */
  lastPlace: RefObject<ListPlace | undefined>;
}

export function StepList({ rows, handle, lastPlace }: StepListProps) {
  const scroller = useRef<HTMLElement>(null);
  const [isShown, setShown] = useState(false);
  const cursor = rows.findLastIndex(row => row.cursor !== undefined);
  // Its row asks for the name, and may lie far above the cursor.
  const toName = rows.findIndex(row => row.kind === 'start_flow' && isFlowToName(row.step));
  const followed = toName < 0 ? cursor : toName;
  const isBack = useFormerPlace(lastPlace.current?.scrollTop ?? 0, scroller);
  useFollowCursor(isShown && isBack ? followed : -1, handle, scroller, lastPlace.current?.cursor);
  const latestCursor = useRef(cursor);
  latestCursor.current = cursor;
  useLayoutEffect(() => {
    const list = handle.current;
    return () =>
      list?.getState(place => {
        lastPlace.current = { ...place, cursor: latestCursor.current };
      });
  }, [handle, lastPlace]);
  const position = useMoveByKey(rows);
  const text = useText('common');
  return (
    <StepMenu>
      <Virtuoso
        ref={handle}
        scrollerRef={element => {
          scroller.current = element as HTMLElement | null;
        }}
        className={styles.list ?? ''}
        // The panel around it has the keys of the list.
        tabIndex={-1}
        data={rows}
        components={components}
        defaultItemHeight={ROW_HEIGHT}
        increaseViewportBy={ROW_HEIGHT * 6}
        // Only the heights: its own way back takes longer, and would undo that to the cursor.
        restoreStateFrom={lastPlace.current && { ...lastPlace.current, scrollTop: 0 }}
        rangeChanged={() => setShown(true)}
        computeItemKey={(_, row) => row.key}
        itemContent={(at, row) => (
          <>
            {/* Parts of the rows, so that a cursor at the edge comes into sight with them. */}
            {at === 0 && <div className={styles.edge} data-testid="list-edge" />}
            <StepRowView row={row} isLast={at === rows.length - 1} />
            {at === rows.length - 1 && <div className={styles.end} />}
            {at === rows.length - 1 && <Invitation after={rows.length} />}
          </>
        )}
      />
      <span role="status" className="visually-hidden">
        {position !== undefined && text('list.moved', { position, count: rows.length })}
      </span>
    </StepMenu>
  );
}

/** The list scrolls back as soon as its rows are there, as far as they reach. */
function useFormerPlace(scrollTop: number, scroller: RefObject<HTMLElement | null>): boolean {
  const wanted = useRef(scrollTop).current;
  const [isBack, setBack] = useState(wanted === 0);
  useEffect(() => {
    let frame = 0;
    const goBack = (framesLeft: number): void => {
      const place = scroller.current!;
      place.scrollTop = wanted;
      if (framesLeft === 0 || Math.abs(place.scrollTop - wanted) < 1) setBack(true);
      else frame = requestAnimationFrame(() => goBack(framesLeft - 1));
    };
    if (wanted) goBack(framesUntilBack);
    return () => cancelAnimationFrame(frame);
  }, [wanted, scroller]);
  return isBack;
}

/**
 * Keeps the row with the cursor in sight, and the steps on both sides of it, unless the user has switched that off.
 * What is in sight stays where it is, and so does a list that comes back with its cursor where it was.
 */
function useFollowCursor(
  at: number,
  handle: StepListProps['handle'],
  scroller: RefObject<HTMLElement | null>,
  lastCursor: number | undefined,
): void {
  const { autoscroll } = useTrainerSettings();
  const isRunning = useAppSelector(isReplayActive);
  const followed = useRef(lastCursor);
  const leftFor = useRef<number>(undefined);
  // What a run says takes room from the list.
  const height = useHeight(scroller, at >= 0);
  const lastHeight = useRef(0);
  /** Where the list was brought to until its rows are measured: a message may come meanwhile. */
  const broughtTo = useRef<number>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the end of a run moves nothing
  useEffect(() => {
    if (!autoscroll || at < 0) return;
    const before = followed.current ?? at;
    const hasMoved = followed.current !== at;
    followed.current = at;
    // A step above was played by itself: how it went is of interest, not where the recording goes on.
    const isBack = at === leftFor.current && at > before + 1 && !isRunning;
    if (at < before) leftFor.current = before;
    if (isBack) return;
    if (hasMoved) broughtTo.current = scroller.current!.scrollTop;
    const heightBefore = lastHeight.current;
    let frame = 0;
    const follow = (framesLeft: number): void => {
      handle.current?.scrollIntoView({
        index: at,
        behavior: 'auto',
        calculateViewLocation: ({ itemTop, itemBottom }) => {
          // The list itself learns only later that it was scrolled, or has another height, and repeats a scroll of its
          // own when somebody has scrolled on.
          const place = scroller.current!;
          const { scrollTop: top, clientHeight } = place;
          // Somebody has scrolled away from it; what a message has just covered was in sight.
          const bottomBefore = top + Math.max(heightBefore, clientHeight);
          const isOnWay = Math.abs(top - (broughtTo.current ?? Infinity)) < ROW_HEIGHT;
          if (!isOnWay && (itemBottom <= top || itemTop >= bottomBefore)) return null;
          if (itemTop - ROW_HEIGHT < top) place.scrollTop = itemTop - ROW_HEIGHT;
          else if (itemBottom > top + clientHeight) place.scrollTop = itemBottom - clientHeight;
          broughtTo.current = place.scrollTop;
          return null;
        },
      });
      if (framesLeft > 0) frame = requestAnimationFrame(() => follow(framesLeft - 1));
      else {
        broughtTo.current = undefined;
        lastHeight.current = scroller.current!.clientHeight;
      }
    };
    follow(framesUntilMeasured);
    return () => cancelAnimationFrame(frame);
  }, [autoscroll, at, height]);
}

function useHeight(element: RefObject<HTMLElement | null>, isThere: boolean): number {
  const [height, setHeight] = useState(0);
  useEffect(() => {
    if (!isThere || !element.current) return;
    const observer = new ResizeObserver(([entry]) => setHeight(entry!.target.clientHeight));
    observer.observe(element.current);
    return () => observer.disconnect();
  }, [element, isThere]);
  return height;
}

/** Nobody has done anything yet. */
function Invitation({ after }: { after: number }) {
  const text = useText('trainer');
  const isRecording = useIsRecordingSteps();
  const isMobile = useAppSelector(isMobileTrainingSession);
  const heading = isMobile ? 'trainer.mobile.zero.heading' : 'trainer.zero.heading';
  const isUntouched = after <= ownSteps[isMobile ? 'mobile' : 'browser'];
  return isRecording && isUntouched && <p className={styles.invitation}>{text(heading)}</p>;
}

/** A row that is scrolled away leaves the page, and must not take the keyboard along. */
const handKeyboardOn = (row: HTMLLIElement) => () => {
  if (row.contains(document.activeElement)) focusInputContainer();
};

const components = {
  List: ({ ref, ...list }: ListProps & { ref?: Ref<HTMLDivElement> }) => {
    const text = useText('trainer');
    return (
      <ul
        {...list}
        ref={ref as never}
        className={styles.rows}
        aria-label={text('trainer.steps')}
        data-pendo-id="trainer-step-list"
      />
    );
  },
  Item: ({ item: _, ...item }: ItemProps<StepRow>) => (
    <li {...(item as HTMLAttributes<HTMLLIElement>)} ref={handKeyboardOn} />
  ),
};
