// Free of page code while it loads: the main process and the step model use it too.
export {
  buildEmailSelectorString,
  EmailSelectors,
  emailPhrase,
  humanizeEmailSelector,
  SelectorStore,
} from '../../model/page/index.ts';
export { getNowInMillis, sleep } from './clock.ts';
export {
  besidePhrase,
  elementPhrase,
  healedPhrase,
  humanizeBrowserElementSelector,
  humanizeFindOneDescriptor,
  humanizeMobileTag,
  humanizeTag,
  isTextInput,
  isWholePage,
  leadsNowhere,
  mobileTagPhrase,
  selectorPhrase,
  tagPhrase,
  withOtherName,
} from './element-phrases.ts';
export { ElementSelectorStore, selectorPrototypeToSelector } from './element-selector-store.ts';
export {
  createSelectorUsingAncestor,
  getAncestorFindDescriptor,
  getAncestorOrdinalPreference,
  getAncestorPropertyPreferences,
  getAncestorSelector,
  getConfidenceLevel,
  getFoundAncestorSelector,
  getFoundElementSelectors,
  getFoundTargetSelector,
  getFullElementSelector,
  getTargetFindDescriptor,
  getTargetOrdinalPreference,
  getTargetPropertyPreferences,
  getTargetSelector,
  hasAncestor,
  hasIntendedPropertyPreferences,
  isConfigured,
  isInvalidElementSelectors,
  isRepeatedElementDetected,
  isSameTarget,
  toFindOneDescriptor,
} from './found-selectors.ts';
export { ElementFullSelectorCache } from './full-selector-cache.ts';
export { humanizeConfiguredProperties, humanizeSelector } from './log-phrases.ts';
export { compareNumber, isEqual, isGreaterThanOrEqual, max, sum } from './numbers.ts';
export { escapeCssSelector, getNextSiblings } from './page-queries.ts';
export { isPasswordField, passwordKind } from './password-field.ts';
export {
  countedPhrase,
  DEFAULT_SHORTEN_URL_LENGTH,
  humanizeOrdinal,
  humanizeSnippet,
  humanizeText,
  humanizeUrl,
  humanizeValue,
  humanizeValueArray,
  listOf,
  ordinalPhrase,
  quotedText,
  snippetPhrase,
} from './phrases.ts';
export {
  buildElementSelectorString,
  buildFindDescriptorString,
  buildFindHintsString,
} from './selector-text.ts';
export {
  buildCookieSelectorString,
  buildTabSelectorString,
  cookiePhrase,
  humanizeCookieSelector,
  humanizeTabSelector,
  STARTING_TAB_SELECTOR,
  TabSelectors,
  tabPhrase,
} from './tab-selectors.ts';
export { isHelp, tellingName } from './telling-names.ts';
export { TwoKeyMap } from './two-key-map.ts';
export type { ElementSelectorInput, FoundElementSelectors, NamedSnippet, OtherName } from './types.ts';
