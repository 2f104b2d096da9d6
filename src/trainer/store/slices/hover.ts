import type { BaseEventMessage } from '../../../model/page/index.ts';
import type { Slice } from '../slice.ts';

/** The path of elements that the pointer took. */
export interface HoverState {
  hoverSequence: BaseEventMessage[];
  hoverXpathToIndex: Record<string, number>;
}

export const hover: Slice<HoverState> = {
  initial: () => ({ hoverSequence: [], hoverXpathToIndex: {} }),
  cases: {},
};
