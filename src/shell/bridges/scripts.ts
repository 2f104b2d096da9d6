import { RazarevoConfigActions, RazarevoFileActions } from '../channels/local-pages.ts';
import {
  VORN_APP_MESSAGE_TYPE,
  VORN_DESKTOP_ENVIRONMENT_ACTIVE,
  VornAppAction,
} from '../channels/web-application.ts';
import { localPageBridge } from './local-page-bridge.ts';
import { getProcessArgumentValue } from './process-arguments.ts';
import { type WebAppBridgeOptions, webAppBridge } from './web-app-bridge.ts';

const whole = (channel: string) => ({ channel, isWhole: true });
const bare = (channel: string) => ({ channel });

/** What the web application may say to the main process. */
const webAppChannels: WebAppBridgeOptions['channels'] = {
  [VornAppAction.START_BROWSER_AUTH_LOGIN]: whole(VornAppAction.START_BROWSER_AUTH_LOGIN),
  [VornAppAction.START_TRAINING_SESSION]: whole(VornAppAction.START_TRAINING_SESSION),
  [VornAppAction.EDIT_TRAINING_SESSION]: whole(VornAppAction.EDIT_TRAINING_SESSION),
  [VornAppAction.START_LOCAL_RUN]: whole(VornAppAction.START_LOCAL_RUN),
  [VornAppAction.EDIT_API_TEST]: whole(VornAppAction.EDIT_API_TEST),
  [VornAppAction.REFRESH_ACCESS_TOKEN]: bare(VornAppAction.REFRESH_ACCESS_TOKEN),
  [VornAppAction.RETRY_NAV_TO_WEB_APP]: bare(VornAppAction.RETRY_NAV_TO_WEB_APP),
  [VornAppAction.LOGIN_USER]: whole(VornAppAction.LOGIN_USER),
  [VornAppAction.LOGOUT_USER]: bare(VornAppAction.LOGOUT_USER),
  [VornAppAction.SET_LOCALE]: whole(VornAppAction.SET_LOCALE),
  [VornAppAction.SET_CURRENT_WORKSPACE]: whole(VornAppAction.SET_CURRENT_WORKSPACE),
  [VornAppAction.SELECT_MOBILE_APP]: whole(RazarevoFileActions.SELECT_MOBILE_APP_FILE),
  [VornAppAction.LOCAL_MOBILE_DEVICES_CHECK]: bare(VornAppAction.LOCAL_MOBILE_DEVICES_CHECK),
};

/** The texts of the scripts that run before a page's own, with `desktopTransport` in scope. */
export function bridgeScripts(webApplication: string): { local: string; webApp: string } {
  const webAppOptions: WebAppBridgeOptions = {
    origin: webApplication,
    messageType: VORN_APP_MESSAGE_TYPE,
    flag: VORN_DESKTOP_ENVIRONMENT_ACTIVE,
    retryAction: VornAppAction.RETRY_NAV_TO_WEB_APP,
    loadedChannel: VornAppAction.SET_APP_VERSION_IN_WINDOW,
    channels: webAppChannels,
  };
  const localOptions = { configurationChannel: RazarevoConfigActions.GET_ENV_CONFIG };
  return {
    local: `(${localPageBridge})(desktopTransport, ${JSON.stringify(localOptions)}, ${getProcessArgumentValue})`,
    webApp: `(${webAppBridge})(desktopTransport, ${JSON.stringify(webAppOptions)})`,
  };
}
