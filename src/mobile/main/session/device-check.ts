/*
 * Finds out whether this machine can run Android emulators and iOS simulators, and tells it in
 * three ways: as a message to the web application, as an error box that stops a training, and as
 * dialogs with a line for each check. The checks themselves come from device-tools; here they are
 * put in order, guarded against failures and turned into words. Devices of a kind are listed once
 * its system check has passed. A separate check judges whether an iOS app file was built for the
 * simulator. Nothing is kept between calls.
 */
import { MobilePlatformEnum } from '../../../api/models/index.ts';
import type { LocalDevice } from '../../../execution/mobile/contract.ts';
import { messageOf, ToldError } from '../../../model/page/index.ts';
import { TrainerMessageToUiAction } from '../../../shell/channels/web-application.ts';
import { translate } from '../../../shell/texts/translate.ts';
import { showDialogOnAppViewToUser, showErrorMessageBoxToUser } from '../../../shell/windows/dialogs.ts';
import { trainerPorts } from '../../../trainer/host/ports.ts';
import {
  type EmulatorCheck,
  getIOSAppFileInfo,
  getListOfLocalAndroidEmulators,
  listSimulators,
  parseMobilePlatform,
  type Requirement,
  type SimulatorCheck,
  type SystemRequirementsCheck,
  systemIsEmulatorReady,
  systemIsSimulatorReady,
} from './device-tools.ts';

interface LocalMobileDevicesCheckResult {
  emulators: LocalDevice[];
  emulatorSystemCheck: EmulatorCheck;
  simulators: LocalDevice[];
  simulatorSystemCheck: SimulatorCheck;
}

const notMet = (): Requirement => ({ requirementsMet: false });

/**
 * The same keys as a check that has run, so the receiver can read each of them without asking
 * whether it did.
 */
const noEmulators = (): EmulatorCheck => ({
  requirementsMet: false,
  checks: {
    operatingSystem: notMet(),
    androidSdkCheck: notMet(),
    emulatorsCheck: notMet(),
    automationServer: notMet(),
  },
});
const noSimulators = (): SimulatorCheck => ({
  requirementsMet: false,
  checks: {
    operatingSystem: notMet(),
    xcode: notMet(),
    xcrunCommand: notMet(),
    automationServer: notMet(),
  },
});

/**
 * Turns a failed listing into an empty list and a line in the log, so that the system check
 * already made still reaches the web application. The keys of the record are dropped here; they
 * have served to keep one entry for each device.
 */
async function list(
  read: () => Promise<Record<string, LocalDevice>>,
  problem: string,
): Promise<LocalDevice[]> {
  try {
    return Object.values(await read());
  } catch (error) {
    console.error(`${problem}${error}`);
    return [];
  }
}

async function checkLocalDevices(): Promise<LocalMobileDevicesCheckResult> {
  const emulatorSystemCheck = await systemIsEmulatorReady();
  // An empty list can mean that the requirements are not met, that nothing was found or that the
  // listing failed. The check returned beside it tells the first case from the others.
  const emulators = emulatorSystemCheck.requirementsMet
    ? await list(getListOfLocalAndroidEmulators, 'Failed to list Android Emulators. ')
    : [];
  // systemIsSimulatorReady would answer on other systems too, with texts on what is missing. Here
  // they get a plain refusal without texts, and no server is looked for.
  const simulatorSystemCheck =
    process.platform === 'darwin' ? await systemIsSimulatorReady() : noSimulators();
  const simulators = simulatorSystemCheck.requirementsMet
    ? await list(listSimulators, 'Failed to lookup iOS simulators. ')
    : [];
  return { emulators, emulatorSystemCheck, simulators, simulatorSystemCheck };
}

/** The web application always gets an answer. */
export async function answerLocalMobileDevicesCheck(): Promise<void> {
  // A check that throws costs both halves: the result is replaced whole, even where the emulators
  // had been read already. Failed listings don't get this far, as list catches them.
  const result = await checkLocalDevices().catch((error): LocalMobileDevicesCheckResult => {
    console.error('Error checking for local mobile device setup', error);
    return {
      emulators: [],
      emulatorSystemCheck: noEmulators(),
      simulators: [],
      simulatorSystemCheck: noSimulators(),
    };
  });
  emitLocalMobileDevicesCheckBackToApp(result);
}

function emitLocalMobileDevicesCheckBackToApp(result: LocalMobileDevicesCheckResult): void {
  trainerPorts().webApplication.post({
    action: TrainerMessageToUiAction.LOCAL_MOBILE_DEVICES_CHECKED,
    ...result,
  });
}

/** The user has been told what is missing. */
export class MissingDependencies extends Error {}

/** Says what this machine lacks, and fails, where it can run no device of the platform. */
export async function validateMobileDependenciesBeforeTraining({
  platform,
}: {
  platform: string;
}): Promise<void> {
  // Case does not matter: "iOS" is found as "ios", while "windows" gives nothing and ends in the
  // error. The texts below keep the platform as the caller wrote it.
  const known = parseMobilePlatform(platform);
  if (!known) {
    const message = `Unsupported platform specified ${platform}`;
    throw new ToldError(message, 'trainer:device.platform.unknown', { platform });
  }
  const isAndroid = known === MobilePlatformEnum.Android;
  const { requirementsMet, checks }: SystemRequirementsCheck = isAndroid
    ? await systemIsEmulatorReady()
    : await systemIsSimulatorReady();
  if (requirementsMet) return;
  // Checks that fail without a text are left out, as they would add an empty line. For "ios" on
  // Linux the Xcode and xcrun checks have none, so the box names the missing Mac and, where it is
  // lacking too, the server or its driver.
  const missing = Object.values(checks).flatMap(({ requirementsMet: isMet, informationalText }) =>
    isMet || !informationalText ? [] : [informationalText],
  );
  const kind = isAndroid ? 'emulators' : 'simulators';
  showErrorMessageBoxToUser(
    translate('trainer:device.needs.title', { platform }),
    `${translate(`trainer:device.needs.${kind}`)} \n${missing.join('\n')}`,
  );
  // Has a type of its own, so that a caller can tell it from failures the user has not heard of
  // yet.
  throw new MissingDependencies('System is missing dependencies');
}

/** A dialog with the overall answer, and a line for each check. */
function showReadiness(
  kind: 'emulators' | 'simulators',
  isReady: boolean,
  lines: [name: string, check: Requirement][],
): void {
  // The boolean becomes the end of the key, trainer:device.check.true or
  // trainer:device.check.false, so both texts have to exist under these names.
  const word = (isMet: boolean) => translate(`trainer:device.check.${isMet}`);
  const described = lines.map(
    ([name, { requirementsMet, informationalText }]) =>
      `${translate(`trainer:device.check.${name}`)} - ${word(requirementsMet)} - ${informationalText}`,
  );
  const overall = `${translate(`trainer:device.check.${kind}.ready`)} ${word(isReady)}`;
  // The empty entry stays empty and parts the overall answer from the checks; the other lines are
  // indented by four spaces.
  const text = [overall, '', ...described].map(line => (line ? `    ${line}` : '')).join('\n');
  showDialogOnAppViewToUser(translate(`trainer:device.check.${kind}`), `\n${text}\n  `, 'info');
}

export async function checkForSimulatorReadiness(): Promise<void> {
  const { requirementsMet, checks } = await systemIsSimulatorReady();
  // The first of each pair is the end of a text key, as in trainer:device.check.mac, and the
  // dialog keeps this order.
  showReadiness('simulators', requirementsMet, [
    ['mac', checks.operatingSystem],
    ['xcode', checks.xcode],
    ['xcrun', checks.xcrunCommand],
    ['server', checks.automationServer],
  ]);
}

export async function checkForEmulatorReadiness(): Promise<void> {
  const { requirementsMet, checks } = await systemIsEmulatorReady();
  showReadiness('emulators', requirementsMet, [
    ['system', checks.operatingSystem],
    ['sdk', checks.androidSdkCheck],
    ['server', checks.automationServer],
  ]);
}

interface AppFileSupportCheck {
  meetsRequirements: boolean;
  message: string;
}

/** Where it can't be told, the file is given a chance. */
export async function maybeCheckIOSAppFileIsSupported(file: string): Promise<AppFileSupportCheck> {
  try {
    const { supportedPlatforms } = await getIOSAppFileInfo(file);
    // A missing list counts as unknown and lets the file pass. An empty list is an answer: some
    // finds nothing in it, and the file is refused.
    if (!Array.isArray(supportedPlatforms)) {
      console.warn('The app file does not say which platforms it supports');
      return { meetsRequirements: true, message: 'Unable to confidently verify simulator support in build' };
    }
    // ["iPhoneOS", "iPhoneSimulator"] passes by its second entry, ["iPhoneOS"] alone is refused.
    // An entry that is no string throws here and lands in the catch, which lets the file pass.
    if (supportedPlatforms.some(platform => platform.toLowerCase() === 'iphonesimulator')) {
      return { meetsRequirements: true, message: 'Simulator support verified in supported platforms' };
    }
    const message = 'Builds supported platforms does not include iPhone simulator';
    console.error(message, supportedPlatforms);
    return { meetsRequirements: false, message };
  } catch (error) {
    console.error(`Error checking whether the iOS app file is supported: ${messageOf(error)}`);
    return {
      meetsRequirements: true,
      message: 'Unable to confidently verify simulator support, overall check failed',
    };
  }
}
