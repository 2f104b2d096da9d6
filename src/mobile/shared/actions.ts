/*
 * Builds the plain action objects that tell the store about a mobile training session: the device,
 * its screen and keyboard, the selection, the connection and the progress of a start. The creators
 * neither check nor keep anything; each puts its arguments under fixed keys beside a type from one
 * of three enums. Whoever reads an action depends on these keys, so renaming one means changing
 * its readers as well. Several creators accept undefined, which is how a value is taken back.
 */
import type { MobileTrainingInfo } from '../../api/models/index.ts';
import type { MobileTrainingMessageTypes } from './messages.ts';
import type { PageSourceAndElementsMap, PageSourceElement } from './page-source.ts';
import type {
  Bounds,
  CaptureOverlayOptions,
  DeviceConnectionState,
  MobileDeviceDetails,
  MobileScrollState,
  MobileTrainingState,
  Size,
} from './state.ts';
import type { MobileTrainingAlertType, Orientation, OverlayHighlightType } from './vocabulary.ts';

/**
 * Each value repeats its key, so an action shows its meaning when logged, and reordering the
 * members changes nothing, as it would with numbered ones.
 */
export enum MobileSessionActionTypeNames {
  STEP_INFO_CAPTURE_START = 'STEP_INFO_CAPTURE_START',
  STEP_INFO_CAPTURE_END = 'STEP_INFO_CAPTURE_END',
  SET_MOBILE_DEVICE_DETAILS = 'SET_MOBILE_DEVICE_DETAILS',
  SET_MOBILE_WINDOW_SIZE = 'SET_MOBILE_WINDOW_SIZE',
  SET_MOBILE_ELEMENT_INTERACTION_INFO = 'SET_MOBILE_ELEMENT_INTERACTION_INFO',
  SET_MOBILE_LAST_FIND_CANDIDATES_INFO = 'SET_MOBILE_LAST_FIND_CANDIDATES_INFO',
  SET_MOBILE_ORIENTATION = 'SET_MOBILE_ORIENTATION',
  SET_PLACEHOLDER_MOBILE_IMAGE = 'SET_PLACEHOLDER_MOBILE_IMAGE',
  SET_MOBILE_ELEMENT_SELECTION_HIGHLIGHT = 'SET_MOBILE_ELEMENT_SELECTION_HIGHLIGHT',
  SET_MOBILE_KEYBOARD_STATE = 'SET_MOBILE_KEYBOARD_STATE',
  SET_MOBILE_DEVICE_CONNECTION_STATE = 'SET_MOBILE_DEVICE_CONNECTION_STATE',
  SET_MOBILE_DEVICE_TRAINING_INFO = 'SET_MOBILE_DEVICE_TRAINING_INFO',
  SET_MOBILE_TRAINING_INFO = 'SET_MOBILE_TRAINING_INFO',
  SET_MOBILE_CLOUD_TRAINING_SESSION = 'SET_MOBILE_CLOUD_TRAINING_SESSION',
  SET_MOBILE_SOURCE_HAS_WEBVIEWS = 'SET_MOBILE_SOURCE_HAS_WEBVIEWS',
  SET_MOBILE_INITIALIZATION_STATUS = 'SET_MOBILE_INITIALIZATION_STATUS',
  SET_MOBILE_INITIALIZATION_INFO = 'SET_MOBILE_INITIALIZATION_INFO',
  SET_MOBILE_TRAINING_PORTS = 'SET_MOBILE_TRAINING_PORTS',
}
/**
 * A short name for the enum object, for use as a value only; it can't be used as a type.
 */
const Session = MobileSessionActionTypeNames;

export enum MobileTrainingActionTypeNames {
  SET_MOBILE_TRAINING_ALERT = 'SET_MOBILE_TRAINING_ALERT',
  SET_MOBILE_SCROLL = 'SET_MOBILE_SCROLL',
}

export enum MobileUIActionTypeNames {
  SET_MOBILE_SHOW_HIGHLIGHTING_FOR_OUT_OF_BOUND_ELEMENTS = 'SET_MOBILE_SHOW_HIGHLIGHTING_FOR_OUT_OF_BOUND_ELEMENTS',
}

/** The screen is covered with a text; the end with the same type uncovers it. */
export const stepInfoCaptureStartMessage = (
  options: CaptureOverlayOptions,
  triggeringType?: MobileTrainingMessageTypes,
) => ({ type: Session.STEP_INFO_CAPTURE_START, options, triggeringType });
/**
 * Should be given the same triggering type as the start it belongs to. Without one, the key is
 * still there and holds undefined.
 */
export const stepInfoCaptureEndMessage = (triggeringType?: MobileTrainingMessageTypes) => ({
  type: Session.STEP_INFO_CAPTURE_END,
  triggeringType,
});

export const setMobileDeviceDetails = (deviceDetails: MobileDeviceDetails) => ({
  type: Session.SET_MOBILE_DEVICE_DETAILS,
  deviceDetails,
});
export const setMobileWindowSize = (windowSize: Size) => ({
  type: Session.SET_MOBILE_WINDOW_SIZE,
  windowSize,
});
export const setMobileOrientation = (orientation: Orientation) => ({
  type: Session.SET_MOBILE_ORIENTATION,
  orientation,
});

/** What the gesture under way is about, until it is over. */
export const setMobileElementInteractionInfo = (
  elementInteractionInfo: MobileTrainingState['elementInteractionInfo'],
) => ({ type: Session.SET_MOBILE_ELEMENT_INTERACTION_INFO, elementInteractionInfo });
/**
 * Uses the same action type with undefined, so a reducer needs no second case for clearing.
 */
export const clearMobileElementInteractionInfo = () => setMobileElementInteractionInfo(undefined);
/**
 * Takes the whole list at once; an empty array says that there are no candidates.
 */
export const setMobileLastFindCandidates = (lastFindCandidates: PageSourceElement[]) => ({
  type: Session.SET_MOBILE_LAST_FIND_CANDIDATES_INFO,
  lastFindCandidates,
});

/** What else is known of the selection; what is not given stays. */
type SelectionData = Partial<PageSourceAndElementsMap> & {
  overlayHighlightType?: OverlayHighlightType;
};
/** Switches the boxes over the screen on or off; the element and the candidates are JSON texts. */
export const setMobileElementSelectionState = (
  isSelecting: boolean,
  element = '',
  candidates = '',
  data: SelectionData = {},
) => ({ type: Session.SET_MOBILE_ELEMENT_SELECTION_HIGHLIGHT, isSelecting, element, candidates, data });
/**
 * A setting of its own, apart from the selection: it carries only the flag and leaves the element
 * and its candidates out.
 */
export const setMobileShowElementHighlightingForOutOfBoundElements = (active: boolean) => ({
  type: MobileUIActionTypeNames.SET_MOBILE_SHOW_HIGHLIGHTING_FOR_OUT_OF_BOUND_ELEMENTS,
  active,
});
export const setMobileSourceHasWebViewsState = (sourceHasWebViews: boolean) => ({
  type: Session.SET_MOBILE_SOURCE_HAS_WEBVIEWS,
  sourceHasWebViews,
});

/**
 * Unknown details are left out instead of being set to undefined: (true) gives { isShown: true },
 * and (true, undefined, false) gives { isShown: true, isSecure: false }. That is why isSecure is
 * compared with undefined, as a plain truth test would lose a known false.
 */
export const setMobileKeyboardState = (isShown: boolean, bounds?: Bounds, isSecure?: boolean) => ({
  type: Session.SET_MOBILE_KEYBOARD_STATE,
  keyboard: { isShown, ...(bounds && { bounds }), ...(isSecure !== undefined && { isSecure }) },
});

/** Of the device's scroll steps; without a record none is being trained again. */
export const setMobileScrollState = (scroll?: MobileScrollState) => ({
  type: MobileTrainingActionTypeNames.SET_MOBILE_SCROLL,
  scroll,
});
/**
 * Called without an argument, it sends undefined as the alert type, so no alert is named.
 */
export const setMobileTrainingAlertType = (trainingAlertType?: MobileTrainingAlertType) => ({
  type: MobileTrainingActionTypeNames.SET_MOBILE_TRAINING_ALERT,
  trainingAlertType,
});

export const setMobileDeviceConnectionState = (connection: DeviceConnectionState) => ({
  type: Session.SET_MOBILE_DEVICE_CONNECTION_STATE,
  connection,
});
/**
 * Easily confused with the next creator: this one carries a part of the training state, the next
 * one the record as the API models it, and they have separate action types.
 */
export const setMobileDeviceTrainingInfo = (
  deviceTrainingInfo: MobileTrainingState['deviceTrainingInfo'],
) => ({ type: Session.SET_MOBILE_DEVICE_TRAINING_INFO, deviceTrainingInfo });
export const setMobileTrainingInfo = (trainingInfo: MobileTrainingInfo) => ({
  type: Session.SET_MOBILE_TRAINING_INFO,
  trainingInfo,
});
/**
 * The type is taken from the state itself, so a change to the ports there is checked here by the
 * compiler.
 */
export const setMobileTrainingPorts = (ports: MobileTrainingState['ports']) => ({
  type: Session.SET_MOBILE_TRAINING_PORTS,
  ports,
});

/** The device of the service, with the time at which it goes away. */
export const updateMobileCloudTrainingSession = (
  sessionId: string | undefined,
  sessionExpirationTime: number | undefined,
  sessionCanBeExtended: boolean,
) => ({
  type: Session.SET_MOBILE_CLOUD_TRAINING_SESSION,
  sessionId,
  sessionExpirationTime,
  sessionCanBeExtended,
});

/** While the device starts: the key of a text, and a percentage. */
export const setMobileInitializationInfo = (messageKey: string, progress: number) => ({
  type: Session.SET_MOBILE_INITIALIZATION_INFO,
  initialization: { messageKey, progress },
});
/**
 * Separate from the text and percentage above: it goes under another key with its own action type,
 * so sending one does not send the other. Undefined stands for no status.
 */
export const setMobileInitializationStatus = (initializationStatus: string | undefined) => ({
  type: Session.SET_MOBILE_INITIALIZATION_STATUS,
  initializationStatus,
});
/**
 * Typed after the state's own field, so whatever that field allows can be passed here.
 */
export const setPlaceholderMobileImage = (placeholderImage: MobileTrainingState['placeholderImage']) => ({
  type: Session.SET_PLACEHOLDER_MOBILE_IMAGE,
  placeholderImage,
});
