import type { Dispatch } from '../../trainer/store/action.ts';
import { identifyAndPopulateMobileTargetInfo } from '../../trainer/store/actions/mobile.ts';
import { type MobileTrainingMessage, MobileTrainingMessageTypes as Type } from '../shared/messages.ts';
import { MOBILE_TRAINING_IPC_CHANNEL } from '../shared/vocabulary.ts';
import type { RecordingEventHandlers } from './device/types.ts';

const send = (message: MobileTrainingMessage): void =>
  window.desktopApi.send(MOBILE_TRAINING_IPC_CHANNEL, message);

/** What the person does on the device reaches it through the main process. */
export const deviceGestures = (dispatch: Dispatch): Required<RecordingEventHandlers> => ({
  onTapEventFunc: info => send({ type: Type.TAP, info }),
  onLongPressFunc: info => send({ type: Type.LONG_PRESS, info }),
  onScrollFunc: info => send({ type: Type.SCROLL, info }),
  onEnterTextEventFunc: ({ text }) => send({ type: Type.ENTER_TEXT, text }),
  onHideKeyboardFunc: () => send({ type: Type.HIDE_KEYBOARD }),
  onNavigateBackFunc: () => send({ type: Type.NAVIGATE_BACK }),
  onNavigateHomeFunc: () => send({ type: Type.NAVIGATE_HOME }),
  onOpenOriginalApp: () => send({ type: Type.OPEN_APP }),
  onReInitAppFunc: () => send({ type: Type.REINITIALIZE_APP }),
  onSetOrientationFunc: () => send({ type: Type.SET_ORIENTATION }),
  onSelectFunc(selection) {
    if ('area' in selection) {
      send({ type: Type.SELECT_AREA_FOR_VISUAL_FIND, info: selection.area });
      return;
    }
    const { element, coordinatesWithinElement } = selection;
    const { x, y, width, height } = element;
    const bounds = { x, y, width, height };
    dispatch(identifyAndPopulateMobileTargetInfo([element], coordinatesWithinElement, bounds));
  },
});
