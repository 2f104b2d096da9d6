import type { FindDescriptor } from '../../model/page/index.ts';
import { CandidateTracker } from '../locate/candidate-tracker.ts';
import { PAGE_LOAD_WAIT_NORMAL, type PageInteractionSpeed } from '../match/constants.ts';
import { SELECTOR_CONTEXT_NODE_PROPERTY } from '../match/selector-variants.ts';
import { Logger } from '../report/logger.ts';
import { getNowInMillis } from '../selectors/clock.ts';

/** The wait bound of a find that sets none, in milliseconds. */
const DEFAULT_MAX_WAIT_TIME_MS = 30_000;

/** Names one strategy object at work on one selector in one node. */
interface StrategyFindKey {
  strategyInstanceId: string;
  selectorUuid: string;
  contextNode: Node | undefined;
}

/** The context of one find: its clock, what it has seen, who has given up, where it logs. Times in milliseconds. */
export class FindExecutionConfiguration {
  returnSimilarityMatrix: boolean;
  findStartTimeMs: number;
  stepStartTimeMs: number;
  maxWaitTimeMs: number | undefined;
  candidateTracker = new CandidateTracker();
  /** Where the find runs when its selector names no node. */
  contextNode: Node | undefined;
  strategyHasFinished: { key: StrategyFindKey; finished: boolean }[] = [];
  visitedStrategies: { selectorUuid: string; strategyInstanceId: string }[] = [];
  pageInteractionSpeed: PageInteractionSpeed | undefined;
  logger: Logger;
  /** Digest, confidence and details cost more than the find, and serve only a service that learns from them. */
  isReported = false;
  /** Shared with all copies: whoever waited for the find needs it no more. */
  private end = { isReached: false };

  constructor(
    maxWaitTimeMs?: number,
    findStartTimeMs = getNowInMillis(),
    stepStartTimeMs = findStartTimeMs,
    logger = new Logger(),
    returnSimilarityMatrix = false,
  ) {
    this.maxWaitTimeMs = maxWaitTimeMs;
    this.findStartTimeMs = findStartTimeMs;
    this.stepStartTimeMs = stepStartTimeMs;
    this.logger = logger;
    this.returnSimilarityMatrix = returnSimilarityMatrix;
  }

  /** Shares tracker and logger; the copy's step starts with its find. */
  copy(freshTracker = false): FindExecutionConfiguration {
    const copy = new FindExecutionConfiguration(
      this.maxWaitTimeMs,
      this.findStartTimeMs,
      undefined,
      this.logger,
      this.returnSimilarityMatrix,
    );
    copy.pageInteractionSpeed = this.pageInteractionSpeed;
    copy.contextNode = this.contextNode;
    copy.isReported = this.isReported;
    copy.end = this.end;
    if (!freshTracker) copy.candidateTracker = this.candidateTracker;
    copy.strategyHasFinished = this.strategyHasFinished.map(entry => ({ ...entry }));
    copy.visitedStrategies = [...this.visitedStrategies];
    return copy;
  }

  setStrategyHasFinished(strategyInstanceId: string, descriptor: FindDescriptor, finished = true): void {
    const key = this.getStrategyFindKey(strategyInstanceId, descriptor);
    const entry = this.strategyHasFinished.find(known => isSameKey(known.key, key));
    if (entry) entry.finished = finished;
    else this.strategyHasFinished.push({ key, finished });
  }

  getStrategyHasFinished(strategyInstanceId: string, descriptor: FindDescriptor): boolean {
    const key = this.getStrategyFindKey(strategyInstanceId, descriptor);
    return this.strategyHasFinished.find(known => isSameKey(known.key, key))?.finished ?? false;
  }

  addVisitedStrategy(selectorUuid: string, strategyInstanceId: string): void {
    this.visitedStrategies.push({ selectorUuid, strategyInstanceId });
  }

  hasVisitedStrategy(selectorUuid: string, strategyInstanceId: string): boolean {
    return this.visitedStrategies.some(
      visited => visited.selectorUuid === selectorUuid && visited.strategyInstanceId === strategyInstanceId,
    );
  }

  /** The find has no time left from now on. */
  giveUp(): void {
    this.end.isReached = true;
  }

  waitTimeUsedMs(): number {
    if (this.end.isReached) return Number.POSITIVE_INFINITY;
    return getNowInMillis() - this.findStartTimeMs;
  }

  getMaxWaitTimeWithDefault(): number {
    return this.maxWaitTimeMs ?? DEFAULT_MAX_WAIT_TIME_MS;
  }

  /** A strategy passes its own deadline as the limit. */
  waitTimeRemainingMs(limit = Number.POSITIVE_INFINITY): number {
    return Math.max(0, Math.min(this.getMaxWaitTimeWithDefault(), limit) - this.waitTimeUsedMs());
  }

  getStrategyFindKey(strategyInstanceId: string, descriptor: FindDescriptor): StrategyFindKey {
    return {
      strategyInstanceId,
      selectorUuid: descriptor.selector?.uuid || 'NO_SELECTOR_UUID',
      contextNode: getFindContextNode(descriptor, this),
    };
  }

  getPageInteractionSpeedWithDefault(): PageInteractionSpeed {
    return this.pageInteractionSpeed ?? PAGE_LOAD_WAIT_NORMAL;
  }
}

/** The node that the find runs in: the selector's own, else the configuration's. */
export function getFindContextNode(
  descriptor: FindDescriptor,
  configuration?: FindExecutionConfiguration,
): Node | undefined {
  return descriptor.selector?.[SELECTOR_CONTEXT_NODE_PROPERTY] ?? configuration?.contextNode;
}

function isSameKey(a: StrategyFindKey, b: StrategyFindKey): boolean {
  return (
    a.strategyInstanceId === b.strategyInstanceId &&
    a.selectorUuid === b.selectorUuid &&
    a.contextNode === b.contextNode
  );
}
