import { useEffect, useRef, useState } from 'react';
import { useStore } from 'react-redux';
import { INPUT_DIV_ID } from '../../../trainer/store/actions/step-list.ts';
import { getFlowSteps, isReplayActive } from '../../../trainer/store/selectors.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import type { TrainerStore } from '../../../trainer/store/store.ts';
import { type Drop, planDrop, StepListItemType } from './drop-rules.ts';
import { identityOf } from './step-identity.ts';
import type { StepRow } from './step-rows.ts';

/** A flow has two rows of the same step; its heading has the keyboard. */
const isStep = ({ step, kind }: StepRow, identity: object | undefined): boolean =>
  kind !== 'end_flow' && identityOf(step) === identity;

const directions: Readonly<Record<string, 1 | -1>> = { ArrowUp: -1, ArrowDown: 1 };

const sentenceIn = (row: Element | null | undefined) =>
  row?.querySelector<HTMLElement>('button[aria-expanded]:not([aria-haspopup])');

/** Where a row lands that goes on by one place: as if it were dragged over the next that takes it. */
function nextDrop(
  state: RootState,
  rows: readonly StepRow[],
  from: number,
  direction: 1 | -1,
): Drop | undefined {
  const { stepIndex, kind } = rows[from]!;
  const type = kind === 'start_flow' ? StepListItemType.START_FLOW : StepListItemType.STEP;
  const item = { type, stepIndex, originalIndex: stepIndex };
  for (let at = from + direction; ; at += direction) {
    const place = rows[at];
    if (!place) return undefined;
    const isOwn = place.stepIndex.slice(0, stepIndex.length).join() === stepIndex.join();
    const drop = isOwn ? undefined : planDrop(getFlowSteps(state), item, place);
    if (drop) return drop;
  }
}

/** Alt and an arrow key move the step that has the keyboard, or that at the cursor. Gives where it has come to. */
export function useMoveByKey(rows: readonly StepRow[]): number | undefined {
  const store = useStore<RootState>() as unknown as TrainerStore;
  const latest = useRef(rows);
  latest.current = rows;
  const moved = useRef<object>(undefined);
  const followed = useRef<object>(undefined);
  const [position, setPosition] = useState<number>();

  useEffect(() => {
    if (moved.current === undefined) return;
    const at = rows.findIndex(row => isStep(row, moved.current));
    followed.current = moved.current;
    moved.current = undefined;
    setPosition(at + 1);
    // The keyboard goes along.
    requestAnimationFrame(() => sentenceIn(document.querySelector(`li[data-index="${at}"]`))?.focus());
  }, [rows]);

  useEffect(() => {
    const handleKey = (event: KeyboardEvent) => {
      const direction = event.altKey && directions[event.key];
      const target = event.target as HTMLElement;
      if (!direction || target.closest('input, textarea, [role=menu]')) return;
      const isLost = target === document.body;
      if (!isLost && !target.closest(`#${INPUT_DIV_ID}`)) return;
      const { current: list } = latest;
      const item = target.closest('li');
      // A row that has just moved gets the keyboard back a moment later.
      const isMeant = (row: StepRow) => (isLost ? isStep(row, followed.current) : row.cursor !== undefined);
      const from = item ? Number(item.dataset.index) : list.findLastIndex(isMeant);
      const row = list[from];
      if (!row || row.kind === 'end_flow') return;
      event.preventDefault();
      const state = store.getState();
      const drop = isReplayActive(state) ? undefined : nextDrop(state, list, from, direction);
      if (!drop) return;
      moved.current = identityOf(row.step);
      store.dispatch(drop.action);
    };
    document.addEventListener('keydown', handleKey);
    return () => document.removeEventListener('keydown', handleKey);
  }, [store]);
  return position;
}
