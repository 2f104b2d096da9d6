import {
  flowKeyOf,
  getLastStepForIndex,
  getStepsForFlow,
  indexEqual,
  indexLessThan,
  onlyMarksBranch,
  type StepIndex,
  type StepTree,
  type TrainerStep,
} from '../../../model/steps/index.ts';
import { OnFailure } from '../../../model/steps/script/index.ts';
import { getIterationContextForStep, ORDINAL_CURRENT_LOOP_INDEX } from '../../../trainer/store/iterations.ts';
import type { ReplayResponse } from '../../../trainer/store/replay-response.ts';
import {
  getFlowSteps,
  getNextStepIndex,
  getPresentRecordingState,
} from '../../../trainer/store/selectors.ts';
import { walkSteps } from '../../../trainer/store/slices/recording-state/selection.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import type { TrainerStore } from '../../../trainer/store/store.ts';
import { identityOf } from './step-identity.ts';
import { Branches, beginsOtherBranch } from './step-rows.ts';
import { type StepRun, sumUp, toStepRun } from './step-run.ts';

/** A step runs once in each round of each use of its flow. */
interface Pass {
  /** Of the flow. */
  use: string;
  round: number;
  run: StepRun;
}

/** How a replay went that has come to its end. */
export interface ReplaySummary {
  /** `unmet`: nothing was done but to judge conditions, and none held. `skipped`: no step ran at all. */
  outcome: Exclude<StepRun['outcome'], 'healed'>;
  steps: number;
  /** Flows of which nothing ran. */
  skipped: number;
  healed: number;
  /** Steps that have failed, though the replay has gone on after them. */
  failed: number;
  seconds: number;
}

/** The replay that runs, or ran last. */
interface Replay {
  began: number;
  played: Set<object>;
  /** Flows of which nothing ran. */
  skipped: Set<object>;
  /** A step has failed after which a test only goes on to fail at its end. */
  fails: boolean;
}

const PASSED: StepRun = { outcome: 'passed' };
const HEALED: StepRun = { outcome: 'healed' };
const FAILED: StepRun = { outcome: 'failed' };
const UNMET: StepRun = { outcome: 'unmet' };

/** Where a run has failed last, or a condition did not hold. */
export interface LastFailure {
  response: ReplayResponse;
  /** Of the step. */
  identity: object;
}

/**
 * What the replays have shown so far. The store knows only the response of the last step; this window remembers the
 * ones before, until the steps run again or the session ends.
 */
export class StepRuns {
  private readonly passes = new Map<object, readonly Pass[]>();
  private readonly runs = new Map<object, StepRun>();
  private readonly listeners = new Set<() => void>();
  private latest: (Omit<Pass, 'run'> & { identity: object }) | undefined;
  lastFailure: LastFailure | undefined;
  private replay: Replay | undefined;
  /** A paused replay goes on as the same one. */
  private paused: { replay: Replay; cursor: StepIndex; tookMs: number } | undefined;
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

  /**
   * A flow has failed with one of its steps, and passed when all have that no condition can leave out, and one has done
   * something.
   */
  ofFlow(flowSteps: StepTree, index: StepIndex): StepRun | undefined {
    const flow = getLastStepForIndex(flowSteps, index);
    const steps = getStepsForFlow(flowSteps, flowKeyOf(flow)).filter(
      step => !step.disabled && !onlyMarksBranch(step),
    );
    const outcomes = steps.map(step => this.of(step)?.outcome);
    if (outcomes.includes('failed')) return FAILED;
    const branches = new Branches();
    const isLeftOut = (step: TrainerStep) => branches.enter([0], step) > 0 || beginsOtherBranch(step);
    const areDone = steps.every((step, at) => isLeftOut(step) || outcomes[at]);
    if (!outcomes.some(Boolean)) return flow && this.of(flow);
    if (!areDone) return undefined;
    return outcomes.includes('healed') ? HEALED : outcomes.includes('passed') ? PASSED : UNMET;
  }

  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  private follow(state: RootState, before: RootState): void {
    const { running, runningStepIndex, replayResponse } = state.replay;
    // All states of a session share the selectors of its elements.
    const isOtherSession = getFlowSteps(state).flowSelectors !== getFlowSteps(before).flowSelectors;
    if (isOtherSession) {
      this.passes.clear();
      this.runs.clear();
      this.paused = undefined;
      this.forgetMessages();
    } else if (running && !before.replay.running) this.begin(state);
    else if (!running && before.replay.running) this.end(state, before);
    else if (this.summary && !running && versionOf(state) !== versionOf(before)) this.dismissSummary();
    // Saves and uploads have something to say meanwhile, too; only steps come with a status.
    if (replayResponse === before.replay.replayResponse || !replayResponse.status) return;
    const { isOfStepBefore } = replayResponse;
    const step = runningStepIndex && getLastStepForIndex(getFlowSteps(state), runningStepIndex);
    if (!isOfStepBefore && !step) return;
    if (step && !isOfStepBefore)
      this.latest = { identity: identityOf(step), ...passAt(state, runningStepIndex) };
    if (!this.latest) return;
    const { identity, use, round } = this.latest;
    // A pause has not waited for its end.
    if (replayResponse.isUnderWay) return;
    const passes = this.passes.get(identity) ?? [];
    const isThis = (pass: Pass) => pass.use === use && pass.round === round;
    const run = toStepRun(replayResponse, isOfStepBefore ? passes.find(isThis)?.run : undefined);
    this.keep(identity, [...passes.filter(pass => !isThis(pass)), { use, round, run }]);
    if (run.outcome === 'skipped') this.replay?.skipped.add(identity);
    else if (!step || !onlyMarksBranch(step)) this.replay?.played.add(identity);
    if (this.replay && replayResponse.onFailure === OnFailure.FailTestAtEnd) this.replay.fails = true;
    const hasFailed = run.outcome === 'failed' || run.outcome === 'unmet';
    this.lastFailure = hasFailed ? { response: replayResponse, identity } : undefined;
    this.tell();
  }

  private begin(state: RootState): void {
    const cursor = getNextStepIndex(state);
    const isToEnd = typeof state.replay.targetStepIndex === 'number';
    this.replay =
      this.paused && isToEnd && indexEqual(this.paused.cursor, cursor)
        ? { ...this.paused.replay, began: Date.now() - this.paused.tookMs }
        : { began: Date.now(), played: new Set(), skipped: new Set(), fails: false };
    this.paused = undefined;
    this.forgetFrom(state, cursor);
  }

  /** A replay that was paused or has failed has nothing to sum up: its last step says it. */
  private end(state: RootState, { replay: before }: RootState): void {
    if (!this.replay) return;
    const { began, played, skipped, fails } = this.replay;
    // Whoever goes a single step may only have gone into a flow.
    if (!played.size && !skipped.size && typeof before.targetStepIndex !== 'number') return;
    const { level, isConditional, onFailure } = state.replay.replayResponse;
    if (level === 'error' && !isConditional && !onFailure) return;
    if (before.pauseRequested) {
      this.paused = { replay: this.replay, cursor: getNextStepIndex(state), tookMs: Date.now() - began };
      return;
    }
    const outcomes = [...played].map(identity => this.runs.get(identity)?.outcome);
    const count = (wanted: StepRun['outcome']) => outcomes.filter(outcome => outcome === wanted).length;
    this.summary = {
      outcome: fails
        ? 'failed'
        : !played.size
          ? 'skipped'
          : outcomes.every(outcome => outcome === 'unmet')
            ? 'unmet'
            : 'passed',
      steps: played.size,
      skipped: skipped.size,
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

  /** What is about to run has no outcome yet. After a pause in a loop the earlier rounds keep theirs. */
  private forgetFrom(state: RootState, cursor: StepIndex): void {
    const { targetStepIndex: target = Number.POSITIVE_INFINITY } = state.replay;
    const end = typeof target === 'number' ? [target] : target;
    const walked = [...walkSteps(getFlowSteps(state))].filter(({ step }) =>
      this.passes.has(identityOf(step)),
    );
    // A step may have run before it came into a flow, or out of one.
    const uses = Map.groupBy(
      walked.map(({ step, index }) => ({ identity: identityOf(step), use: passAt(state, index).use })),
      ({ identity }) => identity,
    );
    for (const { step, index } of walked) {
      const identity = identityOf(step);
      const passes = this.passes.get(identity);
      if (!passes || !indexLessThan(index, end)) continue;
      const isBehind = indexLessThan(index, cursor);
      // A step of a loop comes again with the next round.
      if (isBehind && !(index.length > 1 && indexEqual(index.slice(0, -1), cursor.slice(0, -1)))) continue;
      const { use, round } = passAt(state, index);
      const first = isBehind ? round + 1 : round;
      const isOfOtherUse = (pass: Pass) =>
        pass.use !== use && uses.get(identity)!.some(other => other.use === pass.use);
      this.keep(
        identity,
        passes.filter(pass => isOfOtherUse(pass) || (pass.use === use && pass.round < first)),
      );
    }
    this.forgetMessages();
  }

  private keep(identity: object, passes: readonly Pass[]): void {
    const run = sumUp(passes.map(pass => pass.run));
    if (run) {
      this.passes.set(identity, passes);
      this.runs.set(identity, run);
    } else {
      this.passes.delete(identity);
      this.runs.delete(identity);
    }
  }

  private forgetMessages(): void {
    this.lastFailure = undefined;
    this.summary = undefined;
    this.tell();
  }

  private tell(): void {
    for (const listener of [...this.listeners]) listener();
  }
}

const versionOf = (state: RootState) => getPresentRecordingState(state).savedStateHashes.currentStepsHash;

function passAt(state: RootState, index: StepIndex): Omit<Pass, 'run'> {
  const { step, iterationContext } = getIterationContextForStep(state, index);
  return { use: step?.instanceId ?? '', round: iterationContext?.[ORDINAL_CURRENT_LOOP_INDEX] ?? 1 };
}
