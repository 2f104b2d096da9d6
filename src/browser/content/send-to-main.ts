import { CoreTrainerApis } from '../../trainer/store/apis/standalone-app-apis.ts';

/** The callback is called at once with an empty text, and again when the main process has answered. */
export const sendToMain = (
  message: { action: string; [field: string]: unknown },
  callback?: (answer: any) => void,
): void => CoreTrainerApis.runtime.sendMessage(message, callback);
