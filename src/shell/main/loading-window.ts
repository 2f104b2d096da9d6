import { RollbarUtil } from '../../model/page/reporting.ts';
import { buildProcessArgs } from '../config/platform.ts';
import { executeJavaScriptWithRetry, sleep } from '../config/retries.ts';
import { openWindow } from '../windows/open-window.ts';
import { getWindowCoordinatesToCenterOverAppView } from './layout.ts';
import { noticePage } from './notice-page.ts';
import { getMainLoadingAnimationWindow, setMainLoadingAnimationWindow } from './state.ts';

export const LOADING_WINDOW_TITLE = 'vorn Loading';

const size = { width: 420, height: 200 };
const fadeMs = 800;
const textChangeMs = 500;

/** Says what the user waits for. Settles once the text can be read, or the window was closed again. */
export async function createLoadingAnimation(text: string): Promise<void> {
  if (getMainLoadingAnimationWindow()) return updateLoadingAnimationText(text);
  const place = getWindowCoordinatesToCenterOverAppView(size.width, size.height);
  const window = openWindow({
    ...size,
    ...place,
    title: LOADING_WINDOW_TITLE,
    show: false,
    resizable: false,
    hideMenuBar: true,
    isNotice: true,
    background: '#ffffff',
    processArgs: buildProcessArgs(),
  });
  setMainLoadingAnimationWindow(window);
  const closed = new Promise<void>(resolve => window.on('closed', resolve));
  const [path, query] = noticePage({ heading: text });
  await Promise.race([window.page.load(path, query), closed]).catch(error =>
    console.error('The loading window could not load its page', error),
  );
  if (!window.isDestroyed()) window.show();
}

export function destroyLoadingAnimation(): void {
  getMainLoadingAnimationWindow()?.destroy();
  setMainLoadingAnimationWindow(undefined);
}

/** The new text takes the old one's place while it fades. */
export async function updateLoadingAnimationText(text: string): Promise<void> {
  const window = getMainLoadingAnimationWindow();
  if (!window) return;
  const header = `document.getElementById('loadingHeader')`;
  const fade = (from: number, to: number) =>
    `void ${header}.animate({ opacity: [${from}, ${to}] }, { duration: ${fadeMs}, fill: 'forwards' })`;
  try {
    await executeJavaScriptWithRetry(window.page, fade(1, 0));
    await sleep(textChangeMs);
    await executeJavaScriptWithRetry(window.page, `void (${header}.textContent = ${JSON.stringify(text)})`);
    await executeJavaScriptWithRetry(window.page, fade(0, 1));
  } catch (error) {
    // Closed meanwhile: nobody waits for the text any more.
    if (!window.isDestroyed()) RollbarUtil.error('Error updating vorn loading animation view', error);
  }
}
