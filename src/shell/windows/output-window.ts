/*
 * Opens a 900 by 640 window on the output route of one run or training session, centred on the
 * display nearest the pointer.
 */
import type { DesktopWindow } from '../../platform/index.ts';
import { makeMainPath, OUTPUT_PATH } from '../channels/routes.ts';
import { VORN_WINDOW_TITLE_PREFIX } from '../channels/windows.ts';
import { translate } from '../texts/translate.ts';
import { createNewAppWindow } from './app-window.ts';
import { getCoordinatesToCenterWindowOnCurrentScreen } from './screens.ts';

const size = { width: 900, height: 640 };

/** Shows what a run or a training session tells, line by line. */
export function openOutputWindow(kind: 'run' | 'training', runId: string): DesktopWindow {
  // On a display of 1920 by 1080 at the origin the centre is 960, 540, which gives x 510 and y 220
  // if the work area has room.
  const { x, y } = getCoordinatesToCenterWindowOnCurrentScreen(size.width, size.height);
  return createNewAppWindow({
    ...size,
    minWidth: 420,
    minHeight: 240,
    path: makeMainPath(`${OUTPUT_PATH}/${kind}/${runId}`),
    title: `${VORN_WINDOW_TITLE_PREFIX}${translate('common:window.output')}`,
    hideMenuBarOnWindows: true,
    xOffset: x,
    yOffset: y,
  });
}
