import { VornAppAction } from '../../shell/channels/web-application.ts';
import { tellDesktop } from './desktop.ts';
import type { MobileTarget } from './device-fields.tsx';
import { readAppFiles, readLocalDevices, readServiceDevices } from './devices.ts';
import type { NewTest } from './new-test.tsx';
import type { TestRecord } from './records.ts';
import type { Session } from './session.ts';

interface Place {
  session: Session;
  workspaceId: string;
  branchName: string;
}

/**
 * A local device goes with appFile, one of the service with the id of an uploaded file. The
 * presence of localDevice decides, so a target that has it never sends its appFileId.
 */
const settingsOf = ({ device, appFileId, appFile }: MobileTarget) => ({
  testType: 'mobile',
  url: '',
  platform: device.platform,
  ...(device.localDevice
    ? { localDevice: device.localDevice, appFile }
    : { mobileDeviceConfiguration: device.mobileDeviceConfiguration, mobileAppFileId: appFileId }),
});

export function newMobileTest(
  { workspaceId, branchName }: Place,
  test: Omit<NewTest, 'kind'>,
  target: MobileTarget,
): void {
  // Only these three are taken over; address and test type come from settingsOf.
  const { testName, environmentId, credentialsId } = test;
  const fields = { testName, environmentId, credentialsId, ...settingsOf(target) };
  tellDesktop(VornAppAction.START_TRAINING_SESSION, { organizationId: workspaceId, branchName, ...fields });
}

/** What the test was trained on; nothing where the device or the app is gone. */
export async function findTarget(
  { session, workspaceId }: Place,
  { mobile_platform: platform = 'android', mobile_training_info: info = {} }: TestRecord,
): Promise<MobileTarget | undefined> {
  // Only an explicit false means a local device. A test without this flag is looked up among the
  // devices of the service.
  if (info.is_cloud_training === false) {
    const devices = await readLocalDevices();
    // The training info holds a name and no key, so name and platform together identify the
    // device.
    const device = devices.find(
      ({ platform: its, localDevice }) => its === platform && localDevice?.name === info.device_name,
    );
    // The desktop knows where the file is, or asks.
    return device && { device, ...(info.app_file_name && { appFile: info.app_file_name }) };
  }
  // Neither list depends on the other, so both are read at once; if one read fails, the search
  // rejects instead of returning undefined.
  const [devices, files] = await Promise.all([
    readServiceDevices(session, workspaceId),
    readAppFiles(session, workspaceId, platform),
  ]);
  const device = devices.find(
    ({ platform: its, mobileDeviceConfiguration }) =>
      its === platform && mobileDeviceConfiguration?.device_name === info.device_name,
  );
  const file = files.find(({ id }) => id === info.app_file_id);
  // Both must still exist here, whereas a local device is returned even without a file name.
  return device && file && { device, appFileId: file.id };
}

const edit = (
  { workspaceId, branchName }: Place,
  { id, name, environment_id, credentials_id }: TestRecord,
  target: MobileTarget,
  quickEditMode: boolean,
) =>
  tellDesktop(VornAppAction.EDIT_TRAINING_SESSION, {
    organizationId: workspaceId,
    branchName,
    testId: id,
    testName: name,
    environmentId: environment_id,
    credentialsId: credentials_id,
    quickEditMode,
    ...settingsOf(target),
  });

export const editMobileTest = (place: Place, test: TestRecord, target: MobileTarget): void =>
  edit(place, test, target, false);

/** Whoever changes only the steps of a test needs no device. */
export function editMobileSteps(place: Place, test: TestRecord): void {
  const { mobile_platform: platform = 'android', mobile_training_info: info = {} } = test;
  // The empty key and name are never sent. Setting localDevice makes settingsOf take its local
  // branch, also for a test trained on a device of the service, and no app file is given.
  edit(
    place,
    test,
    { device: { key: '', name: '', platform, localDevice: { name: info.device_name } } },
    true,
  );
}
