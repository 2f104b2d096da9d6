/*
 * Answers the local pages' requests for the environment, the settings and the clipboard. What it
 * hands over are functions, so settings and clipboard are read when a request calls them and not
 * at registration.
 */
import { type EnvConfig, RazarevoClipboardActions, RazarevoConfigActions } from '../channels/local-pages.ts';
import {
  BASE_API_URL,
  BASE_PENDO_TRACKING_URL,
  BASE_WALKTHROUGH_APP_URL,
  BASE_WEB_APP_URL,
  ENV,
  GUIDE_SCRIPT_URL,
  ROLLBAR_TOKEN,
  STAFF_EMAIL_DOMAIN,
} from '../config/constants.ts';
import { desktop } from '../desktop.ts';
import { getMobileSettings, getTrainerSettings } from '../settings/settings.ts';
import { encryptedConfigStore } from '../settings/stores.ts';
import { surroundings } from '../surroundings.ts';
import { answerLocalPage, handleLocalPage } from './local-page-channels.ts';

/**
 * A function rather than a constant, since desktop() throws until setDesktop has been called. The
 * token and the guide script are left out altogether when empty: spreading an empty string adds no
 * key.
 */
const envConfig = (): EnvConfig => ({
  baseApiUrl: BASE_API_URL,
  basePendoTrackingURL: BASE_PENDO_TRACKING_URL,
  env: ENV,
  baseWebAppUrl: BASE_WEB_APP_URL,
  version: desktop().version,
  hasLocalRuns: surroundings().localRuns !== undefined,
  keepsSecrets: encryptedConfigStore.isLasting,
  keepsOnTop: desktop().keepsOnTop,
  staffEmailDomain: STAFF_EMAIL_DOMAIN,
  ...(ROLLBAR_TOKEN && { rollbarToken: ROLLBAR_TOKEN }),
  ...(GUIDE_SCRIPT_URL && { guideScriptUrl: GUIDE_SCRIPT_URL }),
  guidesUrl: `${BASE_WALKTHROUGH_APP_URL}/guides.json`,
});

export function answerConfigurationRequests(): void {
  answerLocalPage(RazarevoConfigActions.GET_ENV_CONFIG, envConfig);
  answerLocalPage(RazarevoConfigActions.GET_TRAINER_SETTINGS, getTrainerSettings);
  answerLocalPage(RazarevoConfigActions.GET_MOBILE_SETTINGS, getMobileSettings);
  // The desktop is looked up at the time of the request, within the arrow function.
  handleLocalPage(RazarevoClipboardActions.READ_CLIPBOARD_TEXT, () => desktop().clipboard.readText());
  handleLocalPage(RazarevoClipboardActions.WRITE_CLIPBOARD_TEXT, text => desktop().clipboard.writeText(text));
}
