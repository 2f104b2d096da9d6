import type { DesktopPage } from '../../platform/index.ts';
import { desktop } from '../desktop.ts';
import { reloadWebApplication } from '../main/connection.ts';
import { getMainWindow, getVornAppView } from '../main/state.ts';
import { surroundings } from '../surroundings.ts';
import { isPageToDecide } from '../windows/page-decides.ts';

export function reloadAllViews(): void {
  getMainWindow()?.page.reload();
  reloadWebApplication();
  const trainer = surroundings().testBrowser?.getTrainingWindow();
  // What is typed into an open form would be gone.
  if (trainer && !isPageToDecide(trainer)) trainer.page.reload();
}

/** What is typed into an open form would be gone there, too. */
export function reloadFocusedWindow(): void {
  const window = desktop()
    .allWindows()
    .find(each => each.isFocused());
  if (!window || isPageToDecide(window)) return;
  window.page.reload();
  if (window === getMainWindow()) reloadWebApplication();
}

export function toggleDevtoolsForAllWindows(isOpen: boolean): void {
  const pages: (DesktopPage | undefined)[] = desktop()
    .allWindows()
    .map(({ page }) => page);
  for (const page of [...pages, getVornAppView()?.page]) {
    if (isOpen) page?.openDevTools();
    else page?.closeDevTools();
  }
}
