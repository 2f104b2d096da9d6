import type { ViewportSize } from '../../model/steps/script/index.ts';
import type { ChromeFrame } from '../chrome/chrome-frame.ts';
import { type Browser, Headmode, type LaunchOptions, type Page } from '../contract.ts';
import type { StepRun } from '../step-run.ts';
import { hasDocument } from './next-document.ts';

const leavingMs = 15_000;

interface Size {
  width: number;
  height: number;
}

const measure = (page: Page): Promise<Size> =>
  page.evaluate(() => ({ width: innerWidth, height: innerHeight }));

/** Makes the window as large as its page needs it to be. Without room for that, the page is drawn smaller. */
export async function fitWindowToPage(
  browser: Browser,
  page: Page,
  size: Size,
  room?: LaunchOptions['room'],
): Promise<void> {
  const { windowId, ...bounds } = await browser.getWindowBounds(page);
  const frame = page.whole?.frame ?? (await measureFrame(page, bounds));
  await page.makeCDPCall('Browser.setWindowBounds', { windowId, bounds: { windowState: 'normal' } });
  const wanted = { width: size.width + frame.width, height: size.height + frame.height };
  const window = {
    width: Math.min(wanted.width, room?.width ?? wanted.width),
    height: Math.min(wanted.height, room?.height ?? wanted.height),
  };
  const { left } = bounds;
  const end = room ? room.left + room.width : left;
  // The window grows to the left where it would cover what stands beside it. On another screen it stays where it is.
  const isInRoom = room && left >= room.left && left < end;
  const place = isInRoom ? { ...window, left: Math.min(left, end - window.width) } : window;
  await page.makeCDPCall('Browser.setWindowBounds', { windowId, bounds: place });
  await page.showWhole({ size, frame }, window);
}

/** What a window has beside its page. */
async function measureFrame(page: Page, window: Size): Promise<Size> {
  const { width, height } = await measure(page);
  return { width: window.width - width, height: window.height - height };
}

/** Gives the page a size, with its window where people see one. A side that is 0 or absent stays as it is. */
export async function setPageSize(run: StepRun, { width, height }: ViewportSize): Promise<Size> {
  const page = run.frame.page();
  await leaveOrStay(run, page.mainFrame());
  const now = await measure(page);
  const wanted = { width: width || now.width, height: height || now.height };
  const { browser, options } = run.session;
  const hasWindow = options.headmode !== Headmode.Headless && (!page.viewport() || page.whole !== undefined);
  if (hasWindow) await fitWindowToPage(browser, page, wanted, options.room);
  const fits = ({ width, height }: Size) => width === wanted.width && height === wanted.height;
  const windowMs = 1_000;
  const reached = await run.until(() => measure(page), fits, hasWindow ? windowMs : 0);
  // No window is larger than the screen, or smaller than its own controls.
  if (!fits(reached)) await page.emulateSize(wanted);
  return wanted;
}

/** Its size can be set, whatever page it shows. */
async function leaveOrStay(run: StepRun, frame: ChromeFrame): Promise<void> {
  if (!(await hasDocument(run, frame, leavingMs))) await frame.page().makeCDPCall('Page.stopLoading');
}
