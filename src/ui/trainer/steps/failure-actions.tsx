import { isStepWithFind } from '../../../model/steps/index.ts';
import type { StoreAction } from '../../../trainer/store/action.ts';
import { playStep } from '../../../trainer/store/requests/replay.ts';
import { isReplayActive } from '../../../trainer/store/selectors.ts';
import { disableFlowItem } from '../../../trainer/store/slices/recording-state/actions.ts';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { useAppDispatch, useAppSelector, useIsEditInApp } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { canReselect, reselectElement } from '../find/reselect-element.ts';
import { useTabIndex } from '../row/tab-stops.ts';
import styles from './step-facts.module.css';
import { identityOf } from './step-identity.ts';
import type { StepRow } from './step-rows.ts';
import { useEditStep } from './use-edit-step.ts';
import { useLastFailure } from './use-step-runs.ts';

/** Beside the reason for which a replay has stopped: what most often helps. */
export function FailureActions({ row }: { row: StepRow }) {
  const { step, stepIndex } = row;
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const failure = useLastFailure();
  const isRunning = useAppSelector(isReplayActive);
  const isEditInApp = useIsEditInApp();
  const tabIndex = useTabIndex();
  const edit = useEditStep(row);
  if (isRunning || isEditInApp || step.disabled || failure?.identity !== identityOf(step)) return null;
  // A check that was carried out has found its element.
  const { assertResult, needsEditing } = failure.response;
  const isMissed = !assertResult && !needsEditing && isStepWithFind(step) && canReselect(stepIndex, step);
  const common = { size: 'small', tabIndex } as const;
  return (
    <div className={styles.actions}>
      {isMissed ? (
        <SecondaryButton
          {...common}
          startIcon="mouse-pointer"
          label={text('trainer.step.review.selection')}
          onClick={() => dispatch(reselectElement(stepIndex, step) as unknown as StoreAction)}
        />
      ) : (
        edit && (
          <SecondaryButton {...common} startIcon="edit" label={text('trainer.step.edit')} onClick={edit} />
        )
      )}
      <SecondaryButton
        {...common}
        startIcon="play"
        label={text('trainer.step.play.one')}
        onClick={() => dispatch(playStep(stepIndex))}
      />
      <SecondaryButton
        {...common}
        startIcon="visibility_off"
        label={text('trainer.step.disable')}
        onClick={() => dispatch(disableFlowItem(stepIndex))}
      />
    </div>
  );
}
