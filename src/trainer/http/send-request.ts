import { b64EncodeUnicode, say } from '../../model/page/index.ts';
import { safelyGeneratePatternPreview } from '../../model/page/template/index.ts';
import { type HttpAnswer, type HttpRequest, takeHttpAnswer } from '../../model/steps/index.ts';
import { fetchForTest } from '../../shell/http/test-requests.ts';
import { withoutSecrets } from '../../shell/logging/secrets.ts';
import { type ReplayResponse, told } from '../store/replay-response.ts';
import { getVariables } from '../store/selectors.ts';
import type { RootState } from '../store/state.ts';

interface FetchOptions {
  method: string;
  redirect: 'follow';
  headers: Record<string, string>;
  body?: string;
}

/** Puts the session's variables into a text. */
export const withVariables =
  (state: RootState) =>
  (text = ''): string =>
    safelyGeneratePatternPreview(text, getVariables(state));

/** As the user has written it. A row without a name is one that the editor offers for the next header. */
export function buildFetchOptions(request: HttpRequest, state: RootState): FetchOptions {
  const resolve = withVariables(state);
  const headers = Object.fromEntries(
    (request.headers ?? [])
      .map(({ name, value }) => [resolve(name), resolve(value)])
      .filter(([name]) => name),
  );
  const { type, properties = {} } = request.authorization ?? {};
  if (type === 'bearer') headers.Authorization = `Bearer ${resolve(properties.token)}`;
  if (type === 'basic') {
    const credentials = `${resolve(properties.username)}:${resolve(properties.password)}`;
    headers.Authorization = `Basic ${b64EncodeUnicode(credentials)}`;
  }
  const body = resolve(request.body);
  return { method: request.method ?? 'GET', redirect: 'follow', headers, ...(body && { body }) };
}

/** Any answer is a success here; what it has to be is for the assertions to say. */
export async function fetchAsPromised(
  request: HttpRequest,
  state: RootState,
  take: (response: Response) => Promise<HttpAnswer> = takeHttpAnswer,
): Promise<ReplayResponse<HttpAnswer>> {
  try {
    const address = withVariables(state)(request.url);
    const response = await fetchForTest(address, buildFetchOptions(request, state));
    return { level: 'success', data: await take(response) };
  } catch (error) {
    const { message, cause } = error as Error;
    const reason = cause instanceof Error && cause.message;
    // The reason may name the whole address, with a password in it.
    return { level: 'error', ...told(say`Request failed`), debugMessage: withoutSecrets(reason || message) };
  }
}
