import type { Slice } from '../slice.ts';

export interface InFlightGeneration {
  findId: string;
  step: any;
  continueGeneration: true;
  /** Set when the find completes. */
  findEvent?: any;
}

export interface TestGenerationState {
  status: 'not_started' | 'generating_intents' | 'paused' | 'learning_steps' | 'failed';
  testIntent?: string;
  agentState: Record<string, any>;
  error?: unknown;
  inFlightGenerations: InFlightGeneration[];
}

export const testGeneration: Slice<TestGenerationState> = {
  initial: () => ({ status: 'not_started', agentState: {}, inFlightGenerations: [] }),
  cases: {},
};
