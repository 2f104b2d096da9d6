import { MobilePlatformEnum, type MobileTrainingInfo } from '../../../api/models/index.ts';
import type { MobileTestEnvironment } from '../../../execution/mobile/contract.ts';
import { dispatch } from '../../../trainer/store/store.ts';
import {
  setMobileDeviceConnectionState,
  setMobileDeviceDetails,
  setMobileInitializationInfo,
  setMobileOrientation,
  setMobileTrainingPorts,
  setMobileWindowSize,
  setPlaceholderMobileImage,
} from '../../shared/actions.ts';
import {
  DEFAULT_MOBILE_UI_ANDROID_STREAM_PORT,
  DEFAULT_MOBILE_UI_IOS_STREAM_PORT,
  type Orientation,
} from '../../shared/vocabulary.ts';
import { checkIfKeyboardIsPresent } from '../window/keyboard-watch.ts';
import { MobileScreenshotPoller } from '../window/screenshot-poller.ts';

/** Five pictures a second look like a screen; the device sends a new one only where something has changed. */
const screenshotPeriodMs = 80;

/** A tablet is less than so many times as long as it is wide, a phone more. */
const longestTablet = 1.65;

let poller: MobileScreenshotPoller | undefined;

/** The windows learn how the device is held, whoever has turned it. */
export async function showOrientation(environment: MobileTestEnvironment): Promise<void> {
  const [windowSize, orientation] = await Promise.all([
    environment.getWindowSize(),
    environment.getOrientation(),
  ]);
  dispatch(setMobileWindowSize(windowSize));
  dispatch(setMobileOrientation(orientation as Orientation));
}

/** Until the device answers, its place shows what it will be. */
export function announceDevice(platform: MobilePlatformEnum, info: MobileTrainingInfo): void {
  const { width = 0, height = 0 } = info.screen_dimensions ?? {};
  const isShort = width > 0 && Math.max(width, height) < longestTablet * Math.min(width, height);
  const isTablet = isShort || /tablet|ipad/i.test(info.device_name ?? '');
  const platformName = platform === MobilePlatformEnum.Ios ? 'iOS' : 'Android';
  dispatch(setMobileDeviceDetails({ platformName }));
  dispatch(setPlaceholderMobileImage(isTablet ? 'tablet' : 'phone'));
}

/** The windows learn what device there is, and see its screen from now on. */
export async function showDevice(environment: MobileTestEnvironment): Promise<void> {
  const { pixelRatio = 1, ...capabilities } = environment.getCapabilities();
  const { app } = environment.getConfig();
  // The page source of Android measures in pixels.
  const measure = app.platformName === MobilePlatformEnum.Android ? 1 : pixelRatio;
  dispatch(setMobileDeviceDetails({ ...capabilities, pixelRatio: measure }));
  await showOrientation(environment);
  dispatch(
    setMobileTrainingPorts({
      ios: DEFAULT_MOBILE_UI_IOS_STREAM_PORT,
      android: DEFAULT_MOBILE_UI_ANDROID_STREAM_PORT,
    }),
  );
  poller = new MobileScreenshotPoller(environment.getDriver(), { intervalMillis: screenshotPeriodMs });
  poller.start();
  void checkIfKeyboardIsPresent();
  dispatch(setMobileInitializationInfo('', 100));
  dispatch(setMobileDeviceConnectionState('connected'));
}

export function stopShowingDevice(): void {
  poller?.stop();
  poller = undefined;
}
