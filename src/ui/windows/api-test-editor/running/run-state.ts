import { createContext, useContext } from 'react';
import type { ApiTestError, StepExecutionResult } from '../../../../api-tests/document/types.ts';
import { type RunTarget, stepExecutionKey } from '../../../../api-tests/editor-window/contract.ts';
import type { DocumentStore } from '../document/document-store.ts';
import { useValueOf } from '../document/use-document.ts';

export type StepTurn = 'running' | 'awaiting_precondition';

export interface RunState {
  /** By `stepExecutionKey`: what each step's last run gave. */
  steps: Record<string, StepExecutionResult>;
  /** The steps that the run still has to do, by the same keys and in order; the first one is at it. */
  waiting?: Record<string, StepTurn> | undefined;
  apiTestError?: ApiTestError | undefined;
}

interface Runs {
  state: DocumentStore<RunState>;
  /** The whole test without a target. */
  run: (target?: RunTarget) => void;
  stop: () => void;
}

export const RunContext = createContext<Runs>(undefined as never);
RunContext.displayName = 'RunContext';
export const useRuns = (): Runs => useContext(RunContext);

export const useTestIsRunning = (): boolean => useValueOf(useRuns().state, ['waiting']) !== undefined;

export const useStepExecution = (flowInstanceId: string, stepId: string): StepExecutionResult | undefined =>
  useValueOf(useRuns().state, ['steps', stepExecutionKey(flowInstanceId, stepId)]);

/** Of a step that the run has still to do. */
export const useStepTurn = (flowInstanceId: string, stepId: string): StepTurn | undefined =>
  useValueOf(useRuns().state, ['waiting', stepExecutionKey(flowInstanceId, stepId)]);

export const useApiTestError = (): ApiTestError | undefined => useValueOf(useRuns().state, ['apiTestError']);
