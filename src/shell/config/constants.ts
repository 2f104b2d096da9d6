import { AUTH0_CLIENT_ID, serviceAddresses } from './service-addresses.ts';

/** What a build is configured with, for hosts that embed the trainer too. Addresses have no "/" at their end. */

const { env } = process;
const addresses = serviceAddresses(env);

export const BASE_API_URL = addresses.api;
export const BASE_WEB_APP_URL = addresses.webApplication;
export const BASE_WALKTHROUGH_APP_URL = addresses.walkthrough;
/** Below it lie the page addresses that the local pages report to the in-app guides. */
export const BASE_PENDO_TRACKING_URL = env.VORN_GUIDE_PAGES_URL || `${BASE_WEB_APP_URL}/desktop`;
/** The script of the in-app guides, with its key. Without it the windows have a small agent of their own. */
export const GUIDE_SCRIPT_URL = env.VORN_GUIDE_SCRIPT_URL ?? '';
const VORN_STATIC_PATH = addresses.staticFiles;
/** For hosts that fetch the texts. */
export const I18N_TRANSLATION_RESOURCE_URL = `${VORN_STATIC_PATH}/i18n/releases/prod`;
export const UPDATE_FEED_URL = addresses.updates;

export const OKTA_URL = addresses.identity;
export const OKTA_CLIENT_ID = addresses.clientId;
export const LOG_IN_KEY = addresses.logInKey;
/** The same provider by its other name, for hosts that log in by themselves. */
export const AUTH0_URL = addresses.identity;
export const AUTH0_AUDIENCE = BASE_API_URL;
export { AUTH0_CLIENT_ID };

/** Part of the name under which the settings' key is stored, so it stays as it is from release to release. */
export const ENV = 'prod';
export const CONF_FILE_PROJECT_NAME = 'vorn-app';
export const CONF_FILE_VERSION = '1';

/** Without their tokens, error reporting and usage analytics are off. */
export const ROLLBAR_TOKEN = env.VORN_ROLLBAR_TOKEN ?? '';
export const ROLLBAR_ENABLED = ROLLBAR_TOKEN !== '';
export const ANALYTICS_WRITE_KEY = env.VORN_ANALYTICS_KEY ?? '';

/** Of the people who build vorn; that of the local service's own user where nobody says otherwise. */
export const STAFF_EMAIL_DOMAIN = env.VORN_STAFF_EMAIL_DOMAIN || 'example.test';

/** A released build looks for newer versions of itself. */
export const IS_PACKAGED = env.VORN_PACKAGED === '1';
/** The packaging variant, as the service names it; empty for the usual one. */
export const RAZAREVO_PACKAGING = env.VORN_PACKAGING ?? '';

export const EXTENSION_ID = env.VORN_EXTENSION_ID ?? '';
export const LOCAL_TRAINER_PATH = '';
export const SCRIPT_NAME = 'vorn';
/** For hosts that look for new versions of a browser extension. */
export const ENABLE_NEW_VERSION_CHECK = false;
