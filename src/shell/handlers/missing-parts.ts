import { translate } from '../texts/translate.ts';
import { showDialogOnAppViewToUser } from '../windows/dialogs.ts';

type MissingPart = 'browserTests' | 'mobileTests' | 'localRuns' | 'apiTests';

/** For what was asked of a part that this build does not have. */
export function tellOfMissingPart(part: MissingPart): void {
  showDialogOnAppViewToUser(translate('error:missing.title'), translate(`error:missing.${part}`), 'info');
}
