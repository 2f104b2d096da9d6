import { RollbarUtil, type TabSelector } from '../../model/page/index.ts';
import type { ItemWith } from '../../model/steps/index.ts';
import type { ContentMessageHandler } from '../host/content-messages.ts';
import type { FrameSelector } from '../host/frame-lookup.ts';
import { trainingContext } from '../host/training-context.ts';
import { tellOfFailedRecording } from '../recording/failed-recording.ts';
import { recordTrainedStep } from '../recording/record-trained-step.ts';
import { attachDebugger, detachDebugger } from '../replay/debugger.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import {
  addTrainingTab,
  type TabId,
  type TabInfo,
  updateCurrentTabSelector,
} from '../store/slices/training-context.ts';
import { dispatch } from '../store/store.ts';

interface OpenTabRequest {
  flowItem: ItemWith<{ url: string; tabUuid: string }>;
}

/** Nothing where the browser does not open tabs for us. */
const openTab = (url: string, openerTabId: TabId | null, active: boolean): Promise<TabInfo | undefined> =>
  new Promise(resolve =>
    CoreTrainerApis.tabs.create({ url, openerTabId, active }, (tab?: Partial<TabInfo>) =>
      resolve(tab?.id === undefined ? undefined : (tab as TabInfo)),
    ),
  );

/** Once, when the tab has loaded. */
function whenLoaded(tabId: TabId, then: (tab: TabInfo) => void): void {
  const { onUpdated } = CoreTrainerApis.tabs;
  const listener = (id: TabId, { status }: { status?: string }, tab: TabInfo) => {
    if (id !== tabId || status !== 'complete') return;
    onUpdated.removeListener(listener);
    then(tab);
  };
  onUpdated.addListener(listener);
}

/**
 * Opens the item's address in a tab of its own, which the steps after it act in, and records the item. For hosts whose
 * pages open tabs.
 */
export async function recordStepWithOpenTabActionFunction(
  { flowItem }: OpenTabRequest,
  done?: () => void,
): Promise<void> {
  const opener = await trainingContext.findActiveTab();
  const tab = await openTab(flowItem.url, opener, false);
  if (!tab) return;
  dispatch(addTrainingTab(tab, flowItem.tabUuid));
  whenLoaded(tab.id, loaded => {
    dispatch(updateCurrentTabSelector(loaded, flowItem.tabUuid));
    const context = { frameId: trainingContext.getCurrentFrame(), tabId: trainingContext.getCurrentTab() };
    recordTrainedStep(flowItem, context, undefined, true, false).catch(error =>
      tellOfFailedRecording(error, 'A step that opens a tab could not be recorded'),
    );
    done?.();
    CoreTrainerApis.tabs.update(tab.id, { active: true });
  });
}

export async function replayStepWithOpenTabAction(
  { flowItem }: OpenTabRequest,
  done?: () => void,
): Promise<void> {
  const tab = await openTab(flowItem.url, trainingContext.getCurrentTab(), false);
  if (!tab) throw new Error('The browser has opened no tab.');
  whenLoaded(tab.id, () => done?.());
}

/** A message of a mailbox is shown in a tab; the answer tells how steps find it again. */
export const handleOpenEmail: ContentMessageHandler = (
  { emailUrl, tabUuid }: { emailUrl: string; tabUuid: string },
  _,
  answer,
) => {
  void openTab(emailUrl, trainingContext.getCurrentTab(), true).then(tab => {
    const { lastError } = CoreTrainerApis.runtime;
    if (!tab) return lastError && answer({ lastError });
    return whenLoaded(tab.id, loaded => {
      dispatch(updateCurrentTabSelector(loaded, tabUuid));
      answer({ tabSelector: trainingContext.getTabSelector(tabUuid) });
    });
  });
  return true;
};

/** The page asks for another tab or frame to become the current one; it always gets an answer. */
export const handleSwitchContextTo: ContentMessageHandler = (
  { selectorType, selector }: { selectorType: string; selector: TabSelector | FrameSelector },
  _,
  answer,
) => {
  void switchTo(selectorType, selector).then(isSwitched =>
    answer({ switched: isSwitched ? 'success' : 'fail' }),
  );
  return true;
};

async function switchTo(kind: string, selector: TabSelector | FrameSelector): Promise<boolean> {
  if (kind === 'frame') return trainingContext.setFrameIdBySelector(selector as FrameSelector, true);
  try {
    await detachDebugger(trainingContext.getCurrentTab());
    if (!trainingContext.setCurrentTabBySelector(selector as TabSelector)) return false;
    await attachDebugger(trainingContext.getCurrentTab());
    return true;
  } catch (error) {
    RollbarUtil.error('Debugger failed to switch tabs', error);
    return false;
  }
}
