import {
  type CaptureFindInfoTimeoutAction,
  OverlayHighlightType,
} from '../../../mobile/shared/vocabulary.ts';
import type { FindOptions, TabSelector } from '../../../model/page/index.ts';
import type { AnyFind, EventContext } from '../../../model/steps/index.ts';
import {
  type ActionMeta,
  type ActionOf,
  INITIALIZE_TRAINING_SESSION,
  RESET_TRAINING_STATE,
  type StoreAction,
} from '../action.ts';
import { request } from '../background-requests.ts';
import type { SelectorSearchResult } from '../find-configuration/search-result.ts';
import type { Slice } from '../slice.ts';

export enum SelectionPhase {
  SELECTING = 'selecting',
  INTENT = 'intent',
  REVIEW = 'review',
  SKIP_FORM = 'skip-form',
  CHOOSE_COOKIE = 'choose_cookie',
}

/** As the test browser tells of it. */
export interface PageCookie {
  name: string;
  value?: string;
  domain?: string;
  path?: string;
  /** In seconds since 1970; -1 for one that ends with the session. */
  expires?: number;
  httpOnly?: boolean;
  secure?: boolean;
  sameSite?: string;
}

/** The picked element, and how steps find it again. */
export interface SelectionTarget {
  listener?: string | undefined;
  findDescriptor?: AnyFind;
  findOptions?: FindOptions | undefined;
  selectionType?: string | undefined;
  selectorSearchResult?: SelectorSearchResult | undefined;
  tabSelector?: TabSelector | undefined;
  /** What an assertion may check, with the values now. */
  availableAttrProps?: Record<string, unknown> | undefined;
  availableCssProps?: Record<string, unknown> | undefined;
  contextInfo?: EventContext | undefined;
  /** The elements that are alike, where the target stands for all of them. */
  elementHighlights?: { index: number; role: 'chosen' | 'other'; xpath: string }[];
  [field: string]: unknown;
}

export interface SelectionsState {
  displayingOverlay: boolean;
  phase: SelectionPhase;
  /** What the element is picked for. */
  mode?: string;
  targetType?: string | undefined;
  target: SelectionTarget;
  coordinatesWithinElement?: unknown;
  cookies?: PageCookie[];
}

export enum SelectionActionTypes {
  ACTIVATE_SELECTION = 'ACTIVATE_SELECTION',
  COMPLETE_SELECTION = 'COMPLETE_SELECTION',
  CANCEL_SELECTION = 'CANCEL_SELECTION',
  SET_COOKIE_OPTIONS = 'SET_COOKIE_OPTIONS',
  SET_SELECTION_TARGET = 'SET_SELECTION_TARGET',
  PROMPT_SELECTION_INTENT = 'PROMPT_SELECTION_INTENT',
  SET_SELECTION_TARGET_TYPE = 'SET_SELECTION_TARGET_TYPE',
}
const Type = SelectionActionTypes;

/** The next element that the user points at is the one that a form asks for; `mode` says for what. */
export const activateSelection = (
  testType: string,
  mode: string,
  overlayHighlightType: OverlayHighlightType = OverlayHighlightType.All,
  timeoutDismissAction?: CaptureFindInfoTimeoutAction,
) => ({
  type: Type.ACTIVATE_SELECTION,
  testType,
  mode,
  overlayHighlightType,
  timeoutDismissAction,
});

/** A selection without a purpose of its own, as menus outside the trainer start it. */
export const activateSelectionOverlayUI = ({ testType, type }: { testType: string; type: string }) =>
  activateSelection(testType, type);

export const completeSelection = (): StoreAction => ({ type: Type.COMPLETE_SELECTION });
export const cancelSelection = (): StoreAction => ({ type: Type.CANCEL_SELECTION });
export const setCookieOptions = (cookies: PageCookie[]) => ({ type: Type.SET_COOKIE_OPTIONS, cookies });
export const setSelectionTarget = (
  target: SelectionTarget,
  skipAssertionForm = false,
  meta?: ActionMeta,
  coordinatesWithinElement?: unknown,
) => ({
  type: Type.SET_SELECTION_TARGET,
  target,
  skipAssertionForm,
  coordinatesWithinElement,
  ...(meta && { meta }),
});
/** Several elements are alike: the user says which one is meant. */
export const promptSelectionIntent = (target: SelectionTarget) => ({
  type: Type.PROMPT_SELECTION_INTENT,
  target,
});
export const setSelectionTargetType = (targetType: string | undefined) => ({
  type: Type.SET_SELECTION_TARGET_TYPE,
  targetType,
});
/** The pages of the test browser send it, and forms that show what a step has. */
export const setSelectionTargetBackground = request('B_SET_SELECTION_TARGET', (target: SelectionTarget) => ({
  target,
}));

const initial = (): SelectionsState => ({
  displayingOverlay: false,
  phase: SelectionPhase.SELECTING,
  target: {},
});

/** The kind of target and the offered cookies stay for the next one. */
const withoutTarget = ({ targetType, cookies }: SelectionsState): SelectionsState => ({
  ...initial(),
  ...(targetType !== undefined && { targetType }),
  ...(cookies && { cookies }),
});

export const selections: Slice<SelectionsState> = {
  initial,
  cases: {
    [INITIALIZE_TRAINING_SESSION]: withoutTarget,
    [RESET_TRAINING_STATE]: withoutTarget,
    [Type.COMPLETE_SELECTION]: withoutTarget,
    [Type.CANCEL_SELECTION]: withoutTarget,
    [Type.ACTIVATE_SELECTION]: (state, { mode }: ActionOf<typeof activateSelection>) => ({
      ...state,
      mode,
      phase: SelectionPhase.SELECTING,
      displayingOverlay: true,
    }),
    [Type.SET_COOKIE_OPTIONS]: (state, { cookies }: ActionOf<typeof setCookieOptions>) => ({
      ...state,
      phase: SelectionPhase.CHOOSE_COOKIE,
      cookies,
      displayingOverlay: false,
    }),
    [Type.SET_SELECTION_TARGET]: (
      state,
      { target, coordinatesWithinElement, skipAssertionForm }: ActionOf<typeof setSelectionTarget>,
    ) => ({
      ...state,
      phase: skipAssertionForm ? SelectionPhase.SKIP_FORM : SelectionPhase.REVIEW,
      target,
      coordinatesWithinElement,
      displayingOverlay: false,
    }),
    [Type.PROMPT_SELECTION_INTENT]: (state, { target }: ActionOf<typeof promptSelectionIntent>) => ({
      ...state,
      phase: SelectionPhase.INTENT,
      target,
      displayingOverlay: true,
    }),
    [Type.SET_SELECTION_TARGET_TYPE]: (state, { targetType }: ActionOf<typeof setSelectionTargetType>) => ({
      ...state,
      targetType,
    }),
  },
};
