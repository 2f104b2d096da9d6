import type { MobileTrainingInfo } from '../../api/models/index.ts';
import type { ScrollStepDescriptor } from '../../model/steps/script/index.ts';
import type { MobileTrainingMessageTypes } from './messages.ts';
import type { PageSourceElement, PageSourceElementsMap } from './page-source.ts';
import type {
  CaptureFindInfoTimeoutAction,
  MobileTrainingAlertType,
  Orientation,
  OverlayHighlightType,
} from './vocabulary.ts';

export interface Size {
  width: number;
  height: number;
}

export interface Bounds extends Size {
  x: number;
  y: number;
}

export interface MobileDeviceDetails {
  /** "Android" or "iOS", as the automation server writes it. */
  platformName: string;
  platformVersion?: string;
  sdkVersion?: string;
  /** Of the status bar, in the device's unit. */
  statBarHeight?: number;
  /** What the app has of the screen, in pixels of a screenshot. */
  viewportRect?: { left: number; top: number; width: number; height: number };
  /** Pixels of a screenshot for each unit in which the page source measures: 1 on Android. */
  pixelRatio?: number;
}

/** The text over the mirrored screen while the device is busy. */
export interface CaptureOverlayOptions {
  overlayTextKey: string;
  showSpinner: boolean;
  /** Only on the notice that the page source took too long. */
  dismissAction?: CaptureFindInfoTimeoutAction;
}

export interface StepInfoCaptureEntry extends CaptureOverlayOptions {
  /** None: the page source is read. */
  triggeringType?: MobileTrainingMessageTypes;
}

interface MobileElementSelection {
  /** The person picks an element: the screen shows boxes. */
  isSelecting: boolean;
  overlayHighlightType: OverlayHighlightType;
  /** As JSON text, empty without one: the picked element, and all that lay under the pointer. */
  element: string;
  candidates: string;
  pageSourceElementsMap?: PageSourceElementsMap;
  pageSourceString?: string;
}

export interface MobileScrollState {
  isEditingScrollStep: boolean;
  /** The next scroll on the screen goes into the form's step. */
  isRetrainingScroll: boolean;
  /** Scrolls on the screen do nothing. */
  preventScroll: boolean;
  stepDescriptor?: ScrollStepDescriptor;
}

export interface MobileKeyboardState {
  isShown: boolean;
  /** In the device's unit; Android tells none. */
  bounds?: Bounds;
  /** What is typed goes into a password field; unknown without a keyboard. */
  isSecure?: boolean;
}

/** "lost": the device answers no more. The steps stay. */
export type DeviceConnectionState = 'connecting' | 'connected' | 'lost';

/** The mobile side of a training session, in the `training` slice. */
export interface MobileTrainingState {
  deviceDetails?: MobileDeviceDetails;
  /** The local device: an Android emulator by `avdName`, an iOS simulator by `name`. */
  deviceTrainingInfo?: { avdName?: string; name?: string };
  /** What the saved test remembers of the device and the app. */
  trainingInfo?: MobileTrainingInfo;
  /** Of the device's window, in the device's unit. */
  windowSize?: Size;
  orientation?: Orientation;
  connection?: DeviceConnectionState;
  elementSelection: MobileElementSelection;
  showHighlightingForOutOfBoundElements: boolean;
  sourceHasWebViews: boolean;
  /** The overlays that are open, the oldest first. */
  stepInfoCapture: { steps: StepInfoCaptureEntry[]; inProgress: boolean };
  /** The element that the gesture under way is about. */
  elementInteractionInfo?: { element: PageSourceElement; coordinatesWithinElement: unknown };
  /** What lay under the last gesture, the chosen element first. */
  lastFindCandidates: PageSourceElement[];
  keyboard: MobileKeyboardState;
  scroll?: MobileScrollState;
  trainingAlertType?: MobileTrainingAlertType;
  /** Until the device can be used: a text and a percentage. */
  initialization?: { messageKey: string; progress: number };
  /** The service's word for how far its device is. */
  initializationStatus?: string;
  placeholderImage?: 'phone' | 'tablet';
  ports?: { ios: number; android: number };
  /** A device of the service, and when it goes away, in milliseconds since the epoch. */
  sessionId?: string;
  sessionExpirationTime?: number;
  sessionCanBeExtended?: boolean;
}
