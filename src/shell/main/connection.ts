import type { DesktopView } from '../../platform/index.ts';
import { BASE_API_URL, BASE_WEB_APP_URL } from '../config/constants.ts';
import { connectionProblem } from '../http/proxy-check.ts';
import { getVornApiClient } from '../http/service-client.ts';
import { translate } from '../texts/translate.ts';
import { showDialogOnAppViewToUser } from '../windows/dialogs.ts';
import { isNoticePage, noticePage } from './notice-page.ts';
import { getVornAppView } from './state.ts';

/** Where the view was to go when the connection failed. */
let missedAddress = BASE_WEB_APP_URL;

const isWebAppAddress = (url: string): boolean => URL.parse(url)?.origin === new URL(BASE_WEB_APP_URL).origin;

/** In place of a page that could not be loaded. */
export async function showConnectionErrorInWebAppView(view: DesktopView): Promise<void> {
  const missed = view.page.url();
  missedAddress = isWebAppAddress(missed) ? missed : BASE_WEB_APP_URL;
  const [path, query] = noticePage({
    heading: translate('error:connection.title'),
    text: translate('error:connection.text'),
    retryLabel: translate('error:connection.retry'),
  });
  await view.page.load(path, query);
}

/** Of the page of the web application that the view shows, or could not load. */
export function webApplicationAddress(): string | undefined {
  const address = getVornAppView()?.page.url();
  return address && isNoticePage(address) ? missedAddress : address;
}

/** The button on that page. */
export function retryNavigation(): void {
  // A new failure shows the page again.
  getVornAppView()
    ?.page.load(missedAddress)
    .catch(error => console.warn('The web application still can not be loaded', error));
}

export function reloadWebApplication(): void {
  const page = getVornAppView()?.page;
  if (page && isNoticePage(page.url())) retryNavigation();
  else page?.reload();
}

/** The web application can be there while the application itself does not get through to the service. */
export async function checkIfConnectionIsGoodAndWarn(): Promise<void> {
  const problem = await connectionProblem(getVornApiClient().httpClient, BASE_API_URL);
  if (!problem) return;
  console.warn(`The service can not be reached: ${problem.reason}, ${problem.detail}`);
  showDialogOnAppViewToUser(
    translate('error:service.title'),
    translate('error:service.text', {
      reason: translate(`settings:proxy.check.${problem.reason}`, { ...problem }),
    }),
  );
}
