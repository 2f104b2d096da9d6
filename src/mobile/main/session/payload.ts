import type { MobileDeviceConfiguration, MobilePlatformEnum } from '../../../api/models/index.ts';
import {
  parseTestPayloadToTrainingSessionPayload,
  type TrainingSessionPayload,
} from '../../../browser/session/test-payload.ts';
import type { LocalDevice } from '../../../execution/mobile/contract.ts';
import { fieldsOf } from '../../../model/page/index.ts';
import type { TrainingSessionMessage } from '../../../shell/channels/web-application.ts';
import type { SessionKind } from '../../../shell/surroundings.ts';

/** What a session on a device is started with. */
export interface MobileTrainingPayload extends TrainingSessionPayload {
  testType: 'mobile';
  platform: MobilePlatformEnum;
}

/** On a device of the service. */
export interface CloudTrainingPayload extends MobileTrainingPayload {
  mobileAppFileId: string;
  mobileDeviceConfiguration: MobileDeviceConfiguration & { id: string };
}

/** On one of this machine. */
export interface LocalTrainingPayload extends MobileTrainingPayload {
  localDevice: LocalDevice;
  /** Of the app under test; without it the device has the app already. */
  appFile?: string;
}

const isMobile = (payload: unknown): boolean => fieldsOf(payload).testType === 'mobile';

export const isMobileTestLocalTrainingPayload = (payload: unknown): payload is LocalTrainingPayload =>
  isMobile(payload) && fieldsOf(payload).localDevice !== undefined;
export const isMobileTestCloudTrainingPayload = (payload: unknown): payload is CloudTrainingPayload => {
  const { mobileDeviceConfiguration, mobileAppFileId } = fieldsOf(payload);
  return isMobile(payload) && Boolean(mobileDeviceConfiguration?.id && mobileAppFileId);
};

export const readMobilePayload = (
  kind: SessionKind,
  message: TrainingSessionMessage,
): TrainingSessionPayload =>
  parseTestPayloadToTrainingSessionPayload({ ...(message as object), sessionType: kind });
