import { existsSync } from 'node:fs';
import { basename, extname } from 'node:path';
import { MobilePlatformEnum } from '../../../api/models/index.ts';
import { TrainerMessageToUiAction } from '../../../shell/channels/web-application.ts';
import { getMobileAppPath, setMobileAppPath } from '../../../shell/settings/settings.ts';
import { translate } from '../../../shell/texts/translate.ts';
import { showOpenDialog } from '../../../shell/windows/dialogs.ts';
import { trainerPorts } from '../../../trainer/host/ports.ts';
import { maybeCheckIOSAppFileIsSupported } from './device-check.ts';
import { listPluggedInPhones } from './device-tools.ts';

const platforms: Record<string, MobilePlatformEnum> = {
  '.apk': MobilePlatformEnum.Android,
  '.apks': MobilePlatformEnum.Android,
  '.app': MobilePlatformEnum.Ios,
  '.ipa': MobilePlatformEnum.Ios,
  '.zip': MobilePlatformEnum.Ios,
};

const askForApp = async (title: string): Promise<string | undefined> => {
  const paths = await showOpenDialog({
    title,
    buttonLabel: translate('trainer:device.app.choose'),
    // On a Mac, an app for the simulator is a folder.
    properties: process.platform === 'darwin' ? ['openFile', 'openDirectory'] : ['openFile'],
  });
  const path = paths?.[0];
  if (path) setMobileAppPath(basename(path), path);
  return path;
};

/**
 * Where the app under test is on this machine. Tests and links say only its name, since the machines of others have other
 * folders, and no stranger's test is to put a file on a device: who has moved the app, or never chosen it, is asked. Nothing
 * where nobody chooses one.
 */
export async function locateApp(pathOrName: string): Promise<string | undefined> {
  const name = basename(pathOrName);
  const chosen = getMobileAppPath(name);
  return chosen && existsSync(chosen) ? chosen : askForApp(translate('trainer:device.app.where', { name }));
}

/** An app that is built for phones alone can be tested where one is plugged in. */
async function checkForIos(path: string) {
  const check = await maybeCheckIOSAppFileIsSupported(path);
  if (check.meetsRequirements) return check;
  const phones = await listPluggedInPhones().catch(() => []);
  return { ...check, meetsRequirements: phones.length > 0 };
}

/** Lets the person choose the app to test. The web application is told nothing when they choose none. */
export async function selectMobileApp(): Promise<void> {
  const path = await askForApp(translate('trainer:device.app.title'));
  if (!path) return;
  const platform = platforms[extname(path).toLowerCase()];
  const check =
    platform === MobilePlatformEnum.Ios
      ? await checkForIos(path)
      : {
          meetsRequirements: platform !== undefined,
          message: platform ? '' : translate('trainer:device.app.unknown'),
        };
  trainerPorts().webApplication.post({
    action: TrainerMessageToUiAction.MOBILE_APP_SELECTED,
    path,
    name: basename(path),
    ...(platform && { platform }),
    ...check,
    ...(platform && !check.meetsRequirements && { message: translate('trainer:device.app.no.simulator') }),
  });
}
