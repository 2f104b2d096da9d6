import type { ScreenPoint, Swipe } from '../../model/steps/script/index.ts';
import type { MobileClickPoint } from './geometry.ts';
import type { Orientation } from './vocabulary.ts';

export enum MobileTrainingMessageTypes {
  ENTER_TEXT = 'enter_text',
  HIDE_KEYBOARD = 'hide_keyboard',
  GET_CURRENT_PACKAGE_INFO = 'get-current-package-info',
  LONG_PRESS = 'long_press',
  NAVIGATE_BACK = 'navigate_back',
  NAVIGATE_HOME = 'navigate_home',
  OPEN_APP = 'open_app',
  REINITIALIZE_APP = 'reinitialize_app',
  SCROLL = 'scroll',
  SET_ORIENTATION = 'set_orientation',
  TAP = 'tap',
  SELECT_AREA_FOR_VISUAL_FIND = 'select_area_for_visual_find',
  TEST_VISUAL_FIND_PROMPT = 'test_visual_find_prompt',
}

type Type = typeof MobileTrainingMessageTypes;

/** An area of the screen as fractions of its size. */
export interface ScreenArea extends ScreenPoint {
  widthPercent: number;
  heightPercent: number;
}

/** What each message carries beside its type. */
interface MobileTrainingMessageFields {
  [MobileTrainingMessageTypes.ENTER_TEXT]: { text: string };
  [MobileTrainingMessageTypes.HIDE_KEYBOARD]: object;
  /** The one message that is answered, with {id}: it is invoked, the others are sent. */
  [MobileTrainingMessageTypes.GET_CURRENT_PACKAGE_INFO]: object;
  [MobileTrainingMessageTypes.LONG_PRESS]: { info: MobileClickPoint };
  [MobileTrainingMessageTypes.NAVIGATE_BACK]: object;
  [MobileTrainingMessageTypes.NAVIGATE_HOME]: object;
  [MobileTrainingMessageTypes.OPEN_APP]: { packageName?: string };
  [MobileTrainingMessageTypes.REINITIALIZE_APP]: object;
  [MobileTrainingMessageTypes.SCROLL]: { info: Swipe };
  /** Without an orientation the device turns to its other one. */
  [MobileTrainingMessageTypes.SET_ORIENTATION]: { info?: { orientation?: Orientation } };
  [MobileTrainingMessageTypes.TAP]: { info: MobileClickPoint };
  [MobileTrainingMessageTypes.SELECT_AREA_FOR_VISUAL_FIND]: { info: ScreenArea };
  [MobileTrainingMessageTypes.TEST_VISUAL_FIND_PROMPT]: { findPrompt: string };
}

export type MobileTrainingMessageOf<Kind extends MobileTrainingMessageTypes> = {
  type: Kind;
} & MobileTrainingMessageFields[Kind];

export type MobileTrainingMessage = {
  [Name in keyof Type]: MobileTrainingMessageOf<Type[Name]>;
}[keyof Type];
