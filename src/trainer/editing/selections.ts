import type { Middleware } from 'redux';
import { RollbarUtil } from '../../model/page/index.ts';
import { normalizeLocationAttributes } from '../../model/steps/index.ts';
import { trainerPorts } from '../host/ports.ts';
import { trainingContext } from '../host/training-context.ts';
import { tellWhenRecordingFails } from '../recording/failed-recording.ts';
import { recordTrainedStep } from '../recording/record-trained-step.ts';
import type { ActionOf, StoreAction, Thunk } from '../store/action.ts';
import { assertAgainstCookie, assertAgainstLocation } from '../store/actions/assertions.ts';
import {
  type ConfiguredFind,
  highlightRepeatedElements,
  submitRepeatedElementConfiguration,
} from '../store/actions/find-configuration.ts';
import { clearMobileElementHighlight, pickOnDevice } from '../store/actions/mobile.ts';
import { backgroundGetCookiesForCreateVariable } from '../store/actions/variables.ts';
import {
  activateSelectionMessage,
  deactivateSelectionMessage,
  queryOverlayMessage,
} from '../store/apis/content-actions.ts';
import { createHoverXpathToIndexMessage } from '../store/apis/reducer-updates.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { answer } from '../store/background-requests.ts';
import type { SelectionRepeat } from '../store/find-configuration/search-result.ts';
import { isMobileTrainingSession } from '../store/selectors.ts';
import { recordHovers, resetHovers } from '../store/slices/hover.ts';
import {
  type activateSelection,
  type PageCookie,
  promptSelectionIntent,
  SelectionActionTypes,
  SelectionPhase,
  type SelectionTarget,
  setCookieOptions,
  setSelectionTarget,
  setSelectionTargetBackground,
} from '../store/slices/selections.ts';
import { setVariableCookies } from '../store/slices/variables.ts';
import type { RootState } from '../store/state.ts';

/** The path that the pointer took becomes steps, ahead of the click or key press that the page reports next. */
const placeHovers = (): Thunk => (dispatch, getState) => {
  for (const { context: sourceEventTimeStamp, razarevoFrameInfo: frame, ...hover } of getState().hover
    .hoverSequence) {
    const context = frame && { frameId: frame.frameId, tabId: frame.pageId };
    tellWhenRecordingFails(recordTrainedStep({ ...hover, sourceEventTimeStamp }, context));
  }
  dispatch(resetHovers());
  // Else the pages take the next hover over the same element for a way back.
  CoreTrainerApis.trainerEventChannel.emitEvent(createHoverXpathToIndexMessage({}));
};

/** While the user is asked which element was meant, the question stays. */
const takeSelectionTarget =
  ({ target }: { target: SelectionTarget }): Thunk =>
  (dispatch, getState) => {
    const isAsked = getState().selections.phase === SelectionPhase.INTENT;
    dispatch(isAsked ? promptSelectionIntent(target) : setSelectionTarget(target));
  };

/** The assertions and variables that follow are about the element that was meant, not about the picked one. */
const takeConfiguredFind =
  ({ find = {} }: { find?: Partial<ConfiguredFind> }): Thunk =>
  (dispatch, getState) => {
    const { target } = getState().selections;
    const { selectorSearchResult, findDescriptor } = find;
    const meant = selectorSearchResult?.selectionRepeats?.find(
      (repeat: SelectionRepeat) => repeat.targetSelector.uuid === findDescriptor?.selector?.uuid,
    );
    const availableAttrProps = meant?.availableAttrProps ?? target.availableAttrProps;
    dispatch(setSelectionTarget({ ...target, ...find, availableAttrProps }));
  };

const highlightInPage =
  ({ elementHighlights }: { elementHighlights: object[] }): Thunk<Promise<void>> =>
  async (_, getState) => {
    const { target } = getState().selections;
    const { tabId, frameId } = target.contextInfo ?? {};
    // The paths of the elements mean others in other frames.
    if (tabId == null || frameId === undefined) return;
    const group = { ...target, selectionType: 'element_group', elementHighlights };
    await trainingContext.sendMessageToTabAndFrame(queryOverlayMessage(group), tabId, frameId);
  };

/** What is checked of the address starts with what it is now. */
const offerAddress = (): Thunk<Promise<void>> => async dispatch => {
  const url = await trainerPorts().testBrowser.address();
  dispatch(
    setSelectionTarget({
      selectionType: 'location',
      listener: 'location',
      findDescriptor: { type: 'location', url },
      url,
      availableAttrProps: URL.canParse(url) ? normalizeLocationAttributes(new URL(url)) : {},
    }),
  );
};

const withCookies =
  (take: (cookies: PageCookie[]) => StoreAction) => (): Thunk<Promise<void>> => async dispatch => {
    dispatch(take(await trainerPorts().testBrowser.cookies()));
  };

export function answerSelectionRequests(): void {
  answer(recordHovers, placeHovers);
  answer(setSelectionTargetBackground, takeSelectionTarget);
  answer(submitRepeatedElementConfiguration, takeConfiguredFind);
  answer(highlightRepeatedElements, highlightInPage);
  answer(assertAgainstLocation, offerAddress);
  answer(assertAgainstCookie, withCookies(setCookieOptions));
  answer(backgroundGetCookiesForCreateVariable, withCookies(setVariableCookies));
}

/** What a page is told that loads while an element is being picked; else the next click would be a real one. */
export function presentSelectionMessage({ selections }: RootState): object | undefined {
  const { displayingOverlay, phase, mode = '', target } = selections;
  if (!displayingOverlay) return undefined;
  return phase === SelectionPhase.INTENT ? queryOverlayMessage(target) : activateSelectionMessage(mode);
}

const picks: readonly string[] = [
  SelectionActionTypes.SET_SELECTION_TARGET,
  SelectionActionTypes.PROMPT_SELECTION_INTENT,
];

/** Every action passes by; only those that activate a selection have more than a type. */
type Activation = ActionOf<typeof activateSelection>;

/** The pages of the test browser, or the mirrored device, let the user pick an element as long as a form asks for one. */
export const tellPagesOfSelection: Middleware =
  ({ dispatch, getState }) =>
  next =>
  dispatched => {
    const state = (): RootState => getState();
    const wasPicking = state().selections.displayingOverlay;
    const result = next(dispatched);
    if (isMobileTrainingSession(state())) dispatch(followOnDevice(dispatched as Activation) as never);
    else {
      const { type, mode } = dispatched as Activation;
      if (type === SelectionActionTypes.ACTIVATE_SELECTION) tellPages(activateSelectionMessage(mode));
      else if (wasPicking && !state().selections.displayingOverlay) tellPages(deactivateSelectionMessage());
      // The form that asked for the element goes on, and looks as if it had the keyboard.
      const isPicked = wasPicking && picks.includes(type);
      if (isPicked && state().selections.phase !== SelectionPhase.SKIP_FORM) {
        trainerPorts().trainerWindow.focus();
      }
    }
    return result;
  };

const endsOfSelection: readonly string[] = [
  SelectionActionTypes.CANCEL_SELECTION,
  SelectionActionTypes.COMPLETE_SELECTION,
];

/** What was picked stays marked as long as its form is open. */
const followOnDevice =
  ({ type, overlayHighlightType, timeoutDismissAction }: Activation): Thunk =>
  (dispatch, getState) => {
    const { isSelecting, element } = getState().training.mobile.elementSelection;
    if (type === SelectionActionTypes.ACTIVATE_SELECTION) {
      dispatch(pickOnDevice(overlayHighlightType, timeoutDismissAction)).catch(error =>
        RollbarUtil.error('Nothing can be picked on the device', error),
      );
    } else if ((isSelecting || element) && endsOfSelection.includes(type)) {
      dispatch(clearMobileElementHighlight());
    }
  };

function tellPages(message: object): void {
  trainingContext
    .sendMessageToAllFramesOfActiveTabs(message)
    .catch(error => RollbarUtil.error('The pages could not be told of a selection', error));
}
