import { isConfigured } from '../../find/index.ts';
import {
  compactWhitespace,
  type ElementSelector,
  type FindDescriptor,
  type FindElementDescriptor,
  isCustomFindType,
  type Phrase,
  type PrimarySelectors,
  say,
} from '../../model/page/index.ts';
import { DocumentGone } from '../chrome/script-worlds.ts';
import type { FindAnswer, FindRequest } from '../find-host/contract.ts';
import type { QueryRequest, ReadAnswer, ValueSource } from '../page-host/contract.ts';
import { awaitDocument } from '../pages/next-document.ts';
import { expectPage } from '../pages/open-page.ts';
import { StepFailure } from '../step-failure.ts';
import { resolveText, resolveValue } from '../values/values.ts';
import { isOwnVariant } from './healed.ts';
import type { LearnedElements } from './learned.ts';
import { explainMissing, phraseOfAsked, phraseOfWanted } from './phrases.ts';
import type { Search } from './search.ts';
import { askForOpinion } from './second-opinion.ts';
import type { ElementLooks, Target } from './target.ts';

const attemptPeriodMs = 1_000;
const nextDocumentMs = 10;

/** What somebody wants of a find. */
export interface FindWish {
  /** How long to look at most; as long as the descriptor asks, when not given. */
  patienceMs?: number;
  /** The element is expected to be missing: one that only resembles it does not count. */
  expectMissing?: boolean;
  /** What will be read of the element. */
  read?: ValueSource;
}

export type Finding = { target: Target } | { missing: Phrase };

/** Looks for an element in the current frame, and goes on when the frame gets another document meanwhile. */
export async function findElement(
  run: Search,
  find: FindElementDescriptor,
  wish: FindWish = {},
): Promise<Finding> {
  const { navigations } = run.session.browser;
  const patienceMs = wish.patienceMs ?? run.patience.find;
  let until: number | undefined;
  for (;;) {
    run.goOn();
    await run.session.pageFrameContext.settle();
    const frame = run.frame;
    await awaitDocument(run, frame);
    // A slow server takes nothing of the time that the page has to show the element.
    until ??= performance.now() + patienceMs;
    const query = queryOf(run, find);
    try {
      const finding = query
        ? await findByQuery(run, find, query, Math.max(until - performance.now(), 0))
        : await findOne(run, find, wish);
      if (navigations.isLeaving(frame) && performance.now() < until) continue;
      if ('target' in finding) navigations.settle(frame.page().mainFrame());
      else if (await expectPage(run.session.browser, frame)) {
        until = performance.now() + patienceMs;
        continue;
      }
      return finding;
    } catch (error) {
      if (!(error instanceof DocumentGone) || performance.now() >= until) throw error;
      // A closed tab refuses at once, and is told of only when this process has a moment for it.
      await run.pause(nextDocumentMs);
      if (frame.page().isClosed()) throw error;
    }
  }
}

async function findOne(run: Search, find: FindElementDescriptor, wish: FindWish): Promise<Finding> {
  const { session, frame, patience } = run;
  const descriptor = describeWanted(run, find, await session.learned, wish.expectMissing);
  const isAsked = wish.read && wish.read.kind !== 'seen';
  const phrase = (isAsked ? phraseOfAsked : phraseOfWanted)(find);
  const limit = wish.patienceMs;
  const timeoutMs = limit ?? patience.find;
  const workMs = Math.max(
    timeoutMs,
    (descriptor.findOptions?.waitUntil?.timeoutSeconds ?? 0) * 1000 + 10_000,
  );
  // In the middle of a drag nothing is about to load, and lists have made room: nobody waits for the page as it was.
  const speed = session.held ? 'FAST' : session.context.pageInteractionSpeed;
  const request = {
    descriptor,
    timeoutMs,
    maxTotalWaitTimeMs: timeoutMs,
    useModel: true,
    ...(limit !== undefined && { atMostMs: limit }),
    ...(speed && { pageInteractionSpeed: speed }),
    ...(wish.read && { read: wish.read }),
    ...(run.options.tellLearned && { learns: true }),
  };
  const start = performance.now();
  const answer = await tellingAttempts(run, find, phrase, findWithOpinion(run, request, workMs));
  const { resultKey, result, read } = answer;
  if (!result.success) {
    await session.hosts.call(frame, 'release', [resultKey]);
    return { missing: explainMissing(phrase, answer, performance.now() - start) };
  }
  if (answer.learned) run.options.tellLearned?.(answer.learned);
  session.healed.remember(result);
  const isHealed = session.healed.isHealed(result);
  const confidence = result.findConfidence?.level;
  const target: Target = {
    frame,
    key: resultKey,
    phrase,
    ...(read && { read }),
    ...(result.foundSelector && { now: compareLooks(descriptor, result.foundSelector) }),
    find: {
      frameId: frame.id,
      ...(isHealed && result.foundSelector && { healedSelector: result.foundSelector }),
      ...(result.otherName && { otherName: result.otherName }),
      ...(result.alike && { alike: result.alike }),
      ...(confidence && { confidence }),
    },
  };
  return { target };
}

const wordsOf = ({ text }: ElementSelector): string =>
  compactWhitespace(text ?? '')
    .toLowerCase()
    .replace(/\d+/g, '0');

/**
 * Numbers change from run to run; other words say something else, unless the user has told the element by other signs.
 * What somebody has accepted since counts, too.
 */
function compareLooks(descriptor: FindDescriptor, found: ElementSelector): ElementLooks {
  const { selector, overrides = [] } = descriptor;
  const accepted = overrides.filter(each => !isOwnVariant(each)).map(each => each.selector);
  const known = [selector, ...accepted] as ElementSelector[];
  return {
    selector: found,
    saysElse: !isConfigured(descriptor) && known.every(each => each.text && wordsOf(each) !== wordsOf(found)),
  };
}

/** Who waits for a second or longer hears what the page is looking for. */
async function tellingAttempts<Answer>(
  { session, frame, signal, options: { tellAttempt } }: Search,
  find: FindElementDescriptor,
  phrase: Phrase,
  work: Promise<Answer>,
): Promise<Answer> {
  if (!tellAttempt) return work;
  let isFinding = true;
  // The page may go on looking after the step has been stopped.
  const tell = (sentence?: Phrase) => {
    if (!signal.aborted) tellAttempt(sentence);
  };
  const seconds = find.findOptions?.waitUntil?.timeoutSeconds;
  const looking = seconds ? say`Waiting up to ${seconds} seconds for ${phrase}` : say`Looking for ${phrase}`;
  const ask = async () => {
    if (!(await session.hosts.call(frame, 'attempt', [])) || !isFinding) return;
    clearInterval(timer);
    tell(looking);
  };
  // A page that is being replaced has nothing to tell; the find itself notices that.
  const timer = setInterval(() => void ask().catch(() => {}), attemptPeriodMs);
  signal.addEventListener('abort', () => clearInterval(timer), { once: true });
  try {
    return await work;
  } finally {
    isFinding = false;
    clearInterval(timer);
    tell();
  }
}

/** A training session is no run, and tells its steps so by the same word. */
const idOfTraining = 'training';

/** A heal that the service can judge is looked for once more, with what the service says. */
async function findWithOpinion(
  { session, frame }: Search,
  request: FindRequest & { read?: ValueSource },
  workMs: number,
): Promise<FindAnswer & { read?: ReadAnswer }> {
  const first = await session.hosts.call(frame, 'find', [request], workMs);
  const { service, context } = session;
  const testRunId = context.runId || context.parentRunId || idOfTraining;
  const judged = service && (await askForOpinion(service, testRunId, request.descriptor, first.result));
  if (!judged) return first;
  const again = { ...request, descriptor: judged, advanced: true, previousResultKey: first.resultKey };
  const second = await session.hosts.call(frame, 'find', [again], workMs);
  await session.hosts.call(frame, 'release', [first.resultKey]);
  return second;
}

/** What the user has written, or the recorded path where nothing else is to count. */
function queryOf(
  run: Search,
  { findType, findTarget, findOptions }: FindElementDescriptor,
): Pick<QueryRequest, 'selectors' | 'which'> | undefined {
  if (isCustomFindType(findType)) {
    const which = findType.replace('find_', '') as QueryRequest['which'];
    return { selectors: resolveQuery(run, findTarget.primarySelectors), which };
  }
  const { selector, shadowParents } = findTarget;
  // A path inside a shadow root says nothing without the root's own element, which only a whole find knows again.
  const xpath: string | undefined = findOptions?.onlyFindByXPath && !shadowParents && selector?.xpath;
  return xpath ? { selectors: { xpath }, which: 'first' } : undefined;
}

async function findByQuery(
  run: Search,
  find: FindElementDescriptor,
  query: Pick<QueryRequest, 'selectors' | 'which'>,
  timeoutMs: number,
): Promise<Finding> {
  const { session, frame } = run;
  const phrase = phraseOfWanted(find);
  const { key } = await session.hosts.call(frame, 'query', [{ ...query, timeoutMs }], timeoutMs);
  if (!key) return { missing: say`Could not find ${phrase}.` };
  return { target: { frame, key, phrase, find: { frameId: frame.id } } };
}

/** How long something is looked for that should not be there: pages take a moment to draw it. */
export const absenceMs = 500;

export async function countElements(run: Search, find: FindElementDescriptor): Promise<number> {
  const { session, frame } = run;
  if (!isCustomFindType(find.findType)) {
    const finding = await findElement(run, find, { patienceMs: run.patience.condition });
    return 'target' in finding ? 1 : 0;
  }
  await awaitDocument(run, frame);
  const selectors = resolveQuery(run, find.findTarget.primarySelectors);
  const timeoutMs = session.retriesAreOff ? 0 : absenceMs;
  const { count } = await session.hosts.call(frame, 'query', [{ selectors, which: 'all', timeoutMs }]);
  if (count) session.browser.navigations.settle(frame.page().mainFrame());
  else if (await expectPage(session.browser, frame)) return countElements(run, find);
  return count;
}

function resolveQuery({ session }: Search, selectors: PrimarySelectors): PrimarySelectors {
  const query = selectors.css_query ?? selectors.xpath;
  return { ...selectors, value: resolveText(query, session.variables) };
}

/** What the step recorded, with what is known of the element since then. Texts of the page may look like templates. */
function describeWanted(
  { session, options }: Search,
  { findTarget, findOptions }: FindElementDescriptor,
  learned: LearnedElements,
  expectMissing = false,
): FindDescriptor {
  // What has been healed before is no help to a find that must not heal.
  const mayHeal = findOptions?.autoHealOptions?.isAutoHealAuthorized !== false && !expectMissing;
  const wanted = (descriptor: FindDescriptor, patch: FindDescriptor | undefined): FindDescriptor => {
    const { uuid } = descriptor.selector;
    const isSame = patch?.selector?.uuid === uuid;
    const known = learned.get(uuid ?? '');
    const overrides = [
      ...((isSame && patch?.overrides) || known?.overrides || descriptor.overrides || []),
      ...(mayHeal ? session.healed.overridesOf(uuid) : []),
    ];
    return {
      ...descriptor,
      ...known,
      ...(descriptor.configuration && {
        configuration: resolveValue(descriptor.configuration, session.variables),
      }),
      ...(overrides.length && { overrides }),
      ...(descriptor.auxiliaryDescriptors && {
        auxiliaryDescriptors: descriptor.auxiliaryDescriptors.map((auxiliary, at) =>
          wanted(auxiliary, patch?.auxiliaryDescriptors?.[at]),
        ),
      }),
    };
  };
  const hints = { ...findOptions?.hints, ...(expectMissing && { elementExpectation: 'missing' as const }) };
  return { ...wanted(findTarget, options.findDescriptor), findOptions: { ...findOptions, hints } };
}

export function found(finding: Finding): Target {
  if ('missing' in finding) throw new StepFailure(finding.missing);
  return finding.target;
}
