import type { StoreAction } from '../actions.ts';
import type { Slice } from '../slice.ts';

export enum LocalRunStatus {
  Complete = 'complete',
  Running = 'running',
  Stopped = 'stopped',
}

export enum LocalRunType {
  Run = 'run',
  Training = 'training',
}

export interface LogLine {
  logLine: string;
  /** Milliseconds since the epoch. */
  timestamp?: number;
  level?: string;
  /** A page of the application that the line leads to, for example an accessibility report. */
  pathLink?: { link: string; renderer: string };
  stepNumberPrefix?: string;
  color?: string;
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

export enum OutputTypeNames {
  CLEAR_TRAINING_SESSION_OUTPUT = 'CLEAR_TRAINING_SESSION_OUTPUT',
  CLEAR_LOCAL_RUN_OUTPUT = 'CLEAR_LOCAL_RUN_OUTPUT',
  ADD_LOCAL_RUN_LOG_LINE = 'ADD_LOCAL_RUN_LOG_LINE',
  SET_LOCAL_RUN_STATUS = 'SET_LOCAL_RUN_STATUS',
  SET_CURRENT_PARENT_TRAINING_RUN_ID = 'SET_CURRENT_PARENT_TRAINING_RUN_ID',
}

export const clearTrainingSessionOutput = (): StoreAction => ({
  type: OutputTypeNames.CLEAR_TRAINING_SESSION_OUTPUT,
});

export const output: Slice<OutputState> = { initial: () => ({ localRuns: {} }), cases: {} };
