import { MobileTrainingMessageTypes } from '../../../mobile/shared/messages.ts';
import { MOBILE_TRAINING_IPC_CHANNEL } from '../../../mobile/shared/vocabulary.ts';

/** What the device answers when it can't say. */
export const UNKNOWN_APP = 'unknown';

/** The app that the device shows now, by the name that its system has for it. */
export async function readForegroundApp(): Promise<string> {
  const message = { type: MobileTrainingMessageTypes.GET_CURRENT_PACKAGE_INFO };
  const { id } = await window.desktopApi.invoke(MOBILE_TRAINING_IPC_CHANNEL, message);
  return id;
}
