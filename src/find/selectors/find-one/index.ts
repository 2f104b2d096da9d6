/** Deciding, while an element is recorded, how it will be found again. */
export { createSelectorUsingAncestor } from '../found-selectors.ts';
export { IGNORED_TAGS_FOR_ANCESTOR, MAXIMUM_ANCESTOR_DEPTH } from './ancestor-search.ts';
export {
  createFindOneSelector,
  DEFAULT_FIND_SELECTOR_TIMEOUT_SECONDS,
  HIGH_QUALITY_SELECTOR_FINDABILITY,
} from './create-find-one-selector.ts';
export { isInNav, isInTable } from './element-areas.ts';
export {
  evaluateShadowParentFindability,
  LOW_SHADOW_TARGET_SELECTOR_FINDABILITY,
  MINIMUM_QUALITY_SHADOW_TARGET_SELECTOR_FINDABILITY,
} from './shadow-parents.ts';
export type * from './types.ts';
