import type { DesktopView, DesktopWindow } from '../../platform/index.ts';
import { setMainWindowConfig } from '../settings/settings.ts';
import { keepOnScreen, type Point } from '../windows/screens.ts';
import { getMainWindow, getVornAppView, shell } from './state.ts';

const barHeight = (): number => (shell.notificationBarShown ? shell.notificationBarHeight : 0);

/** The web application fills the main window below the notification bar. */
function setVornAppViewBounds(window: DesktopWindow, view: DesktopView): void {
  const { width, height } = window.contentSize();
  view.setBounds({ x: 0, y: barHeight(), width, height: height - barHeight() });
}

/** One turn later, when the window has its new size. */
export function setVornAppViewSizeToWindow(): void {
  setTimeout(() => {
    const window = getMainWindow();
    const view = getVornAppView();
    if (!window || !view) return;
    setVornAppViewBounds(window, view);
    setMainWindowConfig(window.outerSize());
  }, 0);
}

/** Where a window of that size stands in the middle of the web application. */
export function getWindowCoordinatesToCenterOverAppView(width: number, height: number): Point | undefined {
  const window = getMainWindow();
  if (!window || !getVornAppView()) return undefined;
  const outer = window.getBounds();
  const viewHeight = window.contentSize().height - barHeight();
  const top = outer.y + outer.height - viewHeight;
  const wanted = {
    x: Math.round(outer.x + (outer.width - width) / 2),
    y: Math.round(top + (viewHeight - height) / 2),
    width,
    height,
  };
  const { x, y } = keepOnScreen(wanted);
  return { x, y };
}
