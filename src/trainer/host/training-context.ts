import type { TabSelectors } from '../../find/selectors/index.ts';
import { type TabSelector, uuidV4 } from '../../model/page/index.ts';
import { ContentToMainAction, REFRESH_OVERLAYS } from '../store/apis/content-actions.ts';
import { isRootFrameId } from '../store/apis/frames.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import {
  getPresentRecordingState,
  getTrainingSessionState,
  isReplayActive,
  shouldListenForTrainedStep,
} from '../store/selectors.ts';
import {
  addIgnoredTab,
  addTrainingTab,
  type FrameId,
  type FrameRecord,
  ROOT_FRAME,
  type TabId,
  type TabInfo,
  type TrainingContextState,
  type TrainingTab,
  TrainingContextActionTypes as Type,
  updateCurrentTabSelector,
} from '../store/slices/training-context.ts';
import { dispatch, getState, type TrainerStore } from '../store/store.ts';
import { handleContentMessage } from './content-messages.ts';
import { stepExpectingTab } from './expected-tabs.ts';
import { type FrameSelector, findFrame } from './frame-lookup.ts';

const matchTabSelectorByUuid = (tab: TrainingTab, { uuid }: TabSelector): boolean =>
  !!uuid && uuid === tab.tabSelectorUuid;

/** A selector that tells nothing but its uuid fits every tab. */
const matchTabSelectorByAttributes = (tab: TrainingTab, { uuid: _, ...attributes }: TabSelector): boolean =>
  Object.entries(attributes).every(([name, value]) => tab.tabInfo[name] === value);

/** For hosts that keep the tabs themselves. */
export const getTrainingTabByTabSelectorUuid = (
  { trainingTabs }: TrainingContextState,
  uuid: string,
): TrainingTab | undefined => trainingTabs.find(tab => tab.tabSelectorUuid === uuid);

/**
 * Which tabs of the test browser belong to the session, and where in them the trainer works. The test-browser
 * session derives its own from this one and delivers messages its own way.
 */
export class TrainingContext {
  /** While an e-mail opens in a tab, that tab is the e-mail's and not one that the page opened. */
  isOpeningEmail = false;
  protected readonly store: Pick<TrainerStore, 'dispatch' | 'getState'>;

  constructor(store: Pick<TrainerStore, 'dispatch' | 'getState'> = { dispatch, getState }) {
    this.store = store;
  }

  protected get state(): TrainingContextState {
    return this.store.getState().trainingContext;
  }

  reset(_runTrainerInApplicationContext?: boolean): void {
    this.store.dispatch({ type: Type.RESET_TRAINING_CONTEXT });
  }

  getCurrentTab(): TabId | null {
    return this.state.currentTabId;
  }
  getCurrentFrame(): FrameId {
    return this.state.currentFrame;
  }
  /** The tab's root frame becomes current with it. */
  setCurrentTab(tabId: TabId): void {
    this.store.dispatch({ type: Type.SET_CURRENT_TAB, tabId });
  }
  setCurrentFrame(frameId: FrameId): void {
    this.store.dispatch({ type: Type.SET_CURRENT_FRAME, frameId });
  }
  setCurrentFrameToRoot(): void {
    this.setCurrentFrame(ROOT_FRAME);
  }

  /** False when no tracked tab is the one that the selector means. */
  setCurrentTabBySelector(selector: TabSelector): boolean {
    const tab = this.findTab(selector);
    if (tab) this.setCurrentTab(tab.tabId);
    return tab !== undefined;
  }
  findTab(selector: TabSelector): TrainingTab | undefined {
    const { trainingTabs } = this.state;
    return (
      trainingTabs.find(candidate => matchTabSelectorByUuid(candidate, selector)) ??
      trainingTabs.find(candidate => matchTabSelectorByAttributes(candidate, selector))
    );
  }

  /** Without a selector the root frame is meant. With the flag, only frames that can take a switch now count. */
  async setFrameIdBySelector(selector: FrameSelector | undefined, onlyViable = false): Promise<boolean> {
    if (!selector) {
      this.setCurrentFrameToRoot();
      return true;
    }
    const tabId = this.getCurrentTab();
    const frames = tabId === null ? undefined : this.state.activeTrainingTabs[tabId];
    if (tabId === null || !frames) return false;
    const ids = Object.keys(frames).sort((a, b) => Number(b) - Number(a));
    const viable = onlyViable ? await this.viableFrameIds(tabId, ids) : undefined;
    const found = findFrame(
      frames,
      ids.filter(id => viable?.has(id) ?? true),
      selector,
    );
    if (found === undefined) return false;
    this.setCurrentFrame(found);
    return true;
  }

  /** Which of the frames can take a switch now. */
  protected async viableFrameIds(_tabId: TabId, frameIds: string[]): Promise<Set<string>> {
    return new Set(frameIds);
  }

  setActiveTab(tabId: TabId): void {
    this.store.dispatch({ type: Type.SET_ACTIVE_TAB, tabId });
  }
  getActiveTab(): TabId | null {
    return this.state.activeTabId;
  }
  getActiveWindowId(): string | number | null {
    return this.state.activeWindowId;
  }
  /** Asks the browser; may fail. */
  async findActiveTab(): Promise<TabId> {
    const tabs = await new Promise<TabInfo[]>(resolve =>
      CoreTrainerApis.tabs.query({ active: true, currentWindow: true }, resolve),
    );
    if (!tabs[0]) throw new Error('The browser names no active tab.');
    return tabs[0].id;
  }
  isCurrentFrameInActiveTab(): boolean {
    return this.state.currentTabId === this.state.activeTabId;
  }

  isTrackedTab(tabId: TabId): boolean {
    return this.getTrainingTab(tabId) !== undefined;
  }
  isIgnoredTab(tabId: TabId): boolean {
    return this.state.ignoredTabs.includes(tabId);
  }
  getTrainingTab(tabId: TabId | null): TrainingTab | undefined {
    return this.state.trainingTabs.find(tab => tab.tabId === tabId);
  }
  getActiveTrainingTabs(): TrainingContextState['activeTrainingTabs'] {
    return this.state.activeTrainingTabs;
  }
  getAllTabSelectors(): TabSelectors {
    return this.state.tabSelectors;
  }
  getTabSelector(uuid: string): TabSelector | undefined {
    return this.state.tabSelectors.getSelector(uuid);
  }
  /** How a step finds the tab again. */
  getTabSelectorInfo(tabId: TabId): TabSelector | undefined {
    const uuid = this.getTrainingTab(tabId)?.tabSelectorUuid;
    return uuid === undefined ? undefined : this.state.tabSelectors.getSelector(uuid, { uuid });
  }
  /** How a step finds the frame of the current tab again; nothing for a frame that is not tracked. */
  getFrameIdSelectorInfo(frameId: FrameId): FrameRecord['selectorInfo'] {
    return this.frame(this.getCurrentTab(), frameId)?.selectorInfo;
  }
  /** Nearest first, without the root frame. */
  getParentFramesForFrameId(tabId: TabId, frameId: FrameId): FrameId[] {
    const parent = this.frame(tabId, frameId)?.parentFrameId;
    if (parent === undefined || isRootFrameId(parent)) return [];
    return [parent, ...this.getParentFramesForFrameId(tabId, parent)];
  }
  private frame(tabId: TabId | null, frameId: FrameId): FrameRecord | undefined {
    return tabId === null ? undefined : this.state.activeTrainingTabs[tabId]?.[frameId];
  }

  /** For one step elsewhere; call it again afterwards with what it gives. */
  maybeSwitchTabAndFrame(frameId?: FrameId | null, tabId?: TabId | null) {
    const original = { originalFrameId: this.getCurrentFrame(), originalTabId: this.getCurrentTab() };
    if (tabId !== undefined && tabId !== null) this.setCurrentTab(tabId);
    if (frameId !== undefined && frameId !== null) this.setCurrentFrame(frameId);
    return original;
  }

  /** A tab that only has to be seen gets no keyboard where it is seen already, as far as the host can tell. */
  focusOnCurrentTab(_isOnlySeen = false): void {
    const tabId = this.getCurrentTab();
    if (tabId !== null) CoreTrainerApis.tabs.update(tabId, { active: true });
  }

  /** A run from the start opens the tabs of its steps anew. For hosts that can close them. */
  closeTabsOfSteps(_tabUuids: readonly string[]): void {}

  /** Resolves once the content script has the message. Without a frame id it goes to every frame of the tab. */
  protected deliver(message: object, tabId: TabId, frameId?: FrameId): Promise<unknown> {
    return new Promise(resolve =>
      CoreTrainerApis.tabs.sendMessage(tabId, message, frameId === undefined ? {} : { frameId }, resolve),
    );
  }
  async sendMessageToTabAndFrame(message: object, tabId: TabId, frameId: FrameId): Promise<unknown> {
    return this.deliver(message, tabId, frameId);
  }
  async sendMessageToRootFrame(
    tabId: TabId,
    message: object,
    callback?: (answer: unknown) => void,
  ): Promise<void> {
    const answer = await this.deliver(message, tabId, ROOT_FRAME);
    callback?.(answer);
  }
  async sendMessageToRootFrameOfCurrentTab(message: object): Promise<unknown> {
    const tabId = this.getCurrentTab();
    return tabId === null ? undefined : this.deliver(message, tabId, ROOT_FRAME);
  }
  async sendMessageToAllFramesOfCurrentTab(message: object): Promise<void> {
    const tabId = this.getCurrentTab();
    if (tabId !== null) await this.deliver(message, tabId);
  }
  async sendMessageToAllFramesOfActiveTabs(message: object): Promise<void> {
    const tabId = this.getActiveTab();
    if (tabId !== null) await this.deliver(message, tabId);
  }

  /** A tab that the browser tells of joins the session, or is left alone for good, or waits to be told of again. */
  trackSecondaryTab(tab: TabInfo, rootFrame: FrameRecord = {}): void {
    if (this.isIgnoredTab(tab.id)) return;
    if (tab.openerTabId !== undefined && this.isIgnoredTab(tab.openerTabId)) {
      this.store.dispatch(addIgnoredTab(tab.id));
      return;
    }
    if (!this.isTrackedTab(tab.id) && !this.joinSession(tab)) return;
    this.trackFrameInfo(tab.windowId, tab.id, ROOT_FRAME, rootFrame);
    if (tab.active) this.setActiveTab(tab.id);
  }

  private joinSession(tab: TabInfo): boolean {
    const state = this.store.getState();
    const isOpenedHere = tab.openerTabId !== undefined && this.isTrackedTab(tab.openerTabId);
    if (!this.state.startingTabInitialized || !(isOpenedHere || isReplayActive(state))) return false;
    if (shouldListenForTrainedStep(state) && !this.isOpeningEmail) {
      if (!tab.title && !tab.url) return false;
      this.addTabAndRecordAwaitTabStep(tab);
      return true;
    }
    const expected = stepExpectingTab(state);
    if (!expected) {
      this.store.dispatch(addIgnoredTab(tab.id));
      return false;
    }
    this.store.dispatch(updateCurrentTabSelector(tab, expected.tabUuid));
    return true;
  }

  private addTabAndRecordAwaitTabStep(tab: TabInfo): void {
    const tabUuid = uuidV4();
    const context = { frameId: this.getCurrentFrame(), pageId: this.getCurrentTab() };
    this.store.dispatch(addTrainingTab(tab, tabUuid));
    this.store.dispatch(updateCurrentTabSelector(tab, tabUuid));
    handleContentMessage({
      action: ContentToMainAction.RECORD,
      listener: 'await-tab',
      tabSelector: this.getTabSelector(tabUuid),
      razarevoFrameInfo: context,
    });
  }

  trackFrameInfo(
    windowId: string | number | undefined,
    tabId: TabId,
    frameId: FrameId,
    frame: FrameRecord,
  ): void {
    this.store.dispatch({
      type: Type.TRACK_FRAME,
      tabId,
      frameId,
      frame: { ...frame, ...(windowId !== undefined && { windowId }) },
    });
  }

  /** Asks the content script to draw its overlays anew. */
  getRefreshMessage() {
    const state = this.store.getState();
    const { journey, preRecording, trainingAction } = getPresentRecordingState(state);
    const { editInApp, isFirstTest } = getTrainingSessionState(state);
    const { floatWindow, trainerWidth, trainerHeight } = state.mainUI;
    return {
      action: REFRESH_OVERLAYS,
      autoLogin: journey.autoLogin,
      preRecording,
      trainingAction,
      editInApp,
      isFirstTest,
      floatWindow: floatWindow.active,
      trainerWidth,
      trainerHeight,
    };
  }
}

/** The one of this process. */
export let trainingContext = new TrainingContext();

/** The test-browser session puts its own in place when the process starts. */
export function bindTrainingContext(context: TrainingContext): void {
  trainingContext = context;
}
