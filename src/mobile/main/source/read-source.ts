import { promiseWithTimeout, TimeoutError } from '../../../api/client/index.ts';
import { MobilePlatformEnum } from '../../../api/models/index.ts';
import { getCurrentTestEnvAndDriver } from '../../../execution/mobile/environment.ts';
import { parsePageSource } from '../../../execution/mobile/page-source.ts';
import { TrackableEvent, trackEvent } from '../../../shell/reporting/analytics.ts';
import { getMobileSettings } from '../../../shell/settings/settings.ts';
import { translate } from '../../../shell/texts/translate.ts';
import { reasonOf } from '../../../shell/windows/dialogs.ts';
import { setReplayResponse } from '../../../trainer/store/slices/replay.ts';
import { dispatch } from '../../../trainer/store/store.ts';
import {
  setMobileSourceHasWebViewsState,
  stepInfoCaptureEndMessage,
  stepInfoCaptureStartMessage,
} from '../../shared/actions.ts';
import type { PageSourceAndElementsMap } from '../../shared/page-source.ts';
import { CaptureFindInfoTimeoutAction } from '../../shared/vocabulary.ts';
import { parseMobilePlatform } from '../session/device-tools.ts';
import { sourceContainsWebView } from './choose-target.ts';

/** How much a page source tells. */
export enum PageSourceAttributesLevel {
  full = 'full',
  fast = 'fast',
  iOSXCTestDebugDescription = 'iOSXCTestDebugDescription',
}

const CAPTURING_FIND_INFO_OVERLAY_OPTIONS = {
  overlayTextKey: 'trainer.mobile.overlay.capturing.find.info.text',
  showSpinner: true,
};

function getPageSourceTimeoutInMillis(platform: MobilePlatformEnum): number {
  const { iosPageSourceTimeoutSeconds, androidPageSourceTimeoutSeconds } = getMobileSettings();
  const isIos = platform === MobilePlatformEnum.Ios;
  return (isIos ? iosPageSourceTimeoutSeconds : androidPageSourceTimeoutSeconds) * 1000;
}

const shouldGetFullPageSourceForiOS = (): boolean => getMobileSettings().fullIosPageSource;

function iosOptions(level: PageSourceAttributesLevel | undefined) {
  if (level === PageSourceAttributesLevel.iOSXCTestDebugDescription) {
    return { format: 'description', excludedAttributes: '' } as const;
  }
  const format = 'xml' as const;
  if (level !== PageSourceAttributesLevel.full) return { format, excludedAttributes: 'visible,accessible' };
  // Without a word of it, the server leaves out what it thinks best.
  return shouldGetFullPageSourceForiOS() ? { format } : { format, excludedAttributes: 'visible' };
}

export async function getPageSource(level?: PageSourceAttributesLevel): Promise<string> {
  const { env, driver } = getCurrentTestEnvAndDriver();
  const platform = parseMobilePlatform(env.getConfig().app.platformName);
  const started = Date.now();
  const read = () => {
    if (platform === MobilePlatformEnum.Android) {
      // Android has no such description.
      if (level === PageSourceAttributesLevel.iOSXCTestDebugDescription) return undefined;
      return { source: driver.getPageSource(), name: 'android' };
    }
    if (platform !== MobilePlatformEnum.Ios) return undefined;
    return { source: driver.execute('mobile: source', iosOptions(level)), name: 'iOS' };
  };
  const reading = read();
  if (!reading) return '';
  const description = `Timeout occurred when trying to request ${reading.name} page source`;
  const source = await promiseWithTimeout(
    reading.source,
    getPageSourceTimeoutInMillis(platform!),
    description,
  );
  const seconds = (Date.now() - started) / 1000;
  console.debug(`GET PAGE SOURCE REQUEST TIME: [${seconds}] seconds ${level ? `attr level: ${level}` : ''}`);
  return source;
}

/** Nothing after a failure, of which the person is told. */
export async function getCurrentPageSourceAndElementsMap(
  dismissAction = CaptureFindInfoTimeoutAction.CancelForm,
): Promise<PageSourceAndElementsMap | undefined> {
  dispatch(stepInfoCaptureStartMessage(CAPTURING_FIND_INFO_OVERLAY_OPTIONS));
  try {
    dispatch(setMobileSourceHasWebViewsState(false));
    const pageSourceString = await getPageSource(PageSourceAttributesLevel.full);
    dispatch(setMobileSourceHasWebViewsState(sourceContainsWebView(pageSourceString)));
    return { pageSourceElementsMap: parsePageSource(pageSourceString), pageSourceString };
  } catch (error) {
    console.error('Could not successfully get page JSON source', error);
    if (error instanceof TimeoutError) {
      const overlayTextKey = 'trainer.mobile.overlay.capturing.find.info.timeout.text';
      dispatch(stepInfoCaptureStartMessage({ overlayTextKey, showSpinner: false, dismissAction }));
      trackEvent(TrackableEvent.MobilePageSourceTimeout, {
        context: 'Getting page source and elements map ',
      });
      return undefined;
    }
    const message = translate('trainer:trainer.mobile.source.failed', { reason: reasonOf(error) });
    dispatch(setReplayResponse({ level: 'warning', message }));
    return undefined;
  } finally {
    // The oldest entry without a type: a notice stays until somebody has read it.
    dispatch(stepInfoCaptureEndMessage());
  }
}
