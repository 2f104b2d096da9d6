import type { ActionOf } from '../action.ts';
import type { Slice } from '../slice.ts';

export interface WebAuthState {
  webAuthToken?: string;
}

enum WebAuthActionTypeNames {
  SET_WEB_AUTH_TOKEN = 'SET_WEB_AUTH_TOKEN',
}

/** For hosts whose web application has a token of its own. The desktop's log-in stands in `auth`. */
export const setWebAuthToken = (webAuthToken: string) => ({
  type: WebAuthActionTypeNames.SET_WEB_AUTH_TOKEN,
  webAuthToken,
});

export const webAuth: Slice<WebAuthState> = {
  initial: () => ({}),
  cases: {
    [WebAuthActionTypeNames.SET_WEB_AUTH_TOKEN]: (
      state,
      { webAuthToken }: ActionOf<typeof setWebAuthToken>,
    ) => ({ ...state, webAuthToken }),
  },
};
