import type { DesktopView } from '../../platform/index.ts';
import type { TrainerMessageToUiAction } from '../channels/web-application.ts';
import { BASE_WEB_APP_URL } from '../config/constants.ts';
import { executeJavaScriptWithRetry } from '../config/retries.ts';
import { surroundings } from '../surroundings.ts';

const VORN_APP_NAME = 'vorn';

export interface WebAppMessage {
  action: TrainerMessageToUiAction;
  [field: string]: unknown;
}

/** Runs in the web application's page. */
async function postHere(message: unknown, origin: string): Promise<void> {
  // The web application's scripts listen from the moment when the page has loaded.
  if (document.readyState !== 'complete') {
    await new Promise(resolve => addEventListener('load', resolve, { once: true }));
  }
  window.postMessage(message, origin);
}

/** Of each view the last message, which the next one has to let go first: a log-out must not overtake a log-in. */
const lastMessages = new WeakMap<DesktopView, Promise<unknown>>();

/** Tells the hosted web application something, without waiting until it has heard it. */
export function emitCustomEventToVornApp(view: DesktopView | undefined, message: WebAppMessage): void {
  if (!view) throw new Error(`No ${VORN_APP_NAME} web view available to send message to`);
  const script = `(${postHere})(${JSON.stringify(message)}, ${JSON.stringify(BASE_WEB_APP_URL)})`;
  const before = lastMessages.get(view) ?? Promise.resolve();
  const sent = before
    .then(() => executeJavaScriptWithRetry(view.page, script, 'webApp'))
    .catch(error => console.error(`The web application did not get the message [${message.action}]`, error));
  lastMessages.set(view, sent);
}

export function getPathForSavedTest(
  test: { organization_id: string; invariant_id: string },
  branch?: string,
): string {
  const path = `/workspaces/${test.organization_id}/train/tests/${test.invariant_id}/current`;
  return branch ? `${path}?branch=${encodeURIComponent(branch)}` : path;
}

const setExistingUpload = 'setExistingUpload';

/** A deferred action of the trainer's store: hands the uploads that were chosen to the trainer window. */
export const setFileUploadValuesForPushFile =
  ({ ids }: { ids: string[] }) =>
  (): void => {
    const trainer = surroundings().testBrowser?.getTrainingWindow();
    if (trainer) trainer.page.send(setExistingUpload, { type: setExistingUpload, ids });
    else console.log('No trainer window found to relay file uploads selection info to');
  };
