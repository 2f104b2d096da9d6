import { currentPerson } from '../../shell/main/authenticator.ts';
import { keepUnsavedWork, type UnsavedWork } from '../../shell/main/unsaved-work.ts';
import { surroundings } from '../../shell/surroundings.ts';
import { updateTabSelectorsInTrainingContext } from '../../trainer/host/tab-selectors.ts';
import { historyActions } from '../../trainer/store/history.ts';
import {
  getPresentRecordingState,
  getTrainingSessionState,
  hasWorkToSave,
  watchSession,
} from '../../trainer/store/selectors.ts';
import { takeUpUnsavedTest } from '../../trainer/store/slices/recording-state/actions.ts';
import type { RootState } from '../../trainer/store/state.ts';
import { dispatch, getState } from '../../trainer/store/store.ts';
import type { TrainingSessionPayload, TrainingSessionType, UnsavedSession } from './test-payload.ts';

/** What the session has that no save holds outlives the process. A session that ends unasked leaves it behind. */
export function keepUntilSaved(payload: TrainingSessionPayload, sessionType: TrainingSessionType): void {
  const isOpen = watchSession(getState);
  const { id = '' } = getTrainingSessionState(getState());
  // Another one may log in before the last change is written.
  const person = currentPerson();
  let kept: unknown[] = [];
  const stop = surroundings().store.subscribe(() => {
    if (!isOpen()) {
      stop();
      return;
    }
    const state = getState();
    const { flowSteps, sessionName, sessionDescription } = getPresentRecordingState(state);
    const hasWork = hasWorkToSave(state);
    const now = [hasWork, flowSteps, sessionName, sessionDescription, getTrainingSessionState(state)];
    if (now.every((part, at) => part === kept[at])) return;
    kept = now;
    keepUnsavedWork(id, hasWork ? () => ({ ...describe(payload, sessionType, state), person }) : undefined);
  });
}

function describe(
  payload: TrainingSessionPayload,
  sessionType: TrainingSessionType,
  state: RootState,
): Omit<UnsavedWork, 'person'> {
  const {
    credentials: _,
    environment,
    sessionConfigurationOptions: __,
    ...session
  } = getTrainingSessionState(state);
  const { flowSteps, sessionName, sessionDescription } = getPresentRecordingState(state);
  const { credentials: ___, environment: ____, ...journey } = session.journey;
  const unsaved = {
    session: { ...session, journey },
    test: { flowSteps, sessionName, sessionDescription },
  };
  const again = {
    ...payload,
    guidedWalkthroughConfig: undefined,
    branchName: session.branch?.name ?? payload.branchName,
    credentialsId: session.credentials_id || undefined,
    environmentId: environment.id ?? undefined,
    unsaved,
  };
  return {
    kind: 'training',
    name: sessionName,
    content: { payload: again, sessionType },
  };
}

/** The steps as they were, under the ids and versions that the service had for them then. */
export function takeUp({ test }: UnsavedSession): void {
  dispatch(takeUpUnsavedTest(test));
  // Nobody has done anything yet that could be taken back.
  dispatch(historyActions.clearHistory());
  dispatch(updateTabSelectorsInTrainingContext());
}
