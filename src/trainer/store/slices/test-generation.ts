import { INITIALIZE_TRAINING_SESSION, RESET_TRAINING_STATE, type StoreAction } from '../action.ts';
import type { Reduction, Slice } from '../slice.ts';

/** A generation that goes on once an element has been found. */
interface InFlightGeneration {
  findId: string;
  step: unknown;
  continueGeneration: true;
  /** Set when the find completes. */
  findEvent?: unknown;
}

export interface TestGenerationState {
  status: 'not_started' | 'generating_intents' | 'paused' | 'learning_steps' | 'failed';
  testIntent?: string;
  agentState: Record<string, unknown>;
  error?: unknown;
  inFlightGenerations: InFlightGeneration[];
}

const typeOf = (name: string) => `testGeneration/${name}`;
const creator =
  <Payload = void>(name: string) =>
  (payload: Payload): StoreAction => ({ type: typeOf(name), payload });

// What starts, ends and feeds a generation is for an AI that writes whole tests; steps from a prompt use the rest.
export const startTestGeneration = creator<{ testIntent: string }>('startTestGeneration');
export const completeIntentGeneration = creator('completeIntentGeneration');
export const clearTestGeneration = creator('clearTestGeneration');
export const testGenerationFailed = creator<{ error: string }>('testGenerationFailed');
export const resumeStepLearning = creator('resumeStepLearning');
export const pauseStepLearning = creator('pauseStepLearning');
export const setStepGenerationState = creator<{ state: Record<string, unknown> }>('setStepGenerationState');
export const clearInFlightGenerations = creator('clearInFlightGenerations');
export const generateAfterFind = creator<{ findId: string; step: unknown }>('generateAfterFind');
export const completeFindForGeneration = creator<{ findId: string; event: unknown }>(
  'completeFindForGeneration',
);

const initial = (): TestGenerationState => ({
  status: 'not_started',
  agentState: {},
  inFlightGenerations: [],
});

const cases: Record<string, Reduction<TestGenerationState, unknown>> = {
  startTestGeneration: (state, { testIntent }: { testIntent: string }) => ({
    ...state,
    status: 'generating_intents',
    testIntent,
    agentState: {},
  }),
  completeIntentGeneration: state => ({ ...state, status: 'paused' }),
  clearTestGeneration: initial,
  testGenerationFailed: (state, { error }: { error: string }) => ({ ...state, status: 'failed', error }),
  resumeStepLearning: state => ({ ...state, status: 'learning_steps' }),
  pauseStepLearning: state => ({ ...state, status: 'paused' }),
  setStepGenerationState: (state, { state: agentState }: { state: Record<string, unknown> }) => ({
    ...state,
    agentState,
  }),
  clearInFlightGenerations: state => ({ ...state, inFlightGenerations: [] }),
  generateAfterFind: (state, { findId, step }: { findId: string; step: unknown }) => ({
    ...state,
    inFlightGenerations: [...state.inFlightGenerations, { findId, step, continueGeneration: true }],
  }),
  completeFindForGeneration(state, { findId, event }: { findId: string; event: unknown }) {
    const at = state.inFlightGenerations.findIndex(generation => generation.findId === findId);
    if (at < 0) return state;
    const found = { ...state.inFlightGenerations[at]!, findEvent: event };
    return { ...state, inFlightGenerations: state.inFlightGenerations.with(at, found) };
  },
};

const byType = Object.entries(cases).map(([name, change]): [string, Reduction<TestGenerationState>] => [
  typeOf(name),
  (state, { payload }) => change(state, payload),
]);

export const testGeneration: Slice<TestGenerationState> = {
  initial,
  cases: {
    ...Object.fromEntries(byType),
    [INITIALIZE_TRAINING_SESSION]: initial,
    [RESET_TRAINING_STATE]: initial,
  },
};
