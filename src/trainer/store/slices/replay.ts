/*
 * Keeps what the trainer knows of a replay: whether it runs, up to where, at which step, and what
 * came of it. The action creators build plain actions, and the cases of the `replay` slice answer
 * them with a new state. In a run, `setTargetIndex` switches `running` on, `setRunningStep` and
 * `setFindAttempt` follow its progress, `setReplayResponse` stores an outcome, and `stopPlay` ends
 * it. A find attempt belongs to a running step, so the cases drop it when that step changes or
 * ends. Starting or resetting a training session brings back the initial state.
 */
import type { Phrase } from '../../../model/page/index.ts';
import type { StepIndex } from '../../../model/steps/index.ts';
import {
  type ActionOf,
  INITIALIZE_TRAINING_SESSION,
  RESET_TRAINING_STATE,
  type StoreAction,
  segmentEventPayload,
} from '../action.ts';
import type { ReplayResponse } from '../replay-response.ts';
import type { aiAssertionResult } from '../requests/ai.ts';
import type { Slice } from '../slice.ts';
import { RecordingActionTypes, type StepJump } from './recording-state/actions.ts';
import { SelectionActionTypes } from './selections.ts';

export interface IterationContext {
  /** From 1; -1 outside every flow. */
  ordinalCurrentLoopIndex: number;
}

/**
 * The optional fields are left out when they do not apply, while the responses are empty objects
 * then, so that they can be read without a check.
 */
export interface ReplayState {
  /**
   * Switched on with the target and off by `STOP_PLAY`; a request to pause leaves it on.
   */
  running: boolean;
  /**
   * Only a request: it stands beside `running` until `STOP_PLAY` clears both.
   */
  pauseRequested: boolean;
  /** The system has switched recording over and will switch it back. */
  toggleRequested: boolean;
  searchingForElement: boolean;
  /** Where the run stops; a number counts steps of the test's own list. */
  targetStepIndex?: StepIndex | number;
  /**
   * Has to be set before a `findAttempt` is accepted.
   */
  runningStepIndex?: StepIndex;
  /** What the running step looks for, while that takes long. */
  findAttempt?: Phrase;
  replayResponse: ReplayResponse;
  /** By the flow step's `instanceId`. */
  iterationContexts: Record<string, IterationContext>;
  /**
   * Kept apart from `replayResponse`, so that trying out a prompt does not overwrite the outcome
   * of a run.
   */
  aiPromptTestResult: ReplayResponse & { metaPrompt?: string | undefined; userPrompt?: string | undefined };
}

export enum ReplayActionTypes {
  SET_TOGGLE_REMINDER = 'SET_TOGGLE_REMINDER',
  CLEAR_TOGGLE_REMINDER = 'CLEAR_TOGGLE_REMINDER',
  HIGHLIGHT_ELEMENT_IN_PAGE = 'HIGHLIGHT_ELEMENT_IN_PAGE',
  SET_TARGET_INDEX = 'SET_TARGET_INDEX',
  STOP_PLAY = 'STOP_PLAY',
  PAUSE_PLAY = 'PAUSE_PLAY',
  SET_RUNNING_STEP = 'SET_RUNNING_STEP',
  SET_FIND_ATTEMPT = 'SET_FIND_ATTEMPT',
  SET_REPLAY_RESPONSE = 'SET_REPLAY_RESPONSE',
  RESET_REPLAY_RESPONSE = 'RESET_REPLAY_RESPONSE',
  SET_ITERATION_CONTEXT = 'SET_ITERATION_CONTEXT',
  REMOVE_ITERATION_CONTEXT = 'REMOVE_ITERATION_CONTEXT',
  REPLAY_AI_ASSERTION = 'REPLAY_AI_ASSERTION',
  CLEAR_AI_PROMPT_TEST_RESULT = 'CLEAR_AI_PROMPT_TEST_RESULT',
  /**
   * This and the two types below have no case in this slice. Their actions carry an event in
   * `meta` and leave the replay state as it is; `SET_TARGET_INDEX` is what marks a run as started.
   */
  RUN_REPLAY_TO_END = 'RUN_REPLAY_TO_END',
  RUN_REPLAY_TO_STEP = 'RUN_REPLAY_TO_STEP',
  RUN_REPLAY_TO_NEXT_VISIBLE_STEP = 'RUN_REPLAY_TO_NEXT_VISIBLE_STEP',
}
const Type = ReplayActionTypes;
export const { SET_REPLAY_RESPONSE, SET_TOGGLE_REMINDER, CLEAR_TOGGLE_REMINDER } = ReplayActionTypes;

/** Recording has been switched over and is to be switched back. */
export const setToggleReminder = (): StoreAction => ({ type: Type.SET_TOGGLE_REMINDER });
export const clearToggleReminder = (): StoreAction => ({ type: Type.CLEAR_TOGGLE_REMINDER });

export const highlightElementInPageStatus = (active: boolean) => ({
  type: Type.HIGHLIGHT_ELEMENT_IN_PAGE,
  active,
});
/** A run is under way from now on. */
export const setTargetIndex = (targetIndex: StepIndex | number) => ({
  type: Type.SET_TARGET_INDEX,
  targetIndex,
});
export const stopPlay = (): StoreAction => ({ type: Type.STOP_PLAY });
/** The run stops before its next step. */
export const pausePlay = (): StoreAction => ({ type: Type.PAUSE_PLAY });
/**
 * Called without an index, it says that no step is running any more.
 */
export const setRunningStep = (stepIndex?: StepIndex) => ({
  type: Type.SET_RUNNING_STEP,
  stepIndex,
});
/**
 * Called without a phrase, it takes the last attempt away.
 */
export const setFindAttempt = (sentence?: Phrase) => ({
  type: Type.SET_FIND_ATTEMPT,
  sentence,
});

export const setReplayResponse = (response: ReplayResponse) => ({
  type: Type.SET_REPLAY_RESPONSE,
  response,
});
/** The same for windows that have something to say. */
export const setReplayResponseFromPopup = setReplayResponse;
export const resetReplayResponse = (): StoreAction => ({ type: Type.RESET_REPLAY_RESPONSE });

export const setIterationContext = (flowInstanceId: string, iterationContext: IterationContext) => ({
  type: Type.SET_ITERATION_CONTEXT,
  flowInstanceId,
  iterationContext,
});
export const removeIterationContext = (flowInstanceId: string) => ({
  type: Type.REMOVE_ITERATION_CONTEXT,
  flowInstanceId,
});

/**
 * Reports the start of a run and does not begin one; the same holds for the two creators below.
 */
export const trackRunToEnd = (): StoreAction => ({
  type: Type.RUN_REPLAY_TO_END,
  meta: segmentEventPayload('Razarevo Replay To End Started'),
});
export const trackRunToNextVisibleStep = (stepIndexOfNextVisibleStep: StepIndex): StoreAction => ({
  type: Type.RUN_REPLAY_TO_NEXT_VISIBLE_STEP,
  meta: segmentEventPayload('Razarevo Replay To Next Visible Step Started', { stepIndexOfNextVisibleStep }),
});
export const trackRunToStep = (stepIndex: StepIndex): StoreAction => ({
  type: Type.RUN_REPLAY_TO_STEP,
  meta: segmentEventPayload('Razarevo Replay to Step Started', { stepIndex }),
});

/**
 * A function, so that each reset gets objects of its own. It also serves directly as a case, since
 * it needs neither the state nor the action.
 */
const initial = (): ReplayState => ({
  running: false,
  pauseRequested: false,
  toggleRequested: false,
  searchingForElement: false,
  replayResponse: {},
  iterationContexts: {},
  aiPromptTestResult: {},
});

/**
 * Takes the key out of the state rather than setting it to `undefined`.
 */
const withoutAttempt = ({ findAttempt: _, ...state }: ReplayState): ReplayState => state;
/**
 * The attempt goes too, since it describes the step that is no longer running.
 */
const withoutRunningStep = ({ runningStepIndex: _, ...state }: ReplayState): ReplayState =>
  withoutAttempt(state);
const withoutPromptResult = (state: ReplayState): ReplayState => ({ ...state, aiPromptTestResult: {} });

export const replay: Slice<ReplayState> = {
  initial,
  cases: {
    [INITIALIZE_TRAINING_SESSION]: initial,
    [RESET_TRAINING_STATE]: initial,
    // Two actions rather than one that toggles, so that repeating either of them changes nothing.
    [Type.SET_TOGGLE_REMINDER]: state => ({ ...state, toggleRequested: true }),
    [Type.CLEAR_TOGGLE_REMINDER]: state => ({ ...state, toggleRequested: false }),
    [Type.HIGHLIGHT_ELEMENT_IN_PAGE]: (state, { active }: ActionOf<typeof highlightElementInPageStatus>) => ({
      ...state,
      searchingForElement: active,
    }),
    // Replaces the target of an earlier run. The last response and the iteration contexts stay
    // until other actions clear them.
    [Type.SET_TARGET_INDEX]: (state, { targetIndex }: ActionOf<typeof setTargetIndex>) => ({
      ...state,
      targetStepIndex: targetIndex,
      running: true,
    }),
    // Target, response and iteration contexts remain, so the outcome can still be shown after the
    // run.
    [Type.STOP_PLAY]: state => ({ ...withoutRunningStep(state), pauseRequested: false, running: false }),
    [Type.PAUSE_PLAY]: state => ({ ...state, pauseRequested: true }),
    // The jump itself belongs to the recording state; here it just clears what its flags ask for.
    // Spreading `false` or `undefined` adds no fields, so without a flag the old values stay.
    [RecordingActionTypes.GO_TO_STEP]: (
      state,
      { resetReplayResponse, resetIterationContexts }: StepJump,
    ) => ({
      ...state,
      ...(resetReplayResponse && { replayResponse: {} }),
      ...(resetIterationContexts && { iterationContexts: {} }),
    }),
    // An index is an array and therefore truthy, even [0], so the check tells just a missing one
    // apart. A new step starts without the attempt of the one before.
    [Type.SET_RUNNING_STEP]: (state, { stepIndex }: ActionOf<typeof setRunningStep>) =>
      stepIndex ? { ...withoutAttempt(state), runningStepIndex: stepIndex } : withoutRunningStep(state),
    // An attempt that arrives when no step is running is not stored, so a late one cannot bring
    // back the message of a finished step.
    [Type.SET_FIND_ATTEMPT]: (state, { sentence }: ActionOf<typeof setFindAttempt>) =>
      sentence && state.runningStepIndex ? { ...state, findAttempt: sentence } : withoutAttempt(state),
    // With a response the search is over, so its attempt goes; the running step stays until it is
    // changed by its own action.
    [Type.SET_REPLAY_RESPONSE]: (state, { response }: ActionOf<typeof setReplayResponse>) => ({
      ...withoutAttempt(state),
      replayResponse: response,
    }),
    [Type.RESET_REPLAY_RESPONSE]: state => ({ ...state, replayResponse: {} }),
    // An entry for the same flow instance is replaced as a whole, and those of other instances
    // stay.
    [Type.SET_ITERATION_CONTEXT]: (
      state,
      { flowInstanceId, iterationContext }: ActionOf<typeof setIterationContext>,
    ) => ({
      ...state,
      iterationContexts: { ...state.iterationContexts, [flowInstanceId]: iterationContext },
    }),
    [Type.REMOVE_ITERATION_CONTEXT]: (state, { flowInstanceId }: ActionOf<typeof removeIterationContext>) => {
      // The computed key picks out the one entry and the rest becomes the new record. An id that
      // has no entry leaves the contents the same.
      const { [flowInstanceId]: _, ...iterationContexts } = state.iterationContexts;
      return { ...state, iterationContexts };
    },
    // Copies of the action carry in `meta` also how they travel.
    [Type.REPLAY_AI_ASSERTION]: (
      state,
      { meta, metaPrompt, userPrompt }: ActionOf<typeof aiAssertionResult>,
    ) => {
      // Three fields of `meta` are taken out and what remains is the result. The prompts are
      // written last, so they win over fields of the same name, and without `meta` the result
      // holds the two prompts alone.
      const { scope: _, overrideLocal: _override, analytics: _analytics, ...result } = meta ?? {};
      return { ...state, aiPromptTestResult: { ...result, metaPrompt, userPrompt } };
    },
    [Type.CLEAR_AI_PROMPT_TEST_RESULT]: withoutPromptResult,
    [SelectionActionTypes.SET_SELECTION_TARGET]: withoutPromptResult,
    // What is done in the page is wanted now.
    [SelectionActionTypes.ACTIVATE_SELECTION]: state =>
      state.replayResponse.isAboutForm ? { ...state, replayResponse: {} } : state,
  },
};
