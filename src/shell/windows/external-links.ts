import type { DesktopPage } from '../../platform/index.ts';
import { desktop } from '../desktop.ts';

const openableSchemes = ['http:', 'https:', 'mailto:'];

/** What a page wants to show in a new window opens in the person's own browser. */
export function setOpenNewWindowsInExternalBrowser(page: DesktopPage): void {
  page.onNewWindow(url => {
    const scheme = URL.parse(url)?.protocol;
    if (!scheme || !openableSchemes.includes(scheme)) {
      console.warn(`A page asked for a new window with an address that is not opened: [${scheme}]`);
      return;
    }
    desktop()
      .openExternal(url)
      .catch(error => console.error('Could not open an address in the browser', error));
  });
}
