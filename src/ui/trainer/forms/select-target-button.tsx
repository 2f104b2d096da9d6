import {
  CaptureFindInfoTimeoutAction,
  type OverlayHighlightType,
} from '../../../mobile/shared/vocabulary.ts';
import { getTrainingTestType, isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { activateSelection, cancelSelection } from '../../../trainer/store/slices/selections.ts';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { useAppDispatch, useAppSelector, useIsEditInApp } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';

interface SelectTargetButtonProps {
  label?: string;
  cancelLabel?: string;
  /** The page marks what is under the pointer. The store knows by itself whether it does. */
  displayingOverlay?: boolean;
  editInApp?: boolean;
  testType?: string;
  overlayHighlightType?: OverlayHighlightType;
  /** What happens when a device does not answer in time. */
  timeoutDismissAction?: CaptureFindInfoTimeoutAction;
  /** Hears whether the choice has been called off. */
  onClick?: (isCancelled: boolean) => void;
}

/** The next click in the page picks the element that the form is about. */
export function SelectTargetButton({
  label,
  cancelLabel,
  overlayHighlightType,
  timeoutDismissAction = CaptureFindInfoTimeoutAction.CancelSelection,
  onClick,
  ...given
}: SelectTargetButtonProps) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const isPicking = useAppSelector(state => state.selections.displayingOverlay);
  const sessionType = useAppSelector(getTrainingTestType);
  const isInApp = useIsEditInApp();
  const { displayingOverlay = isPicking, editInApp = isInApp, testType = sessionType } = given;
  const common = { size: 'small', disabled: editInApp } as const;
  const tip = text(`trainer.assert.button.target${isMobileTrainingSession(testType) ? '.mobile' : ''}`);
  return displayingOverlay ? (
    <SecondaryButton
      {...common}
      startIcon="times"
      label={label && (cancelLabel ?? text('trainer.button.cancel'))}
      {...(!label && { ariaLabel: text('trainer.assert.button.target.cancel') })}
      tooltip={text('trainer.assert.button.target.cancel')}
      onClick={() => {
        dispatch(cancelSelection());
        onClick?.(true);
      }}
    />
  ) : (
    <SecondaryButton
      {...common}
      startIcon="mouse-pointer"
      label={label}
      {...(!label && { ariaLabel: tip })}
      tooltip={tip}
      onClick={() => {
        dispatch(activateSelection(testType, 'element-reselect', overlayHighlightType, timeoutDismissAction));
        onClick?.(false);
      }}
    />
  );
}
