import { readFile } from 'node:fs/promises';
import { setTimeout as pause } from 'node:timers/promises';
import type { Driver } from '../../../execution/mobile/contract.ts';
import { getCurrentTestEnvAndDriver } from '../../../execution/mobile/environment.ts';
import type { WebViewFindElementDescriptor } from '../../../model/page/index.ts';
import type { ScreenPoint } from '../../../model/steps/script/index.ts';
import { determinePathFromBuildDir } from '../../../shell/config/build-folder.ts';
import { dispatch } from '../../../trainer/store/store.ts';
import { setMobileTrainingAlertType } from '../../shared/actions.ts';
import { shareOf } from '../../shared/geometry.ts';
import { ancestorsOf, type PageSourceElement, type PageSourceElementsMap } from '../../shared/page-source.ts';
import { MOBILE_WEBVIEW_TYPES, MobileTrainingAlertType } from '../../shared/vocabulary.ts';
import type { WebViewPick } from '../../webview/picker.ts';
import { describeElement, findOf } from '../source/identify-element.ts';

/** The context in which the elements of the app itself are. */
const appContext = 'NATIVE_APP';
/** A touch becomes a click in the page when the page has the time for it. */
const longestClickMs = 1_500;
const pollMs = 50;

const showAgain = 'if (!globalThis.__vornixInit) return false; __vornix.reset(); return true;';
const takePick = 'return globalThis.__vornix?.getLastWebViewDescriptor() ?? null;';
const uncover = 'globalThis.__vornix?.hideOverlay();';

const readPicker = () =>
  readFile(determinePathFromBuildDir('page/web-view-picker/web-view-picker.js'), 'utf8');

async function coverPage(driver: Driver): Promise<void> {
  if (!(await driver.runInPage<boolean>(showAgain))) await driver.runInPage(await readPicker());
}

async function inEach<Result>(
  driver: Driver,
  contexts: readonly string[],
  work: () => Promise<Result>,
): Promise<Result[]> {
  const results: Result[] = [];
  try {
    for (const context of contexts) {
      await driver.switchContext(context);
      results.push(await work());
    }
    return results;
  } finally {
    await driver.switchContext(appContext);
  }
}

/** Presses on the covered page and reads what it was pressed on; the page itself does not feel it. */
async function pickAt(
  driver: Driver,
  contexts: readonly string[],
  point: { x: number; y: number },
): Promise<WebViewPick | undefined> {
  await inEach(driver, contexts, () => coverPage(driver));
  try {
    await driver.touch({ points: [point] });
    for (const end = performance.now() + longestClickMs; performance.now() < end; await pause(pollMs)) {
      const picks = await inEach(driver, contexts, () => driver.runInPage<WebViewPick | null>(takePick));
      const pick = picks.find(Boolean);
      if (pick) return pick;
    }
    return undefined;
  } finally {
    await inEach(driver, contexts, () => driver.runInPage(uncover));
  }
}

const isWebView = ({ type }: PageSourceElement): boolean => MOBILE_WEBVIEW_TYPES.includes(type);
interface WebViewElement {
  find: WebViewFindElementDescriptor;
  coordinatesWithinElement: ScreenPoint;
}

/**
 * The element of a page, for a point of the screen that lies in an app's web view. Nothing elsewhere, and where the web view
 * can't be looked into: the person hears of that when the app itself knows of nothing there either.
 */
export async function pickInWebView(
  element: PageSourceElement,
  elements: PageSourceElementsMap,
  point: { x: number; y: number },
): Promise<WebViewElement | undefined> {
  const view = [element, ...ancestorsOf(element, elements)].find(isWebView);
  if (!view) return undefined;
  const { env, driver } = getCurrentTestEnvAndDriver();
  const contexts = (await driver.getContexts()).filter(name => name !== appContext);
  if (!contexts.length) {
    if (view === element) {
      dispatch(setMobileTrainingAlertType(MobileTrainingAlertType.NonDebuggableWebView));
    }
    return undefined;
  }
  const pick = await pickAt(driver, contexts, point);
  if (!pick) return undefined;
  const { webViewDescriptor, window: seen, elementBoundingClientRect: rectangle } = pick;
  const scale = view.width / seen.visualViewportWidth;
  const x = (point.x - view.x) / scale + seen.visualViewportOffsetLeft - rectangle.x;
  const y = (point.y - view.y) / scale + seen.visualViewportOffsetTop - rectangle.y;
  return {
    find: {
      ...findOf(describeElement(view, elements, env.getConfig().app.platformName)),
      ...webViewDescriptor,
    },
    coordinatesWithinElement: {
      xPercent: shareOf(x, rectangle.width),
      yPercent: shareOf(y, rectangle.height),
    },
  };
}
