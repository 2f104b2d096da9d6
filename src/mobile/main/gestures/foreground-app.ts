import { MobilePlatformEnum } from '../../../api/models/index.ts';
import { getCurrentTestEnvAndDriver } from '../../../execution/mobile/environment.ts';

/** The app that the device shows now, by the name that the platform has for it. */
export async function handleGetCurrentPackageInfo(): Promise<{ id: string }> {
  try {
    const { env, driver } = getCurrentTestEnvAndDriver();
    if (env.getConfig().app.platformName !== MobilePlatformEnum.Ios) {
      return { id: await driver.getCurrentPackage() };
    }
    const { bundleId = '' } = await driver.execute('mobile: activeAppInfo');
    return { id: bundleId };
  } catch (error) {
    console.error('Unable to fetch the current package name or bundle ID', error);
    return { id: 'unknown' };
  }
}
