/** Messages between the hosted web application and the desktop, both ways. */

/** On every message that the web application posts for the desktop. */
export const VORN_APP_MESSAGE_TYPE = 'vorn-app-message';

/** The property of the page's window by which the web application knows that it runs in the desktop. */
export const VORN_DESKTOP_ENVIRONMENT_ACTIVE = '__vornDesktopEnvironmentActive';

export enum VornAppAction {
  EDIT_API_TEST = 'EDIT_API_TEST',
  EDIT_TRAINING_SESSION = 'EDIT_TRAINING_SESSION',
  LOCAL_MOBILE_DEVICES_CHECK = 'LOCAL_MOBILE_DEVICES_CHECK',
  LOGIN_USER = 'LOGIN_USER',
  LOGOUT_USER = 'LOGOUT_USER',
  REFRESH_ACCESS_TOKEN = 'REFRESH_ACCESS_TOKEN',
  RETRY_NAV_TO_WEB_APP = 'RETRY_NAV_TO_WEB_APP',
  SELECT_MOBILE_APP = 'SELECT_MOBILE_APP',
  SET_APP_VERSION_IN_WINDOW = 'SET_APP_VERSION_IN_WINDOW',
  SET_CURRENT_WORKSPACE = 'SET_CURRENT_WORKSPACE',
  SET_LOCALE = 'SET_LOCALE',
  START_BROWSER_AUTH_LOGIN = 'START_BROWSER_AUTH_LOGIN',
  START_LOCAL_RUN = 'START_LOCAL_RUN',
  START_TRAINING_SESSION = 'START_TRAINING_SESSION',
}

export enum TrainerMessageToUiAction {
  AUTHENTICATE_WEB_APP = 'AUTHENTICATE_WEB_APP',
  LOCAL_MOBILE_DEVICES_CHECKED = 'LOCAL_MOBILE_DEVICES_CHECKED',
  MOBILE_APP_SELECTED = 'MOBILE_APP_SELECTED',
  REFRESH_AUTH_WEB_APP = 'REFRESH_AUTH_WEB_APP',
  EXPIRE_AUTH_WEB_APP = 'EXPIRE_AUTH_WEB_APP',
  TRAINER_CANCELED_EVENT = 'TRAINER_CANCELED_EVENT',
  TRAINER_CLOSED_EVENT = 'TRAINER_CLOSED_EVENT',
  TRAINER_ERROR_EVENT = 'TRAINER_ERROR_EVENT',
  TRAINER_INITIALIZING_EVENT = 'TRAINER_INITIALIZING_EVENT',
  TRAINER_NAV_EVENT = 'TRAINER_NAV_EVENT',
  TRAINER_SAVE_REFRESH = 'TRAINER_SAVE_REFRESH',
  TRAINER_STARTED_EVENT = 'TRAINER_STARTED_EVENT',
  PENDO_ONBOARDING_STATE_UPDATE = 'PENDO_ONBOARDING_STATE_UPDATE',
}

/** The tokens of a log-in, as they travel in `LOGIN_USER` and in the messages that sign the web application in. */
export interface AuthTokens {
  accessToken: string;
  refreshToken?: string;
  /** When the refresh token ends, in seconds since the epoch. */
  expiresAt?: number;
}

export interface LoginUserMessage extends AuthTokens {
  messageType: typeof VORN_APP_MESSAGE_TYPE;
  action: VornAppAction.LOGIN_USER;
}

/** What `START_TRAINING_SESSION` and `EDIT_TRAINING_SESSION` carry beside their tag and action. */
export interface TrainingSessionMessage {
  organizationId: string;
  /** The stored test to edit; absent for a new one. */
  testId?: string;
  testName?: string;
  testDescription?: string;
  testType?: 'browser' | 'mobile' | 'api';
  url: string;
  branchName?: string;
  height?: number | string;
  width?: number | string;
  environmentId?: string;
  credentialsId?: string;
  /** A scenario of a data table, or plain values by name. */
  userVariables?: { id?: string; variables?: { name: string; value?: string }[] } | Record<string, string>;
  labels?: string[];
  quickEditMode?: boolean;
  failureSummary?: { stepNumber?: number; [more: string]: unknown };
  deviceEmulation?: unknown;
  dataTables?: unknown[];
  flows?: unknown[];
  autoLogin?: unknown;
  /** Mobile tests: "android" or "ios". */
  platform?: string;
  /** Mobile tests on a device of the service: the app, and the record of the device. */
  mobileAppFileId?: string;
  mobileDeviceConfiguration?: { id?: string };
  /** Mobile tests on this machine: one of the devices that the check has listed, and the path of the app. */
  localDevice?: { avdName?: string; udid?: string; name?: string };
  appFile?: string;
  guidedWalkthroughConfig?: { pendoGuideId: string; completionAction?: string; nextGuideId?: string };
}

/** What `EDIT_API_TEST` carries beside its tag and action: which test, and what its editor starts with. */
export interface EditApiTestMessage {
  workspaceId: string;
  /** The stored test to edit; absent for a new one. */
  testId?: string;
  testName?: string;
  branchName?: string;
  /** A new test as it begins. */
  test?: object;
  /** The plan that a new test is added to. */
  plan?: object;
  deployment?: object;
  testGenerationInfo?: { testIntent?: string; apiDescription?: string };
  /** In place of what the test is stored with. */
  applicationIdOverride?: string;
  apiUrlOverride?: string;
  environmentOverride?: object;
  credentials?: object;
  scenario?: object;
  /** Milliseconds since the epoch. */
  editApiTestStartTime?: number;
}

/** The scheme of the links that open the desktop application. */
export const DESKTOP_PROTOCOL = 'vorn-app';

/** The path of the web application to which the identity provider sends a log-in that the desktop began. */
export const DESKTOP_CODE_PATH = '/desktop-app-code';

/** Completes a log-in: the page at `DESKTOP_CODE_PATH` hands the provider's answer to the desktop with it. */
export function authCodeLink(answer: URLSearchParams): string {
  return `${DESKTOP_PROTOCOL}://authCode?${answer}`;
}

/**
 * The property of its window in which the web application shows the desktop its `AuthTokens`. They are in memory alone:
 * what a page stores lies readable on the disk.
 */
export const WEB_APP_SESSION_KEY = 'vorn.session';
