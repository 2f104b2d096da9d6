/**
 * The find engine's public face. What needs only texts and records of finds, such as the step model, takes
 * `selectors/index.ts` instead.
 */

export { findAskedFor, type Question } from './action/asked-for.ts';
export { learnRow } from './action/earlier-signs.ts';
export { FindExecutionConfiguration } from './action/execution-configuration.ts';
export {
  createEeRepeatedStrategy,
  createLocalExecutionStrategy,
  createUnifiedExecutionStrategy,
} from './action/execution-strategies.ts';
export { FindAction } from './action/find-action.ts';
export { rehearse } from './action/rehearsal.ts';
export {
  createCoreLocatorsStrategy,
  createEeOverriddenStrategy,
  createEePropertyWeightedStrategy,
  createFindSummaryStrategy,
  createRepeatedElementStrategy,
  createWaitUntilStrategy,
} from './action/strategy-factories.ts';
export { CandidateTracker } from './locate/candidate-tracker.ts';
export { withElementConstraints } from './locate/decorators.ts';
export { InputByLabelLocator } from './locate/label-locator.ts';
export {
  createXpathFromPathArrayForShadowDom,
  getChildrenShadowRoots,
  getElementInShadowRootByXpath,
  getPathForElement,
  getShadowRootsForContext,
} from './locate/shadow-dom.ts';
export { TextAndTagTypeLocator } from './locate/text-locators.ts';
export type { PageInteractionSpeed } from './match/constants.ts';
export { DefaultSelectorEvaluator } from './match/default-evaluators.ts';
export { elementToSelector } from './match/element-to-selector.ts';
export { createHrefLocator, createInputByLabelLocator } from './match/locator-factories.ts';
export { BaseSelectorEvaluator } from './match/selector-evaluator.ts';
export { SELECTOR_CONTEXT_NODE_PROPERTY } from './match/selector-variants.ts';
export { hasLooksOfItsOwn } from './recognition/element/looks.ts';
export { findMostSimilar, type SimilarElement } from './recognition/most-similar.ts';
export { headRowOver } from './recognition/rows/columns.ts';
export { isNameOfRow } from './recognition/rows/compare-rows.ts';
export { withNameOf } from './recognition/rows/lone-rows.ts';
export { findByPlace } from './recognition/rows/place-in-row.ts';
export { createSearchByRow } from './recognition/rows/scrolled-rows.ts';
export { withSigns } from './recognition/signs.ts';
export { isInOtherLanguage } from './recognition/words/languages.ts';
export { splitWords } from './recognition/words/words.ts';
export { Logger } from './report/logger.ts';
export type * from './report/types.ts';
export * from './selectors/find-one/index.ts';
export * from './selectors/index.ts';
export { AncestorAndTargetFindStrategy } from './strategies/ancestor-and-target-find-strategy.ts';
export { AncestorAndTargetLegacyFindStrategy } from './strategies/ancestor-and-target-legacy-find-strategy.ts';
export { DefaultFindOneStrategy, OverriddenFindOneStrategy } from './strategies/default-find-one-strategy.ts';
export { FindEmailStrategy, type ReceivedEmail } from './strategies/find-email-strategy.ts';
export { FindSummaryStrategy } from './strategies/find-summary-strategy.ts';
export { LastDitchStrategy } from './strategies/last-ditch-strategy.ts';
export { RepeatedElementFindStrategy } from './strategies/repeated-element-find-strategy.ts';
export { WaitUntilFindStrategy } from './strategies/wait-until-find-strategy.ts';
export { PropertyWeightedFindOneStrategy } from './strategies/weighted-locator-find-strategy.ts';
export type * from './types.ts';
