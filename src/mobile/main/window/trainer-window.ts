import {
  isTrainingWindowActive,
  QUICK_EDIT_TRAINING_HEIGHT,
  QUICK_EDIT_TRAINING_WIDTH,
  setTrainingWindow,
} from '../../../browser/session/training-window.ts';
import type { CloseRequest, DesktopWindow } from '../../../platform/index.ts';
import { VORN_WINDOW_TITLE_PREFIX } from '../../../shell/channels/windows.ts';
import { desktop } from '../../../shell/desktop.ts';
import { getWindowCoordinatesToCenterOverAppView } from '../../../shell/main/layout.ts';
import { getTrainerSettings } from '../../../shell/settings/settings.ts';
import { translate } from '../../../shell/texts/translate.ts';
import { createNewAppWindow } from '../../../shell/windows/app-window.ts';
import { getRootPath } from '../../../trainer/store/navigation.ts';
import { closeAndResetTraining } from '../../../trainer/store/requests/saving.ts';
import { dispatch } from '../../../trainer/store/store.ts';

/** The text that names the window. */
const VORN_MOBILE_TRAINER_WINDOW_TITLE = 'common:window.mobile-trainer';

const usual = { width: 1180, height: 850 };
const smallest = { minWidth: 800, minHeight: 600 };
const quick = {
  width: Math.max(QUICK_EDIT_TRAINING_WIDTH, smallest.minWidth),
  height: Math.max(QUICK_EDIT_TRAINING_HEIGHT, smallest.minHeight),
};

/** There is never a second trainer window, for a browser or for a device. */
export function createNewMobileTrainerWindow(
  quickEdit: boolean,
  preventResizing = false,
  isGuidedWalkthrough = false,
): void {
  if (isTrainingWindowActive()) throw new Error('Error creating new trainer window, one already exists');
  const size = quickEdit ? quick : usual;
  const place = quickEdit ? getWindowCoordinatesToCenterOverAppView(size.width, size.height) : undefined;
  const window = createNewAppWindow({
    ...smallest,
    ...size,
    title: VORN_WINDOW_TITLE_PREFIX + translate(VORN_MOBILE_TRAINER_WINDOW_TITLE),
    hideMenuBarOnWindows: true,
    showFrame: true,
    preventResizing,
    isVornTrainer: true,
    isGuidedWalkthrough,
    path: getRootPath(),
    ...(place && { xOffset: place.x, yOffset: place.y }),
  });
  setTrainingWindow(window);
  window.onCloseRequest(questionBeforeClosing(window));
  // A small screen has room for a smaller one only.
  const { width, height } = window.getBounds();
  window.setAspectRatio(width / height);
  window.setAlwaysOnTop(getTrainerSettings().alwaysOnTop);
}

/** Only an end that somebody has confirmed closes the window; then the application that was to end with it goes on ending. */
function questionBeforeClosing(window: DesktopWindow): (event: CloseRequest) => void {
  let isAsking = false;
  let isQuitting = false;
  const ask = async () => {
    if (!(await isEndConfirmed(window))) return;
    await window.page
      .run('pendo.onGuideDismissed()')
      .catch(error => console.error('Error ending pendo guide', error));
    await dispatch(closeAndResetTraining());
    if (isQuitting) desktop().quit();
  };
  return event => {
    event.preventDefault();
    isQuitting = event.isQuitting;
    // The question stands in this window, and may lie behind the one in which somebody quits.
    window.focus();
    if (isAsking) return;
    isAsking = true;
    ask()
      .catch(error => console.error('Error closing the mobile training session', error))
      .finally(() => {
        isAsking = false;
      });
  };
}

const closing = 0;
const continuing = 1;

async function isEndConfirmed(parent: DesktopWindow): Promise<boolean> {
  const answer = await desktop().messageBox({
    parent,
    type: 'warning',
    title: translate('trainer:trainer.mobile.close.title'),
    message: translate('trainer:trainer.mobile.close.message'),
    detail: translate('trainer:trainer.mobile.close.detail'),
    buttons: [translate('trainer:trainer.mobile.close.button'), translate('trainer:trainer.mobile.continue')],
    // Enter must lose nothing.
    defaultId: continuing,
    cancelId: continuing,
  });
  return answer === closing;
}
