import { RollbarUtil } from '../../../model/page/index.ts';
import { CoreTrainerApis } from './standalone-app-apis.ts';

/** The trainer's button shows how many steps are recorded. */
export const setIconBadgeText = (text: string): void => CoreTrainerApis.browserAction.setBadgeText({ text });

/** Loads the page anew that the user looks at. */
export function refreshCurrentTab(): void {
  const { runtime, tabs } = CoreTrainerApis;
  tabs.query({ active: true, currentWindow: true }, ([tab]: { id: unknown; url?: string }[]) => {
    if (tab) tabs.update(tab.id, { url: tab.url });
    else {
      RollbarUtil.error(
        `Unable to find current active tab for new test creation: ${JSON.stringify(runtime.lastError)}`,
      );
    }
  });
}
