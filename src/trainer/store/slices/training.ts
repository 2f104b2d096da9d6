import type { Slice } from '../slice.ts';
import type { Branch } from './branches.ts';

/** The test as the session received it: the service's record with the session's own fields. */
export interface TrainedJourney {
  id?: string;
  name?: string;
  invariantId?: string;
  autoLogin: boolean;
  flows: any[];
  journeyFlows: any[];
  parameters?: Record<string, any>;
  sourceControlTags?: Record<string, any>;
  /** By flow position. */
  flowConfiguration?: Record<string, any>;
  iterations?: Record<string, any>;
  [field: string]: any;
}

export interface TrainingSession {
  id?: string;
  /** "browser" or "mobile". */
  type?: string;
  action?: string;
  accountId?: string;
  application: Record<string, any>;
  /** The web application's tab, in a session that edits there. */
  appTab?: any;
  branch?: Branch;
  cloudSafeOrganizationId?: string;
  createTab: boolean;
  credentials?: any;
  credentials_id?: string;
  deployment?: any;
  deviceEmulation?: any;
  editInApp: boolean;
  environment: Record<string, any>;
  flowEntityVersions?: Record<string, any>;
  isFirstTest?: boolean;
  journey: TrainedJourney;
  journeyEntityVersion?: any;
  localTestRun: boolean;
  organizationId?: string;
  sessionConfiguration?: any;
  sessionConfigurationOptions?: any;
  trainFromApp: boolean;
  trainFromCli: boolean;
  width?: number;
  height?: number;
  url?: string;
  [field: string]: any;
}

/** What starts a session. */
export interface TrainingSessionPayload {
  trainingSession: TrainingSession;
  journeyName?: string;
  journeyDescription?: string;
  kmsUnsupported?: boolean;
  [field: string]: any;
}

export interface SearchStepsTableState {
  searchQuery: string;
  currentResultIndex: number;
  showSearchBar: boolean;
}

export interface TrainingState {
  trainingSession: TrainingSession;
  configuration: { captureHovers: boolean };
  mobile: Record<string, any>;
  visualSelection: Record<string, any>;
  searchStepsTableState: SearchStepsTableState;
  /** Of the step being edited. */
  humanizedStep?: { step?: string; [field: string]: any };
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

export const training: Slice<TrainingState> = {
  initial: () => ({
    trainingSession: getTrainingSessionInitialState(),
    configuration: { captureHovers: false },
    mobile: {},
    visualSelection: {},
    searchStepsTableState: { searchQuery: '', currentResultIndex: 0, showSearchBar: false },
  }),
  cases: {},
};
