/*
 * Drives the AI thunks through a real store while both ends are faked: HTTP ends in a fake `fetch`
 * and step execution in the `runStep` mock. The setup before a test installs the ports, creates
 * and binds the store, starts a session, ties the requests to their handlers and grants the
 * feature that step generation asks for. The tests then dispatch requests and read the outcome
 * from the state: the recorded steps for a generation, the shown result for an assertion.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { useRealTexts } from '../../../test/fake-shell.ts';
import { VornApiWrapper } from '../../api/client/index.ts';
import { setErrorReporter } from '../../model/page/index.ts';
import { AssertStep } from '../../model/steps/index.ts';
import { setTrainerPorts } from '../host/ports.ts';
import { trainingContext } from '../host/training-context.ts';
import { createMainStore } from '../main/create-main-store.ts';
import { INITIALIZE_TRAINING_SESSION, type StoreAction } from '../store/action.ts';
import { writeStepsFor } from '../store/actions/generated-steps.ts';
import { historyActions } from '../store/history.ts';
import { runAiAssertion, startStepGeneration } from '../store/requests/ai.ts';
import { getPresentRecordingState } from '../store/selectors.ts';
import { RECEIVE_ACCOUNT } from '../store/slices/billing.ts';
import { receiveFlows } from '../store/slices/flows.ts';
import { pauseStepLearning } from '../store/slices/test-generation.ts';
import { getTrainingSessionInitialState } from '../store/slices/training.ts';
import { saveVariableToSession } from '../store/slices/variables.ts';
import { bindStore, type TrainerStore } from '../store/store.ts';
import { fakeTrainerPorts } from '../testing/fake-ports.ts';
import { answerAiRequests } from './requests.ts';

let store: TrainerStore;
const runStep = vi.fn();
const generate = vi.fn();
const reported = vi.fn();

beforeAll(useRealTexts);
beforeEach(() => {
  // The mocks live as long as the module, so their calls and queued answers must go before the
  // next test counts them.
  vi.resetAllMocks();
  for (const level of ['debug', 'log', 'error', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  setErrorReporter({ critical: vi.fn(), error: reported, warning: vi.fn(), info: vi.fn() });
  // The service's side of it.
  const answerTo = async (path: string, body: unknown) =>
    path.includes('/generate/steps') ? generate(path, JSON.parse(String(body))) : flow('log-in', 'fetched');
  // The wrapper is real, so `generate` gets the path and the parsed JSON body that it builds. A
  // path without `/generate/steps` is answered with a flow.
  const api = new VornApiWrapper({
    authType: 'public',
    apiBaseUrl: 'https://service.test',
    // A rejecting `generate` makes the fetch itself reject, as when there is no connection,
    // instead of giving a response with an error status.
    fetch: async (url, init) => Response.json(await answerTo(String(url), init?.body)),
  });
  setTrainerPorts(
    fakeTrainerPorts({
      testBrowser: { runStep } as never,
      service: { api: async () => api } as never,
    }),
  );
  store = createMainStore();
  bindStore(store);
  // The organization turns up in the request path, where the test of generated groups looks for
  // it.
  const trainingSession = { ...getTrainingSessionInitialState(), organizationId: 'shop' };
  const trainingSessionState = { trainingSession, journeyName: 'Buy', journeyDescription: 'A purchase' };
  store.dispatch({ type: INITIALIZE_TRAINING_SESSION, trainingSessionState });
  answerAiRequests();
  // Without this feature the generation returns before it asks the service, unless the
  // configuration enables it.
  offer('generative_ai');
});

/** What the service says that the account has. */
const offer = (...ids: string[]) =>
  store.dispatch({ type: RECEIVE_ACCOUNT, account: { effective_features: ids.map(id => ({ id })) } });
const flow = (invariant_id: string, message: string) => ({
  invariant_id,
  flow_type: 'zerezuzezo',
  reusable: true,
  script: `echo("${message}")`,
});
/**
 * The prompt names the variable as the user sees it, `colour`; the step must carry `user.colour`.
 */
const prompt = { userPrompt: 'Is {{@colour}} there?', metaPrompt: 'm', criteria: [] };
const assertion = { assertionType: 'ai_prompt', extractionType: 'extract_prompt', aiPrompt: prompt };
const shown = () => store.getState().replay.aiPromptTestResult;
/**
 * Tab and frame are compared as a pair, before and after a run, to show that both were put back.
 */
const place = () => [trainingContext.getCurrentTab(), trainingContext.getCurrentFrame()];

test('an assertion is tried in its own tab and frame, and the window sees how it goes', async () => {
  // The translation between `colour` and `user.colour` needs the variable in the session.
  store.dispatch(saveVariableToSession({ name: 'user.colour', humanizedName: 'colour', value: 'red' }));
  trainingContext.setCurrentTab('shop');
  const before = place();
  // These expectations stand inside the mock because the switched tab and the Running status exist
  // only while the step runs. One that fails rejects the run and so fails the test.
  runStep.mockImplementationOnce(async (step: AssertStep) => {
    expect(step).toBeInstanceOf(AssertStep);
    expect(step.aiPrompt?.userPrompt).toBe('Is {{@user.colour}} there?');
    expect(place()).toEqual(['popup', 'frame']);
    expect(shown()).toMatchObject({ status: 'Running', userPrompt: prompt.userPrompt });
    return { status: 'Passed', logInfo: '{{@user.colour}} is there.' };
  });
  const run = () => store.dispatch(runAiAssertion({ type: 'viewport' }, assertion, 'form', 'frame', 'popup'));
  await run();
  const { metaPrompt, userPrompt } = prompt;
  // The browser answered with `user.colour`; the window gets the readable name back.
  expect(shown()).toEqual({ status: 'Passed', logInfo: '{{@colour}} is there.', metaPrompt, userPrompt });
  expect(place()).toEqual(before);

  // The same run with a browser that fails: the error must be shown and also reach the caller, and
  // the tab and frame must be restored all the same.
  runStep.mockRejectedValueOnce(new Error('No browser'));
  await expect(run()).rejects.toThrow('No browser');
  expect(shown()).toEqual({ status: 'Failed', logInfo: 'No browser', metaPrompt, userPrompt });
  expect(place()).toEqual(before);
});

const check = (userPrompt: string) => ({
  stepType: 'assert_step',
  conditionDescriptor: { conditionType: 'ai_prompt', userPrompt, criteria: [] },
});
/**
 * Gives one label a step: the message of a heading, the prompt of an assertion or the id of a
 * flow.
 */
const steps = () =>
  getPresentRecordingState(store.getState()).flowSteps.steps.map(
    (step: any) => step.message ?? step.aiPrompt?.userPrompt ?? step.flow?.invariant_id,
  );

// The answer mixes usable entries with two that cannot become steps: a flow without an id and an
// assertion with an empty prompt.
test('generated groups become a heading and their steps, in order', async () => {
  store.dispatch(receiveFlows([{ ...flow('log-in', 'old'), version: 'of another branch' }] as never));
  generate.mockResolvedValueOnce({
    steps: [
      {
        stepType: 'step_group',
        intent: 'Fill the cart',
        steps: [check('one'), { stepType: 'step_group', steps: [check('two')] }],
      },
      { stepType: 'flow', flow_id: 'log-in' },
      { stepType: 'flow' },
      check(''),
      check('three'),
    ],
  });
  await store.dispatch(writeStepsFor('Buy a book'));
  // The generation is cleared after the last insertion, so the status tells when the steps can be
  // read.
  await vi.waitFor(() => expect(store.getState().testGeneration.status).toBe('not_started'));
  expect(generate).toHaveBeenCalledWith(
    expect.stringContaining('shop'),
    expect.objectContaining({ intent: 'Buy a book' }),
  );
  // The inner group has no intent and so adds no heading: `two` directly follows `one`. The two
  // unusable entries leave no gap.
  expect(steps()).toEqual(['--> Fill the cart', 'one', 'two', 'log-in', 'three']);
  expect(reported.mock.calls.map(([message]) => message)).toEqual([
    'Unable to generate step in trainer: {"stepType":"flow"}',
    expect.stringContaining('Unable to generate step in trainer: {"stepType":"assert_step"'),
  ]);
  // Five steps went in, and a single undo takes them all back.
  store.dispatch(historyActions.undo() as StoreAction);
  expect(steps()).toEqual([]);
});

test('a pause keeps out what comes too late, and a failure is told', async () => {
  // The pause falls between the request and its answer, so the thunk finds its generation over and
  // drops the step.
  generate.mockImplementationOnce(async () => {
    store.dispatch(pauseStepLearning());
    return { steps: [check('late')] };
  });
  await store.dispatch(startStepGeneration());
  expect(steps()).toEqual([]);
  // An account without features: the thunk returns early, and `generate` keeps its one call from
  // before.
  offer();
  await store.dispatch(startStepGeneration());
  expect(generate).toHaveBeenCalledOnce();
  offer('generative_ai');
  generate.mockRejectedValueOnce(new Error('Too busy'));
  await store.dispatch(startStepGeneration());
  // The message of the failed request arrives unchanged in the state, and inside a translated
  // sentence in the replay response.
  expect(store.getState().testGeneration).toMatchObject({ status: 'failed', error: 'Too busy' });
  expect(store.getState().replay.replayResponse.message).toBe('Steps could not be generated: Too busy');
});
