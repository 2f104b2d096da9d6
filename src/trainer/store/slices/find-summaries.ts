/*
 * Keeps the find summaries by selector for one request at a time: a request empties them, an
 * answer replaces them all, and a reset of the training state clears them.
 */
import type { FindSummary } from '../../../api/models/index.ts';
import { type ActionOf, RESET_TRAINING_STATE, type StoreAction } from '../action.ts';
import type { Slice } from '../slice.ts';

export interface FindSummariesState {
  isLoading?: boolean;
  /** By selector. */
  summaries: Record<string, FindSummary[]>;
}

const REQUEST_FIND_SUMMARIES = 'REQUEST_FIND_SUMMARIES';
const RECEIVE_FIND_SUMMARIES = 'RECEIVE_FIND_SUMMARIES';

export const requestFindSummaries = (): StoreAction => ({ type: REQUEST_FIND_SUMMARIES });
export const receiveFindSummaries = (summaries: FindSummariesState['summaries']) => ({
  type: RECEIVE_FIND_SUMMARIES,
  summaries,
});

export const findSummaries: Slice<FindSummariesState> = {
  initial: () => ({ summaries: {} }),
  cases: {
    // The old summaries go at once, so while loading none of an earlier request can be mistaken
    // for the new answer.
    [REQUEST_FIND_SUMMARIES]: () => ({ isLoading: true, summaries: {} }),
    [RECEIVE_FIND_SUMMARIES]: (_, { summaries }: ActionOf<typeof receiveFindSummaries>) => ({
      isLoading: false,
      summaries,
    }),
    [RESET_TRAINING_STATE]: () => ({ isLoading: false, summaries: {} }),
  },
};
