import { ownMember, type Phrase } from '../../../model/page/index.ts';
import type { ActionOf, StoreAction } from '../action.ts';
import type { setAccessibilityResults } from '../actions/accessibility.ts';
import type { Slice } from '../slice.ts';
import { timeOfReduction } from '../stamps.ts';
import { ReplayActionTypes, SET_REPLAY_RESPONSE, type setReplayResponse } from './replay.ts';

export enum LocalRunStatus {
  Complete = 'complete',
  Running = 'running',
  Stopped = 'stopped',
}

export enum LocalRunType {
  Run = 'run',
  Training = 'training',
}

/** What there is to say about a step. */
export interface StepRemark {
  about: 'attempt' | 'told' | 'passed' | 'failed' | 'healed' | 'unmet';
  reason?: Phrase | string | undefined;
  /** After a failure: the other steps run all the same. */
  goesOn?: boolean | undefined;
}

export interface LogLine {
  logLine: string;
  /** The line in parts, from which every language draws it. */
  said?: Phrase | undefined;
  /** Milliseconds since the epoch. */
  timestamp?: number;
  level?: string;
  /** A page of the application that the line leads to, for example an accessibility report. */
  pathLink?: { link: string; renderer: string };
  /** Of the report that it leads to. */
  problems?: number | undefined;
  /** The output of a training session has a line where a replay begins, is paused and ends. */
  replay?: 'begins' | 'pauses' | 'ends';
  stepNumberPrefix?: string;
  color?: string;
  remark?: StepRemark;
  [field: string]: unknown;
}

export interface LocalRun {
  status: LocalRunStatus;
  /** Oldest first. */
  logOutput: LogLine[];
  artifacts: { accessibilityCheckResults: Record<string, { axeCoreResults: unknown }> };
  isTrainingSession?: boolean;
}

export interface OutputState {
  localRuns: Record<string, LocalRun>;
  currentTrainingSessionParentRunId?: string;
}

enum OutputTypeNames {
  CLEAR_TRAINING_SESSION_OUTPUT = 'CLEAR_TRAINING_SESSION_OUTPUT',
  CLEAR_LOCAL_RUN_OUTPUT = 'CLEAR_LOCAL_RUN_OUTPUT',
  ADD_LOCAL_RUN_LOG_LINE = 'ADD_LOCAL_RUN_LOG_LINE',
  SET_LOCAL_RUN_STATUS = 'SET_LOCAL_RUN_STATUS',
  SET_CURRENT_PARENT_TRAINING_RUN_ID = 'SET_CURRENT_PARENT_TRAINING_RUN_ID',
}

/** What an accessibility check found; the step that makes it reports it. */
export const SET_ACCESSIBILITY_RESULT = 'SET_ACCESSIBILITY_RESULT';

/** For hosts that show the output themselves, like the next one. */
export const clearTrainingSessionOutput = (): StoreAction => ({
  type: OutputTypeNames.CLEAR_TRAINING_SESSION_OUTPUT,
});

export const clearLocalRunOutput = (runId: string) => ({
  type: OutputTypeNames.CLEAR_LOCAL_RUN_OUTPUT,
  runId,
});

export const addLogLineToLocalRunOutput = (
  logLineMessage: LogLine,
  runId: string,
  status?: LocalRunStatus,
) => ({ type: OutputTypeNames.ADD_LOCAL_RUN_LOG_LINE, logLineMessage, runId, status });

export const setLocalRunStatus = (runId: string, status: LocalRunStatus, isTrainingSession = false) => ({
  type: OutputTypeNames.SET_LOCAL_RUN_STATUS,
  runId,
  status,
  isTrainingSession,
});

export const setCurrentTrainingSessionParentRunId = (runId: string | undefined) => ({
  type: OutputTypeNames.SET_CURRENT_PARENT_TRAINING_RUN_ID,
  currentTrainingSessionParentRunId: runId,
});

const runOf = ({ localRuns }: OutputState, runId: string): LocalRun | undefined =>
  ownMember(localRuns, runId);

const withRun = (state: OutputState, runId: string, run: LocalRun): OutputState => ({
  ...state,
  localRuns: { ...state.localRuns, [runId]: run },
});

const newRun = (status: LocalRunStatus): LocalRun => ({
  status,
  logOutput: [],
  artifacts: { accessibilityCheckResults: {} },
});

/** A replay is paused and ends only once. */
function withReplay(state: OutputState, replay: NonNullable<LogLine['replay']>): OutputState {
  const { currentTrainingSessionParentRunId: runId } = state;
  const run = runId && runOf(state, runId);
  if (!run) return state;
  const last = run.logOutput.findLast(line => line.replay)?.replay ?? 'ends';
  if (replay !== 'begins' && (last === 'ends' || last === replay)) return state;
  const line = { logLine: '', replay, timestamp: timeOfReduction() };
  return withRun(state, runId, { ...run, logOutput: [...run.logOutput, line] });
}

export const output: Slice<OutputState> = {
  initial: () => ({ localRuns: {} }),
  cases: {
    [OutputTypeNames.ADD_LOCAL_RUN_LOG_LINE]: (
      state,
      { logLineMessage, runId, status }: ActionOf<typeof addLogLineToLocalRunOutput>,
    ) => {
      const run = runOf(state, runId) ?? newRun(status ?? LocalRunStatus.Running);
      return withRun(state, runId, { ...run, logOutput: [...run.logOutput, logLineMessage] });
    },
    [SET_REPLAY_RESPONSE]: (state, { response }: ActionOf<typeof setReplayResponse>) => {
      const runId = state.currentTrainingSessionParentRunId;
      const run = runId && runOf(state, runId);
      const { logInfo: logLine, said, level, sessionLine } = response ?? {};
      if (!run || sessionLine === null || !(logLine || sessionLine)) return state;
      const line = sessionLine ?? { logLine: logLine!, ...(said && { said }), ...(level && { level }) };
      const told = { ...line, timestamp: timeOfReduction() };
      return withRun(state, runId, { ...run, logOutput: [...run.logOutput, told] });
    },
    [ReplayActionTypes.SET_TARGET_INDEX]: state => withReplay(state, 'begins'),
    [ReplayActionTypes.PAUSE_PLAY]: state => withReplay(state, 'pauses'),
    [ReplayActionTypes.STOP_PLAY]: state => withReplay(state, 'ends'),
    [OutputTypeNames.SET_LOCAL_RUN_STATUS]: (
      state,
      { runId, status, isTrainingSession }: ActionOf<typeof setLocalRunStatus>,
    ) => {
      const run = runOf(state, runId) ?? { ...newRun(status), isTrainingSession };
      return withRun(state, runId, { ...run, status, ...(isTrainingSession && { isTrainingSession }) });
    },
    [OutputTypeNames.SET_CURRENT_PARENT_TRAINING_RUN_ID]: (
      state,
      { currentTrainingSessionParentRunId }: ActionOf<typeof setCurrentTrainingSessionParentRunId>,
    ) => ({
      ...state,
      currentTrainingSessionParentRunId,
    }),
    [SET_ACCESSIBILITY_RESULT]: (state, { runId, id, results }: ActionOf<typeof setAccessibilityResults>) => {
      const run = runOf(state, runId);
      if (!run) return state;
      const accessibilityCheckResults = {
        ...run.artifacts.accessibilityCheckResults,
        [id]: { axeCoreResults: results },
      };
      return withRun(state, runId, { ...run, artifacts: { ...run.artifacts, accessibilityCheckResults } });
    },
    [OutputTypeNames.CLEAR_LOCAL_RUN_OUTPUT]: (state, { runId }: ActionOf<typeof clearLocalRunOutput>) => {
      if (!runOf(state, runId)) return state;
      const { [runId]: _, ...localRuns } = state.localRuns;
      return { ...state, localRuns };
    },
  },
};
