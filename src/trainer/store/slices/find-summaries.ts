import type { Slice } from '../slice.ts';

export interface FindSummariesState {
  isLoading?: boolean;
  /** By selector. */
  summaries: Record<string, any>;
}

export const findSummaries: Slice<FindSummariesState> = { initial: () => ({ summaries: {} }), cases: {} };
