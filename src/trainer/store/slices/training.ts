import type {
  Application,
  Credentials,
  Deployment,
  Environment,
  MobileAppFile,
  MobileDeviceConfiguration,
  MobileTrainingInfo,
  Scenario,
  Test,
} from '../../../api/models/index.ts';
import { getMobileTrainingInitialState, mobileCases } from '../../../mobile/shared/reducer.ts';
import type { MobileTrainingState, Size } from '../../../mobile/shared/state.ts';
import type { Phrase } from '../../../model/page/index.ts';
import type { DeclaringFlow } from '../../../model/page/template/index.ts';
import type { Flow, IterationConfiguration, Snippet } from '../../../model/steps/index.ts';
import {
  type ActionOf,
  type ActionWith,
  INITIALIZE_TRAINING_SESSION,
  LOAD_JOURNEY,
  RESET_TRAINING_STATE,
  type StoreAction,
  type Thunk,
} from '../action.ts';
import type { Reduction, Slice } from '../slice.ts';
import type {
  SessionConfigurationOptions,
  SessionConfigurationSelection,
} from '../variables/session-configuration.ts';
import type { Branch } from './branches.ts';
import type { loadJourney } from './recording-state/actions.ts';
import type { TabInfo } from './training-context.ts';

/** The test as the session received it: the service's record with the session's own fields. */
export interface TrainedJourney {
  id?: string;
  name?: string;
  invariantId?: string;
  autoLogin: boolean;
  /** The ids of its flows, in their order. */
  flows: string[];
  journeyFlows: Flow[];
  /** The row of a data table whose values count. */
  parameters?: { user_variables?: Scenario | undefined } | undefined;
  sourceControlTags?: Record<string, unknown>;
  /** By flow position. */
  flowConfiguration?: Record<string, unknown>;
  iterations?: Record<string, IterationConfiguration>;
  invariant_id?: string;
  intent?: string;
  /** Of the data table whose values a run takes. */
  datatable_row_id?: string | null;
  application_id?: string | null;
  mobile_platform?: string;
  /** What the test takes from outside and gives back. */
  variables?: DeclaringFlow['variables'];
  [field: string]: unknown;
}

/** What the workspace has for all of its tests, and forms offer. */
export type WorkspaceList = 'branches' | 'databases' | 'files' | 'flows' | 'snippets';

export interface SaveObstacle {
  /** Others have deleted what the save was to change; otherwise they have changed it. */
  isDeleted: boolean;
  /** The name of whoever did it, where the service tells. */
  person?: string | undefined;
  time?: number | undefined;
}

export interface TrainingSession {
  id?: string;
  /** "browser" or "mobile". */
  type?: string;
  action?: string;
  accountId?: string;
  application: Partial<Application>;
  /** The web application's tab, in a session that edits there. */
  appTab?: TabInfo;
  branch?: Branch;
  cloudSafeOrganizationId?: string;
  createTab: boolean;
  credentials?: Credentials;
  credentials_id?: string;
  deployment?: Deployment;
  deviceEmulation?: unknown;
  editInApp: boolean;
  environment: Partial<Environment>;
  flowEntityVersions?: Record<string, unknown>;
  isFirstTest?: boolean;
  journey: TrainedJourney;
  journeyEntityVersion?: unknown;
  localTestRun: boolean;
  organizationId?: string;
  sessionConfiguration?: SessionConfigurationSelection;
  sessionConfigurationOptions?: Partial<SessionConfigurationOptions>;
  /** What the service has not given although it was asked for; it is asked for again. */
  missingLists?: WorkspaceList[];
  /** What a save has sent that the service gave no answer for, by what it was for. */
  unansweredWrites?: Record<string, object>;
  /** Why the last save has asked the user what to do. */
  saveObstacle?: SaveObstacle | undefined;
  /** What a save would write of the test if the user had changed nothing; absent where that is not known. */
  knownTest?: Partial<Test> | undefined;
  /** Of the branches that the steps were on before they came along to this one. */
  versionsByBranch?: Record<string, Pick<TrainingSession, 'flowEntityVersions' | 'journeyEntityVersion'>>;
  mobileAppFile?: MobileAppFile;
  mobileDeviceConfiguration?: MobileDeviceConfiguration;
  mobileTrainingInfo?: MobileTrainingInfo;
  trainFromApp: boolean;
  trainFromCli: boolean;
  width?: number;
  height?: number;
  url?: string;
  [field: string]: unknown;
}

/** What starts a session. */
export interface TrainingSessionPayload {
  trainingSession: TrainingSession;
  journeyName?: string;
  journeyDescription?: string;
  kmsUnsupported?: boolean;
  [field: string]: unknown;
}

/** The session goes on with the same test of another branch. */
export interface BranchLoad extends StoreAction {
  newTrainingSession: TrainingSession;
  snippets: Record<string, Snippet>;
}

/** The action that begins a session. */
export interface SessionStart extends StoreAction {
  trainingSessionState: TrainingSessionPayload;
}

export interface SearchStepsTableState {
  searchQuery: string;
  currentResultIndex: number;
  showSearchBar: boolean;
}

/** What somebody has drawn a box around on the device's mirrored screen, and the words by which it is found. */
export interface VisualSelection {
  /** A PNG in base64, like the image of the area alone. */
  screenshot?: string;
  selection?: { image: string; screenInfo: Size };
  findPrompt?: string;
  isDescribing?: boolean;
  testResult?: {
    findPrompt: string;
    found?: boolean | null;
    hasFailed?: boolean;
    /** What was found, in shares of the screen, while it is marked there. */
    area?: Record<'xPercent' | 'yPercent' | 'widthPercent' | 'heightPercent', number>;
  };
}

export interface TrainingState {
  trainingSession: TrainingSession;
  configuration: { captureHovers: boolean };
  mobile: MobileTrainingState;
  visualSelection: VisualSelection;
  searchStepsTableState: SearchStepsTableState;
  /** Of the step being edited. */
  humanizedStep?: { step?: string; said?: Phrase; [field: string]: unknown };
}

export function getTrainingSessionInitialState(): TrainingSession {
  return {
    application: {},
    branch: { name: 'master' },
    createTab: false,
    editInApp: false,
    environment: {},
    journey: { autoLogin: false, datatables: [], flows: [], journeyFlows: [], labels: [], parameters: {} },
    localTestRun: false,
    trainFromApp: false,
    trainFromCli: false,
  };
}

const UPDATE_TRAINING_SESSION = 'UPDATE_TRAINING_SESSION';
export const LOAD_SWITCHED_BRANCH = 'LOAD_SWITCHED_BRANCH';
const SET_CAPTURE_HOVERS = 'SET_CAPTURE_HOVERS';
const SET_HUMANIZED_STEP = 'SET_HUMANIZED_STEP';
export const UPDATE_SEARCH_STEPS_TABLE_STATE = 'UPDATE_SEARCH_STEPS_TABLE_STATE';
const SET_VISUAL_SELECTION = 'SET_VISUAL_SELECTION';
const CLEAR_VISUAL_SELECTION = 'CLEAR_VISUAL_SELECTION';

/** Fields of the running session that change: what a save gave, or a configuration that the user chose. */
export const updateTrainingSession = (changes: Partial<TrainingSession>) => ({
  type: UPDATE_TRAINING_SESSION,
  changes,
});
export const setCaptureHovers = (captureHovers: boolean) => ({
  type: SET_CAPTURE_HOVERS,
  captureHovers,
});
export const setHumanizedStep = (humanizedStep: TrainingState['humanizedStep']) => ({
  type: SET_HUMANIZED_STEP,
  humanizedStep,
});
/** What has been chosen of the device's mirrored screen; fields that are not given stay. */
export const setVisualSelectionState =
  (fields: VisualSelection): Thunk =>
  (dispatch, getState) =>
    dispatch({ ...getState().training.visualSelection, ...fields, type: SET_VISUAL_SELECTION });
export const clearVisualSelectionState = (): StoreAction => ({ type: CLEAR_VISUAL_SELECTION });

const initial = (): TrainingState => ({
  trainingSession: getTrainingSessionInitialState(),
  configuration: { captureHovers: false },
  mobile: getMobileTrainingInitialState(),
  visualSelection: {},
  searchStepsTableState: { searchQuery: '', currentResultIndex: 0, showSearchBar: false },
});

const mobileSide = Object.entries(mobileCases).map(([type, reduce]): [string, Reduction<TrainingState>] => [
  type,
  (state, action) => ({ ...state, mobile: reduce(state.mobile, action) }),
]);

export const training: Slice<TrainingState> = {
  initial,
  cases: {
    ...Object.fromEntries(mobileSide),
    // A device is prepared before the session that it serves begins.
    [INITIALIZE_TRAINING_SESSION]: ({ mobile }, { trainingSessionState }: SessionStart) => ({
      ...initial(),
      mobile,
      trainingSession: trainingSessionState.trainingSession,
    }),
    [RESET_TRAINING_STATE]: initial,
    [LOAD_JOURNEY]: (state, { trainingSession }: ActionOf<typeof loadJourney>) => ({
      ...state,
      trainingSession,
    }),
    [LOAD_SWITCHED_BRANCH]: (state, { newTrainingSession }: BranchLoad) => ({
      ...state,
      trainingSession: newTrainingSession,
    }),
    [UPDATE_TRAINING_SESSION]: (state, { changes }: ActionOf<typeof updateTrainingSession>) => ({
      ...state,
      trainingSession: { ...state.trainingSession, ...changes },
    }),
    [SET_CAPTURE_HOVERS]: (state, { captureHovers }: ActionOf<typeof setCaptureHovers>) => ({
      ...state,
      configuration: { ...state.configuration, captureHovers },
    }),
    [SET_HUMANIZED_STEP]: (state, { humanizedStep }: ActionOf<typeof setHumanizedStep>) => ({
      ...state,
      humanizedStep,
    }),
    [UPDATE_SEARCH_STEPS_TABLE_STATE]: (
      state,
      { payload }: ActionWith<{ payload: Partial<SearchStepsTableState> }>,
    ) => ({
      ...state,
      searchStepsTableState: { ...state.searchStepsTableState, ...payload },
    }),
    // The action's own fields are the record.
    [SET_VISUAL_SELECTION]: (
      state,
      { type: _, meta: __, ...visualSelection }: ActionWith<VisualSelection>,
    ) => ({
      ...state,
      visualSelection,
    }),
    [CLEAR_VISUAL_SELECTION]: state => ({ ...state, visualSelection: {} }),
  },
};
