/*
 * Translates what the person does on the mirrored screen into messages for the main process. Most
 * handlers just wrap their input in a typed message and send it, without waiting for a result.
 * Opening the app and selecting an area first put an overlay on the screen through the store.
 * Picking an element sends no message from here: it dispatches an action with the element and its
 * bounds.
 */
import type { Dispatch } from '../../trainer/store/action.ts';
import { identifyAndPopulateMobileTargetInfo } from '../../trainer/store/actions/mobile.ts';
import { stepInfoCaptureStartMessage } from '../shared/actions.ts';
import { type MobileTrainingMessage, MobileTrainingMessageTypes as Type } from '../shared/messages.ts';
import { MOBILE_TRAINING_IPC_CHANNEL } from '../shared/vocabulary.ts';
import type { RecordingEventHandlers } from './device/types.ts';

const send = (message: MobileTrainingMessage): void =>
  window.desktopApi.send(MOBILE_TRAINING_IPC_CHANNEL, message);

/** What the person does on the device reaches it through the main process. */
export function deviceGestures(dispatch: Dispatch): Required<RecordingEventHandlers> {
  /** These gestures leave it to the window to cover the screen. */
  const cover = (overlayTextKey: string, type: Type) =>
    dispatch(stepInfoCaptureStartMessage({ overlayTextKey, showSpinner: true }, type));
  return {
    onTapEventFunc: info => send({ type: Type.TAP, info }),
    onLongPressFunc: info => send({ type: Type.LONG_PRESS, info }),
    onScrollFunc: info => send({ type: Type.SCROLL, info }),
    onEnterTextEventFunc: ({ text }) => send({ type: Type.ENTER_TEXT, text }),
    onHideKeyboardFunc: () => send({ type: Type.HIDE_KEYBOARD }),
    onNavigateBackFunc: () => send({ type: Type.NAVIGATE_BACK }),
    onNavigateHomeFunc: () => send({ type: Type.NAVIGATE_HOME }),
    onOpenOriginalApp() {
      // Covers the screen before the message leaves, so the overlay is already open when its end
      // is announced.
      cover('trainer.mobile.overlay.opening.app.text', Type.OPEN_APP);
      send({ type: Type.OPEN_APP });
    },
    onReInitAppFunc: () => send({ type: Type.REINITIALIZE_APP }),
    onSetOrientationFunc: () => send({ type: Type.SET_ORIENTATION }),
    onSelectFunc(selection) {
      // An area and an element are told apart by the presence of the `area` key; the return below
      // keeps an area from reaching the element code.
      if ('area' in selection) {
        // Its end is announced as that of a scroll.
        cover('trainer.mobile.overlay.finding.area.text', Type.SCROLL);
        // The message type differs from the overlay's on purpose: an end looks for an overlay of
        // its own type and otherwise closes the newest one, which may be another.
        send({ type: Type.SELECT_AREA_FOR_VISUAL_FIND, info: selection.area });
        return;
      }
      const { element, coordinatesWithinElement } = selection;
      const { x, y, width, height } = element;
      const bounds = { x, y, width, height };
      // The picked element goes in as a list of one, the only candidate, with just its four
      // measures as bounds.
      dispatch(identifyAndPopulateMobileTargetInfo([element], coordinatesWithinElement, bounds));
    },
  };
}
