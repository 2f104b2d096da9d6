import { TabSelectors } from '../../../find/selectors/index.ts';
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
  selectorInfo?: {
    elementId?: string;
    name?: string;
    src?: string;
    className?: string;
    [field: string]: any;
  };
  [field: string]: any;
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

export const trainingContext: Slice<TrainingContextState> = {
  initial: () => ({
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
    currentFrame: 0,
    trainingLaunchedFromTabId: null,
    lastActiveWindow: null,
    trainingTabsToClose: [],
    ignoredTabs: [],
  }),
  cases: {},
  revive: state => ({ ...state, tabSelectors: Object.assign(new TabSelectors(), state.tabSelectors) }),
};
