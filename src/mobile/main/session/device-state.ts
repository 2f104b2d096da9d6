import { MobilePlatformEnum } from '../../../api/models/index.ts';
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

let poller: MobileScreenshotPoller | undefined;

/** The windows learn what device there is, and see its screen from now on. */
export async function showDevice(environment: MobileTestEnvironment): Promise<void> {
  const [windowSize, orientation] = await Promise.all([
    environment.getWindowSize(),
    environment.getOrientation(),
  ]);
  const { pixelRatio = 1, ...capabilities } = environment.getCapabilities();
  const { app } = environment.getConfig();
  // The page source of Android measures in pixels.
  const measure = app.platformName === MobilePlatformEnum.Android ? 1 : pixelRatio;
  dispatch(setMobileDeviceDetails({ ...capabilities, pixelRatio: measure }));
  dispatch(setMobileWindowSize(windowSize));
  dispatch(setMobileOrientation(orientation as Orientation));
  dispatch(
    setMobileTrainingPorts({
      ios: DEFAULT_MOBILE_UI_IOS_STREAM_PORT,
      android: DEFAULT_MOBILE_UI_ANDROID_STREAM_PORT,
    }),
  );
  dispatch(setPlaceholderMobileImage('phone'));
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
