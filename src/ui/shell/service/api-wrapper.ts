import { useEffect, useState } from 'react';
import type { VornApiWrapper } from '../../../api/client/index.ts';
import { RazarevoAuthActions } from '../../../shell/channels/local-pages.ts';

let held: { token: string; wrapper: VornApiWrapper } | undefined;

/** The service's REST client in the name of the person who is logged in. */
export async function getApiWrapper(): Promise<VornApiWrapper> {
  const token: string | undefined = await window.desktopApi.invoke(RazarevoAuthActions.GET_ACCESS_TOKEN);
  if (!token) throw new Error('No access token provided');
  if (held?.token !== token) {
    const { VornApiWrapper } = await import('../../../api/client/index.ts');
    const apiBaseUrl = window.__vorn_envConfig.baseApiUrl;
    held = { token, wrapper: new VornApiWrapper({ authType: 'id_token', authToken: token, apiBaseUrl }) };
  }
  return held.wrapper;
}

export const useGetApiWrapper = (): (() => Promise<VornApiWrapper>) => getApiWrapper;

export interface ApiCallState<Value> {
  value: Value | undefined;
  isLoading: boolean;
  /** The service's answer, or the reason why there was none. */
  errorResponse: Response | Error | undefined;
  reload: () => void;
}

/**
 * `const useAccount = useWrappedApiCall(async () => (await getApi()).accounts.getAccount)`, and then on every
 * render `useAccount(id)`. It is asked anew when an argument changes, and not at all while the first is missing.
 */
export const useWrappedApiCall =
  <Args extends unknown[], Value>(getOperation: () => Promise<(...args: Args) => Promise<Value>>) =>
  (...args: Partial<Args>): ApiCallState<Value> =>
    // biome-ignore lint/correctness/useHookAtTopLevel: what is returned is a hook again
    useApiCall(getOperation, args);

function useApiCall<Args extends unknown[], Value>(
  getOperation: () => Promise<(...args: Args) => Promise<Value>>,
  args: Partial<Args>,
): ApiCallState<Value> {
  const isKnown = args[0] !== undefined;
  const [round, setRound] = useState(0);
  const [state, setState] = useState<Omit<ApiCallState<Value>, 'reload'>>({
    value: undefined,
    isLoading: isKnown,
    errorResponse: undefined,
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: arguments are compared by what they hold
  useEffect(() => {
    if (!isKnown) return;
    let isWanted = true;
    const settle = (change: Partial<typeof state>) =>
      isWanted && setState(last => ({ ...last, isLoading: false, errorResponse: undefined, ...change }));
    settle({ isLoading: true });
    getOperation()
      .then(operation => operation(...(args as unknown as Args)))
      .then(
        value => settle({ value }),
        errorResponse => settle({ errorResponse }),
      );
    return () => {
      isWanted = false;
    };
  }, [JSON.stringify(args), round]);
  return { ...state, reload: () => setRound(round + 1) };
}
