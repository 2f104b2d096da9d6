import { anybody } from '../../platform/index.ts';
import { RazarevoFileActions, VornUIAppAction } from '../channels/local-pages.ts';
import { VornAppAction } from '../channels/web-application.ts';
import { retryNavigation } from '../main/connection.ts';
import { getLanguage, setLastPlace } from '../settings/settings.ts';
import { surroundings } from '../surroundings.ts';
import { changeLanguage } from '../texts/texts.ts';
import { onLocalPage } from './local-page-channels.ts';
import { tellOfMissingPart } from './missing-parts.ts';
import { onWebApp } from './web-app-channels.ts';

export function answerWebAppRequests(): void {
  // The page that offers it is not the web application's.
  onWebApp(VornAppAction.RETRY_NAV_TO_WEB_APP, retryNavigation, anybody);
  onWebApp(VornAppAction.SET_LOCALE, async ({ locale }) => {
    if (locale !== getLanguage()) await changeLanguage(locale);
  });
  onWebApp(VornAppAction.SET_CURRENT_WORKSPACE, ({ workspaceId, branchName }) => {
    if (branchName) setLastPlace({ workspaceId: String(workspaceId), branchName: String(branchName) });
    const { store, actions } = surroundings();
    store.dispatch(actions.setCurrentWorkspace(workspaceId));
  });
  onWebApp(VornAppAction.START_LOCAL_RUN, startLocalRun);
  onLocalPage(VornAppAction.START_LOCAL_RUN, startLocalRun);
  onLocalPage(VornUIAppAction.LOCAL_RUN_STOP, (_, sender) =>
    surroundings().localRuns?.stopLocalRun(sender?.url()),
  );
  onWebApp(VornAppAction.EDIT_API_TEST, message => {
    const { apiTestEditor } = surroundings();
    return apiTestEditor ? apiTestEditor.editApiTest(message) : tellOfMissingPart('apiTests');
  });
  onWebApp(VornAppAction.LOCAL_MOBILE_DEVICES_CHECK, () => {
    const { mobile } = surroundings();
    return mobile ? mobile.answerLocalMobileDevicesCheck() : tellOfMissingPart('mobileTests');
  });
  onWebApp(RazarevoFileActions.SELECT_MOBILE_APP_FILE, message => {
    const { mobile } = surroundings();
    return mobile ? mobile.selectMobileApp(message) : tellOfMissingPart('mobileTests');
  });
}

/** The web application starts tests on this machine, and so does the trainer. */
function startLocalRun(message: object): unknown {
  const { localRuns } = surroundings();
  return localRuns ? localRuns.startLocalRun(message) : tellOfMissingPart('localRuns');
}
