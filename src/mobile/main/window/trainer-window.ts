import {
  isTrainingWindowActive,
  QUICK_EDIT_TRAINING_HEIGHT,
  QUICK_EDIT_TRAINING_WIDTH,
  setTrainingWindow,
} from '../../../browser/session/training-window.ts';
import { VORN_WINDOW_TITLE_PREFIX } from '../../../shell/channels/windows.ts';
import { getWindowCoordinatesToCenterOverAppView } from '../../../shell/main/layout.ts';
import { getTrainerSettings } from '../../../shell/settings/settings.ts';
import { createNewAppWindow } from '../../../shell/windows/app-window.ts';
import { getRootPath } from '../../../trainer/store/navigation.ts';

export const VORN_MOBILE_TRAINER_WINDOW_TITLE = `${VORN_WINDOW_TITLE_PREFIX}Mobile Trainer`;

const usual = { width: 1180, height: 850 };
const smallest = { minWidth: 800, minHeight: 600 };

/** There is never a second trainer window, for a browser or for a device. */
export function createNewMobileTrainerWindow(quickEdit: boolean, preventResizing = false): void {
  if (isTrainingWindowActive()) throw new Error('Error creating new trainer window, one already exists');
  const size = quickEdit
    ? {
        width: Math.max(QUICK_EDIT_TRAINING_WIDTH, smallest.minWidth),
        height: Math.max(QUICK_EDIT_TRAINING_HEIGHT, smallest.minHeight),
      }
    : usual;
  const place = quickEdit ? getWindowCoordinatesToCenterOverAppView(size.width, size.height) : undefined;
  const window = createNewAppWindow({
    ...smallest,
    ...size,
    title: VORN_MOBILE_TRAINER_WINDOW_TITLE,
    hideMenuBarOnWindows: true,
    showFrame: true,
    preventResizing,
    isVornTrainer: true,
    path: getRootPath(),
    ...(place && { xOffset: place.x, yOffset: place.y }),
  });
  window.setAlwaysOnTop(getTrainerSettings().alwaysOnTop);
  setTrainingWindow(window);
}
