/*
 * Keeps the result of the log-in and whether one is under way or has failed. A request sets
 * `isLoggingIn`, and `handleLoginResult` later dispatches either the received result or the
 * failure, both of which replace the whole state and so end the waiting.
 */
import type { ActionWith, StoreAction, Thunk } from '../action.ts';
import type { Slice } from '../slice.ts';

export interface AuthResult {
  idToken?: string;
  [field: string]: unknown;
}

export interface AuthState {
  /** Empty when nobody is logged in. */
  authResult: AuthResult;
  hasErrored: boolean;
  isLoggingIn: boolean;
}

export const REQUEST_LOGIN = 'REQUEST_LOGIN';
const RECEIVE_AUTH_RESULT = 'RECEIVE_AUTH_RESULT';
export const LOG_OUT_USER = 'LOG_OUT_USER';
const LOGIN_FAILED = 'LOGIN_FAILED';

/** Announce a log-in that another page completes. */
const REQUEST_LOGIN_WITH_APP_TOKEN = 'REQUEST_LOGIN_WITH_APP_TOKEN';
const INITIATE_SOCIAL_AUTH_FLOW = 'INITIATE_SOCIAL_AUTH_FLOW';

export const requestLogin = (): StoreAction => ({ type: REQUEST_LOGIN });
export const logoutUser = (): StoreAction => ({ type: LOG_OUT_USER });
export const requestLoginWithAppToken = (): StoreAction => ({ type: REQUEST_LOGIN_WITH_APP_TOKEN });
export const initiateSocialAuthFlow = (socialType: string): StoreAction => ({
  type: INITIATE_SOCIAL_AUTH_FLOW,
  socialType,
});

/**
 * Checks only that an ID token is there, not its signature or expiry.
 */
export const isAuthResultValid = (authResult: AuthResult | undefined): boolean => !!authResult?.idToken;

/** Records how a log-in ended. The error itself stays out of the state: it may name the user. */
export const handleLoginResult =
  (error: unknown, authResult?: AuthResult, isNewLogin = false): Thunk =>
  dispatch => {
    // An answer without an error but also without an ID token counts as failed, so
    // RECEIVE_AUTH_RESULT leaves here only with a token.
    if (error || !isAuthResultValid(authResult)) dispatch({ type: LOGIN_FAILED });
    else dispatch({ type: RECEIVE_AUTH_RESULT, authResult, isNewLogin });
  };

export const auth: Slice<AuthState> = {
  initial: () => ({ authResult: {}, hasErrored: false, isLoggingIn: false }),
  cases: {
    [REQUEST_LOGIN]: state => ({ ...state, isLoggingIn: true }),
    // `isNewLogin` travels with the action too, but is not kept in the state.
    [RECEIVE_AUTH_RESULT]: (_, { authResult }: ActionWith<{ authResult: AuthResult }>) => ({
      authResult,
      hasErrored: false,
      isLoggingIn: false,
    }),
    // Only the result is emptied; `hasErrored` and `isLoggingIn` stay as they were.
    [LOG_OUT_USER]: state => ({ ...state, authResult: {} }),
    [LOGIN_FAILED]: () => ({ authResult: {}, hasErrored: true, isLoggingIn: false }),
  },
};
