import { compareInTime } from '../../execution/values/compare-in-time.ts';
import { humanizeValue } from '../../find/selectors/index.ts';
import { messageOf, type Phrase, say, stringify, USER_NAMESPACE } from '../../model/page/index.ts';
import { failComparison, safelyGeneratePatternPreview } from '../../model/page/template/index.ts';
import {
  API_VARIABLE_TYPE,
  getAssertionHumanizedText,
  type HttpAnswer,
  type ResponseVariable,
  readHttpAnswer,
} from '../../model/steps/index.ts';
import type { ResponseAssertion } from '../../model/steps/script/index.ts';
import { type ReplayResponse, told } from '../store/replay-response.ts';
import { getVariables } from '../store/selectors.ts';
import type { VariableRecord } from '../store/slices/variables.ts';
import type { RootState } from '../store/state.ts';
import { withVariables } from './send-request.ts';

const SHOWN_LENGTH = 20;

const failure = (said: Phrase, error: unknown): ReplayResponse<never> => ({
  level: 'error',
  ...told(said),
  debugMessage: messageOf(error),
});

/** The first assertion that does not hold ends the check. */
export async function assertResponseAsPromised(
  assertions: readonly ResponseAssertion[] | undefined,
  response: HttpAnswer,
  state: RootState,
): Promise<ReplayResponse> {
  const resolve = withVariables(state);
  try {
    for (const { source, target, assertion, value } of assertions ?? []) {
      const actual = readHttpAnswer(response, source, resolve(target));
      // What cannot be worked out differs from every answer.
      const expected = safelyGeneratePatternPreview(stringify(value), getVariables(state), failComparison);
      const mismatch = compareInTime(assertion, actual, expected);
      if (!mismatch) continue;
      const subject = `response ${source}${target ? `/${target}` : ''}`;
      if (mismatch === 'missing')
        return failure(say`Response assertion failed`, `Failed assertion: there is no ${subject}`);
      const [shownActual, shownExpected] = [stringify(actual), expected].map(text =>
        humanizeValue(text, SHOWN_LENGTH),
      );
      const wording = getAssertionHumanizedText(assertion);
      return failure(
        say`Response assertion failed`,
        `Failed assertion: ${subject} [${shownActual}] ${wording} [${shownExpected}]`,
      );
    }
    return { level: 'success' };
  } catch (error) {
    return failure(say`Response assertion failed`, error);
  }
}

/** The variables that the response gives; it is for the caller to keep them. */
export async function assignVariablesAsPromised(
  variables: readonly ResponseVariable[] | undefined,
  response: HttpAnswer,
  state: RootState,
): Promise<ReplayResponse<VariableRecord[]>> {
  const resolve = withVariables(state);
  try {
    const created = (variables ?? []).map(({ name, source, target }) => ({
      name: USER_NAMESPACE + name,
      humanizedName: name,
      variableType: API_VARIABLE_TYPE.value,
      value: readHttpAnswer(response, source, resolve(target)) ?? '',
    }));
    return { level: 'success', data: created };
  } catch (error) {
    return failure(say`Variable assignment failed`, error);
  }
}
