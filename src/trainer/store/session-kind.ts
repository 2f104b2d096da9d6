/*
 * Reads the training session from the state and tells which kind of test it trains, a browser test
 * wherever no type is found.
 */
import type { TrainingSession } from './slices/training.ts';
import type { RootState } from './state.ts';

const MOBILE = 'mobile';
const BROWSER = 'browser';

export const getTrainingSessionState = (state: RootState): TrainingSession => state.training.trainingSession;
/**
 * A missing slice, session or type gives 'browser' and does not throw.
 */
export const getTrainingTestType = (state: Partial<RootState>): string =>
  state.training?.trainingSession?.type ?? BROWSER;
/** Asked of the state, or of a test type. */
export const isMobileTrainingSession = (of: Partial<RootState> | string | undefined): boolean =>
  (typeof of === 'object' ? getTrainingTestType(of) : of) === MOBILE;
export const isEditingInApp = (state: RootState): boolean =>
  getTrainingSessionState(state).editInApp ?? false;
