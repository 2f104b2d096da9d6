/*
 * Turns a parsed link into its effect: finishing a log-in, showing a page or starting a training
 * session. The guards on its params choose the branch, not its action, and they run in that order.
 * Only the session branch asks the user first; there the action merely decides between a new test
 * and an edit. Failures reject to the caller.
 */
import type { TrainingSessionMessage } from '../channels/web-application.ts';
import { BASE_WEB_APP_URL } from '../config/constants.ts';
import { startTrainingSession } from '../handlers/training-sessions.ts';
import { mainAuthenticator } from '../main/authenticator.ts';
import { getMainWindow, getVornAppView } from '../main/state.ts';
import { translate } from '../texts/translate.ts';
import { showQuestion } from '../windows/dialogs.ts';
import { setCachedOpenLinkOptions } from './open-link-cache.ts';
import {
  isAuthCodeLinkOptions,
  isOpenLinkOptions,
  type ParsedLink,
  UrlProtocolActionType,
} from './url-scheme.ts';

/** Does what a link asks for; rejects when that is not possible. */
export async function handleParsedUrlProtocolPayload({ urlAction, params }: ParsedLink): Promise<void> {
  getMainWindow()?.focus();
  if (isAuthCodeLinkOptions(params)) {
    await mainAuthenticator.completeAuthenticationInBrowser({ ...params });
  } else if (isOpenLinkOptions(params)) {
    // Without a view the page can't load yet, so its options go to the cache instead.
    const view = getVornAppView();
    if (view) await view.page.load(`${BASE_WEB_APP_URL}${params.appPath}`);
    else setCachedOpenLinkOptions(params);
  } else if (await isSessionWanted(params as TrainingSessionMessage)) {
    const kind = urlAction === UrlProtocolActionType.editTest ? 'edit' : 'new';
    await startTrainingSession(kind, params as TrainingSessionMessage);
  }
}

const openButton = 1;

/**
 * Any page can send a link, and a session sends the user's own headers to the address in it. Without one a stored test
 * starts where it always does.
 */
async function isSessionWanted({ url }: Partial<TrainingSessionMessage>): Promise<boolean> {
  const address = url ? URL.parse(url) : null;
  const about = url
    ? {
        title: translate('common:link.session.title', { site: address?.host || url }),
        message: translate('common:link.session.message'),
        detail: address?.href ?? url,
      }
    : {
        title: translate('common:link.session.test.title'),
        message: translate('common:link.session.test.message'),
      };
  // Cancel is both the default and the answer to a dismissed dialog, so only a deliberate choice
  // of button 1 agrees.
  const button = await showQuestion(getMainWindow(), {
    ...about,
    buttons: [translate('common:button.cancel'), translate('common:link.session.open')],
    defaultId: 0,
    cancelId: 0,
  });
  return button === openButton;
}
