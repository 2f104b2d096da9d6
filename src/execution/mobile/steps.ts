import { MobilePlatformEnum } from '../../api/models/index.ts';
import type {
  MobileStepDescriptor,
  OpenLinkDescriptor,
  PackageDescriptor,
  ScrollStepDescriptor,
  SetOrientationDescriptor,
} from '../../model/steps/script/index.ts';
import type { Driver, MobileTestEnvironment } from './contract.ts';

export interface Device {
  env: MobileTestEnvironment;
  driver: Driver;
}

type Verb<Descriptor> = (descriptor: Descriptor, device: Device) => Promise<unknown>;

const homeKey = 3;

const isIos = ({ env }: Device): boolean => env.getConfig().app.platformName === MobilePlatformEnum.Ios;

/** The app that is named, else the one under test. */
function appOf({ env }: Device, packageName: string | undefined): object {
  const id = packageName || env.getConfig().app.id;
  if (!id) throw new Error('It is not known which app is tested.');
  return isIos({ env } as Device) ? { bundleId: id } : { appId: id };
}

const hideKeyboard: Verb<MobileStepDescriptor> = async (_, { driver }) => {
  if (await driver.isKeyboardShown()) await driver.hideKeyboard();
};

const goHome: Verb<MobileStepDescriptor> = (_, device) =>
  isIos(device)
    ? device.driver.execute('mobile: pressButton', { name: 'home' })
    : device.driver.execute('mobile: pressKey', { keycode: homeKey });

const openApp: Verb<PackageDescriptor> = ({ packageName }, device) =>
  device.driver.execute('mobile: activateApp', appOf(device, packageName));

const relaunch: Verb<MobileStepDescriptor> = async (_, device) => {
  const app = appOf(device, undefined);
  await device.driver.execute('mobile: terminateApp', app);
  await device.driver.execute('mobile: activateApp', app);
};

const openLink: Verb<OpenLinkDescriptor> = ({ url, packageName }, device) => {
  const app = packageName ? { package: packageName, bundleId: packageName } : {};
  return device.driver.execute('mobile: deepLink', { url, ...app });
};

const setOrientation: Verb<SetOrientationDescriptor> = ({ orientation }, { driver }) =>
  driver.setOrientation(orientation.toUpperCase());

/** Where the finger goes when the step does not say it. */
const swipes = {
  down: { from: { xPercent: 0.5, yPercent: 0.75 }, to: { xPercent: 0.5, yPercent: 0.25 } },
  up: { from: { xPercent: 0.5, yPercent: 0.25 }, to: { xPercent: 0.5, yPercent: 0.75 } },
  right: { from: { xPercent: 0.85, yPercent: 0.5 }, to: { xPercent: 0.15, yPercent: 0.5 } },
  left: { from: { xPercent: 0.15, yPercent: 0.5 }, to: { xPercent: 0.85, yPercent: 0.5 } },
};

const scroll: Verb<ScrollStepDescriptor> = async ({ scrollDirection, coordinates }, { env, driver }) => {
  const { width, height } = await env.getWindowSize();
  const { from, to } = coordinates ?? swipes[scrollDirection];
  const points = [from, to].map(({ xPercent, yPercent }) => ({ x: xPercent * width, y: yPercent * height }));
  await driver.touch({ points });
};

/** By the action code of the step. */
export const verbs: Readonly<Record<string, Verb<any>>> = {
  hide_keyboard: hideKeyboard,
  navigate_back: (_, { driver }) => driver.back(),
  navigate_home: goHome,
  OpenApp: openApp,
  prepareSession: relaunch,
  openLink,
  set_orientation: setOrientation,
  scroll,
};
