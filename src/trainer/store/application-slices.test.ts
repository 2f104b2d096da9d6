import { beforeEach, expect, test, vi } from 'vitest';
import { INITIALIZE_TRAINING_SESSION } from './action.ts';
import { createTrainerStore } from './create-store.ts';
import { handleLoginResult, logoutUser, requestLogin } from './slices/auth.ts';
import { resetUpdateAvailableAction, updateAvailableAction } from './slices/main.ts';
import { setIsOnRootPath, setTrainerSize } from './slices/main-ui.ts';
import { receiveOrganizations, setCurrentWorkspace } from './slices/organizations.ts';
import {
  addLogLineToLocalRunOutput,
  clearLocalRunOutput,
  LocalRunStatus,
  setCurrentTrainingSessionParentRunId,
  setLocalRunStatus,
} from './slices/output.ts';
import { receiveSelf } from './slices/user.ts';
import { setWalkthroughCompleted, startWalkthroughExperience } from './slices/walkthrough.ts';
import type { TrainerStore } from './store.ts';

let store: TrainerStore;
beforeEach(() => {
  store = createTrainerStore();
});

test('an update stays known after its notice is closed', () => {
  const update = { installUpdate: true, version: '2.0.0' };
  store.dispatch(updateAvailableAction(update, true));
  expect(store.getState().main).toMatchObject({ appUpdateAvailable: true, appVersionAvailable: '2.0.0' });
  store.dispatch(resetUpdateAvailableAction());
  const { main } = store.getState();
  expect(main.appUpdateAvailable).toBe(false);
  expect(main.updateInfo).toEqual({ updateInfo: update, downloaded: true });
});

test('log-ins: workspaces are forgotten, the chosen one stays; a result without a token is none', () => {
  const workspaces = (...ids: string[]) => receiveOrganizations(ids.map(id => ({ id }) as never));
  store.dispatch(workspaces('a'));
  store.dispatch(workspaces('b'));
  store.dispatch(receiveOrganizations(undefined));
  store.dispatch(setCurrentWorkspace('b'));
  expect(Object.keys(store.getState().organizations.organizations)).toEqual(['a', 'b']);
  store.dispatch(requestLogin());
  store.dispatch(handleLoginResult(undefined, { idToken: 'token' }));
  expect(store.getState().auth).toEqual({
    authResult: { idToken: 'token' },
    hasErrored: false,
    isLoggingIn: false,
  });
  store.dispatch(logoutUser());
  expect(store.getState().auth.authResult).toEqual({});
  expect(store.getState().organizations).toEqual({ current: 'b', organizations: {} });
  store.dispatch(handleLoginResult(undefined, {}));
  expect(store.getState().auth.hasErrored).toBe(true);
});

test('output of local runs', () => {
  vi.useFakeTimers({ now: 5000 });
  const respond = (response: object) => store.dispatch({ type: 'SET_REPLAY_RESPONSE', response });
  const run = () => store.getState().output.localRuns.run;
  respond({ logInfo: 'no run yet' });
  store.dispatch(addLogLineToLocalRunOutput({ logLine: 'begins' }, 'run'));
  expect(run()).toMatchObject({ status: 'running', logOutput: [{ logLine: 'begins' }] });
  store.dispatch(setLocalRunStatus('run', LocalRunStatus.Running, true));
  store.dispatch(setLocalRunStatus('run', LocalRunStatus.Complete));
  expect(run()).toMatchObject({ status: 'complete', isTrainingSession: true });
  store.dispatch(setCurrentTrainingSessionParentRunId('run'));
  respond({ level: 'success' });
  respond({ level: 'success', logInfo: 'clicked' });
  expect(run()?.logOutput.slice(1)).toEqual([{ logLine: 'clicked', level: 'success', timestamp: 5000 }]);
  store.dispatch({ type: 'SET_ACCESSIBILITY_RESULT', runId: 'run', id: 'check', results: [1] });
  expect(run()?.artifacts.accessibilityCheckResults).toEqual({ check: { axeCoreResults: [1] } });
  store.dispatch(clearLocalRunOutput('run'));
  expect(store.getState().output.localRuns).toEqual({});
  vi.useRealTimers();
});

test('a new session leaves the trainer’s size and shows the step list', () => {
  store.dispatch(setTrainerSize('large', 600, 900));
  store.dispatch({ type: 'FLOAT_WINDOW' });
  store.dispatch(setIsOnRootPath(false));
  const trainingSession = {
    ...store.getState().training.trainingSession,
    id: 's1',
    deviceEmulation: 'phone',
  };
  store.dispatch({
    type: INITIALIZE_TRAINING_SESSION,
    trainingSessionState: { trainingSession, kmsUnsupported: true },
  });
  expect(store.getState().mainUI).toEqual({
    floatWindow: { active: true },
    isOnRootPath: true,
    isAskedToClose: false,
    isLoginOver: false,
    trainerSize: 'large',
    trainerWidth: 600,
    trainerHeight: 900,
    kmsUnsupported: true,
    deviceEmulation: 'phone',
  });
  expect(store.getState().training.trainingSession.id).toBe('s1');
});

test('the user’s record is replaced whole; a completed walkthrough keeps only the next guide', () => {
  store.dispatch(receiveSelf({ id: 'u', email: 'a@b.c' } as never));
  store.dispatch(receiveSelf({ id: 'v' } as never));
  expect(store.getState().user).toEqual({ self: { id: 'v' } });
  store.dispatch(startWalkthroughExperience({ pendoGuideId: 'g', nextGuideId: 'h' }));
  expect(store.getState().walkthrough).toMatchObject({ isInProgress: true, activeContext: 'TRAINER' });
  store.dispatch(setWalkthroughCompleted());
  expect(store.getState().walkthrough).toEqual({
    isInProgress: false,
    completed: true,
    config: { nextGuideId: 'h' },
  });
});
