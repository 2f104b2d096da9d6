import type { Slice } from '../slice.ts';

export interface SelectorOverridesState {
  isLoading?: boolean;
  /** By selector. */
  overrides: Record<string, any>;
}

export const selectorOverrides: Slice<SelectorOverridesState> = {
  initial: () => ({ overrides: {} }),
  cases: {},
};
