import { writeFile } from 'node:fs/promises';
import { ToldError } from '../../../model/page/reporting.ts';
import { surroundings, type TestBrowser, type TestBrowserPage } from '../../surroundings.ts';
import { translate } from '../../texts/translate.ts';
import { reasonOf, showErrorMessageBoxToUser } from '../../windows/dialogs.ts';
import { saveInDownloads } from './save-in-downloads.ts';

function connectedBrowser(): TestBrowser {
  const browser = surroundings().testBrowser?.getCurrentBrowser();
  if (!browser?.isConnected()) {
    throw new ToldError('No active browser found', 'common:trouble.no.browser');
  }
  return browser;
}

async function isVisible(page: TestBrowserPage): Promise<boolean> {
  try {
    return await page.evaluate(() => document.visibilityState === 'visible');
  } catch (error) {
    console.error(`Unable to determine if page is active: ${error}`);
    return false;
  }
}

/** Saves what the test browser shows, for somebody who looks at it elsewhere. */
export async function savePageSnapshot(): Promise<void> {
  try {
    for (const page of await connectedBrowser().pages()) {
      if (!(await isVisible(page))) continue;
      const { data } = await page.makeCDPCall('Page.captureSnapshot');
      await saveInDownloads(`vornCapture-${Date.now()}.mhtml`, path => writeFile(path, data));
      return;
    }
  } catch (error) {
    showErrorMessageBoxToUser(
      translate('common:trouble.snapshot.failed'),
      translate('common:trouble.snapshot.failed.detail', { reason: reasonOf(error) }),
    );
  }
}

/** Puts the script that records steps into every page again. */
export async function refreshTrainer(): Promise<void> {
  try {
    for (const page of await connectedBrowser().pages()) {
      for (const frame of page.frames()) await surroundings().testBrowser?.addScriptTagToFrame(frame);
    }
  } catch (error) {
    showErrorMessageBoxToUser(
      translate('common:trouble.refresh.failed'),
      translate('common:trouble.refresh.failed.detail', { reason: reasonOf(error) }),
    );
  }
}
