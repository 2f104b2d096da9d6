import { useSyncExternalStore } from 'react';
import { useStore } from 'react-redux';
import { selectorPhrase } from '../../../find/selectors/index.ts';
import {
  type ElementSelector,
  isMobileElementSelector,
  type MobileElementSelector,
  type Phrase,
  withoutArticle,
} from '../../../model/page/index.ts';
import {
  flowKeyOf,
  getLastStepForIndex,
  getStepsForFlow,
  indexLessThan,
  type StepIndex,
  type StepTree,
  StepType,
  type TrainerStep,
} from '../../../model/steps/index.ts';
import { mobileElementPhrase } from '../../../model/steps/mobile-find-phrase.ts';
import { OnFailure } from '../../../model/steps/script/index.ts';
import type { ReplayResponse } from '../../../trainer/store/replay-response.ts';
import { getFlowSteps, getNextStepIndex } from '../../../trainer/store/selectors.ts';
import { walkSteps } from '../../../trainer/store/slices/recording-state/selection.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import type { TrainerStore } from '../../../trainer/store/store.ts';
import { identityOf } from './step-identity.ts';
import { Branches, beginsOtherBranch, type StepRow } from './step-rows.ts';

/** How a step went when it ran last. */
export interface StepRun {
  outcome: 'passed' | 'healed' | 'failed' | 'unmet';
  /** Why it failed, or what has changed. */
  message?: string | undefined;
  /** In one line, without what the step's sentence says already. */
  reason?: Phrase | string | undefined;
  /** What it has found out, though it has passed. */
  remark?: Phrase | undefined;
  /** What a healed step has taken for its element. */
  found?: Phrase | undefined;
  /** Of a step that a loop repeats, once it has failed in one of its rounds. */
  rounds?: Rounds | undefined;
}

interface Rounds {
  failed: number;
  count: number;
}

/** How a replay went that has come to its end. */
export interface ReplaySummary {
  outcome: 'passed' | 'failed';
  steps: number;
  healed: number;
  /** Steps that have failed, though the replay has gone on after them. */
  failed: number;
  seconds: number;
}

/** The replay that runs, or ran last. */
interface Replay {
  began: number;
  played: Set<object>;
  /** A step has failed after which a test only goes on to fail at its end. */
  fails: boolean;
}

/** Nothing is done there that could go wrong. */
const endsBranch = (step: TrainerStep): boolean => step.stepType === StepType.CONDITIONAL_END;

const PASSED: StepRun = { outcome: 'passed' };
const HEALED: StepRun = { outcome: 'healed' };
const FAILED: StepRun = { outcome: 'failed' };

/** Where a run has failed last, or a condition did not hold. */
interface LastFailure {
  response: ReplayResponse;
  /** Of the step. */
  identity: object;
}

/**
 * What the replays have shown so far. The store knows only the response of the last step; this window remembers the
 * ones before, until the steps run again or the session ends.
 */
export class StepRuns {
  private readonly runs = new Map<object, StepRun>();
  private readonly listeners = new Set<() => void>();
  private latest: object | undefined;
  lastFailure: LastFailure | undefined;
  private replay: Replay | undefined;
  summary: ReplaySummary | undefined;

  constructor(readonly store: Pick<TrainerStore, 'getState' | 'subscribe'>) {
    let before = store.getState();
    store.subscribe(() => {
      const state = store.getState();
      const previous = before;
      before = state;
      if (state !== previous) this.follow(state, previous);
    });
  }

  of = (step: TrainerStep): StepRun | undefined => this.runs.get(identityOf(step));

  /** A flow has failed with one of its steps, and passed when all have that no condition can leave out. */
  ofFlow(flowSteps: StepTree, index: StepIndex): StepRun | undefined {
    const all = getStepsForFlow(flowSteps, flowKeyOf(getLastStepForIndex(flowSteps, index)));
    const steps = all.filter(step => !step.disabled);
    const outcomes = steps.map(step => this.of(step)?.outcome);
    if (outcomes.includes('failed')) return FAILED;
    const branches = new Branches();
    const isLeftOut = (step: TrainerStep) => branches.enter([0], step) > 0 || beginsOtherBranch(step);
    const areDone = steps.every((step, at) => isLeftOut(step) || outcomes[at]);
    if (!steps.length || !areDone) return undefined;
    return outcomes.includes('healed') ? HEALED : PASSED;
  }

  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  private follow(state: RootState, before: RootState): void {
    const { running, runningStepIndex, replayResponse } = state.replay;
    // All states of a session share the selectors of its elements.
    const isOtherSession = getFlowSteps(state).flowSelectors !== getFlowSteps(before).flowSelectors;
    if (isOtherSession) this.forget(() => true);
    else if (running && !before.replay.running) this.begin(state);
    else if (!running && before.replay.running) this.end(state, before);
    // Saves and uploads have something to say meanwhile, too; only steps come with a status.
    if (replayResponse === before.replay.replayResponse || !replayResponse.status) return;
    const { isOfStepBefore } = replayResponse;
    const step = runningStepIndex && getLastStepForIndex(getFlowSteps(state), runningStepIndex);
    const identity = isOfStepBefore ? this.latest : step && identityOf(step);
    if (!identity) return;
    this.latest = identity;
    const earlier = this.runs.get(identity);
    // A pause has not waited for its end.
    if (replayResponse.isUnderWay) return;
    const run = isOfStepBefore
      ? toStepRun(replayResponse, earlier)
      : afterRound(earlier, toStepRun(replayResponse));
    this.runs.set(identity, run);
    if (!step || !endsBranch(step)) this.replay?.played.add(identity);
    if (this.replay && replayResponse.onFailure === OnFailure.FailTestAtEnd) this.replay.fails = true;
    const hasFailed = run.outcome === 'failed' || run.outcome === 'unmet';
    this.lastFailure = hasFailed ? { response: replayResponse, identity } : undefined;
    this.tell();
  }

  private begin(state: RootState): void {
    this.replay = { began: Date.now(), played: new Set(), fails: false };
    this.forgetFrom(state, getNextStepIndex(state));
  }

  /** One that was paused or has failed has nothing to sum up: its last step says it. */
  private end({ replay }: RootState, { replay: before }: RootState): void {
    const { began = 0, played = new Set<object>(), fails = false } = this.replay ?? {};
    const { level, isConditional, onFailure } = replay.replayResponse;
    const hasStopped = level === 'error' && !isConditional && !onFailure;
    if (!played.size || before.pauseRequested || hasStopped) return;
    const outcomes = [...played].map(identity => this.runs.get(identity)?.outcome);
    const count = (wanted: StepRun['outcome']) => outcomes.filter(outcome => outcome === wanted).length;
    this.summary = {
      outcome: fails ? 'failed' : 'passed',
      steps: played.size,
      healed: count('healed'),
      failed: count('failed'),
      seconds: Math.max(1, Math.round((Date.now() - began) / 1000)),
    };
    this.tell();
  }

  dismissSummary = (): void => {
    this.summary = undefined;
    this.tell();
  };

  /** What is about to run has no outcome yet. */
  private forgetFrom(state: RootState, cursor: StepIndex): void {
    const { targetStepIndex: target = Number.POSITIVE_INFINITY } = state.replay;
    const end = typeof target === 'number' ? [target] : target;
    const ahead = walkSteps(getFlowSteps(state)).filter(
      ({ index }) => !indexLessThan(index, cursor) && indexLessThan(index, end),
    );
    const identities = new Set(ahead.map(({ step }) => identityOf(step)));
    this.forget(identity => identities.has(identity));
  }

  private forget(isOver: (identity: object) => boolean): void {
    for (const identity of [...this.runs.keys()]) if (isOver(identity)) this.runs.delete(identity);
    this.lastFailure = undefined;
    this.summary = undefined;
    this.tell();
  }

  private tell(): void {
    for (const listener of [...this.listeners]) listener();
  }
}

type AnySelector = ElementSelector | MobileElementSelector;

/** What a found element is called: `"Save" button`. */
function phraseOf(selector: AnySelector): Phrase {
  if (!isMobileElementSelector(selector)) return selectorPhrase(selector);
  return withoutArticle(mobileElementPhrase({ findType: 'find_one', findTarget: { selector } }));
}

function toStepRun(response: ReplayResponse, before?: StepRun): StepRun {
  const {
    level,
    message,
    said = message,
    assertResult,
    isConditional,
    isConditionalFailure,
    logInfo,
  } = response;
  if (level === 'error') {
    const outcome = isConditional && !isConditionalFailure ? 'unmet' : 'failed';
    return { outcome, message, reason: assertResult?.because ?? assertResult?.shortReason ?? said };
  }
  if (before) return { ...before, remark: response.remark };
  const { healedSelector } = (response.find ?? {}) as { healedSelector?: AnySelector };
  return healedSelector
    ? { outcome: 'healed', message: logInfo, found: phraseOf(healedSelector) }
    : { outcome: 'passed', remark: response.remark };
}

/** A round that goes well does not undo one that has failed. */
function afterRound(earlier: StepRun | undefined, run: StepRun): StepRun {
  if (!earlier) return run;
  const { failed, count } = earlier.rounds ?? { failed: Number(earlier.outcome === 'failed'), count: 1 };
  const rounds = { failed: failed + Number(run.outcome === 'failed'), count: count + 1 };
  return { ...(run.outcome !== 'failed' && failed ? earlier : run), rounds };
}

/** One for each store, so that the outcomes are still there when a form gives way to the step list. */
const runsOfStores = new WeakMap<object, StepRuns>();

function useStepRuns(): StepRuns {
  const store = useStore<RootState>();
  const runs = runsOfStores.get(store) ?? new StepRuns(store as unknown as TrainerStore);
  runsOfStores.set(store, runs);
  return runs;
}

/** Of a flow, the outcome of its steps together. */
export function useStepRun({ step, stepIndex, kind }: StepRow): StepRun | undefined {
  const runs = useStepRuns();
  const store = useStore<RootState>();
  const read = () =>
    kind !== 'test_step'
      ? runs.ofFlow(getFlowSteps(store.getState()), stepIndex)
      : endsBranch(step)
        ? undefined
        : runs.of(step);
  return useSyncExternalStore(runs.subscribe, read);
}

/** Of the last replay, until the next one or until somebody has closed it. */
export function useReplaySummary(): [summary: ReplaySummary | undefined, dismiss: () => void] {
  const runs = useStepRuns();
  return [useSyncExternalStore(runs.subscribe, () => runs.summary), runs.dismissSummary];
}

export function useLastFailure(): LastFailure | undefined {
  const runs = useStepRuns();
  return useSyncExternalStore(runs.subscribe, () => runs.lastFailure);
}
