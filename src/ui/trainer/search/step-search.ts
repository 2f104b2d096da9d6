import type { RefObject } from 'react';
import type { VirtuosoHandle } from 'react-virtuoso';
import { indexEqual, type StepIndex } from '../../../model/steps/index.ts';
import type { Dispatch } from '../../../trainer/store/action.ts';
import { toggleFlow } from '../../../trainer/store/slices/recording-state/actions.ts';
import { containsStringCaseInsensitive } from '../../kit/text-comparison.ts';
import type { StepListEntry } from '../steps/list-entries.ts';
import type { StepRow } from '../steps/step-rows.ts';
import { descriptionIn } from '../steps/use-step-words.ts';

/** The steps whose text holds the query; a flow counts once, with its first line. */
export const findSteps = (
  entries: readonly StepListEntry[],
  query: string,
  language: string,
): StepListEntry[] =>
  entries.filter(
    ({ humanizedStep, stepDataType }) =>
      humanizedStep &&
      stepDataType !== 'end_flow' &&
      containsStringCaseInsensitive(descriptionIn(language, humanizedStep), query),
  );

const rowAt = (rows: readonly StepRow[], index: StepIndex): number =>
  rows.findIndex(row => row.kind !== 'end_flow' && indexEqual(row.stepIndex, index));

/** Scrolls to a result. One that lies in a collapsed flow is only reached once the flow, which this unfolds, is open. */
export function showResult(
  { stepIndex }: StepListEntry,
  rows: readonly StepRow[],
  list: RefObject<VirtuosoHandle | null>,
  dispatch: Dispatch,
): boolean {
  const scrollTo = (index: number) =>
    list.current?.scrollIntoView({
      index,
      calculateViewLocation: ({ itemTop, viewportTop, viewportBottom, locationParams }) => {
        // The eye follows a short way; a long one would only take time.
        const isFar = Math.abs(itemTop - viewportTop) > 2 * (viewportBottom - viewportTop);
        return { ...locationParams, align: 'center', behavior: isFar ? 'auto' : 'smooth' };
      },
    });
  const own = rowAt(rows, stepIndex);
  if (own >= 0) {
    scrollTo(own);
    return true;
  }
  const flow = rowAt(rows, stepIndex.slice(0, -1));
  if (rows[flow]?.kind === 'start_flow') {
    scrollTo(flow);
    dispatch(toggleFlow(rows[flow].stepIndex, false));
  } else console.error(`Could not find step to scroll to at index ${stepIndex}`);
  return false;
}
