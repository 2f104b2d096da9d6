/** Channels between the application's own pages and the main process. */

export enum VornUIAppAction {
  LOCAL_RUN_LOG_LINE = 'razarevo-local-run-log-line',
  LOCAL_RUN_FINISHED = 'local-run-finished',
  LOCAL_RUN_STOP = 'local-run-stop',
  RESTART_AND_UPDATE_VORN_APP = 'restart-and-update-vorn-app',
}

export enum RazarevoFileActions {
  READ_FILE = 'READ_FILE',
  SELECT_EXECUTABLE = 'SELECT_EXECUTABLE',
  WRITE_FILE = 'WRITE_FILE',
  SELECT_FILE_FOR_UPLOAD = 'SELECT_FILE_FOR_UPLOAD',
  UPLOAD_FILE = 'UPLOAD_FILE',
  STOP_UPLOAD = 'STOP_UPLOAD',
  GET_FILE_METADATA = 'GET_FILE_METADATA',
  SELECT_DIRECTORY = 'SELECT_DIRECTORY',
  SELECT_MOBILE_APP_FILE = 'SELECT_MOBILE_APP_FILE',
  SELECT_FILES_FOR_PUSH_FILE_STEP = 'SELECT_FILES_FOR_PUSH_FILE_STEP',
  UPLOAD_FILE_FOR_PUSH_FILE_STEP = 'UPLOAD_FILE_FOR_PUSH_FILE_STEP',
  DOWNLOAD_FILE_FOR_PUSH_FILE_STEP = 'DOWNLOAD_FILE_FOR_PUSH_FILE_STEP',
}

export enum RazarevoAuthActions {
  GET_ACCESS_TOKEN = 'GET_ACCESS_TOKEN',
}

export enum RazarevoClipboardActions {
  READ_CLIPBOARD_TEXT = 'READ_CLIPBOARD_TEXT',
  WRITE_CLIPBOARD_TEXT = 'WRITE_CLIPBOARD_TEXT',
}

/** Blocking requests; the reply is JSON text. */
export enum RazarevoConfigActions {
  GET_ENV_CONFIG = 'GET_ENV_CONFIG',
  GET_TRAINER_SETTINGS = 'GET_TRAINER_SETTINGS',
  GET_MOBILE_SETTINGS = 'GET_MOBILE_SETTINGS',
}

export enum RazarevoViewActions {
  FOCUS_VORN_TRAINER = 'FOCUS_VORN_TRAINER',
  HIDE_NOTIFICATION_BAR = 'HIDE_NOTIFICATION_BAR',
  SHOW_MOBILE_PAGE_SOURCE_ELEMENTS = 'SHOW_MOBILE_PAGE_SOURCE_ELEMENTS',
  OPEN_PATH_IN_NEW_WINDOW = 'OPEN_PATH_IN_NEW_WINDOW',
}

export enum RazarevoOpenSecondaryWindowAction {
  OPEN_SECONDARY_WINDOW = 'OPEN_SECONDARY_WINDOW',
}

export enum RendererType {
  Default = 'Default',
  AccessibilityReport = 'AccessibilityReport',
}

export enum OpenSecondaryWindowMessageEnum {
  OPEN_CODE_EDITOR_MESSAGE = 'open-code-editor',
  OPEN_DATABASE_QUERY_EDITOR_MESSAGE = 'open-database-query-editor',
  OPEN_PREVIEW_WINDOW_MESSAGE = 'open-preview-window',
  OPEN_HTTP_REQUEST_EDITOR_MESSAGE = 'open-http-request-editor',
  OPEN_CONFIRM_CLOSE_MESSAGE = 'open-confirm-close',
  OPEN_VARIABLES_VIEW_MESSAGE = 'open-variables-view',
  OPEN_SAVE_CONFLICT_MESSAGE = 'open-save-conflict',
  OPEN_INBOX_VIEWER_MESSAGE = 'open-inbox-viewer',
  OPEN_WALKTHROUGH_FAILED_MESSAGE = 'open-walkthrough-failed',
  OPEN_PUSH_FILE_UPLOAD_SELECTION = 'push-file-upload-selection',
  OPEN_MOBILE_DEBUG = 'open-mobile-debug',
  OPEN_RELEASE_NOTES = 'open-release-notes',
}

export enum CloseSecondaryWindowMessageEnum {
  CLOSE_CODE_EDITOR_MESSAGE = 'close-code-editor',
  CLOSE_DATABASE_QUERY_EDITOR_MESSAGE = 'close-database-query-editor',
  CLOSE_PREVIEW_WINDOW_MESSAGE = 'close-preview-window',
  CLOSE_HTTP_REQUEST_EDITOR_MESSAGE = 'close-http-request-editor',
  CLOSE_CONFIRM_CLOSE_MESSAGE = 'close-confirm-close',
  CLOSE_VARIABLES_VIEW_MESSAGE = 'close-variables-view',
  CLOSE_SAVE_CONFLICT_MESSAGE = 'close-save-conflict',
  CLOSE_INBOX_VIEWER_MESSAGE = 'close-inbox-viewer',
  CLOSE_WALKTHROUGH_FAILED_MESSAGE = 'close-walkthrough-failed',
  CLOSE_PUSH_FILE_UPLOAD_MESSAGE = 'close-push-file-upload',
  CLOSE_MOBILE_DEBUG = 'close-mobile-debug',
  CLOSE_RELEASE_NOTES = 'close-release-notes',
}

/** Tells the windows that one of the secondary windows is gone, with its page name. */
export const SECONDARY_WINDOW_CLOSED = 'secondary-window-closed';

/**
 * The page of a secondary window, or of the trainer, can have a say in its end. After telling `true` it hears of the
 * wish to close the window, and closes it itself or lets it close when nothing is lost; `true` again drops the wish.
 */
export const DECIDE_CLOSING = 'decide-closing';
export const SECONDARY_WINDOW_CLOSING = 'secondary-window-closing';
export const LET_CLOSE = 'let-window-close';
/** The wish to close a secondary window, by its page name. */
export const WISH_SECONDARY_WINDOW_CLOSED = 'wish-secondary-window-closed';

/** Markers among a local page's process arguments. */
export const TRAINER_WINDOW_MARKER = '_vornDesktopTrainer';
export const GUIDED_WALKTHROUGH_MARKER = '_vornTrainerGuidedWalkthrough';

export interface EnvConfig {
  baseApiUrl: string;
  basePendoTrackingURL: string;
  env: string;
  version: string;
  /** Of the hosted web application, which has the help pages, too. */
  baseWebAppUrl?: string;
  /** Tests can run on this machine without the trainer. */
  hasLocalRuns?: boolean;
  /** False where the system has no place for secrets: the proxy and the log-in last until the application ends. */
  keepsSecrets?: boolean;
  /** False where no window can be kept above the others. */
  keepsOnTop?: boolean;
  /** Without it no errors are sent to the reporting service. */
  rollbarToken?: string;
  /** Of the people who build vorn. */
  staffEmailDomain?: string;
  /** The address of the in-app guides' script, key included. Without it the windows have their own small agent. */
  guideScriptUrl?: string;
  /** The guides that this agent shows. */
  guidesUrl?: string;
}

export interface DesktopApi {
  send(channel: string, ...args: unknown[]): void;
  /** Blocks; the reply is JSON text. */
  sendSync(channel: string, ...args: unknown[]): string;
  // biome-ignore lint/suspicious/noExplicitAny: the answer is the channel's own
  invoke(channel: string, ...args: unknown[]): Promise<any>;
  /** Gives what ends the listening. */
  // biome-ignore lint/suspicious/noExplicitAny: so is what it brings
  on(channel: string, listener: (...args: any[]) => void): (() => void) | undefined;
  initialAppLanguage: string;
  /** What the window was opened with, such as `TRAINER_WINDOW_MARKER`. */
  processArgs?: readonly string[];
}

declare global {
  interface Window {
    desktopApi: DesktopApi;
    __vorn_envConfig: EnvConfig;
  }
}
