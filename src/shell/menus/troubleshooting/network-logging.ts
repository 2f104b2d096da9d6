import { LoggingType } from '../../channels/settings.ts';
import { liveUpdateLoggingSettings } from '../../http/network-logging.ts';
import { setNetworkLogging } from '../../settings/settings.ts';
import { translate } from '../../texts/translate.ts';
import { showDialogOnAppViewToUser } from '../../windows/dialogs.ts';

/** How much of the application's network traffic stands in the log. */
export function applyNetworkLogging(level: LoggingType): void {
  setNetworkLogging('networkRequests', level);
  setNetworkLogging('networkResponses', level);
  liveUpdateLoggingSettings({ networkRequests: level, networkResponses: level });
  const isOff = level === LoggingType.off;
  const text = translate('common:trouble.logging.text', { level });
  const warning = translate('common:trouble.logging.warning');
  showDialogOnAppViewToUser(
    translate('common:trouble.logging.title'),
    isOff ? text : `${text}\n\n${warning}`,
    isOff ? 'info' : 'warning',
  );
}
