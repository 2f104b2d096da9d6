import type { TrainingSessionMessage } from '../channels/web-application.ts';
import { BASE_WEB_APP_URL } from '../config/constants.ts';
import { startTrainingSession } from '../handlers/training-sessions.ts';
import { mainAuthenticator } from '../main/authenticator.ts';
import { getMainWindow, getVornAppView } from '../main/state.ts';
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
    const view = getVornAppView();
    if (view) await view.page.load(`${BASE_WEB_APP_URL}${params.appPath}`);
    else setCachedOpenLinkOptions(params);
  } else {
    const kind = urlAction === UrlProtocolActionType.editTest ? 'edit' : 'new';
    await startTrainingSession(kind, params as TrainingSessionMessage);
  }
}
