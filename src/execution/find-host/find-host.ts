import {
  createLocalExecutionStrategy,
  createUnifiedExecutionStrategy,
  FindAction,
  FindExecutionConfiguration,
  type FindResult,
  type FindStrategy,
  findAskedFor,
  findMostSimilar,
  isInOtherLanguage,
  learnRow,
  rehearse,
  type SimilarElement,
  withNameOf,
  withSigns,
} from '../../find/index.ts';
import { ElementExpectation, type FindDescriptor, uuidV4 } from '../../model/page/index.ts';
import type { FindInFrame, FindRequest, FindResultAsJson } from './contract.ts';

const usualTimeoutMs = 30_000;

export function createFindHost(): FindInFrame {
  const results = new Map<string, FindResult>();
  /** A find that nobody waits for any more may still go on beside it. */
  let latest: FindExecutionConfiguration | undefined;
  let isRehearsed = false;
  /** What the latest find has looked with: its locators are built already. Absent while a find is using it. */
  let idle: { timeoutMs: number; strategy: FindStrategy } | undefined;
  const takeStrategy = (request: FindRequest): FindStrategy => {
    if (!isForAnyElement(request) || idle?.timeoutMs !== request.timeoutMs) return createStrategy(request);
    const { strategy } = idle;
    idle = undefined;
    return strategy;
  };
  return {
    async find(request) {
      const { descriptor, maxTotalWaitTimeMs, useModel, pageInteractionSpeed, previousResultKey } = request;
      const configuration = new FindExecutionConfiguration(request.atMostMs);
      latest = configuration;
      if (pageInteractionSpeed) configuration.pageInteractionSpeed = pageInteractionSpeed;
      // A page that was loaded anew in between has forgotten the first attempt: then this is a find of its own.
      const previous = previousResultKey === undefined ? undefined : results.get(previousResultKey);
      const strategy = takeStrategy(request);
      const action = new FindAction(strategy, maxTotalWaitTimeMs);
      const look = () => action.execute(descriptor, configuration, useModel, previous);
      const result = await (request.question
        ? findAskedFor(request.question, descriptor, configuration, look)
        : look());
      if (isForAnyElement(request)) idle = { timeoutMs: request.timeoutMs, strategy };
      const { foundElement, foundSelector } = result;
      // The next replay of the session looks for what it is now.
      if (result.isHeal && foundElement && foundSelector) {
        result.foundSelector = withSigns(foundSelector, foundElement);
      }
      const resultKey = uuidV4();
      results.set(resultKey, result);
      const similar = result.success ? undefined : similarTo(request);
      const learned = request.learns ? learnFrom(result, descriptor) : undefined;
      return {
        resultKey,
        result: withoutNodes(isReported(result) ? result : shorten(result)),
        ...(similar && { similar }),
        ...(!result.success &&
          isInOtherLanguage(descriptor.selector, document.documentElement) && { isInOtherLanguage: true }),
        ...(learned && { learned }),
      };
    },
    attempt: () =>
      latest?.logger.getLogs().findLast(({ type }) => type === 'find_attempt_description')?.message,
    element: resultKey => results.get(resultKey)?.foundElement,
    release: resultKey => void results.delete(resultKey),
    rehearse() {
      if (isRehearsed) return;
      isRehearsed = true;
      whenIdle(() => {
        // Who has looked for something already has no need of it.
        if (latest) return;
        const strategy = createUnifiedExecutionStrategy(usualTimeoutMs);
        const keep = () => {
          idle ??= { timeoutMs: usualTimeoutMs, strategy };
        };
        rehearse(strategy).then(keep, () => {});
      });
    },
  };
}

/** Whoever expects that the element is missing asks for nothing in its place. */
function similarTo({ descriptor }: FindRequest): SimilarElement | undefined {
  const { hints } = descriptor.findOptions ?? {};
  if (hints?.elementExpectation === ElementExpectation.MISSING || descriptor.shadowParents) return undefined;
  try {
    return findMostSimilar(descriptor.selector, document);
  } catch {
    // The page may be as broken as it likes: that the element is missing has to be told all the same.
    return undefined;
  }
}

/** Whatever the page does to it, the element has been found. */
function learnFrom({ success, isHeal, foundElement, otherName }: FindResult, descriptor: FindDescriptor) {
  const { uuid = '', lone_row } = descriptor.selector;
  try {
    if (success && foundElement && otherName && lone_row)
      return { uuid, lone_row: withNameOf(lone_row, foundElement) };
    return success && !isHeal && foundElement ? learnRow(descriptor, foundElement) : undefined;
  } catch {
    return undefined;
  }
}

function whenIdle(work: () => void): void {
  if (document.readyState !== 'loading') requestIdleCallback(work);
  else document.addEventListener('DOMContentLoaded', () => requestIdleCallback(work), { once: true });
}

/** Whether its strategy is the same for every element. */
const isForAnyElement = ({ descriptor, advanced, local }: FindRequest): boolean =>
  !advanced && !local && !descriptor.shadowParents && !descriptor.findOptions?.waitUntil;

function createStrategy({ descriptor, timeoutMs, advanced, local }: FindRequest) {
  if (advanced) return createUnifiedExecutionStrategy(timeoutMs, descriptor, true);
  if (local) return createLocalExecutionStrategy(timeoutMs, descriptor);
  return createUnifiedExecutionStrategy(timeoutMs, descriptor);
}

const isReported = ({ findDigest }: FindResult): boolean => findDigest !== undefined;

/** Everything that was compared goes out only with a report on it. */
function shorten({ findDescriptor: _, auxiliaryFindResults = {}, ...result }: FindResult): FindResult {
  const auxiliary = Object.entries(auxiliaryFindResults).map(([uuid, each]) => [uuid, shorten(each)]);
  return {
    ...result,
    findCandidates: { validCandidates: [], invalidCandidates: [], minimumScore: 0 },
    ...(auxiliary.length && { auxiliaryFindResults: Object.fromEntries(auxiliary) }),
  };
}

/** Plain records, so that nothing that the page did to its own prototypes can change them on their way out. */
function withoutNodes(value: FindResult): FindResultAsJson;
function withoutNodes(value: unknown): unknown;
function withoutNodes(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(member => withoutNodes(member));
  if (typeof value !== 'object' || value === null) return value;
  const members = Object.entries(value).filter(
    ([, member]) => member !== undefined && !(member instanceof Node),
  );
  return Object.fromEntries(members.map(([key, member]) => [key, withoutNodes(member)]));
}
