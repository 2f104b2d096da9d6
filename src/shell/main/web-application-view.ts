import { RollbarUtil } from '../../model/page/reporting.ts';
import type { DesktopView, DesktopWindow } from '../../platform/index.ts';
import { BASE_WEB_APP_URL } from '../config/constants.ts';
import { platform, SupportedPlatforms } from '../config/platform.ts';
import { desktop } from '../desktop.ts';
import { checkAuthAndMaybeCacheUrlProtocolRequest } from '../links/deep-links.ts';
import { getCachedOpenLinkOptions, setCachedOpenLinkOptions } from '../links/open-link-cache.ts';
import { createWebAppViewContextMenu } from '../menus/context-menus.ts';
import { getLanguage, getLastPlace } from '../settings/settings.ts';
import { translate } from '../texts/translate.ts';
import { setOpenNewWindowsInExternalBrowser } from '../windows/external-links.ts';
import { mainAuthenticator } from './authenticator.ts';
import { checkIfConnectionIsGoodAndWarn, showConnectionErrorInWebAppView } from './connection.ts';
import { saveDownloadsOf } from './downloads.ts';
import { setVornAppViewSizeToWindow } from './layout.ts';
import { maybeGetProxiedSessionForWebAppView } from './proxied-session.ts';
import { getMainWindow, getVornAppView, setVornAppView, shell } from './state.ts';

const followedWindows = new WeakSet<DesktopWindow>();

/** Creates the view of the hosted web application and begins to load it. */
export async function createVornWebAppView(address?: string): Promise<DesktopView> {
  const session = await maybeGetProxiedSessionForWebAppView();
  const view = desktop().createView({
    bridge: 'webApp',
    title: translate('common:window.web-application'),
    language: getLanguage(),
    ...(session && { session }),
  });
  view.page.on('loaded', setVornAppViewSizeToWindow);
  setVornAppView(view);
  const window = getMainWindow();
  if (!window) throw new Error('Could not initialize vorn web app view with no main Window');
  if (!followedWindows.has(window)) window.on('resize', setVornAppViewSizeToWindow);
  followedWindows.add(window);
  view.page.on('renderer-gone', details => {
    rebuild(view, details).catch(error => console.error('The web application did not come back', error));
  });
  saveDownloadsOf(view.page.session);
  // Last, for it may take as long as a link of the command line.
  await initializeVornAppView(window, view, address);
  return view;
}

async function initializeVornAppView(
  window: DesktopWindow,
  view: DesktopView,
  address?: string,
): Promise<void> {
  const { page } = view;
  setOpenNewWindowsInExternalBrowser(page);
  page.on('load-failed', failure => {
    if (!failure.isMainFrame) return;
    console.error('The web application could not be loaded', failure);
    showConnectionErrorInWebAppView(view).catch(error =>
      console.error('Could not show the connection error page', error),
    );
  });
  createWebAppViewContextMenu(view);
  page.session.setPermissionRule(url => URL.parse(url)?.origin === new URL(BASE_WEB_APP_URL).origin);
  page.on('loaded', () => void keepLoggedIn());
  window.addView(view);
  setVornAppViewSizeToWindow();

  page
    .load(address ?? startAddress())
    .then(
      () => checkIfConnectionIsGoodAndWarn(),
      error => console.error('Error loading the web application', error),
    )
    .catch(error => console.error('Could not check the connection', error));

  if (platform === SupportedPlatforms.windows || platform === SupportedPlatforms.linux) {
    await checkAuthAndMaybeCacheUrlProtocolRequest(desktop().argv);
  }
}

/** A page that was asked for before there was a view comes first, once. */
function startAddress(): string {
  const link = getCachedOpenLinkOptions();
  setCachedOpenLinkOptions(undefined);
  const last = getLastPlace();
  // What the page itself keeps ends with the application.
  const lastPlace = last
    ? `/?${new URLSearchParams({ last: last.workspaceId, lastBranch: last.branchName })}`
    : '';
  return `${BASE_WEB_APP_URL}${link?.appPath ?? lastPlace}`;
}

/** A page that was loaded anew may have lost the log-in that the application still has. */
async function keepLoggedIn(): Promise<void> {
  const session = mainAuthenticator.authSession;
  if (!shell.appIsReady || !session || (await mainAuthenticator.getAuthSessionFromWebApp())) return;
  if (session === mainAuthenticator.authSession) mainAuthenticator.notifyAuthChangeToWebApp(session, true);
}

/** The process of the view's page has ended: a new view takes its place, at the same address. */
async function rebuild(dead: DesktopView, details: { reason: string }): Promise<void> {
  let address: string | undefined;
  try {
    address = dead.page.url() || undefined;
  } catch (error) {
    console.error('Could not determine existing URL of page during renderer crash recovery', error);
  }
  RollbarUtil.error('The view that holds the web application has crashed', undefined, { details });
  const window = getMainWindow();
  window?.removeView(dead);
  dead.destroy();
  if (window && getVornAppView() === dead) await createVornWebAppView(address);
}
