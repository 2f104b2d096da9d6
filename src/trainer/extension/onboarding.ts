import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { trainerConfiguration } from '../store/configuration.ts';
import type { TabInfo } from '../store/slices/training-context.ts';

const isBelow = (base: string, { url }: TabInfo): boolean => !!base && !!url?.startsWith(base);

/** After the installation the web application comes to the front, and the shop's page goes. */
export function checkAndRunOnboardFlow({ reason }: { reason: string }): void {
  if (reason !== 'install') return;
  const { tabs } = CoreTrainerApis;
  const { BASE_URL, CHROME_STORE_URL } = trainerConfiguration;
  tabs.query({ currentWindow: true }, (open: TabInfo[]) => {
    const application = open.findLast(tab => isBelow(BASE_URL, tab));
    const shop = open.findLast(tab => tab.highlighted && isBelow(CHROME_STORE_URL, tab));
    if (application) tabs.update(application.id, { url: application.url, active: true });
    else tabs.create({ url: BASE_URL });
    if (shop) tabs.remove(shop.id);
  });
}
