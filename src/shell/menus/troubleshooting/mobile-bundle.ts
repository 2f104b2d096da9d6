import { createWriteStream } from 'node:fs';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { MobilePlatformEnum } from '../../../api/models/index.ts';
import { fieldsOf } from '../../../model/page/index.ts';
import { ToldError } from '../../../model/page/reporting.ts';
import { getPrettyJsonString } from '../../config/json.ts';
import { TrackableEvent, trackEvent } from '../../reporting/analytics.ts';
import { surroundings } from '../../surroundings.ts';
import { translate } from '../../texts/translate.ts';
import { reasonOf, showErrorMessageBoxToUser } from '../../windows/dialogs.ts';
import { saveInDownloads } from './save-in-downloads.ts';

type Entry = [name: string, content: string | Uint8Array];

/** Saves what the phone shows and how its screen is built, for somebody who looks at it elsewhere. */
export async function saveMobileScreenAndSource(): Promise<void> {
  try {
    const entries = await collectEntries();
    await saveInDownloads(`vorn-screenshot-and-page-source-${Date.now()}.zip`, async path =>
      pipeline(await archive(entries), createWriteStream(path)),
    );
    trackEvent(TrackableEvent.TroubleShootingMenu, { menuItem: 'Get screenshot and page source' });
  } catch (error) {
    showErrorMessageBoxToUser(
      translate('common:trouble.mobile.failed'),
      translate('common:trouble.mobile.failed.detail', { reason: reasonOf(error) }),
    );
  }
}

async function collectEntries(): Promise<Entry[]> {
  const { mobile } = surroundings();
  const environment = mobile?.getActiveMobileTestEnvironment();
  if (!mobile || !environment) {
    throw new ToldError('No active mobile environment found', 'common:trouble.no.device');
  }
  const driver = environment.getDriver();
  if (!driver) throw new ToldError('No active mobile driver found', 'common:trouble.no.driver');
  const isIos = environment.getConfig().app.platformName === MobilePlatformEnum.Ios;

  const screenshot = Buffer.from(await driver.takeScreenshot(), 'base64');
  const source = await mobile.getPageSource('full');
  const entries: Entry[] = [
    ['pageScreenshot.png', screenshot],
    ['pageSource.xml', source],
  ];
  if (isIos) {
    const description = await mobile.getPageSource('iOSXCTestDebugDescription');
    entries.push(['pageSource-debugDescription.txt', description]);
  }
  entries.push(['device.json', getPrettyJsonString(deviceRecord())]);
  entries.push(['pageSource-map.json', getPrettyJsonString(mobile.parsePageSource(source))]);
  return entries;
}

function deviceRecord() {
  const { deviceDetails, deviceTrainingInfo, windowSize, orientation } = fieldsOf(
    surroundings().store.getState().training.mobile,
  );
  return {
    sdkVersion: deviceDetails?.sdkVersion ?? 'unknown',
    avdName: deviceTrainingInfo?.avdName ?? '',
    simName: deviceTrainingInfo?.name ?? '',
    platformVersion: deviceDetails?.platformVersion ?? 'unknown',
    platformName: deviceDetails?.platformName ?? 'unknown',
    statBarHeight: deviceDetails?.statBarHeight ?? '',
    viewportRect: deviceDetails?.viewportRect ?? {},
    scaleFactor: deviceDetails?.pixelRatio ?? 1,
    nativeScreenWidth: windowSize?.width,
    nativeScreenHeight: windowSize?.height,
    orientation,
  };
}

async function archive(entries: Entry[]): Promise<Readable> {
  const { Zip, ZipDeflate } = await import('fflate');
  const output = new Readable({ read() {} });
  const zip = new Zip((error, chunk, isLast) => {
    if (error) output.destroy(error);
    else output.push(chunk);
    if (isLast) output.push(null);
  });
  for (const [name, content] of entries) {
    const file = new ZipDeflate(name);
    zip.add(file);
    file.push(typeof content === 'string' ? Buffer.from(content) : content, true);
  }
  zip.end();
  return output;
}
