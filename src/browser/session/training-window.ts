import type { WindowBounds } from '../../execution/contract.ts';
import type { CloseRequest, DesktopWindow } from '../../platform/index.ts';
import { OpenSecondaryWindowMessageEnum } from '../../shell/channels/local-pages.ts';
import { VORN_WINDOW_TITLE_PREFIX } from '../../shell/channels/windows.ts';
import { desktop } from '../../shell/desktop.ts';
import { getWindowCoordinatesToCenterOverAppView } from '../../shell/main/layout.ts';
import { shell } from '../../shell/main/state.ts';
import { getTrainerSettings } from '../../shell/settings/settings.ts';
import { translate } from '../../shell/texts/translate.ts';
import { createNewAppWindow } from '../../shell/windows/app-window.ts';
import { askToClose, isPageToDecide, letPageDecide } from '../../shell/windows/page-decides.ts';
import { keepOnScreen } from '../../shell/windows/screens.ts';
import {
  closeWindowsOfSession,
  findEditorOfSession,
  openSecondaryWindowFor,
} from '../../shell/windows/secondary-windows.ts';
import { getRootPath } from '../../trainer/store/navigation.ts';
import { hasWorkToSave } from '../../trainer/store/selectors.ts';
import { setAskedToClose } from '../../trainer/store/slices/main-ui.ts';
import { dispatch, getState } from '../../trainer/store/store.ts';
import { DEFAULT_TRAINER_HEIGHT, DEFAULT_TRAINER_WIDTH } from '../control/window-bounds.ts';
import { quitAfterAnswer } from './quit-after-answer.ts';

/** The text that names the window. */
const VORN_TRAINER_WINDOW_NAME = 'common:window.trainer';
export const QUICK_EDIT_TRAINING_WIDTH = 520;
export const QUICK_EDIT_TRAINING_HEIGHT = 760;

const smallest = { minWidth: 300, minHeight: 600 };

/** The window of the running session, for a browser or for a device. */
let trainingWindow: DesktopWindow | undefined;

export const getTrainingWindow = (): DesktopWindow | undefined =>
  trainingWindow?.isDestroyed() ? undefined : trainingWindow;
export const isTrainingWindowActive = (): boolean => getTrainingWindow() !== undefined;
/** What is typed there is in no step yet. */
export function isFormOpen(): boolean {
  const window = getTrainingWindow();
  return findEditorOfSession() !== undefined || (window !== undefined && isPageToDecide(window));
}
export function setTrainingWindow(window: DesktopWindow | undefined): void {
  trainingWindow = window;
  window?.on('closed', closeWindowsOfSession);
}

/** There is never a second one. */
export function createTrainerWindow(isQuickEdit: boolean, isGuidedWalkthrough: boolean): void {
  if (isTrainingWindowActive()) return;
  const [width, height] = isQuickEdit
    ? [QUICK_EDIT_TRAINING_WIDTH, QUICK_EDIT_TRAINING_HEIGHT]
    : [DEFAULT_TRAINER_WIDTH, DEFAULT_TRAINER_HEIGHT];
  const place = isQuickEdit ? getWindowCoordinatesToCenterOverAppView(width, height) : undefined;
  const window = createNewAppWindow({
    ...smallest,
    title: VORN_WINDOW_TITLE_PREFIX + translate(VORN_TRAINER_WINDOW_NAME),
    width,
    height,
    isVornTrainer: true,
    isGuidedWalkthrough,
    path: getRootPath(),
    ...(place && { xOffset: place.x, yOffset: place.y }),
  });
  window.setFullScreenable(false);
  window.setMaximizable(false);
  window.setAlwaysOnTop(getTrainerSettings().alwaysOnTop);
  letPageDecide(window, askAboutUnsavedWork);
  setTrainingWindow(window);
}

/** The button in the window's frame must lose no more than the trainer's own. */
function askAboutUnsavedWork(event: CloseRequest): void {
  const editor = findEditorOfSession();
  if (editor) {
    event.preventDefault();
    void askToClose(editor).then(isClosed => isClosed && closeAgain(event));
    return;
  }
  if (!hasWorkToSave(getState())) return;
  event.preventDefault();
  openSecondaryWindowFor(OpenSecondaryWindowMessageEnum.OPEN_CONFIRM_CLOSE_MESSAGE);
  const question = shell.windowTracker.getAlreadyOpenWindowByName('confirm-close');
  if (event.isQuitting && trainingWindow && question) quitAfterAnswer(trainingWindow, question);
}

export function holdSession(question: DesktopWindow): void {
  getTrainingWindow()?.waitFor(question);
  dispatch(setAskedToClose(true));
  question.on('closed', () => dispatch(setAskedToClose(false)));
}

function closeAgain({ isQuitting }: CloseRequest): void {
  if (isQuitting) desktop().quit();
  else getTrainingWindow()?.close();
}

const unmovable: readonly string[] = ['fullscreen', 'maximized', 'minimized'];

/** To the right of the test browser's window, and as high; on a small screen it covers some of the page. */
export function relocateTrainingWindow(
  browserWindow: Partial<Omit<WindowBounds, 'windowId'>> & Pick<WindowBounds, 'windowState'>,
): void {
  const window = getTrainingWindow();
  if (!window || unmovable.includes(browserWindow.windowState)) return;
  const { left, top, width, height } = browserWindow;
  if (left === undefined || width === undefined) {
    throw new Error('No "left" or "width" attributes on the browser');
  }
  const now = window.getBounds();
  window.setBounds(
    keepOnScreen({ x: left + width, y: top ?? now.y, width: now.width, height: height ?? now.height }),
  );
}
