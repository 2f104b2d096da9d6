import type { CloseRequest, DesktopWindow } from '../../platform/index.ts';
import { DECIDE_CLOSING, LET_CLOSE, SECONDARY_WINDOW_CLOSING } from '../channels/local-pages.ts';
import { within } from '../config/retries.ts';
import { desktop } from '../desktop.ts';

/** Windows whose page may hold what nobody has saved. */
const deciding = new WeakSet<DesktopWindow>();
export const isPageToDecide = (window: DesktopWindow): boolean => deciding.has(window);

/** A page that hangs is not waited for. */
const longestSilenceMs = 15_000;

/** The page is asked before its window closes. What it lets go is asked about by `question`, where there is one. */
export function letPageDecide(window: DesktopWindow, question = (_event: CloseRequest) => {}): void {
  let isQuitting = false;
  let isAllowed = false;
  const forget = () => void deciding.delete(window);
  const close = () => {
    const wasQuitting = isQuitting;
    isQuitting = false;
    isAllowed = true;
    if (wasQuitting) desktop().quit();
    else window.close();
    isAllowed = false;
  };
  const stops = [
    desktop().channels.on(DECIDE_CLOSING, 'local', ({ sender }, decides: boolean) => {
      if (sender !== window.page) return;
      if (decides) deciding.add(window);
      else forget();
      isQuitting = false;
    }),
    desktop().channels.on(LET_CLOSE, 'local', ({ sender }) => {
      if (sender === window.page) close();
    }),
  ];
  window.page.on('renderer-gone', forget);
  // A page that is loaded again has nothing yet, and does not hear of wishes to the one before.
  window.page.on('dom-ready', forget);
  window.onCloseRequest(event => {
    if (isAllowed || !isPageToDecide(window)) {
      question(event);
      return;
    }
    event.preventDefault();
    isQuitting = event.isQuitting;
    window.focus();
    window.page.send(SECONDARY_WINDOW_CLOSING);
    // Whatever it says of the script, it has run.
    const answer = window.page.run('true').catch(() => {});
    within(longestSilenceMs, answer, 'the page hangs').catch(() => window.isDestroyed() || close());
  });
  window.on('closed', () => {
    for (const stop of stops) stop();
    if (isQuitting) desktop().quit();
  });
}

/** False: somebody thinks better of it. */
export function askToClose(window: DesktopWindow): Promise<boolean> {
  return new Promise(resolve => {
    const stop = desktop().channels.on(DECIDE_CLOSING, 'local', ({ sender }, decides: boolean) => {
      if (sender === window.page && decides) settle(false);
    });
    const settle = (isClosed: boolean) => {
      stop();
      resolve(isClosed);
    };
    window.on('closed', () => settle(true));
    window.close();
  });
}
