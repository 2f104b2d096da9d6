/*
 * Connects the play control to the store: selectors supply what it shows, and its callbacks
 * dispatch the thunks that restart, play, pause or run the test elsewhere. The check for the end
 * of the test and the restart are exported because the toolbar needs them for its own buttons as
 * well.
 */
import type { StoreAction, Thunk } from '../../../trainer/store/action.ts';
import { initiateLocalRun } from '../../../trainer/store/actions/web-application.ts';
import { getCurrentBranch } from '../../../trainer/store/entity-versions.ts';
import {
  backgroundPausePlay,
  goToFirstStep,
  goToStep,
  pausePlay,
  startPlay,
} from '../../../trainer/store/requests/replay.ts';
import { initiateCloudRun } from '../../../trainer/store/requests/saving.ts';
import {
  getNextStepIndex,
  getPresentRecordingState,
  getTrainingSessionState,
  hasUnsavedChanges,
  isEditingInApp,
  isMobileTrainingSession,
  isReplayActive,
} from '../../../trainer/store/selectors.ts';
import type { Branch } from '../../../trainer/store/slices/branches.ts';
import { lengthOfListAt } from '../../../trainer/store/slices/recording-state/positions.ts';
import type { TrainingSession } from '../../../trainer/store/slices/training.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { PlayControl } from './play-control.tsx';

/** No step is left to play: the cursor stands below the last one, maybe still inside the flow that has it. */
export const isAtEndOfTest = (state: RootState): boolean => {
  const present = getPresentRecordingState(state);
  const cursor = getNextStepIndex(state);
  // On each outer level the position is that of the flow which holds the cursor, so the last flow
  // stands one short of the list's length. With a step and then a flow of one step, cursor [1, 1]
  // gives 1 + 1 = 2 and 1 + 0 = 1, both equal to the lengths: the end. Cursor [1, 0] fails on the
  // inner level, as 0 is not 1.
  return cursor.every((position, level) => {
    const isInFlow = level < cursor.length - 1;
    return position + Number(isInFlow) === lengthOfListAt(present, cursor.slice(0, level + 1));
  });
};

/** Cursor and test browser go to the start, and what earlier runs have said is forgotten. */
export const restart = (): Thunk => dispatch => {
  dispatch(goToStep([0], true, true));
  dispatch(goToFirstStep());
};

const pause = (): Thunk => dispatch => {
  dispatch(pausePlay());
  dispatch(backgroundPausePlay());
};

/** Runs the saved test on this machine, from the address at which the session began. */
function runLocally(
  session: TrainingSession,
  branch: Partial<Branch> | string,
): StoreAction | Thunk | undefined {
  const { url, journey, credentials_id, environment } = session;
  // Without an address there is nothing to open; the caller gets undefined and must not dispatch
  // it.
  if (!url) {
    console.warn('No URL found for training session');
    return undefined;
  }
  // Only the first '://' divides the address. Later ones, perhaps in a query, are put back by the
  // join below.
  const [scheme = '', ...rest] = url.split('://');
  return initiateLocalRun(
    journey.id,
    typeof branch === 'string' ? branch : branch.name,
    credentials_id,
    environment?.id ?? undefined,
    `${scheme}://`,
    rest.join('://'),
    false,
    true,
    journey.parameters?.user_variables,
  );
}

export function PlaybackControls() {
  const dispatch = useAppDispatch();
  const isMobile = useAppSelector(isMobileTrainingSession);
  const session = useAppSelector(getTrainingSessionState);
  const branch = useAppSelector(getCurrentBranch);
  // The hooks among these props run on each render; they must not move into the conditional
  // spreads further down.
  return (
    <PlayControl
      hasUnsavedChanges={useAppSelector(hasUnsavedChanges)}
      isAtEndOfFlow={useAppSelector(isAtEndOfTest)}
      isPlayingBack={useAppSelector(isReplayActive)}
      isQuickEdit={useAppSelector(isEditingInApp)}
      isSaveInProgress={useAppSelector(state => getPresentRecordingState(state).saveInProgress)}
      onStartPlayback={fromStart => {
        // Playing goes on from the cursor, so the restart has to be dispatched first.
        if (fromStart) dispatch(restart());
        dispatch(startPlay());
      }}
      onPausePlayback={() => dispatch(pause())}
      {...(!isMobile &&
        window.__vorn_envConfig?.hasLocalRuns && {
          // In a mobile session, or without local runs, a falsy value is spread, which adds no
          // property, and the control leaves this choice out.
          onRunTestLocally: () => {
            const run = runLocally(session, branch);
            if (run) dispatch(run as StoreAction);
          },
        })}
      {...(!isMobile && { onRunTestInCloud: () => dispatch(initiateCloudRun()) })}
    />
  );
}
