import { useEffect } from 'react';
import { FlowValidation, type HumanizedStep } from '../../../model/steps/index.ts';
import { saveTrainingToAPI } from '../../../trainer/store/requests/saving.ts';
import { getPresentRecordingState } from '../../../trainer/store/selectors.ts';
import { resetReplayResponse, setReplayResponseFromPopup } from '../../../trainer/store/slices/replay.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useCurrentBranch } from '../header/branch-dropdown.tsx';
import { useFlattenedHumanizedSteps } from '../steps/use-flattened-humanized-steps.ts';

const REFUSAL = 'Validation errors on line(s) ';

/** Why steps can't be saved as they are; nothing when they can. */
function refusalOf(steps: HumanizedStep[]): string | undefined {
  const faulty = [...FlowValidation.validateStepsForSave(steps).keys()];
  const isNested = (index: string) => index.includes('.');
  const lines = [...faulty.filter(index => !isNested(index)), ...faulty.filter(isNested)].join(', ');
  return lines && REFUSAL + lines;
}

/** Nothing is saved as long as a step can't run as it is; the trainer window then says which, until it is mended. */
export function useSaveTest(): (actionAfterSave: string) => void {
  const dispatch = useAppDispatch();
  // Of the session: the web application may show another one meanwhile.
  const workspaceId = useAppSelector(state => getPresentRecordingState(state).activeOrgId);
  const branch = useCurrentBranch();
  const steps = useFlattenedHumanizedSteps();
  const said = useAppSelector(state => state.replay.replayResponse.message);
  useEffect(() => {
    if (!said?.startsWith(REFUSAL)) return;
    const refusal = refusalOf(steps);
    if (!refusal) dispatch(resetReplayResponse());
    else if (refusal !== said) dispatch(setReplayResponseFromPopup({ level: 'error', message: refusal }));
  }, [said, steps, dispatch]);

  return actionAfterSave => {
    const refusal = refusalOf(steps);
    dispatch(
      refusal
        ? setReplayResponseFromPopup({ level: 'error', message: refusal })
        : saveTrainingToAPI(workspaceId, actionAfterSave, branch),
    );
  };
}
