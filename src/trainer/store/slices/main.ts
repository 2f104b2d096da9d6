import type { ActionOf, StoreAction } from '../action.ts';
import type { Slice } from '../slice.ts';

export enum RendererSupportedPlatforms {
  windows = 'windows',
  macos = 'macos',
  linux = 'linux',
  unknown = 'unknown',
}

/** What the update feed says. */
interface UpdateInfo {
  installUpdate: boolean;
  version: string;
  [field: string]: unknown;
}

export interface MainState {
  appUpdateAvailable: boolean;
  appVersionAvailable?: string | undefined;
  trainingSessionState: 'inactive' | 'active' | 'paused';
  updateInfo?: { updateInfo: UpdateInfo; downloaded: boolean };
  systemOS?: RendererSupportedPlatforms;
  loggedIn: boolean;
}

enum MainActionTypeNames {
  LOG_IN = 'LOG_IN',
  APP_UPDATE_AVAILABLE = 'APP_UPDATE_AVAILABLE',
  RESET_UPDATE_AVAILABLE = 'RESET_UPDATE_AVAILABLE',
  TRAINING_SESSION_STARTED = 'TRAINING_SESSION_STARTED',
  TRAINING_SESSION_ENDED = 'TRAINING_SESSION_ENDED',
  TRAINING_SESSION_ACTIVATED = 'TRAINING_SESSION_ACTIVATED',
  TRAINING_SESSION_DEACTIVATED = 'TRAINING_SESSION_DEACTIVATED',
  SET_SYSTEM_OS = 'SET_SYSTEM_OS',
}
const Type = MainActionTypeNames;

export const updateAvailableAction = (updateInfo: UpdateInfo, downloaded: boolean) => ({
  type: Type.APP_UPDATE_AVAILABLE,
  updateInfo,
  downloaded,
});
export const resetUpdateAvailableAction = (): StoreAction => ({ type: Type.RESET_UPDATE_AVAILABLE });
export const startTrainingSession = (): StoreAction => ({ type: Type.TRAINING_SESSION_STARTED });
export const endTrainingSession = (): StoreAction => ({ type: Type.TRAINING_SESSION_ENDED });
/** For hosts that run several sessions, like the next one. */
export const activateTrainingSession = (): StoreAction => ({ type: Type.TRAINING_SESSION_ACTIVATED });
export const deactivateTrainingSession = (): StoreAction => ({ type: Type.TRAINING_SESSION_DEACTIVATED });
export const setSystemOS = (os: RendererSupportedPlatforms) => ({
  type: Type.SET_SYSTEM_OS,
  systemOs: os,
});

const session = (trainingSessionState: MainState['trainingSessionState']) => (state: MainState) => ({
  ...state,
  trainingSessionState,
});

export const main: Slice<MainState> = {
  initial: () => ({ appUpdateAvailable: false, trainingSessionState: 'inactive', loggedIn: false }),
  cases: {
    [Type.APP_UPDATE_AVAILABLE]: (
      state,
      { updateInfo, downloaded }: ActionOf<typeof updateAvailableAction>,
    ) => ({
      ...state,
      appUpdateAvailable: updateInfo.installUpdate,
      appVersionAvailable: updateInfo.version,
      updateInfo: { updateInfo, downloaded },
    }),
    [Type.RESET_UPDATE_AVAILABLE]: state => ({
      ...state,
      appUpdateAvailable: false,
      appVersionAvailable: undefined,
    }),
    [Type.TRAINING_SESSION_STARTED]: session('active'),
    [Type.TRAINING_SESSION_ENDED]: session('inactive'),
    [Type.TRAINING_SESSION_ACTIVATED]: session('active'),
    [Type.TRAINING_SESSION_DEACTIVATED]: session('paused'),
    [Type.SET_SYSTEM_OS]: (state, { systemOs }: ActionOf<typeof setSystemOS>) => ({
      ...state,
      systemOS: systemOs,
    }),
  },
};
