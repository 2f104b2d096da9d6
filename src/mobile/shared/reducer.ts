/*
 * Computes the next mobile state of a training session from the current one and an action. A
 * caller looks up the action's type in the exported table and runs the function found there, which
 * returns a new object and leaves the old state as it was. Plain assignments are generated from a
 * list of field names; only the overlays, the element selection and the out-of-bounds switch have
 * code of their own. Overlays form a list to which a start appends and from which an end removes
 * one, so both depend on its order.
 */
import {
  MobileSessionActionTypeNames as Session,
  type stepInfoCaptureEndMessage,
  type stepInfoCaptureStartMessage,
  MobileTrainingActionTypeNames as Training,
  MobileUIActionTypeNames as UI,
} from './actions.ts';
import type { MobileTrainingState } from './state.ts';
import { OverlayHighlightType } from './vocabulary.ts';

/**
 * Builds a new object on each call, so two sessions never share the nested lists. Optional fields
 * are left out, which reads as not known yet.
 */
export const getMobileTrainingInitialState = (): MobileTrainingState => ({
  elementSelection: {
    isSelecting: false,
    overlayHighlightType: OverlayHighlightType.All,
    element: '',
    candidates: '',
  },
  showHighlightingForOutOfBoundElements: false,
  sourceHasWebViews: false,
  stepInfoCapture: { steps: [], inProgress: false },
  lastFindCandidates: [],
  keyboard: { isShown: false },
});

// biome-ignore lint/suspicious/noExplicitAny: each reads the fields of its own action
type Reduction = (state: MobileTrainingState, action: any) => MobileTrainingState;

/** The fields that an action sets. One that it does not carry is cleared: on the way to a window, what is undefined gets lost. */
const fieldsSet: Readonly<Record<string, readonly (keyof MobileTrainingState)[]>> = {
  [Session.SET_MOBILE_DEVICE_DETAILS]: ['deviceDetails'],
  [Session.SET_MOBILE_WINDOW_SIZE]: ['windowSize'],
  [Session.SET_MOBILE_ORIENTATION]: ['orientation'],
  [Session.SET_PLACEHOLDER_MOBILE_IMAGE]: ['placeholderImage'],
  [Session.SET_MOBILE_ELEMENT_INTERACTION_INFO]: ['elementInteractionInfo'],
  [Session.SET_MOBILE_LAST_FIND_CANDIDATES_INFO]: ['lastFindCandidates'],
  [Session.SET_MOBILE_KEYBOARD_STATE]: ['keyboard'],
  [Session.SET_MOBILE_DEVICE_CONNECTION_STATE]: ['connection'],
  [Session.SET_MOBILE_DEVICE_TRAINING_INFO]: ['deviceTrainingInfo'],
  [Session.SET_MOBILE_TRAINING_INFO]: ['trainingInfo'],
  [Session.SET_MOBILE_CLOUD_TRAINING_SESSION]: ['sessionId', 'sessionExpirationTime', 'sessionCanBeExtended'],
  [Session.SET_MOBILE_SOURCE_HAS_WEBVIEWS]: ['sourceHasWebViews'],
  [Session.SET_MOBILE_INITIALIZATION_STATUS]: ['initializationStatus'],
  [Session.SET_MOBILE_INITIALIZATION_INFO]: ['initialization'],
  [Session.SET_MOBILE_TRAINING_PORTS]: ['ports'],
  [Training.SET_MOBILE_TRAINING_ALERT]: ['trainingAlertType'],
  [Training.SET_MOBILE_SCROLL]: ['scroll'],
};

/**
 * A field the action lacks still gets a key with the value undefined, and the spread writes that
 * over the old value. A cloud session action with only `sessionId` thus also wipes the expiration
 * time and `sessionCanBeExtended`.
 */
const taking =
  (fields: readonly string[]): Reduction =>
  (state, action) => ({ ...state, ...Object.fromEntries(fields.map(field => [field, action[field]])) });

/**
 * Appends at the end, which keeps the oldest overlay first; closing by type relies on that order.
 * The same type may be open more than once.
 */
function setInfoCaptureStart(
  state: MobileTrainingState,
  { options, triggeringType }: ReturnType<typeof stepInfoCaptureStartMessage>,
): MobileTrainingState {
  // Without a type the entry gets no `triggeringType` key at all, since spreading undefined adds
  // nothing.
  const entry = { ...options, ...(triggeringType && { triggeringType }) };
  return {
    ...state,
    stepInfoCapture: { steps: [...state.stepInfoCapture.steps, entry], inProgress: true },
  };
}

/** Closes the oldest overlay of the type; one that nobody has opened closes the newest of all. */
function setInfoCaptureEnd(
  state: MobileTrainingState,
  { triggeringType }: Partial<ReturnType<typeof stepInfoCaptureEndMessage>>,
): MobileTrainingState {
  const { steps } = state.stepInfoCapture;
  const wanted = triggeringType?.toLowerCase();
  // An end without a type matches an entry without one, because both sides are then undefined.
  const match = steps.findIndex(entry => entry.triggeringType?.toLowerCase() === wanted);
  // With tap and scroll open, an end for open_app finds no match (-1) and closes index 1, the
  // scroll. With nothing open the index is -1, so the filter removes nothing.
  const closed = match < 0 ? steps.length - 1 : match;
  const open = steps.filter((_, at) => at !== closed);
  return { ...state, stepInfoCapture: { steps: open, inProgress: open.length > 0 } };
}

/** The mobile side of a session, by action type. */
export const mobileCases: Readonly<Record<string, Reduction>> = {
  [Session.STEP_INFO_CAPTURE_START]: setInfoCaptureStart,
  [Session.STEP_INFO_CAPTURE_END]: setInfoCaptureEnd,
  // The order of the spreads matters: `data` may replace the highlight type or page source, and
  // what it omits stays, but the three named fields win over both.
  [Session.SET_MOBILE_ELEMENT_SELECTION_HIGHLIGHT]: (state, { isSelecting, element, candidates, data }) => ({
    ...state,
    elementSelection: { ...state.elementSelection, ...data, isSelecting, element, candidates },
  }),
  [UI.SET_MOBILE_SHOW_HIGHLIGHTING_FOR_OUT_OF_BOUND_ELEMENTS]: (state, { active }) => ({
    ...state,
    showHighlightingForOutOfBoundElements: active,
  }),
  ...Object.fromEntries(Object.entries(fieldsSet).map(([type, fields]) => [type, taking(fields)])),
};
