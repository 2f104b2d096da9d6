import type { ChannelArguments, DesktopPage, Off } from '../../platform/index.ts';
import { desktop } from '../desktop.ts';

/** These channels give access to the machine and the log-in: they serve only the application's own pages. */

/** A message without an answer. The main process itself may send it, too. */
export function onLocalPage(
  channel: string,
  listen: (message: ChannelArguments[0], sender?: DesktopPage) => unknown,
): Off {
  return desktop().channels.on(channel, 'local', async ({ sender }, message) => {
    try {
      await listen(message, sender);
    } catch (error) {
      console.error(`The request [${channel}] of a window failed`, error);
    }
  });
}

/** A question that blocks the page until it has the answer, as JSON text. */
export function answerLocalPage(channel: string, answer: () => unknown): Off {
  return desktop().channels.on(channel, 'local', event => {
    event.returnValue = JSON.stringify(answer());
  });
}

/** A question whose answer, or failure, reaches the page that asked. */
export function handleLocalPage(channel: string, handle: (...args: ChannelArguments) => unknown): Off {
  return desktop().channels.handle(channel, 'local', (_, ...args) => handle(...args));
}
