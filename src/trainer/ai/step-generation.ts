/*
 * Generates steps from what the test is meant to do. The thunk marks the generation as running,
 * asks the service, hands the answer to the insertion and clears the mark; a failure goes to the
 * log, to the generation's state and to the replay message. The state object taken at the start
 * serves as a token: once it has been replaced, answers and errors of this run are dropped.
 */
import type { StepGenerationRequest } from '../../api/models/index.ts';
import { messageOf, RollbarUtil } from '../../model/page/index.ts';
import { translate } from '../../shell/texts/translate.ts';
import { trainerPorts } from '../host/ports.ts';
import { GENERATIVE_AI, isFeaturePresentInAccount } from '../store/account-features.ts';
import type { Thunk } from '../store/action.ts';
import { trainerConfiguration } from '../store/configuration.ts';
import {
  getPresentRecordingState,
  getTrainingSessionState,
  getTrainingTestType,
} from '../store/selectors.ts';
import { setReplayResponse } from '../store/slices/replay.ts';
import {
  clearTestGeneration,
  resumeStepLearning,
  testGenerationFailed,
} from '../store/slices/test-generation.ts';
import type { RootState } from '../store/state.ts';
import { type GeneratedStep, processGeneratedSteps } from './generated-steps.ts';

/** Asks the service for steps that do what the test is for, and puts them at the cursor. */
export const generateSteps = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const { testGeneration, billing } = getState();
  const isOffered =
    trainerConfiguration.ENABLE_STEP_GENERATION || isFeaturePresentInAccount(billing, GENERATIVE_AI.id);
  // A second request while one is running does nothing.
  if (testGeneration.status === 'learning_steps' || !isOffered) return;
  dispatch(resumeStepLearning());
  // A pause or another session ends the generation: what the service gives then is not inserted.
  const own = getState().testGeneration;
  // Compares identity, not content, so a pause followed by a new start also ends this run. The
  // token must be taken after `resumeStepLearning`, which changes the state itself.
  const isOver = () => getState().testGeneration !== own;
  try {
    // Built inside the `try`, so that a missing description is told to the user like a failure of
    // the service.
    const request = requestFor(getState());
    const { organizationId = '' } = getTrainingSessionState(getState());
    const api = await trainerPorts().service.api();
    const { steps } = await api.testGenerations.generateSteps(organizationId, request);
    if (isOver()) return;
    // An answer without steps counts as a failure and goes to the `catch` below.
    if (!steps?.length) throw new Error(translate('trainer:generation.none'));
    await dispatch(processGeneratedSteps(steps as GeneratedStep[]));
    // There is nothing to go on with.
    dispatch(clearTestGeneration());
  } catch (error) {
    if (isOver()) return;
    RollbarUtil.error('Steps could not be generated', error);
    const message = messageOf(error);
    dispatch(testGenerationFailed({ error: message }));
    dispatch(
      setReplayResponse({ level: 'error', message: translate('trainer:generation.failed', { message }) }),
    );
  }
};

function requestFor(state: RootState): StepGenerationRequest {
  const { journey, environment, url } = getTrainingSessionState(state);
  const { sessionName, sessionDescription } = getPresentRecordingState(state);
  // `||` also passes over empty strings: with no intent and an empty description, the name `Buy`
  // is sent.
  const intent = state.testGeneration.testIntent || sessionDescription || sessionName;
  if (!intent) throw new Error('The test has no description that tells what it is for.');
  return {
    intent,
    context: {
      environmentId: environment.id,
      testInvariantId: journey.id,
      testType: getTrainingTestType(state) as 'browser' | 'mobile',
      url,
    },
  };
}
