import type { BackgroundRequest } from '../action.ts';
import type { TabId } from '../slices/training-context.ts';

export const B_START_ACTIVE_TRAINING = 'B_START_ACTIVE_TRAINING';
export const B_CLOSE_INACTIVE_SESSION = 'B_CLOSE_INACTIVE_SESSION';

/** Recording begins in the tab, if it is the session's. */
export const startActiveTraining = (activeTab: TabId): BackgroundRequest => ({
  type: B_START_ACTIVE_TRAINING,
  activeTab,
});

/** The tab closes, and the session's own comes to the front. */
export const closeInactiveSession = (activeTab: TabId): BackgroundRequest => ({
  type: B_CLOSE_INACTIVE_SESSION,
  activeTab,
});
