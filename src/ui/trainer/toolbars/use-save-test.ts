import { FlowValidation } from '../../../model/steps/index.ts';
import { saveTrainingToAPI } from '../../../trainer/store/requests/saving.ts';
import { getPresentRecordingState } from '../../../trainer/store/selectors.ts';
import { setReplayResponseFromPopup } from '../../../trainer/store/slices/replay.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useCurrentBranch } from '../header/branch-dropdown.tsx';
import { useFlattenedHumanizedSteps } from '../steps/use-flattened-humanized-steps.ts';

/** Nothing is saved as long as a step can't run as it is; the trainer window then says which. */
export function useSaveTest(): (actionAfterSave: string) => void {
  const dispatch = useAppDispatch();
  // Of the session: the web application may show another one meanwhile.
  const workspaceId = useAppSelector(state => getPresentRecordingState(state).activeOrgId);
  const branch = useCurrentBranch();
  const steps = useFlattenedHumanizedSteps();
  return actionAfterSave => {
    const faulty = [...FlowValidation.validateStepsForSave(steps).keys()];
    if (!faulty.length) {
      dispatch(saveTrainingToAPI(workspaceId, actionAfterSave, branch));
      return;
    }
    const isNested = (index: string) => index.includes('.');
    const lines = [...faulty.filter(index => !isNested(index)), ...faulty.filter(isNested)].join(', ');
    dispatch(
      setReplayResponseFromPopup({ level: 'error', message: `Validation errors on line(s) ${lines}` }),
    );
  };
}
