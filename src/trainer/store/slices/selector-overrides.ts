import type { ZerezuzezoOverride } from '../../../api/models/index.ts';
import { type ActionOf, RESET_TRAINING_STATE, type StoreAction } from '../action.ts';
import type { Slice } from '../slice.ts';

/** An element as it was found after it had changed. */
export type LearnedSelector = Partial<Pick<ZerezuzezoOverride, 'selector_overrides'>>;

export interface SelectorOverridesState {
  isLoading?: boolean;
  /** By selector. */
  overrides: Record<string, LearnedSelector>;
}

const REQUEST_SELECTOR_OVERRIDES = 'REQUEST_SELECTOR_OVERRIDES';
const RECEIVE_SELECTOR_OVERRIDES = 'RECEIVE_SELECTOR_OVERRIDES';

export const requestSelectorOverrides = (): StoreAction => ({ type: REQUEST_SELECTOR_OVERRIDES });
export const receiveSelectorOverrides = (overrides: SelectorOverridesState['overrides']) => ({
  type: RECEIVE_SELECTOR_OVERRIDES,
  overrides,
});

export const selectorOverrides: Slice<SelectorOverridesState> = {
  initial: () => ({ overrides: {} }),
  cases: {
    [REQUEST_SELECTOR_OVERRIDES]: () => ({ isLoading: true, overrides: {} }),
    [RECEIVE_SELECTOR_OVERRIDES]: (_, { overrides }: ActionOf<typeof receiveSelectorOverrides>) => ({
      isLoading: false,
      overrides,
    }),
    [RESET_TRAINING_STATE]: () => ({ isLoading: false, overrides: {} }),
  },
};
