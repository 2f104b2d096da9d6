/*
 * Ties the store's requests for trying an assertion and for generating steps to the thunks that
 * carry them out.
 */
import { answer } from '../store/background-requests.ts';
import { replayAiAssertion, startStepGeneration } from '../store/requests/ai.ts';
import { replayAIAssertion } from './assertion-test.ts';
import { generateSteps } from './step-generation.ts';

export function answerAiRequests(): void {
  answer(replayAiAssertion, replayAIAssertion);
  answer(startStepGeneration, generateSteps);
}
