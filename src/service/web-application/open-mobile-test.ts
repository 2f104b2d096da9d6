import { VornAppAction } from '../../shell/channels/web-application.ts';
import { tellDesktop } from './desktop.ts';
import type { MobileTarget } from './device-fields.tsx';
import { readAppFiles, readServiceDevices } from './devices.ts';
import type { NewTest } from './new-test.tsx';
import type { TestRecord } from './records.ts';
import type { Session } from './session.ts';

interface Place {
  session: Session;
  workspaceId: string;
  branchName: string;
}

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
  const { testName, environmentId, credentialsId } = test;
  const fields = { testName, environmentId, credentialsId, ...settingsOf(target) };
  tellDesktop(VornAppAction.START_TRAINING_SESSION, { organizationId: workspaceId, branchName, ...fields });
}

/** On the device that the test was trained on, where the service still has it, else on another one of its system. */
export async function editMobileTest(
  { session, workspaceId, branchName }: Place,
  test: TestRecord,
  /** Only its steps, without a device. */
  quickEditMode: boolean,
): Promise<void> {
  const { mobile_platform: platform = 'android', mobile_training_info: info = {} } = test;
  const [devices, files] = await Promise.all([
    readServiceDevices(session, workspaceId),
    readAppFiles(session, workspaceId, platform),
  ]);
  const fitting = devices.filter(device => device.platform === platform);
  const isSame = ({ mobileDeviceConfiguration }: (typeof fitting)[number]) =>
    mobileDeviceConfiguration?.device_name === info.device_name;
  const device = fitting.find(isSame) ?? fitting[0];
  const file = files.find(({ id }) => id === info.app_file_id) ?? files[0];
  if (!device || !file) throw new Error('There is no device for this test.');
  tellDesktop(VornAppAction.EDIT_TRAINING_SESSION, {
    organizationId: workspaceId,
    branchName,
    testId: test.id,
    testName: test.name,
    environmentId: test.environment_id,
    credentialsId: test.credentials_id,
    quickEditMode,
    ...settingsOf({ device, appFileId: file.id }),
  });
}
