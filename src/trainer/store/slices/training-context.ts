import { STARTING_TAB_SELECTOR, TabSelectors } from '../../../find/selectors/index.ts';
import type { TabSelector } from '../../../model/page/index.ts';
import type { ActionOf, ActionWith } from '../action.ts';
import type { Slice } from '../slice.ts';

/** A tab as the browser facade tells of it. */
export interface TabInfo {
  id: string | number;
  windowId?: string | number;
  openerTabId?: string | number;
  title?: string;
  url?: string;
  active?: boolean;
  [field: string]: unknown;
}

export type TabId = string | number;
export type FrameId = string | number;

/** A tab that belongs to the session. */
export interface TrainingTab {
  tabId: TabId;
  windowId?: string | number;
  openerTabId?: TabId;
  tabInfo: TabInfo;
  /** By this selector steps find the tab again. */
  tabSelectorUuid?: string;
}

/** A frame by the element that holds it. */
export interface FrameRecord {
  parentFrameId?: FrameId;
  windowId?: string | number;
  selectorInfo?: {
    elementId?: string;
    name?: string;
    src?: string;
    className?: string;
    [field: string]: unknown;
  };
  [field: string]: unknown;
}

export interface TrainingContextState {
  tabTrackingActivated: boolean;
  /** Other tabs are tracked only from then on. */
  startingTabInitialized: boolean;
  trainingCompleted: boolean;
  tabSelectors: TabSelectors;
  trainingTabs: TrainingTab[];
  activeTabId: TabId | null;
  activeWindowId: string | number | null;
  currentTabId: TabId | null;
  currentWindowId: string | number | null;
  /** Frame records by tab, then by frame. */
  activeTrainingTabs: Record<string, Record<string, FrameRecord>>;
  framesById: Record<string, FrameRecord>;
  /** 0 is the root frame. */
  currentFrame: FrameId;
  trainingLaunchedFromTabId: TabId | null;
  lastActiveWindow: string | number | null;
  trainingTabsToClose: TabId[];
  ignoredTabs: TabId[];
}

export enum TrainingContextActionTypes {
  ADD_IGNORED_TAB = 'ADD_IGNORED_TAB',
  ADD_TRAINING_TAB = 'ADD_TRAINING_TAB',
  UPDATE_CURRENT_TAB_SELECTOR = 'UPDATE_CURRENT_TAB_SELECTOR',
  UPDATE_TAB_SELECTORS = 'UPDATE_TAB_SELECTORS',
  SET_CURRENT_TAB = 'SET_CURRENT_TAB',
  SET_CURRENT_FRAME = 'SET_CURRENT_FRAME',
  SET_ACTIVE_TAB = 'SET_ACTIVE_TAB',
  TRACK_FRAME = 'TRACK_FRAME',
  SET_LAUNCHED_FROM_TAB = 'SET_LAUNCHED_FROM_TAB',
  RESET_TRAINING_CONTEXT = 'RESET_TRAINING_CONTEXT',
}
const Type = TrainingContextActionTypes;

/** The tab and all that it opens never join the session. */
export const addIgnoredTab = (tabId: TabId) => ({ type: Type.ADD_IGNORED_TAB, tabId });
export const addTrainingTab = (tab: TabInfo, tabUuid: string) => ({
  type: Type.ADD_TRAINING_TAB,
  tab,
  tabUuid,
});
/** Once a tab has loaded, its title and address tell how steps find it. */
export const updateCurrentTabSelector = (tabInfo: TabInfo, tabUuid: string) => ({
  type: Type.UPDATE_CURRENT_TAB_SELECTOR,
  tabInfo,
  tabUuid,
});
export const updateTabSelectors = (tabSelectors: TabSelectors) => ({
  type: Type.UPDATE_TAB_SELECTORS,
  tabSelectors,
});

const initial = (): TrainingContextState => ({
  tabTrackingActivated: false,
  startingTabInitialized: false,
  trainingCompleted: false,
  tabSelectors: new TabSelectors(),
  trainingTabs: [],
  activeTabId: null,
  activeWindowId: null,
  currentTabId: null,
  currentWindowId: null,
  activeTrainingTabs: {},
  framesById: {},
  currentFrame: ROOT_FRAME,
  trainingLaunchedFromTabId: null,
  lastActiveWindow: null,
  trainingTabsToClose: [],
  ignoredTabs: [],
});

export const ROOT_FRAME = 0;

const withSelector = (store: TabSelectors, selector: TabSelector): TabSelectors => {
  const next = Object.assign(new TabSelectors(), { selectors: { ...store.selectors } });
  next.addSelector({ ...selector });
  return next;
};

const windowOf = ({ trainingTabs }: TrainingContextState, tabId: TabId) =>
  trainingTabs.find(tab => tab.tabId === tabId)?.windowId ?? null;

const withTab = (
  state: TrainingContextState,
  tabInfo: TabInfo,
  tabSelectorUuid: string,
): TrainingContextState => {
  const { id: tabId, windowId, openerTabId } = tabInfo;
  const tab: TrainingTab = {
    tabId,
    ...(windowId !== undefined && { windowId }),
    ...(openerTabId !== undefined && { openerTabId }),
    tabInfo,
    tabSelectorUuid,
  };
  return { ...state, trainingTabs: [...state.trainingTabs.filter(known => known.tabId !== tabId), tab] };
};

export const trainingContext: Slice<TrainingContextState> = {
  initial,
  cases: {
    [Type.RESET_TRAINING_CONTEXT]: initial,
    [Type.ADD_IGNORED_TAB]: (state, { tabId }: ActionOf<typeof addIgnoredTab>) =>
      state.ignoredTabs.includes(tabId) ? state : { ...state, ignoredTabs: [...state.ignoredTabs, tabId] },
    [Type.ADD_TRAINING_TAB]: (state, { tab, tabUuid }: ActionOf<typeof addTrainingTab>) =>
      withTab(state, tab, tabUuid),
    [Type.UPDATE_CURRENT_TAB_SELECTOR]: (
      state,
      { tabInfo, tabUuid }: ActionOf<typeof updateCurrentTabSelector>,
    ) => ({
      ...withTab(state, tabInfo, tabUuid),
      tabSelectors: withSelector(state.tabSelectors, {
        uuid: tabUuid,
        title: tabInfo.title,
        url: tabInfo.url,
      }),
    }),
    [Type.UPDATE_TAB_SELECTORS]: (state, { tabSelectors }: ActionOf<typeof updateTabSelectors>) => ({
      ...state,
      tabSelectors: reviveSelectors(tabSelectors),
    }),
    [Type.SET_CURRENT_TAB]: (state, { tabId }: ActionWith<{ tabId: TabId }>) => {
      if (state.currentTabId === tabId) return state;
      const isStart = tabId === STARTING_TAB_SELECTOR;
      const isTracked = state.trainingTabs.some(tab => tab.tabId === tabId);
      const known = isStart && !isTracked ? withTab(state, { id: tabId }, STARTING_TAB_SELECTOR) : state;
      return {
        ...known,
        startingTabInitialized: known.startingTabInitialized || isStart,
        currentTabId: tabId,
        currentWindowId: windowOf(known, tabId),
        currentFrame: ROOT_FRAME,
      };
    },
    [Type.SET_CURRENT_FRAME]: (state, { frameId }: ActionWith<{ frameId: FrameId }>) => ({
      ...state,
      currentFrame: frameId,
    }),
    [Type.SET_ACTIVE_TAB]: (state, { tabId }: ActionWith<{ tabId: TabId }>) => {
      const activeWindowId = windowOf(state, tabId);
      return { ...state, activeTabId: tabId, activeWindowId, lastActiveWindow: activeWindowId };
    },
    [Type.TRACK_FRAME]: (
      state,
      { tabId, frameId, frame }: ActionWith<{ tabId: TabId; frameId: FrameId; frame: FrameRecord }>,
    ) => ({
      ...state,
      activeTrainingTabs: {
        ...state.activeTrainingTabs,
        [tabId]: { ...state.activeTrainingTabs[tabId], [frameId]: frame },
      },
      framesById: { ...state.framesById, [frameId]: frame },
    }),
    [Type.SET_LAUNCHED_FROM_TAB]: (state, { tabId }: ActionWith<{ tabId: TabId }>) => ({
      ...state,
      trainingLaunchedFromTabId: tabId,
    }),
  },
  revive: state => ({ ...state, tabSelectors: reviveSelectors(state.tabSelectors) }),
};

function reviveSelectors(tabSelectors: TabSelectors): TabSelectors {
  return tabSelectors instanceof TabSelectors
    ? tabSelectors
    : Object.assign(new TabSelectors(), tabSelectors);
}
