import { CoreTrainerApis } from '../../trainer/store/apis/standalone-app-apis.ts';

/** The callback is called at once with an empty text, and again when the main process has answered. */
export const sendToMain = <Answer>(
  message: { action: string; [field: string]: unknown },
  callback?: (answer: Answer | '') => void,
): void => CoreTrainerApis.runtime.sendMessage(message, callback);
