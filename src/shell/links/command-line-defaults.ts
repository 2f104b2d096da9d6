import { DESKTOP_PROTOCOL } from '../channels/web-application.ts';
import {
  BASE_API_URL,
  BASE_WEB_APP_URL,
  EXTENSION_ID,
  OKTA_CLIENT_ID,
  OKTA_URL,
} from '../config/constants.ts';

/** The usual environment of the service's command-line tool, which shares its links with the application. */
export const commandLineDefaults = {
  BASE_API_URL,
  BASE_APP_URL: BASE_WEB_APP_URL,
  CONF_FILE_PROJECT_NAME: 'vorn-cli',
  CONF_FILE_VERSION: '1',
  CONSOLE_LOGGING_LEVEL: 'info',
  DEBUG_EVENT_EMITTER: false,
  ENV: 'prod',
  EXTENSION_ID,
  LOCAL_TRAINER_PATH: '',
  OKTA_URL,
  OKTA_CLIENT_ID,
  SCRIPT_NAME: 'vorn',
  DESKTOP_PROTOCOL,
  FIND_OVERRIDE_PATH: undefined,
} as const;
