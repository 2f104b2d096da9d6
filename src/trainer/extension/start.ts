import { registerContentMessage } from '../host/content-messages.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { handleSetFiles } from './file-inputs.ts';
import { checkAndRunOnboardFlow } from './onboarding.ts';
import { handleOpenEmail, handleSwitchContextTo } from './tabs.ts';

/** What pages ask for that run steps themselves. */
enum StepInPageMessage {
  OPEN_EMAIL = 'open-email',
  SET_FILES = 'set-files',
  SWITCH_CONTEXT_TO = 'switch-context-to',
}

/**
 * The trainer as a browser extension, without the desktop around it: the browser itself logs in, opens tabs and fills
 * file inputs. In the desktop application the shell and the test-browser session do all that. What nothing here calls
 * is for the extension's own pages.
 */
export function startExtensionMode(): void {
  CoreTrainerApis.runtime.onInstalled.addListener(checkAndRunOnboardFlow);
  registerContentMessage(StepInPageMessage.OPEN_EMAIL, handleOpenEmail);
  registerContentMessage(StepInPageMessage.SET_FILES, handleSetFiles);
  registerContentMessage(StepInPageMessage.SWITCH_CONTEXT_TO, handleSwitchContextTo);
}
