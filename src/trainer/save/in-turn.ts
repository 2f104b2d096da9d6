import { isUploadUnderWay, recordHeldSteps } from '../recording/upload-step.ts';
import type { Thunk } from '../store/action.ts';
import { watchSession } from '../store/selectors.ts';

interface Turn {
  ended: Promise<void>;
  isSessionOpen(): boolean;
}
let last: Turn | undefined;

/**
 * Saves and changes of the branch wait for each other: else a save would end on a branch where it has written nothing.
 * What a closed session has left behind holds nobody up, and what waits for its turn ends with its session.
 */
export const inTurn =
  <Request>(create: (request: Request) => Thunk<Promise<void>>) =>
  (request: Request): Thunk<Promise<void>> =>
  (dispatch, getState) => {
    const isSessionOpen = watchSession(getState);
    const begin = async () => {
      if (isUploadUnderWay()) await recordHeldSteps();
      if (isSessionOpen()) await dispatch(create(request));
    };
    const running = last?.isSessionOpen() ? last.ended.then(begin) : begin();
    const turn: Turn = { ended: running.catch(() => {}), isSessionOpen };
    last = turn;
    void turn.ended.then(() => {
      if (last === turn) last = undefined;
    });
    return running;
  };
