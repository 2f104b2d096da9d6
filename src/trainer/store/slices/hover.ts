import type { BaseEventMessage } from '../../../model/page/index.ts';
import {
  type ActionWith,
  INITIALIZE_TRAINING_SESSION,
  RESET_TRAINING_STATE,
  type StoreAction,
} from '../action.ts';
import { RECEIVE_HOVER, REMOVE_HOVER } from '../apis/hovers.ts';
import { request } from '../background-requests.ts';
import type { Slice } from '../slice.ts';
import type { FrameId, TabId } from './training-context.ts';

/** An element that the pointer was over; its `context` is the time. */
interface Hover extends BaseEventMessage {
  context?: number;
  /** The frame where it happened. */
  razarevoFrameInfo?: { frameId: FrameId; pageId: TabId };
}

/** The path of elements that the pointer took. */
export interface HoverState {
  hoverSequence: Hover[];
  hoverXpathToIndex: Record<string, number>;
}

const RESET_HOVERS = 'RESET_HOVERS';

export const resetHovers = (): StoreAction => ({ type: RESET_HOVERS });
/** The elements of the path become steps. */
export const recordHovers = request('B_RECORD_HOVERS');

const initial = (): HoverState => ({ hoverSequence: [], hoverXpathToIndex: {} });

const path = (hoverSequence: Hover[]): HoverState => ({
  hoverSequence,
  hoverXpathToIndex: Object.fromEntries(hoverSequence.map(({ xPath }, index) => [xPath ?? '', index])),
});

export const hover: Slice<HoverState> = {
  initial,
  cases: {
    [INITIALIZE_TRAINING_SESSION]: initial,
    [RESET_TRAINING_STATE]: initial,
    [RESET_HOVERS]: initial,
    [RECEIVE_HOVER]: ({ hoverSequence }, { eventMessage }: ActionWith<{ eventMessage: Hover }>) =>
      path([...hoverSequence, eventMessage]),
    // The pointer is back at the element: what came after it is no longer part of the path.
    [REMOVE_HOVER]: ({ hoverSequence }, { hoverIndex }: ActionWith<{ hoverIndex: number }>) =>
      path(hoverSequence.slice(0, hoverIndex + 1)),
  },
};
