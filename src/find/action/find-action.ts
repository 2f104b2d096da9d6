/*
 * Takes one find from the caller's descriptor to a finished result. `execute` wraps `findWhole`,
 * which either returns the strategy's shortcut result or settles the configuration and calls
 * `run`. There the strategy works on a patched copy of the descriptor, and its result then passes
 * through digests, heal rejection, judging, confidence and logs, each step changing the result in
 * place or replacing it. The order of these steps matters, because later ones read what earlier
 * ones wrote. Digests, advanced evaluation input and confidence are made just for reported finds,
 * and a failure while making digests or confidence ends as a warning in the log.
 */
import {
  ElementExpectation,
  type ElementSelector,
  type FindDescriptor,
  findIsWaitUntil,
  getAncestorDescriptor,
  isAutoHealAuthorized,
} from '../../model/page/index.ts';
import {
  FIND_DESCRIPTOR_TYPE_ANCESTOR_TARGET,
  FIND_DESCRIPTOR_TYPE_TARGET_ONLY,
  type FindDescriptorType,
  type FindElementSelectorType,
  FindResultLogSeverity,
  FindResultLogType,
  MIN_TIMEOUT_BEYOND_WAIT_UNTIL_MS,
  SELECTOR_TYPE_ANCESTOR,
  SELECTOR_TYPE_TARGET,
} from '../match/constants.ts';
import { createDefaultModel } from '../match/default-model.ts';
import { getLatestSelector } from '../match/selector-variants.ts';
import { compareLoneRow } from '../recognition/rows/lone-rows.ts';
import { calculateFindConfidence } from '../report/find-confidence.ts';
import { toFindDigest } from '../report/find-digest.ts';
import { addLogsToFindResult, stringify } from '../report/logger.ts';
import { PageReading } from '../report/page-reading.ts';
import type { FindDigest } from '../report/types.ts';
import { getNowInMillis } from '../selectors/clock.ts';
import type { OtherName } from '../selectors/types.ts';
import type { FindResult, FindStrategy } from '../types.ts';
import {
  addAdvancedEvaluationInputRecursively,
  getMeetsAdvancedAutoHealCriteria,
} from './advanced-auto-heal.ts';
import { copyRecords } from './copy-records.ts';
import { FindExecutionConfiguration } from './execution-configuration.ts';
import { convertToFailed, toFailedResult } from './find-results.ts';
import { shouldFailAutoHealedResult } from './heal-rules.ts';
import { patchFindDescriptor } from './patch-descriptor.ts';
import { removeElementReferencesFromLogs, removeReferences } from './strip-references.ts';
import { getTotalWaitTimeMs } from './total-wait-time.ts';

/**
 * Runs a whole find: prepares the descriptor, lets the strategies look, judges and reports what they found. A find
 * that fails is a result, never an error.
 */
export class FindAction {
  /** `maxTotalWaitTime`: the least total budget of a find, in milliseconds. */
  constructor(
    readonly strategy: FindStrategy,
    readonly maxTotalWaitTime: number,
  ) {}

  /** How long a find may run beyond the time that the user wants it to wait. */
  static getMinimumTimeoutBeyondWaitUntilMs(): number {
    return MIN_TIMEOUT_BEYOND_WAIT_UNTIL_MS;
  }

  /** `previousResult`: an earlier find of the same element that this one goes on with and is compared to. */
  async execute(
    findDescriptor: FindDescriptor,
    executionConfiguration?: FindExecutionConfiguration,
    useModel = false,
    previousResult?: FindResult,
  ): Promise<FindResult> {
    const result = await this.findWhole(findDescriptor, executionConfiguration, useModel, previousResult);
    // A result that is a heal already keeps its verdict. For others the found element is compared
    // with the recorded lone rows, and a differing name turns the result into a heal that stays
    // successful. This happens after `run`, so `rejectHeal` has not seen this mark. A failed
    // result has no found element and passes through unchanged.
    const otherName = result.isHeal ? undefined : findOtherName(findDescriptor, result.foundElement);
    return otherName ? { ...result, isHeal: true, otherName } : result;
  }

  private findWhole(
    findDescriptor: FindDescriptor,
    executionConfiguration?: FindExecutionConfiguration,
    useModel = false,
    previousResult?: FindResult,
  ): Promise<FindResult> {
    // An earlier result or a learned model forces reporting even when the caller did not ask for
    // it: the first is compared inside the digest, and the second may change the outcome through
    // the confidence, which is calculated for reported finds alone.
    const isReported =
      executionConfiguration?.isReported || previousResult !== undefined || hasLearnedModel(findDescriptor);
    // The shortcut skips `run`, so its result gets no digest, no confidence and no heal rejection
    // from here. That is why it is barred for reported finds. It is also barred with a context
    // node, which `findUnchanged` has no parameter for.
    if (useModel && !isReported && !executionConfiguration?.contextNode) {
      const unchanged = this.findUnchanged(findDescriptor);
      if (unchanged) return Promise.resolve(unchanged);
    }
    // The fields below are set on the copy, so a caller can use its own configuration for further
    // finds without inheriting this one's times.
    const configuration = executionConfiguration?.copy() ?? new FindExecutionConfiguration();
    configuration.isReported = isReported;
    // Zero counts as not set, just like undefined: 0 becomes the computed total, while 5000 stays
    // 5000.
    configuration.maxWaitTimeMs ||= this.getTotalWaitTime(findDescriptor);
    const previous = previousResult?.findDigest;
    // A find that goes on with an earlier one takes over the start times in that one's digest, so
    // the reported duration covers both. Without such a digest the configuration's own times stay.
    configuration.findStartTimeMs = previous?.find_start_time ?? configuration.findStartTimeMs;
    configuration.stepStartTimeMs = previous?.step_start_time ?? configuration.stepStartTimeMs;
    return this.run(findDescriptor, configuration, true, useModel, previousResult);
  }

  /**
   * A strategy that lacks this optional method gives undefined, and so does one that throws.
   * Either way `findWhole` goes on to the full find.
   */
  private findUnchanged(descriptor: FindDescriptor): FindResult | undefined {
    try {
      return this.strategy.findUnchanged?.(descriptor);
    } catch {
      // The whole find says what is wrong with the page.
      return undefined;
    }
  }

  getTotalWaitTime(findDescriptor: FindDescriptor): number {
    return getTotalWaitTimeMs(findDescriptor, this.maxTotalWaitTime);
  }

  /**
   * Two descriptors are in play. `findDescriptor` is the caller's and must stay unchanged; digests
   * and heal rejection read it. `descriptor` is the patched copy that the strategy and the
   * advanced judging see. Strategy errors do not leave this method, since `find` turns them into a
   * failed result that goes through the same steps as a success.
   */
  async run(
    findDescriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
    useTimeout: boolean,
    useModel: boolean,
    previousResult?: FindResult,
  ): Promise<FindResult> {
    const { logger, isReported } = configuration;
    // This can turn tracing off but not on. It has to come before the first trace below.
    logger.isTraced &&= isReported;
    // The caller's record may be stored or found by again: hints and models go into a copy.
    const descriptor = patchFindDescriptor(copyRecords(findDescriptor));
    // With `useModel`, gaps are filled with default models. Without it, learned models go too, so
    // the strategy sees none at any level. Either edit precedes the trace, which therefore shows
    // what the strategy is really given.
    if (useModel) addMissingModels(descriptor, configuration);
    else removeModels(descriptor);
    logger.logTrace(this.strategy.getStrategyId(), 'find descriptor:', descriptor);

    let result = await this.find(findDescriptor, descriptor, configuration, useTimeout);
    // Taken right after the strategy is done, so that the time spent on reporting is not counted.
    // The target's digest and those of its ancestors share this value.
    const endTime = getNowInMillis();
    // The recorded ancestor's uuid wins over one that the strategy has set. The selector is spread
    // into a new object because it can be the very object held as the candidate's attributes (see
    // `withUuid`), which must not gain the ancestor's uuid.
    const { findable_ancestor_uuid } = findDescriptor.selector;
    if (findable_ancestor_uuid && result.success && result.foundSelector) {
      result.foundSelector = { ...result.foundSelector, findable_ancestor_uuid };
    }
    const descriptorType = getAncestorDescriptor(descriptor)
      ? FIND_DESCRIPTOR_TYPE_ANCESTOR_TARGET
      : FIND_DESCRIPTOR_TYPE_TARGET_ONLY;
    // Digests are built while the result still has its element and selector. If it is rejected
    // further down, `convertToFailed` sets `success` to false in the digests as well.
    if (isReported) {
      addDigests(result, findDescriptor, configuration, endTime, descriptorType, previousResult);
    }
    result = rejectHeal(result, findDescriptor, configuration);
    const isAuthorized = isAutoHealAuthorized(descriptor);
    judgeForAdvancedAutoHeal(result, descriptor, isAuthorized);
    // `convertToFailed` keeps `isHeal`, so a heal that has just been rejected still gets its
    // evaluation input.
    if (result.isHeal && isReported) {
      addAdvancedEvaluationInputRecursively(result.findDescriptor ?? descriptor, result, configuration);
    }
    if (isReported) addConfidence(result, configuration);
    // Confidence is missing when the find is not reported or when calculating it threw. The strict
    // comparison lets such a result stand.
    if (result.findConfidence?.should_fail === true) result = convertToFailed(result);
    // The logger is emptied into the result this late so that warnings from the steps above are
    // included. The logs must be on the result before `sanitizeLogs` can strip element references
    // from them.
    addLogsToFindResult(result, logger.dump());
    removeReferences(result);
    this.sanitizeLogs(result);
    return result;
  }

  private async find(
    callersDescriptor: FindDescriptor,
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
    useTimeout: boolean,
  ): Promise<FindResult> {
    try {
      // The `await` is needed: a promise returned without it would reject outside of this `try`,
      // and `run` would throw.
      return await this.strategy.find(descriptor, configuration, useTimeout);
    } catch (thrown) {
      // Anything can be thrown, so other values are wrapped first: a thrown string 'gone' is
      // logged with the name Error and the message 'gone'.
      const { name, message, stack } = thrown instanceof Error ? thrown : new Error(String(thrown));
      configuration.logger.logInternal(
        'FindAction',
        FindResultLogType.Unknown,
        FindResultLogSeverity.Error,
        `${name} when executing find in zerezuzezo-find. \nError Message: ${message}. \nStack Trace: ${stack}`,
      );
      // Built from the caller's descriptor, so the failed result shows the record without the
      // hints and models that were added to the copy.
      return toFailedResult('UnknownStrategy', callersDescriptor);
    }
  }

  sanitizeLogs({ logs }: FindResult): void {
    if (logs) removeElementReferencesFromLogs(logs);
  }
}

/** Also beside what has been accepted since. */
function findOtherName({ selector, overrides = [] }: FindDescriptor, found?: Element): OtherName | undefined {
  // Names accepted later through overrides count as known: a recorded 'Alpha' and an override with
  // 'Beta' are compared as two lines, 'Alpha' and 'Beta'. Selectors without a `lone_row` add
  // nothing. If the primary selector has none, no comparison is made, whatever the overrides hold.
  const known = [selector, ...overrides.map(override => override.selector)] as ElementSelector[];
  const names = known.flatMap(({ lone_row }) => lone_row ?? []);
  return found && selector.lone_row ? compareLoneRow(names.join('\n'), found).otherName : undefined;
}

/** Only what a service has learned of an element can change the outcome after the find. */
const hasLearnedModel = ({ findModel, auxiliaryDescriptors = [] }: FindDescriptor): boolean =>
  findModel !== undefined || auxiliaryDescriptors.some(hasLearnedModel);

/**
 * Walks the tree of results from the target down to its ancestors. The matching descriptor and
 * earlier result are looked up by uuid at each level, and either may be undefined. One
 * `PageReading` serves the whole walk.
 */
function addDigests(
  result: FindResult,
  findDescriptor: FindDescriptor,
  configuration: FindExecutionConfiguration,
  endTime: number,
  descriptorType: FindDescriptorType,
  previousResult?: FindResult,
): void {
  const isWaitUntil = result.findDescriptor !== undefined && findIsWaitUntil(result.findDescriptor);
  const page = new PageReading(configuration.logger);
  const addDigest = (
    each: FindResult,
    selectorType: FindElementSelectorType,
    descriptor?: FindDescriptor,
    previous?: FindResult,
  ) => {
    // Without an earlier find, the criteria for advanced healing are passed on as met.
    each.findDigest = toFindDigest(
      each,
      configuration,
      selectorType,
      descriptorType,
      endTime,
      isWaitUntil,
      previous?.meetsCriteriaForAdvancedAutoHeal ?? true,
      previous,
      page,
    );
    // The comparison reads the digest assigned just above, so it cannot move before it.
    if (previous) {
      each.findDigest.analytical_data = compareWithPrevious(each.findDigest, previous.findDigest, descriptor);
    }
    for (const [uuid, auxiliary] of Object.entries(each.auxiliaryFindResults ?? {})) {
      const itsDescriptor = descriptor?.auxiliaryDescriptors?.find(({ selector }) => selector.uuid === uuid);
      addDigest(auxiliary, SELECTOR_TYPE_ANCESTOR, itsDescriptor, previous?.auxiliaryFindResults?.[uuid]);
    }
  };
  try {
    addDigest(result, SELECTOR_TYPE_TARGET, findDescriptor, previousResult);
  } catch (error) {
    // Each digest is assigned before its ancestors are visited. When an ancestor's digest throws,
    // the target therefore keeps the one it has.
    warn(configuration, `Unable to add all find digests to result: ${error}`);
  }
}

/**
 * Edits in place, so it must be given the copy made in `run`. A learned model is kept, and
 * ancestors are visited even when their target has one.
 */
function addMissingModels(descriptor: FindDescriptor, configuration: FindExecutionConfiguration): void {
  descriptor.findModel ??= createDefaultModel(
    getLatestSelector(descriptor),
    configuration.getPageInteractionSpeedWithDefault(),
  );
  for (const auxiliary of descriptor.auxiliaryDescriptors ?? []) addMissingModels(auxiliary, configuration);
}

/**
 * Deletes in place at each level, which again demands the copy and not the caller's record.
 */
function removeModels(descriptor: FindDescriptor): void {
  delete descriptor.findModel;
  descriptor.auxiliaryDescriptors?.forEach(removeModels);
}

/**
 * When neither find chose a candidate, both xpaths are undefined and `is_final_candidate_equal` is
 * true: the two finds agree on having found nothing.
 */
function compareWithPrevious(
  digest: FindDigest,
  previous: FindDigest | undefined,
  descriptor: FindDescriptor | undefined,
): NonNullable<FindDigest['analytical_data']> {
  return {
    original_find_digest: previous,
    evaluated_attributes: descriptor?.evaluation?.attributeEvaluation,
    evaluated_text_similarity: descriptor?.evaluation?.candidatesTextEvaluation,
    is_final_candidate_equal: digest.chosen_candidate?.xpath === previous?.chosen_candidate?.xpath,
  };
}

/** Fails a heal that the user has not allowed, and one where the element was expected to be missing. */
function rejectHeal(
  result: FindResult,
  findDescriptor: FindDescriptor,
  { logger }: FindExecutionConfiguration,
): FindResult {
  if (shouldFailAutoHealedResult(result, isAutoHealAuthorized(findDescriptor))) {
    // Just the first ancestor is named in the log entry; a find of the target alone has none.
    const [ancestor] = Object.values(result.auxiliaryFindResults ?? {});
    const targetText = `Found element selector: ${stringify(result.foundSelector)}`;
    const ancestorText = ancestor
      ? ` Found ancestor element selector: ${stringify(ancestor.foundSelector)}`
      : '';
    logger.logInternal(
      'FindAction',
      FindResultLogType.AutoHealRejected,
      FindResultLogSeverity.Warn,
      `Auto-healed find result rejected in Find Action. ${targetText}${ancestorText}`,
      {
        ...(result.foundSelector && { targetSelector: result.foundSelector }),
        ...(ancestor?.foundSelector && { ancestorSelector: ancestor.foundSelector }),
      },
    );
    return convertToFailed(result);
  }
  // Reached by allowed heals and by results that are no heal. A lookalike must not pass for an
  // element that should be gone, so a heal fails here, without a log entry. An element found
  // without healing stays a success even when it was expected to be missing.
  const expectation = findDescriptor.findOptions?.hints?.elementExpectation;
  return result.isHeal && expectation === ElementExpectation.MISSING ? convertToFailed(result) : result;
}

/** Bottom up, since a result's confidence asks its ancestors too. */
function judgeForAdvancedAutoHeal(
  result: FindResult,
  descriptor: FindDescriptor,
  isAuthorized: boolean,
): void {
  // An ancestor's result without a descriptor is skipped and keeps the value it was created with.
  // The permission for the whole find applies at each level.
  for (const auxiliary of Object.values(result.auxiliaryFindResults ?? {})) {
    if (auxiliary.findDescriptor) judgeForAdvancedAutoHeal(auxiliary, auxiliary.findDescriptor, isAuthorized);
  }
  result.meetsCriteriaForAdvancedAutoHeal = getMeetsAdvancedAutoHealCriteria(
    result,
    descriptor,
    isAuthorized,
  );
}

/**
 * If the calculation throws, `findConfidence` stays unset and `run` does not fail the result on
 * its account.
 */
function addConfidence(result: FindResult, configuration: FindExecutionConfiguration): void {
  try {
    result.findConfidence = calculateFindConfidence(result);
  } catch {
    warn(configuration, 'Error calculating find confidence score');
  }
}

function warn({ logger }: FindExecutionConfiguration, message: string): void {
  logger.logInternal('FindAction', FindResultLogType.Error, FindResultLogSeverity.Warn, message);
}
