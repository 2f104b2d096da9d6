import { access, copyFile } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import type { Page } from '../../execution/contract.ts';
import type { ItemWith, StepIndex } from '../../model/steps/index.ts';
import { sleep } from '../../shell/config/retries.ts';
import { tellOfFailedRecording } from '../../trainer/recording/failed-recording.ts';
import { recordTrainedStep } from '../../trainer/recording/record-trained-step.ts';
import {
  getCurrentBrowser,
  getPdfServerDirectoryPath,
  getPdfViewerBaseUrl,
} from '../control/test-browser.ts';
import { razarevoTrainingContext } from './current-context.ts';
import { withoutRecording } from './navigation-listener.ts';

export interface OpenTabRequest {
  flowItem: ItemWith<{ url: string; tabUuid: string; detectedDownloadEvent?: Record<string, unknown> }>;
  flowItemIndex?: StepIndex;
  isMobile?: boolean;
}

type OpenOnDevice = (url: string) => Promise<void>;

let openOnDevice: OpenOnDevice | undefined;
/** The mobile trainer opens addresses in the browser of its device. */
export function setOpenOnDevice(open: OpenOnDevice | undefined): void {
  openOnDevice = open;
}

/** Opens what the item is about in a tab of its own and records the item. It never rejects: the user is told what went wrong. */
export async function recordStepWithOpenTabAction(
  { flowItem, flowItemIndex, isMobile }: OpenTabRequest,
  done?: () => void,
): Promise<void> {
  try {
    if (isMobile) {
      if (!openOnDevice) throw new Error('There is no device to open the address on.');
      await openOnDevice(flowItem.url);
      await recordTrainedStep(flowItem, undefined, flowItemIndex, true, false);
    } else {
      const url = flowItem.listener === 'download-pdf' ? await preparePdf(flowItem) : flowItem.url;
      const page = await requestNewBrowserPage(flowItem.listener);
      await withoutRecording(page, url, () => page.goto(url));
      const context = razarevoTrainingContext();
      await context.registerTrainingTab(page, flowItem.tabUuid);
      const place = { frameId: context.getCurrentFrame(), tabId: context.getCurrentTab() };
      await recordTrainedStep(flowItem, place, flowItemIndex, true, false);
    }
    done?.();
  } catch (error) {
    console.error(`Issue recording step with open tab action: ${error}`);
    tellOfFailedRecording(error);
  }
}

async function requestNewBrowserPage(listener: string | undefined): Promise<Page> {
  const browser = getCurrentBrowser();
  if (!browser) throw new Error('No browser to recordStepWithOpenTabAction() against');
  const page = await razarevoTrainingContext().openOwnPage(() => browser.newPage());
  if (!page) throw new Error(`Error creating new page for recordStepWithOpenTabAction - ${listener}`);
  return page;
}

/** Puts the PDF where the viewer shows it from, and gives the viewer's address for it. */
async function preparePdf({ detectedDownloadEvent = {} }: OpenTabRequest['flowItem']): Promise<string> {
  if (!getCurrentBrowser()) throw new Error('No browser to recordStepWithOpenTabAction() against');
  const { file_name, file_path_local } = detectedDownloadEvent;
  // The name is the server's: it must not lead out of the folder.
  const name = basename(String(file_name).replaceAll('\\', '/'));
  await copyPdf(String(file_path_local), join(getPdfServerDirectoryPath(), name));
  return `${getPdfViewerBaseUrl()}?file=/${encodeURIComponent(name)}`;
}

const maxRetries = 10;
const longestTryMs = 5000;
const pauseMs = (retry: number): number => Math.min(500 * 1.2 ** retry, 1000);

/** The file may still be on its way, or have been put into another folder already. */
async function copyPdf(from: string, to: string): Promise<void> {
  const until = performance.now() + longestTryMs;
  for (let retry = 0; ; retry++) {
    try {
      await copyOnce(from, to);
      return;
    } catch (error) {
      if (retry >= maxRetries || performance.now() >= until) throw error;
      await sleep(pauseMs(retry));
    }
  }
}

async function copyOnce(from: string, to: string): Promise<void> {
  const isThere = await access(to).then(
    () => true,
    () => false,
  );
  if (isThere) {
    console.log('Found the copied PDF in the toPath location, completing file copy step');
    return;
  }
  try {
    await copyFile(from, to);
  } catch (error) {
    const attempt = "attempting a copy from the 'Processed' directory";
    console.warn(`Error attempting to copy PDF from base directory, ${attempt}: ${error}`);
    await copyFile(join(dirname(from), 'Processed', basename(from)), to);
  }
}
