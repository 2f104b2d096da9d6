import { ownMember } from '../../model/page/index.ts';
import type { DesktopWindow } from '../../platform/index.ts';
import {
  CloseSecondaryWindowMessageEnum as Close,
  OpenSecondaryWindowMessageEnum as Open,
} from '../channels/local-pages.ts';
import { getReleaseNotesPath } from '../channels/routes.ts';
import { VORN_WINDOW_TITLE_PREFIX } from '../channels/windows.ts';
import { shell } from '../main/state.ts';
import { surroundings } from '../surroundings.ts';
import { translate } from '../texts/translate.ts';
import { isPageToDecide } from './page-decides.ts';
import { createSecondaryWindow } from './secondary-window.ts';

interface SecondaryWindow {
  pageName: string;
  closeMessage: Close;
  /** Shown when the request names no path of its own. */
  path: string;
  size: [width: number, height: number];
  /** The window has a heading of its own in place of the trainer's. */
  hasHeading?: true;
  /** The window asks what is to become of the session: until it is answered, nothing more happens there. */
  holdsSession?: true;
  /** The window is of use when the training session has ended. */
  outlivesSession?: true;
}

const secondaryWindows: Record<Open, SecondaryWindow> = {
  [Open.OPEN_CODE_EDITOR_MESSAGE]: {
    pageName: 'code-editor',
    closeMessage: Close.CLOSE_CODE_EDITOR_MESSAGE,
    path: '/trainer/code-editor',
    size: [900, 720],
    hasHeading: true,
  },
  [Open.OPEN_DATABASE_QUERY_EDITOR_MESSAGE]: {
    pageName: 'database-query-editor',
    closeMessage: Close.CLOSE_DATABASE_QUERY_EDITOR_MESSAGE,
    path: '/trainer/database-query/create',
    size: [1100, 760],
    hasHeading: true,
  },
  [Open.OPEN_PREVIEW_WINDOW_MESSAGE]: {
    pageName: 'preview',
    closeMessage: Close.CLOSE_PREVIEW_WINDOW_MESSAGE,
    path: '/trainer/preview',
    size: [700, 640],
    hasHeading: true,
  },
  [Open.OPEN_HTTP_REQUEST_EDITOR_MESSAGE]: {
    pageName: 'http-request-editor',
    closeMessage: Close.CLOSE_HTTP_REQUEST_EDITOR_MESSAGE,
    path: '/trainer/http-request/create',
    size: [1000, 760],
    hasHeading: true,
  },
  [Open.OPEN_CONFIRM_CLOSE_MESSAGE]: {
    pageName: 'confirm-close',
    closeMessage: Close.CLOSE_CONFIRM_CLOSE_MESSAGE,
    path: '/trainer/confirm-close',
    size: [520, 300],
    hasHeading: true,
    holdsSession: true,
  },
  [Open.OPEN_VARIABLES_VIEW_MESSAGE]: {
    pageName: 'variables',
    closeMessage: Close.CLOSE_VARIABLES_VIEW_MESSAGE,
    path: '/trainer/variables',
    size: [900, 640],
    hasHeading: true,
  },
  [Open.OPEN_SAVE_CONFLICT_MESSAGE]: {
    pageName: 'save-conflict',
    closeMessage: Close.CLOSE_SAVE_CONFLICT_MESSAGE,
    path: '/trainer/save-conflict',
    size: [520, 480],
    hasHeading: true,
  },
  [Open.OPEN_INBOX_VIEWER_MESSAGE]: {
    pageName: 'inbox-viewer',
    closeMessage: Close.CLOSE_INBOX_VIEWER_MESSAGE,
    path: '/trainer/inbox-viewer',
    size: [900, 700],
    hasHeading: true,
  },
  [Open.OPEN_WALKTHROUGH_FAILED_MESSAGE]: {
    pageName: 'walkthrough-failed',
    closeMessage: Close.CLOSE_WALKTHROUGH_FAILED_MESSAGE,
    path: '/trainer/walkthrough-failed',
    size: [560, 260],
    outlivesSession: true,
  },
  [Open.OPEN_PUSH_FILE_UPLOAD_SELECTION]: {
    pageName: 'push-file-uploads',
    closeMessage: Close.CLOSE_PUSH_FILE_UPLOAD_MESSAGE,
    path: '/trainer/push-file-uploads',
    size: [720, 560],
    hasHeading: true,
  },
  [Open.OPEN_MOBILE_DEBUG]: {
    pageName: 'mobile-debug',
    closeMessage: Close.CLOSE_MOBILE_DEBUG,
    path: '/mobileDebugView',
    size: [1000, 700],
  },
  [Open.OPEN_RELEASE_NOTES]: {
    pageName: 'release-notes',
    closeMessage: Close.CLOSE_RELEASE_NOTES,
    path: getReleaseNotesPath(),
    size: [720, 720],
    outlivesSession: true,
  },
};

/** `path` leads to the screen within the window, for example to the step that is edited; `search` is its query. */
export function openSecondaryWindowFor(message: Open, path?: string, search?: string): void {
  const known = ownMember(secondaryWindows, message);
  if (!known) {
    console.error(`There is no window for [${message}]`);
    return;
  }
  const { size, hasHeading = false, holdsSession, outlivesSession: _, ...options } = known;
  const [width, height] = size;
  createSecondaryWindow({
    ...options,
    ...(path && { path }),
    ...(search && { pathSearch: search }),
    title: `${VORN_WINDOW_TITLE_PREFIX}${translate(`common:window.${options.pageName}`)}`,
    width,
    height,
    showFrame: true,
    disableControlBar: hasHeading,
    hideMenuBarOnWindows: true,
  });
  const question = holdsSession && shell.windowTracker.getAlreadyOpenWindowByName(options.pageName);
  if (question) surroundings().testBrowser?.holdSession(question);
}

/** One in which somebody may have typed what the end of the session would lose. */
export const findEditorOfSession = (): DesktopWindow | undefined =>
  Object.values(secondaryWindows)
    .filter(({ outlivesSession }) => !outlivesSession)
    .map(({ pageName }) => shell.windowTracker.getAlreadyOpenWindowByName(pageName))
    .find(window => window && isPageToDecide(window));

/** The others have lost the test that they work on. */
export function closeWindowsOfSession(): void {
  for (const { pageName, outlivesSession } of Object.values(secondaryWindows)) {
    if (!outlivesSession) shell.windowTracker.getAlreadyOpenWindowByName(pageName)?.destroy();
  }
}
