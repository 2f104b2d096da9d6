import { useEffect } from 'react';
import { inEnglish, type Phrase } from '../../../model/page/index.ts';
import { told } from '../../../trainer/store/replay-response.ts';
import { saveTrainingToAPI } from '../../../trainer/store/requests/saving.ts';
import { refusal, refusalOf } from '../../../trainer/store/save-check.ts';
import { getPresentRecordingState } from '../../../trainer/store/selectors.ts';
import { resetReplayResponse, setReplayResponseFromPopup } from '../../../trainer/store/slices/replay.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useCurrentBranch } from '../header/branch-dropdown.tsx';
import { useFlattenedHumanizedSteps } from '../steps/use-flattened-humanized-steps.ts';

const refusalBegins = inEnglish(refusal(''));

const tellRefusal = (said: Phrase) => setReplayResponseFromPopup({ level: 'error', ...told(said) });

/** Nothing is saved as long as a step can't run as it is. False: the trainer window says which. */
export function useSaveCheck(): () => boolean {
  const dispatch = useAppDispatch();
  const steps = useFlattenedHumanizedSteps();
  return () => {
    const said = refusalOf(steps);
    if (said) dispatch(tellRefusal(said));
    return !said;
  };
}

/** What keeps a test from being saved is told until it is mended. */
export function useSaveTest(): (actionAfterSave: string) => void {
  const dispatch = useAppDispatch();
  // Of the session: the web application may show another one meanwhile.
  const workspaceId = useAppSelector(state => getPresentRecordingState(state).activeOrgId);
  const branch = useCurrentBranch();
  const steps = useFlattenedHumanizedSteps();
  const maySave = useSaveCheck();
  const message = useAppSelector(state => state.replay.replayResponse.message);
  useEffect(() => {
    if (!message?.startsWith(refusalBegins)) return;
    const said = refusalOf(steps);
    if (!said) dispatch(resetReplayResponse());
    else if (inEnglish(said) !== message) dispatch(tellRefusal(said));
  }, [message, steps, dispatch]);

  return actionAfterSave => {
    if (maySave()) dispatch(saveTrainingToAPI(workspaceId, actionAfterSave, branch));
  };
}
