/*
 * Receives the messages of the mobile training window and passes each to the handler for its type.
 * One function serves both the messages that are sent and those that expect an answer. Every
 * message waits for the latest text entry before it, whose promise is kept in `typing`; other
 * gestures do not wait for one another.
 */
import { handleLocalPage, onLocalPage } from '../../../shell/handlers/local-page-channels.ts';
import {
  type MobileTrainingMessage,
  type MobileTrainingMessageOf,
  MobileTrainingMessageTypes as Type,
} from '../../shared/messages.ts';
import { MOBILE_TRAINING_IPC_CHANNEL } from '../../shared/vocabulary.ts';
import { answerMobileConsole } from '../window/connection-log.ts';
import * as device from './device-gestures.ts';
import * as elements from './element-gestures.ts';
import { handleGetCurrentPackageInfo } from './foreground-app.ts';
import { handleTestPrompt, handleVisualFindSelect } from './visual-find.ts';

/**
 * The mapped type demands a handler for each message type, so a type added without one does not
 * compile.
 */
const handlers: { [Kind in Type]: (message: MobileTrainingMessageOf<Kind>) => Promise<unknown> } = {
  [Type.TAP]: elements.handleTap,
  [Type.LONG_PRESS]: elements.handleLongPress,
  [Type.ENTER_TEXT]: elements.handleEnterText,
  [Type.HIDE_KEYBOARD]: device.handleHideKeyboard,
  [Type.NAVIGATE_BACK]: device.handleNavigateBack,
  [Type.NAVIGATE_HOME]: device.handleNavigateHome,
  [Type.OPEN_APP]: device.handleOpenApp,
  [Type.REINITIALIZE_APP]: device.handleReinitializeApp,
  [Type.SCROLL]: device.handleScroll,
  [Type.SET_ORIENTATION]: device.handleSetOrientation,
  [Type.SELECT_AREA_FOR_VISUAL_FIND]: handleVisualFindSelect,
  [Type.TEST_VISUAL_FIND_PROMPT]: handleTestPrompt,
  [Type.GET_CURRENT_PACKAGE_INFO]: handleGetCurrentPackageInfo,
};

/** A text goes into the field that has the focus, which the next gesture may take away. */
let typing: Promise<unknown> = Promise.resolve();

async function handle(message: MobileTrainingMessage): Promise<unknown> {
  // An own key is required, so that an inherited name such as `toString` does not pass as a
  // gesture.
  if (!Object.hasOwn(handlers, message.type)) {
    throw new Error(`The device has no gesture "${message.type}".`);
  }
  const work = typing.then(() => handlers[message.type](message as never));
  // Only the promise that later messages wait for swallows the failure; the sender still gets it
  // through `work`. Without the catch, one failed entry would reject the messages after it.
  if (message.type === Type.ENTER_TEXT) typing = work.catch(() => {});
  return work;
}

/** What people do on the mirrored screen is sent; what the window wants to know of the device is asked. */
export function answerMobileWindow(): void {
  onLocalPage(MOBILE_TRAINING_IPC_CHANNEL, handle);
  handleLocalPage(MOBILE_TRAINING_IPC_CHANNEL, handle);
  answerMobileConsole();
}
