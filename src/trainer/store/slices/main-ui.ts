import {
  type ActionOf,
  INITIALIZE_TRAINING_SESSION,
  type StoreAction,
  segmentEventPayload,
  type Thunk,
} from '../action.ts';
import { request } from '../background-requests.ts';
import type { Slice } from '../slice.ts';
import type { SessionStart } from './training.ts';

export interface MainUIState {
  /** Whether the trainer floats beside the page that is trained. */
  floatWindow: { active: boolean };
  /** The trainer window shows its step list, not a form. */
  isOnRootPath: boolean;
  /** Nobody is logged in any more: the session rests until somebody is. */
  isLoginOver: boolean;
  /** A window asks whether the session may end with work that nobody has saved. */
  isAskedToClose: boolean;
  trainerSize: string;
  trainerWidth: number;
  trainerHeight: number;
  /** Passed on whenever signed addresses of files are asked for. */
  kmsUnsupported: boolean;
  deviceEmulation?: unknown;
}

/** The trainer's frame at first, in pixels. */
const IFRAME_WIDTH = 440;
const IFRAME_HEIGHT = 700;

const SET_TRAINER_SIZE = 'SET_TRAINER_SIZE';
const SET_TRAINER_SIZE_FROM_UI = 'SET_TRAINER_SIZE_FROM_UI';
export const FLOAT_WINDOW = 'FLOAT_WINDOW';
const DESTROY_WINDOW = 'DESTROY_WINDOW';
const SET_IS_ON_ROOT_PATH = 'SET_IS_ON_ROOT_PATH';
const SET_LOGIN_OVER = 'SET_LOGIN_OVER';
const SET_ASKED_TO_CLOSE = 'SET_ASKED_TO_CLOSE';

/** Every window of the application tells it when its first screen is shown. */
export const mainTrainerUILoaded = request('B_MAIN_TRAINER_UI_LOADED');

/** What the trainer shows inside the pages is drawn anew. */
export const refreshOverlays = request('B_REFRESH_OVERLAYS');

/** For hosts that give the trainer its place, like the next one. */
export const setTrainerSize = (size: string, width: number, height: number) => ({
  type: SET_TRAINER_SIZE,
  trainerSize: size,
  trainerWidth: width,
  trainerHeight: height,
});

/** For hosts that let people choose a size. */
export const trackTrainerSizeChange = (size: string, width: number, height: number): StoreAction => ({
  type: SET_TRAINER_SIZE_FROM_UI,
  meta: segmentEventPayload('Razarevo Trainer UI size changed', { size, width, height }),
});

export const setIsOnRootPath = (value: boolean) => ({ type: SET_IS_ON_ROOT_PATH, value });

export const setLoginOver = (isLoginOver: boolean) => ({ type: SET_LOGIN_OVER, isLoginOver });
export const setAskedToClose = (isAskedToClose: boolean) => ({ type: SET_ASKED_TO_CLOSE, isAskedToClose });
export const logInAgain = request('B_LOG_IN_AGAIN');

const changeFrame =
  (type: string): Thunk =>
  dispatch => {
    dispatch({ type });
    dispatch(refreshOverlays());
  };

export const floatWindowAction = (): Thunk => changeFrame(FLOAT_WINDOW);
export const destroyWindowAction = (): Thunk => changeFrame(DESTROY_WINDOW);

export const mainUI: Slice<MainUIState> = {
  initial: () => ({
    floatWindow: { active: false },
    isOnRootPath: true,
    isLoginOver: false,
    isAskedToClose: false,
    trainerSize: 'small',
    trainerWidth: IFRAME_WIDTH,
    trainerHeight: IFRAME_HEIGHT,
    kmsUnsupported: false,
  }),
  cases: {
    [INITIALIZE_TRAINING_SESSION]: (state, { trainingSessionState }: SessionStart) => ({
      ...state,
      isOnRootPath: true,
      isLoginOver: false,
      isAskedToClose: false,
      kmsUnsupported: trainingSessionState.kmsUnsupported === true,
      deviceEmulation: trainingSessionState.trainingSession?.deviceEmulation,
    }),
    [SET_IS_ON_ROOT_PATH]: (state, { value }: ActionOf<typeof setIsOnRootPath>) => ({
      ...state,
      isOnRootPath: value,
    }),
    [SET_LOGIN_OVER]: (state, { isLoginOver }: ActionOf<typeof setLoginOver>) =>
      state.isLoginOver === isLoginOver ? state : { ...state, isLoginOver },
    [SET_ASKED_TO_CLOSE]: (state, { isAskedToClose }: ActionOf<typeof setAskedToClose>) => ({
      ...state,
      isAskedToClose,
    }),
    [FLOAT_WINDOW]: state => ({ ...state, floatWindow: { active: true } }),
    [DESTROY_WINDOW]: state => ({ ...state, floatWindow: { active: false } }),
    [SET_TRAINER_SIZE]: (
      state,
      { trainerSize, trainerWidth, trainerHeight }: ActionOf<typeof setTrainerSize>,
    ) => ({
      ...state,
      trainerSize,
      trainerWidth,
      trainerHeight,
    }),
  },
};
