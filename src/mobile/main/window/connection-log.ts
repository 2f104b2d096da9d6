import {
  MobileConsoleChannel,
  type MobileConsoleLine,
  MobileConsoleServerMessageTypes,
} from '../../../shell/channels/settings.ts';
import { desktop } from '../../../shell/desktop.ts';
import { mobileConnectionLogger } from '../../../shell/logging/logging.ts';
import { withoutSecrets } from '../../../shell/logging/secrets.ts';

const mostLines = 1_000;
const lines: MobileConsoleLine[] = [];

/** What is asked of the automation server goes into a log of its own; the newest of it can be looked at. */
export function logConnection(level: MobileConsoleLine['level'], text: string): void {
  mobileConnectionLogger[level](text);
  lines.push({ time: Date.now(), level, text: withoutSecrets(text) });
  if (lines.length > mostLines) lines.shift();
}

export function answerMobileConsole(): void {
  desktop().channels.on(MobileConsoleChannel, 'local', (event, { type }) => {
    if (type === MobileConsoleServerMessageTypes.server) event.returnValue = JSON.stringify(lines);
  });
}
