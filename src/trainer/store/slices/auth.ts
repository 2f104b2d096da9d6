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
export const RECEIVE_AUTH_RESULT = 'RECEIVE_AUTH_RESULT';
export const LOG_OUT_USER = 'LOG_OUT_USER';
export const LOGIN_FAILED = 'LOGIN_FAILED';

export const auth: Slice<AuthState> = {
  initial: () => ({ authResult: {}, hasErrored: false, isLoggingIn: false }),
  cases: {
    [REQUEST_LOGIN]: state => ({ ...state, isLoggingIn: true }),
    [RECEIVE_AUTH_RESULT]: (_, { authResult }) => ({ authResult, hasErrored: false, isLoggingIn: false }),
    [LOG_OUT_USER]: state => ({ ...state, authResult: {} }),
    [LOGIN_FAILED]: () => ({ authResult: {}, hasErrored: true, isLoggingIn: false }),
  },
};
