/** Budgets and periods in milliseconds; every budget is a deadline counted from the start of the whole find. */
export const DEFAULT_WAIT_TIME = 15_000;
export const DEFAULT_POLL_PERIOD = 100;
export const DEFAULT_HEAL_WAIT_TIME = 20_000;
export const DEFAULT_STABLE_CANDIDATES_WAIT_TIME = 5_000;
export const DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME = 750;
export const DEFAULT_LOCATOR_TIMEOUT_MILLIS = 10_000;
export const WAIT_TIMEOUT_MS_MODERATELY_QUICK_FIND = 4_000;
export const MIN_TIMEOUT_BEYOND_WAIT_UNTIL_MS = 10_000;

/** How long the phases of a default model may take, in milliseconds. */
export const DEFAULT_EXACT_PHASE_TIMEOUT_MS = 1_500;
export const DEFAULT_CONSISTENT_PHASE_TIMEOUT_MS = 4_000;
export const FAST_EXACT_PHASE_TIMEOUT_MS = 500;
export const FAST_CONSISTENT_PHASE_TIMEOUT_MS = 1_000;

/** How many selector variants a strategy may try. */
export const MAX_SELECTORS_DEFAULT = 4;
export const MAX_SELECTORS_QUICK_FIND = 2;
export const MAX_SELECTORS_HEAL = 5;

export const CORE_LOCATORS_MATCH_MINIMUM_SCORE = 99.9;

/** A locator that finds more elements than its limit counts as having found none. */
export const DEFAULT_MAX_LOCATOR_RESULTS = 10;
export const MODEL_EXACT_MAX_LOCATOR_RESULTS = 20;
export const MODEL_CONSISTENT_MAX_LOCATOR_RESULTS = 50;
export const MODEL_HEAL_MAX_LOCATOR_RESULTS = 70;
export const REPEATED_ELEMENTS_MAX_LOCATOR_RESULTS = 70;

/** The speeds of a page under test, as the service's page-load-wait setting names them. */
export const PAGE_LOAD_WAIT_FAST = 'FAST';
export const PAGE_LOAD_WAIT_NORMAL = 'NORMAL';
const PAGE_LOAD_WAIT_SLOW = 'SLOW';
const PAGE_LOAD_WAIT_SLOWER = 'SLOWER';
export type PageInteractionSpeed =
  | typeof PAGE_LOAD_WAIT_FAST
  | typeof PAGE_LOAD_WAIT_NORMAL
  | typeof PAGE_LOAD_WAIT_SLOW
  | typeof PAGE_LOAD_WAIT_SLOWER;

/** Tags of a find digest. */
export const SELECTOR_TYPE_TARGET = 'target';
export const SELECTOR_TYPE_ANCESTOR = 'ancestor';
export type FindElementSelectorType = typeof SELECTOR_TYPE_TARGET | typeof SELECTOR_TYPE_ANCESTOR;
export const FIND_DESCRIPTOR_TYPE_ANCESTOR_TARGET = 'ancestor_target';
export const FIND_DESCRIPTOR_TYPE_TARGET_ONLY = 'target_only';
export type FindDescriptorType =
  typeof FIND_DESCRIPTOR_TYPE_ANCESTOR_TARGET | typeof FIND_DESCRIPTOR_TYPE_TARGET_ONLY;
export const SELECTOR_UPDATE_TYPE_HEAL = 'heal';
export const SELECTOR_UPDATE_TYPE_UPDATE = 'update';
export const SELECTOR_UPDATE_TYPE_NONE = 'none';
export type SelectorUpdateType =
  typeof SELECTOR_UPDATE_TYPE_HEAL | typeof SELECTOR_UPDATE_TYPE_UPDATE | typeof SELECTOR_UPDATE_TYPE_NONE;

/** Reports and the heal verdict branch on this strategy id. */
export const ADVANCED_AUTO_HEAL_FIND_STRATEGY_ID = 'AdvancedAutoHealFindStrategy';

export const FindResultLogSeverity = {
  Error: 'error',
  Warn: 'warn',
  Info: 'info',
  Debug: 'debug',
} as const;
export type FindResultLogSeverity = (typeof FindResultLogSeverity)[keyof typeof FindResultLogSeverity];

export const FindResultLogType = {
  AutoHealRejected: 'auto_heal_rejected',
  Debug: 'debug',
  Error: 'error',
  Unknown: 'unknown',
  FindAttemptDescription: 'find_attempt_description',
} as const;
export type FindResultLogType = (typeof FindResultLogType)[keyof typeof FindResultLogType];

export const FindResultLogDestination = {
  WebUi: 'web_ui',
  CliOutput: 'cli_output',
  Internal: 'internal',
} as const;
export type FindResultLogDestination =
  (typeof FindResultLogDestination)[keyof typeof FindResultLogDestination];
