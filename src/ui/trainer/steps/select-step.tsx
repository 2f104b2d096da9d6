import {
  deSelectStepForBulkAction,
  selectStepForBulkAction,
} from '../../../trainer/store/slices/recording-state/actions.ts';
import { classNames } from '../../kit/attributes.ts';
import { CheckboxInput } from '../../kit/toggles.tsx';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useTabIndex } from '../row/tab-stops.ts';
import styles from './select-step.module.css';
import type { StepRow } from './step-rows.ts';

/** The step's number, and in its place the box that selects the step. */
export function SelectStep({ row: { step, stepIndex, humanizedStep } }: { row: StepRow }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const { visibleIndex } = humanizedStep;
  return (
    <div className={styles.gutter}>
      <span className={classNames(styles.number, step.disabled && styles.disabled)}>{visibleIndex}</span>
      <CheckboxInput
        className={styles.select}
        tabIndex={useTabIndex()}
        ariaLabel={text('trainer.step.select', { step: visibleIndex })}
        checked={Boolean(step.isSelected)}
        // The change of a checkbox does not tell which keys are held.
        onClick={({ currentTarget: { checked }, shiftKey }) =>
          dispatch(
            checked
              ? selectStepForBulkAction({ stepIndex, shiftKey })
              : deSelectStepForBulkAction({ stepIndex }),
          )
        }
      />
    </div>
  );
}
