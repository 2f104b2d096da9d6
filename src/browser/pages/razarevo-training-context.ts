import type { Protocol } from 'puppeteer-core';
import type { Frame, Page } from '../../execution/contract.ts';
import { STARTING_TAB_SELECTOR } from '../../find/selectors/index.ts';
import { uuidV4 } from '../../model/page/index.ts';
import { translate } from '../../shell/texts/translate.ts';
import { presentSelectionMessage } from '../../trainer/editing/selections.ts';
import { TrainingContext } from '../../trainer/host/training-context.ts';
import { TrainerToContentAction } from '../../trainer/store/apis/content-actions.ts';
import { isRootFrameId } from '../../trainer/store/apis/frames.ts';
import { isReplayActive } from '../../trainer/store/selectors.ts';
import {
  addTrainingTab,
  type FrameId,
  type FrameRecord,
  type TabId,
  type TabInfo,
  updateCurrentTabSelector,
} from '../../trainer/store/slices/training-context.ts';
import { getCurrentBrowser, getCurrentExecutor } from '../control/test-browser.ts';
import { FrameContextTracker, getFrameId } from '../frames/frame-context-tracker.ts';
import type { FrameSelector } from '../frames/frame-selectors.ts';

const tabReadyMs = 5000;

/** The tabs and frames of the test browser, by the ids that its tracker gives them. */
export class RazarevoTrainingContext extends TrainingContext {
  frameContextTracker = this.createTracker(false);

  private createTracker(runTrainerInApplicationContext: boolean): FrameContextTracker {
    return new FrameContextTracker(runTrainerInApplicationContext, () => ({
      pageId: String(this.getCurrentTab() ?? STARTING_TAB_SELECTOR),
      frameId: this.getCurrentFrame(),
    }));
  }

  override reset(runTrainerInApplicationContext = false): void {
    super.reset();
    this.frameContextTracker = this.createTracker(runTrainerInApplicationContext);
  }

  overridePageInfo(page: Page, pageId: string): Promise<void> {
    return this.frameContextTracker.overridePageInfo(page, pageId);
  }

  getPageFrameId(pageUuid: string): string | undefined {
    return this.frameContextTracker.getRootFrameId(pageUuid);
  }

  override async findActiveTab(): Promise<TabId> {
    const [pageId] = await this.frameContextTracker.getAllActivePageIds();
    if (pageId === undefined) throw new Error('The test browser shows no tab.');
    return pageId;
  }

  override focusOnCurrentTab(isOnlySeen = false): void {
    const page = this.frameContextTracker.getPage(String(this.getCurrentTab()));
    const bring = async () => {
      if (!isOnlySeen || (await page?.evaluate(() => document.hidden))) await page?.bringToFront();
    };
    bring().catch(error => console.warn('The tab could not be brought to the front', error));
  }

  override closeTabsOfSteps(tabUuids: readonly string[]): void {
    // Without its last tab the browser would go, too.
    if (!this.frameContextTracker.getPage(STARTING_TAB_SELECTOR)) return;
    for (const { tabId, tabSelectorUuid = '' } of this.state.trainingTabs) {
      if (!tabUuids.includes(tabSelectorUuid) && !this.replacedTabs.delete(tabId)) continue;
      const page = this.frameContextTracker.getPage(String(tabId));
      page?.close().catch(error => console.warn('A tab of the run before could not be closed', error));
    }
  }

  override async setFrameIdBySelector(selector: FrameSelector | undefined): Promise<boolean> {
    if (!selector) {
      this.setCurrentFrameToRoot();
      return true;
    }
    const found = this.frameContextTracker.getFrameIdBySelector(selector);
    if (found === undefined) return false;
    this.setCurrentFrame(found);
    return true;
  }

  /** Pages report their frames all the time; the store and its windows need not hear of each. */
  override getFrameIdSelectorInfo(frameId: FrameId): FrameRecord['selectorInfo'] {
    if (isRootFrameId(frameId)) return undefined;
    const info = this.frameContextTracker.trackedFrames.get(String(frameId))?.selectorInfo;
    return info as FrameRecord['selectorInfo'];
  }

  override getParentFramesForFrameId(tabId: TabId, frameId: FrameId): FrameId[] {
    const frame = this.frameContextTracker.getFrame(String(tabId), frameId);
    const parents: FrameId[] = [];
    for (let at = frame?.parentFrame(); at?.parentFrame(); at = at.parentFrame())
      parents.push(getFrameId(at));
    return parents;
  }

  protected override async deliver(message: object, tabId: TabId, frameId?: FrameId): Promise<unknown> {
    const tracker = this.frameContextTracker;
    if (frameId === undefined) {
      const page = tracker.getPage(String(tabId));
      if (page) await tracker.sendMessageToAllFramesInPages([page], message);
      return undefined;
    }
    const frame = tracker.getFrame(String(tabId), frameId);
    if (frame) await tracker.sendMessageToFrame(frame, message);
    return undefined;
  }

  override async sendMessageToAllFramesOfActiveTabs(message: { action?: string }): Promise<void> {
    const tracker = this.frameContextTracker;
    const pages = (await tracker.getAllActivePageIds()).flatMap(id => tracker.getPage(id) ?? []);
    await tracker.sendMessageToAllFramesInPages(pages, withTexts(message));
  }

  /** A frame that has just loaded has not heard that an element is being picked. */
  async tellOfSelection(frame: Frame): Promise<void> {
    const message = presentSelectionMessage(this.store.getState());
    if (message) await this.frameContextTracker.sendMessageToFrame(frame, withTexts(message));
  }

  async sendMessageToAllFramesOfAllTabs(message: object): Promise<void> {
    const browser = getCurrentBrowser();
    if (!browser) {
      console.warn(
        'Trying to send message to frames, but no browser exists. Maybe this is a mobile testing session.',
        message,
      );
      return;
    }
    try {
      await this.frameContextTracker.sendMessageToAllFramesInPages(await browser.pages(), message);
    } catch (error) {
      console.error('A message did not reach the frames of the test browser', error);
    }
  }

  /** Pages that the system opens join the session in their own way. */
  private ownPages = 0;
  private readonly opened = new WeakSet<Page>();
  private readonly openedByReplay = new WeakSet<Page>();
  /** Tabs of steps that have opened another one since. */
  private readonly replacedTabs = new Set<TabId>();

  async openOwnPage(open: () => Promise<Page>): Promise<Page> {
    this.ownPages++;
    try {
      const page = await open();
      this.opened.add(page);
      return page;
    } finally {
      this.ownPages--;
    }
  }
  isOwnPage(page: Page): boolean {
    return this.ownPages > 0 || this.opened.has(page);
  }

  /** A page has opened: once it shows something, it joins the session with the step that waits for it. */
  async addTrainingTabAndRecordAwaitTabStep(page: Page, skipRecording = false): Promise<void> {
    // The replay may be over before the page shows anything.
    const isByReplay = isReplayActive(this.store.getState());
    try {
      await this.frameContextTracker.waitUntilReady(page.mainFrame(), tabReadyMs);
    } catch (error) {
      const occasion = 'Could not determine page readiness before recording await-tab step';
      console.log(`[Frame tracking] ${occasion}: ${error}`);
    }
    if (page.isClosed()) return;
    if (skipRecording) {
      await this.registerTrainingTab(page, uuidV4());
      return;
    }
    // A step will wait for it. If none does, it joins as soon as somebody does something there.
    if (isByReplay) {
      this.openedByReplay.add(page);
      return;
    }
    this.openedByReplay.delete(page);
    this.trackSecondaryTab(await describeTab(page, this.frameContextTracker));
    this.nameInExecution(page);
  }

  mayStillJoin(page: Page): boolean {
    return this.openedByReplay.has(page);
  }

  /** The page that a step has waited for takes the place of the one that was there when the step was recorded. */
  async adoptAwaitedTab(page: Page, tabUuid: string): Promise<void> {
    this.openedByReplay.delete(page);
    const pageId = this.frameContextTracker.getPageId(page);
    if (this.getTrainingTab(pageId)?.tabSelectorUuid === tabUuid) return;
    for (const { tabId, tabInfo, tabSelectorUuid } of this.state.trainingTabs) {
      if (tabSelectorUuid !== tabUuid) continue;
      this.replacedTabs.add(tabId);
      this.store.dispatch(addTrainingTab(tabInfo, uuidV4()));
    }
    await this.registerTrainingTab(page, tabUuid);
  }

  /** The page becomes the session's tab of that uuid, without a step of its own. */
  async registerTrainingTab(page: Page, tabUuid: string): Promise<void> {
    this.frameContextTracker.performInitialFrameTracking(page.mainFrame());
    const tab = await describeTab(page, this.frameContextTracker);
    this.store.dispatch(addTrainingTab(tab, tabUuid));
    this.store.dispatch(updateCurrentTabSelector(tab, tabUuid));
    this.nameInExecution(page);
  }

  /** Steps find a tab by the uuid under which the session knows it. */
  private nameInExecution(page: Page): void {
    const uuid = this.getTrainingTab(this.frameContextTracker.getPageId(page))?.tabSelectorUuid;
    if (uuid) getCurrentExecutor()?.getPageFrameContext().setPageUuid(page, uuid);
  }
}

/** Of the tab, and of the one that has opened it. */
async function describeTab(page: Page, tracker: FrameContextTracker): Promise<TabInfo> {
  const { targetInfo } =
    await page.makeCDPCall<Protocol.Target.GetTargetInfoResponse>('Target.getTargetInfo');
  const title = await page.title().catch(() => '');
  const opener: string | undefined = targetInfo.openerId;
  return {
    id: tracker.getPageId(page),
    ...(opener && { openerTabId: tracker.getPageIdFromFrameId(opener) }),
    title,
    url: page.url(),
    active: !(await page.evaluate(() => document.hidden).catch(() => true)),
  };
}

/** Pages have no texts of ours. */
function withTexts<Message extends { action?: string }>(message: Message): Message {
  if (message.action !== TrainerToContentAction.ACTIVATE_SELECTION) return message;
  return {
    ...message,
    text: translate('trainer:selection.text'),
    subtext: translate('trainer:selection.subtext'),
  };
}
