import { request } from '../background-requests.ts';
import type { TabId } from '../slices/training-context.ts';

/** What happens in the test browser becomes steps, or does not any more. */
export const toggleRecording = request('B_TOGGLE_RECORDING');

const withTab = (activeTab: TabId) => ({ activeTab });

/** Recording begins in the tab, if it is the session's. */
export const startActiveTraining = request('B_START_ACTIVE_TRAINING', withTab);

/** The tab closes, and the session's own comes to the front. */
export const closeInactiveSession = request('B_CLOSE_INACTIVE_SESSION', withTab);
