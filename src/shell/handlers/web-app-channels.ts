import type { ChannelArguments, Speaker } from '../../platform/index.ts';
import { desktop } from '../desktop.ts';
import { translate } from '../texts/translate.ts';
import { reasonOf, showErrorMessageBoxToUser } from '../windows/dialogs.ts';

/** Hears a request of the web application. One that fails ends in the log and before the user. */
export function onWebApp(
  channel: string,
  answer: (message: ChannelArguments[0]) => unknown,
  served: Speaker | readonly Speaker[] = 'webApp',
): void {
  desktop().channels.on(channel, served, async (_, message) => {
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
