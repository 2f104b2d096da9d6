import type { Slice } from '../slice.ts';

export enum SelectionPhase {
  SELECTING = 'selecting',
  INTENT = 'intent',
  REVIEW = 'review',
  SKIP_FORM = 'skip-form',
  CHOOSE_COOKIE = 'choose_cookie',
}

export interface SelectionsState {
  displayingOverlay: boolean;
  phase: SelectionPhase;
  targetType?: string;
  target: Record<string, any>;
  coordinatesWithinElement?: unknown;
  cookies?: any[];
}

export const selections: Slice<SelectionsState> = {
  initial: () => ({ displayingOverlay: false, phase: SelectionPhase.SELECTING, target: {} }),
  cases: {},
};
