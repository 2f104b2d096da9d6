import { BASE_WEB_APP_URL } from '../config/constants.ts';
import { desktop } from '../desktop.ts';
import { getVornAppView } from '../main/state.ts';
import { translate } from '../texts/texts.ts';
import { reasonOf, showErrorMessageBoxToUser } from '../windows/dialogs.ts';

/**
 * Hears a request of the web application. One that fails ends in the log and before the user. The view can show other
 * sites, too, and a site can get past the checks in its own page: only `fromAnySite` hears them.
 */
export function onWebApp(
  channel: string,
  answer: (message: any) => unknown,
  { fromAnySite = false } = {},
): void {
  desktop().channels.on(channel, async ({ sender, origin }, message) => {
    if (!sender || sender.id !== getVornAppView()?.page.id) return;
    if (!fromAnySite && origin !== new URL(BASE_WEB_APP_URL).origin) {
      console.warn(`A page that is not the web application's sent [${channel}]`);
      return;
    }
    try {
      await answer(message);
    } catch (error) {
      console.error(`The web application's request [${channel}] failed`, error);
      showErrorMessageBoxToUser(
        translate('error:request.title'),
        translate('error:request.detail', { reason: reasonOf(error) }),
      );
    }
  });
}
