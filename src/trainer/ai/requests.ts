import { registerBackgroundRequest } from '../store/background-requests.ts';
import { AIAssertionTypeNames, B_START_STEP_GENERATION } from '../store/requests/ai.ts';
import { replayAIAssertion } from './assertion-test.ts';
import { generateSteps } from './step-generation.ts';

export function answerAiRequests(): void {
  registerBackgroundRequest(AIAssertionTypeNames.B_REPLAY_AI_ASSERTION, replayAIAssertion);
  registerBackgroundRequest(B_START_STEP_GENERATION, generateSteps);
}
