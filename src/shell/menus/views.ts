import type { DesktopPage } from '../../platform/index.ts';
import { desktop } from '../desktop.ts';
import { reloadWebApplication } from '../main/connection.ts';
import { getMainWindow, getVornAppView } from '../main/state.ts';
import { surroundings } from '../surroundings.ts';

export function reloadAllViews(): void {
  getMainWindow()?.page.reload();
  reloadWebApplication();
  surroundings().testBrowser?.getTrainingWindow()?.page.reload();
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
