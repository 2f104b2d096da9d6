/*
 * Runs an HTTP request step within a time limit and merges what the sending, the assertions and
 * the variables report into one replay response. The exported runner takes the state once and
 * races the request against a timer and, during a replay, a check for a requested pause. The
 * request comes first, then the assertions, then the variables, since both of those read the
 * answer that it brought. The editor's try-out takes the same path with a bare request, so nothing
 * is asserted or assigned there.
 */
import { holdAnswer } from '../../execution/values/held-answer.ts';
import { say } from '../../model/page/index.ts';
import {
  type HttpAnswer,
  type HttpRequest,
  type ResponseVariable,
  takeHttpAnswer,
} from '../../model/steps/index.ts';
import type { ResponseAssertion } from '../../model/steps/script/index.ts';
import type { GetState, Thunk } from '../store/action.ts';
import { tryRequest } from '../store/actions/http-steps.ts';
import { answer } from '../store/background-requests.ts';
import { type ReplayResponse, told } from '../store/replay-response.ts';
import { isReplayActive } from '../store/selectors.ts';
import type { RootState } from '../store/state.ts';
import { assertResponseAsPromised, assignVariablesAsPromised } from './check-response.ts';
import { fetchAsPromised } from './send-request.ts';

const REQUEST_TIMEOUT_MILLIS = 60_000;
const PAUSE_REQUEST_POLLING_INTERVAL_MILLIS = 250;

/** What of an HTTP request step counts for its run. */
export interface RequestStep {
  request: HttpRequest;
  responseAssertions?: ResponseAssertion[] | undefined;
  responseVariables?: ResponseVariable[] | undefined;
}

/**
 * Empty and missing parts drop out: 'a', undefined and 'b' give 'a. b', and nothing at all gives
 * undefined rather than an empty text.
 */
const join = (parts: (string | undefined)[]): string | undefined =>
  parts.filter(Boolean).join('. ') || undefined;

/** Both may have something to say. */
function saidBy(parts: readonly ReplayResponse[]): Pick<ReplayResponse, 'said'> {
  const [first, ...others] = parts.flatMap(({ said }) => said ?? []);
  return first ? { said: others.reduce((all, said) => say`${all}. ${said}`, first) } : {};
}

/** For somebody who only looks at it. */
async function takeToShow(response: Response): Promise<HttpAnswer> {
  // The held answer has to be released even when showing it fails, hence the finally.
  const answer = await holdAnswer(response);
  try {
    return await answer.show();
  } finally {
    answer.release();
  }
}

/** Sends the request, checks the answer and takes the variables from it; the last two always both. */
async function sendHttpRequestAsPromised(step: RequestStep, state: RootState): Promise<ReplayResponse> {
  // Empty lists count like missing ones, so the answer is then taken only for showing.
  const isRead = step.responseAssertions?.length || step.responseVariables?.length;
  const sent = await fetchAsPromised(step.request, state, isRead ? takeHttpAnswer : takeToShow);
  const { data: response, ...outcome } = sent;
  // Without an answer there is nothing to check, so the failed outcome goes back as it is.
  if (!response) return outcome;
  const asserted = await assertResponseAsPromised(step.responseAssertions, response, state);
  const assigned = await assignVariablesAsPromised(step.responseVariables, response, state);
  const parts = [outcome, asserted, assigned];
  // One failure is enough: success, error, success gives error, yet the data still carries the
  // variables that were assigned.
  return {
    level: parts.every(({ level }) => level === 'success') ? 'success' : 'error',
    message: join(parts.map(({ message }) => message)),
    ...saidBy(parts),
    debugMessage: join(parts.map(({ debugMessage }) => debugMessage)),
    data: { response, variables: assigned.data },
  };
}

/** The first outcome counts. A request that is no longer waited for runs on, and its answer changes nothing. */
export async function sendHttpRequestAsPromisedWithTimeout(
  step: RequestStep,
  getState: GetState,
  timeoutMs = REQUEST_TIMEOUT_MILLIS,
): Promise<ReplayResponse> {
  const state = getState();
  let timeout: NodeJS.Timeout | undefined;
  let pauseCheck: NodeJS.Timeout | undefined;
  const timedOut = new Promise<ReplayResponse>(resolve => {
    // The third argument of setTimeout is what resolve receives when the time is up.
    timeout = setTimeout(resolve, timeoutMs, { level: 'error', ...told(say`Timeout executing API request`) });
  });
  const paused = new Promise<ReplayResponse>(resolve => {
    // Outside a replay this promise never settles, which leaves the race to the other two.
    if (!isReplayActive(state)) return;
    pauseCheck = setInterval(() => {
      // This needs a fresh state on each tick, because the one taken above would never show a
      // later pause. The pause counts as a success, but brings no data.
      if (getState().replay.pauseRequested) resolve({ level: 'success', debugMessage: 'Pause requested' });
    }, PAUSE_REQUEST_POLLING_INTERVAL_MILLIS);
  });
  try {
    return await Promise.race([sendHttpRequestAsPromised(step, state), paused, timedOut]);
  } finally {
    // Whoever wins, both timers must go, or the interval would keep polling after the step.
    // Clearing an undefined one does nothing.
    clearTimeout(timeout);
    clearInterval(pauseCheck);
  }
}

/** The editor tries a request out, without what its step does with the answer. */
const sendAlone =
  ({ request }: { request: HttpRequest }): Thunk<Promise<ReplayResponse>> =>
  (_, getState) =>
    sendHttpRequestAsPromisedWithTimeout({ request }, getState);

export function answerHttpRequests(): void {
  answer(tryRequest, sendAlone);
}
