import type { Page } from '../../execution/contract.ts';
import { razarevoTrainingContext } from '../pages/current-context.ts';
import { getCurrentBrowser } from './test-browser.ts';

async function isVisible(page: Page): Promise<boolean> {
  try {
    return !(await page.evaluate(() => document.hidden));
  } catch (error) {
    console.error(`Unable to determine if page is hidden during bringFocusToBrowser(): ${error}`);
    return false;
  }
}

/** Without a page id, the one page that the user sees; with several, none of them is more wanted than the others. */
export async function bringFocusToBrowser(pageId?: string): Promise<void> {
  const tracked = pageId && razarevoTrainingContext().frameContextTracker.getPage(pageId);
  if (tracked && !tracked.isClosed()) {
    await tracked.bringToFront();
    return;
  }
  const pages = (await getCurrentBrowser()?.pages()) ?? [];
  const areVisible = await Promise.all(pages.map(isVisible));
  const visible = pages.filter((_, at) => areVisible[at]);
  if (visible.length === 1) await visible[0]!.bringToFront();
}
