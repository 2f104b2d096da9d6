import type { Slice } from '../slice.ts';

export enum ActiveWalkthroughContext {
  TRAINER = 'TRAINER',
  BROWSER = 'BROWSER',
  UNDEFINED = 'UNDEFINED',
}

export interface WalkthroughConfig {
  pendoGuideId?: string;
  completionAction?: string;
  nextGuideId?: string;
  [field: string]: unknown;
}

/** Where the guided tour of a new user stands. */
export interface WalkthroughState {
  isInProgress: boolean;
  activeContext?: ActiveWalkthroughContext;
  completed?: boolean;
  config?: WalkthroughConfig;
  isReplaying?: boolean;
  isTransitioning?: boolean;
}

export const walkthrough: Slice<WalkthroughState> = { initial: () => ({ isInProgress: false }), cases: {} };
