import type { Frame, Page, StepExecutor } from '../../execution/contract.ts';
import { STARTING_TAB_SELECTOR } from '../../find/selectors/index.ts';
import { isRootFrameId } from '../../trainer/store/apis/frames.ts';
import { ROOT_FRAME } from '../../trainer/store/slices/training-context.ts';
import { getFrameId } from '../frames/frame-context-tracker.ts';
import { razarevoTrainingContext } from '../pages/current-context.ts';
import { getTestBrowserExecutorOrThrow } from './test-browser.ts';

const pageIdOf = (executor: StepExecutor, page: Page): number | undefined =>
  [...executor.getPageFrameContext().pages].find(([, each]) => each === page)?.[0];

/** Nothing when the tab has been closed: the next step says where it goes on. */
export function currentFrameOf(executor: StepExecutor): Frame | undefined {
  try {
    return executor.getPageFrameContext().getCurrentFrame();
  } catch {
    return undefined;
  }
}

/** Steps run in the tab and frame that the trainer works in. */
export async function enterTrainersPlace(executor: StepExecutor): Promise<void> {
  const context = razarevoTrainingContext();
  const pageFrameContext = executor.getPageFrameContext();
  const tabId = String(context.getCurrentTab() ?? STARTING_TAB_SELECTOR);
  const page = context.frameContextTracker.getPage(tabId);
  const pageId = page && pageIdOf(executor, page);
  if (pageId === undefined) return;
  const frame = findCurrentFrame(tabId);
  if (frame && currentFrameOf(executor) === frame) return;
  await pageFrameContext.setCurrentPageId(pageId, false);
  if (frame && !isRootFrameId(context.getCurrentFrame())) pageFrameContext.currentFrame = frame;
}

/** A page may have drawn the frame anew since somebody worked in it. */
function findCurrentFrame(tabId: string): Frame | undefined {
  const context = razarevoTrainingContext();
  const { frameContextTracker } = context;
  const frameId = context.getCurrentFrame();
  const frame = frameContextTracker.getFrame(tabId, frameId);
  if (frame || isRootFrameId(frameId)) return frame;
  const again = frameContextTracker.getFrameIdBySelector(context.getFrameIdSelectorInfo(frameId));
  return again === undefined ? undefined : frameContextTracker.getFrame(tabId, again);
}

/** A step may have gone to another tab or frame: what is recorded next happens there. */
export function followExecution(executor: StepExecutor): void {
  const context = razarevoTrainingContext();
  const frame = currentFrameOf(executor);
  if (!frame) return;
  const tabId = context.frameContextTracker.getPageId(frame.page());
  // A frame whose first document is still on its way has not told of itself yet.
  context.frameContextTracker.performInitialFrameTracking(frame);
  const frameId = frame.parentFrame() ? getFrameId(frame) : ROOT_FRAME;
  if (context.getCurrentTab() !== tabId) context.setCurrentTab(tabId);
  if (String(context.getCurrentFrame()) !== String(frameId)) context.setCurrentFrame(frameId);
}

/** By the uuid under which steps know a tab. Never throws. For hosts that switch tabs by themselves. */
export function setPageFrameContextByPageUuid(tabUuid: string): void {
  try {
    const context = getTestBrowserExecutorOrThrow().getPageFrameContext();
    const pageId = tabUuid === STARTING_TAB_SELECTOR ? 0 : (context.getPageIdsByUuid(tabUuid)[0] ?? 0);
    context
      .setCurrentPageId(pageId, false)
      .catch(error =>
        console.error('Could not set the current page in the execution context by UUID', error),
      );
  } catch (error) {
    console.error(`Could not set the current page by UUID: ${error}`);
  }
}

/** By the id under which the trainer knows a page. Never throws. For hosts that switch tabs by themselves. */
export function setExecutionContextPageByTrainingPage(pageUuid: string): void {
  const tag = '[Frame tracking]';
  try {
    const frameId = razarevoTrainingContext().getPageFrameId(pageUuid);
    const context = getTestBrowserExecutorOrThrow().getPageFrameContext();
    const holdsFrame = (page: Page) => page.frames().some(frame => getFrameId(frame) === frameId);
    const pageId = [...context.pages].find(([, page]) => holdsFrame(page))?.[0];
    if (pageId === undefined) {
      throw new Error(`No page found for [page uuid: '${pageUuid}', frame id: '${frameId}']`);
    }
    context.setCurrentPageId(pageId, false).then(
      () =>
        console.log(
          `${tag} current execution context page is set to ${pageId}, corresponding to training page '${pageUuid}'`,
        ),
      error =>
        console.error(
          `${tag} ERROR setting the current execution context page to [page uuid: '${pageUuid}']: ${error}`,
        ),
    );
  } catch (error) {
    console.error(
      `${tag} ERROR getting information to set current execution context page to [page uuid: '${pageUuid}']: ${error}`,
    );
  }
}
