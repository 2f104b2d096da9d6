import type { ActionOf, ActionWith, StoreAction } from '../action.ts';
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

enum WalkthroughActionsTypeNames {
  START_WALKTHROUGH_EXPERIENCE = 'START_WALKTHROUGH_EXPERIENCE',
  SET_WALKTHROUGH_COMPLETED = 'SET_WALKTHROUGH_COMPLETED',
  RESET_WALKTHROUGH_STATE = 'RESET_WALKTHROUGH_STATE',
  UPDATE_ACTIVE_WALKTHROUGH_CONTEXT = 'UPDATE_ACTIVE_WALKTHROUGH_CONTEXT',
  UPDATE_IS_TRANSITIONING = 'UPDATE_IS_TRANSITIONING',
  UPDATE_IS_REPLAYING = 'UPDATE_IS_REPLAYING',
}
const Type = WalkthroughActionsTypeNames;

export const startWalkthroughExperience = (config?: WalkthroughConfig) => ({
  type: Type.START_WALKTHROUGH_EXPERIENCE,
  payload: { config },
});
export const setWalkthroughCompleted = (): StoreAction => ({ type: Type.SET_WALKTHROUGH_COMPLETED });
export const resetWalkthroughState = (): StoreAction => ({ type: Type.RESET_WALKTHROUGH_STATE });
export const updateActiveWalkthroughContext = (activeContext: ActiveWalkthroughContext): StoreAction => ({
  type: Type.UPDATE_ACTIVE_WALKTHROUGH_CONTEXT,
  payload: { activeContext },
});
export const updateWalkthroughIsTransitioning = (isTransitioning: boolean): StoreAction => ({
  type: Type.UPDATE_IS_TRANSITIONING,
  payload: { isTransitioning },
});
export const updateWalkthroughIsReplaying = (isReplaying: boolean): StoreAction => ({
  type: Type.UPDATE_IS_REPLAYING,
  payload: { isReplaying },
});

const initial = (): WalkthroughState => ({ isInProgress: false });

const take =
  (field: 'activeContext' | 'isTransitioning' | 'isReplaying') =>
  (
    state: WalkthroughState,
    { payload }: ActionWith<{ payload?: Partial<WalkthroughState> }>,
  ): WalkthroughState =>
    payload && field in payload ? { ...state, [field]: payload[field] } : state;

export const walkthrough: Slice<WalkthroughState> = {
  initial,
  cases: {
    [Type.START_WALKTHROUGH_EXPERIENCE]: (
      state,
      { payload }: ActionOf<typeof startWalkthroughExperience>,
    ) => ({
      ...state,
      activeContext: ActiveWalkthroughContext.TRAINER,
      isInProgress: true,
      isReplaying: false,
      isTransitioning: true,
      ...(payload?.config && { config: payload.config }),
    }),
    [Type.SET_WALKTHROUGH_COMPLETED]: ({ config }) => ({
      isInProgress: false,
      completed: true,
      config: { ...(config?.nextGuideId && { nextGuideId: config.nextGuideId }) },
    }),
    [Type.RESET_WALKTHROUGH_STATE]: initial,
    [Type.UPDATE_ACTIVE_WALKTHROUGH_CONTEXT]: take('activeContext'),
    [Type.UPDATE_IS_TRANSITIONING]: take('isTransitioning'),
    [Type.UPDATE_IS_REPLAYING]: take('isReplaying'),
  },
};
