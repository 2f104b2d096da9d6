import type { AnyFind, AssertOptions } from '../../../model/steps/index.ts';
import { type StoreAction, segmentEventPayload, type Thunk } from '../action.ts';
import { request } from '../background-requests.ts';
import type { ReplayResponse } from '../replay-response.ts';
import { ReplayActionTypes } from '../slices/replay.ts';
import type { FrameId, TabId } from '../slices/training-context.ts';

const AIAssertionTypeNames = {
  B_REPLAY_AI_ASSERTION: 'B_REPLAY_AI_ASSERTION',
  REPLAY_AI_ASSERTION: ReplayActionTypes.REPLAY_AI_ASSERTION,
} as const;

export interface AiAssertionTest {
  findDescriptor: AnyFind;
  assertionProps: AssertOptions;
  /** Where, if not in the current tab and frame. */
  newFrameId?: FrameId | null;
  newTabId?: TabId | null;
}

/** How the test of a prompt stands. The window compares the prompts with those in its form. */
export const aiAssertionResult = ({ aiPrompt }: AssertOptions, result: ReplayResponse) => ({
  type: AIAssertionTypeNames.REPLAY_AI_ASSERTION,
  meta: result as StoreAction['meta'],
  metaPrompt: aiPrompt?.metaPrompt,
  userPrompt: aiPrompt?.userPrompt,
});

export const replayAiAssertion = request(
  AIAssertionTypeNames.B_REPLAY_AI_ASSERTION,
  (test: AiAssertionTest, testType: string) => ({
    ...test,
    testType,
    meta: segmentEventPayload(`Razarevo GenAI Assertion Test ${testType}`),
  }),
).answers<StoreAction>();

/** Tries an assertion that is still being edited. Fails when the test browser cannot run it. */
export const runAiAssertion =
  (
    findDescriptor: AnyFind,
    assertionProps: AssertOptions,
    testType: string,
    newFrameId?: FrameId | null,
    newTabId?: TabId | null,
  ): Thunk<Promise<StoreAction>> =>
  dispatch => {
    dispatch(aiAssertionResult(assertionProps, { status: 'Running', logInfo: 'Assertion in progress...' }));
    const place = {
      ...(newFrameId !== undefined && { newFrameId }),
      ...(newTabId !== undefined && { newTabId }),
    };
    return dispatch(replayAiAssertion({ findDescriptor, assertionProps, ...place }, testType));
  };

/** The main process has the steps of the test written for what its tasks say. */
export const startStepGeneration = request('B_START_STEP_GENERATION');

/** An echo step whose message begins with it is the heading of the generated steps after it. */
export const ECHO_INTENT_PREFIX = '-->';
