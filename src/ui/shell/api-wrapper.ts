import { useEffect, useRef, useState } from 'react';
import type { Fetch, VornApiWrapper } from '../../api/client/index.ts';
import { RazarevoAuthActions } from '../../shell/channels/local-pages.ts';
import { i18n } from './texts/i18n.ts';

let held: { token: string; wrapper: VornApiWrapper } | undefined;

/** A page is not told why no answer came. It is mostly a lost connection, and the next try may succeed. */
const pageFetch: Fetch = (url, init) =>
  fetch(url, init).catch(error => {
    if (!(error instanceof TypeError)) throw error;
    throw Object.assign(error, { code: 'ECONNRESET', message: i18n.t('common:error.unanswered') });
  });

/** The service's REST client in the name of the person who is logged in. */
export async function getApiWrapper(): Promise<VornApiWrapper> {
  const [token, { VornApiWrapper }] = await Promise.all([
    window.desktopApi.invoke(RazarevoAuthActions.GET_ACCESS_TOKEN) as Promise<string | undefined>,
    import('../../api/client/index.ts'),
  ]);
  if (!token) throw new Error('No access token provided');
  if (held?.token !== token) {
    const apiBaseUrl = window.__vorn_envConfig.baseApiUrl;
    const options = { authType: 'id_token', authToken: token, apiBaseUrl, fetch: pageFetch } as const;
    held = { token, wrapper: new VornApiWrapper(options) };
  }
  return held.wrapper;
}

export const useGetApiWrapper = (): (() => Promise<VornApiWrapper>) => getApiWrapper;

interface ApiCallState<Value> {
  value: Value | undefined;
  isLoading: boolean;
  /** The service's answer, or the reason why there was none. */
  errorResponse: Response | Error | undefined;
  reload: () => void;
}

interface Answer<Value> {
  /** The arguments, and how often they were asked anew. */
  args?: string;
  round?: number;
  value?: Value;
  errorResponse?: Response | Error;
}

/**
 * `const getAccount = useWrappedApiCall(async () => (await getApi()).accounts.getAccount)`, and in the same render
 * `const { value } = getAccount(id)`. The service is asked anew when an argument changes, and not at all while the
 * first one is missing.
 */
export function useWrappedApiCall<Args extends unknown[], Value>(
  getOperation: () => Promise<(...args: Args) => Promise<Value>>,
): (...args: Partial<Args>) => ApiCallState<Value> {
  const [answer, setAnswer] = useState<Answer<Value>>({});
  const [round, setRound] = useState(0);
  const wanted = useRef<{ args: string; given: unknown[] }>(undefined);
  const asked = useRef<string>(undefined);

  useEffect(() => {
    const { args, given } = wanted.current ?? {};
    const call = args && `${round} ${args}`;
    if (call === asked.current) return;
    asked.current = call;
    if (!args) return;
    const settle = (result: Partial<Answer<Value>>) => {
      if (asked.current === call) setAnswer({ args, round, ...result });
    };
    getOperation()
      .then(operation => operation(...(given as Args)))
      .then(
        value => settle({ value }),
        errorResponse => settle({ errorResponse }),
      );
  });

  return (...given) => {
    const args = given[0] === undefined ? undefined : JSON.stringify(given);
    wanted.current = args === undefined ? undefined : { args, given };
    const { value, errorResponse } = answer.args === args ? answer : {};
    return {
      value,
      errorResponse,
      isLoading: args !== undefined && (answer.args !== args || answer.round !== round),
      reload: () => setRound(round + 1),
    };
  };
}
