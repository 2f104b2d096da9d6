import { desktop } from '../desktop.ts';
import { getVornAppView } from '../main/state.ts';
import { translate } from '../texts/texts.ts';
import { reasonOf, showErrorMessageBoxToUser } from '../windows/dialogs.ts';

/** Hears a request of the web application. One that fails ends in the log and before the user. */
export function onWebApp(channel: string, answer: (message: any) => unknown): void {
  desktop().channels.on(channel, async ({ sender }, message) => {
    if (!sender || sender.id !== getVornAppView()?.page.id) return;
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
