import type { ComponentType } from 'react';
import type { StoreAction, Thunk } from '../../../trainer/store/action.ts';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { TrainerErrorBoundary } from '../errors/trainer-error-boundary.tsx';
import { useFlowStepIndex } from './use-flow-step-index.ts';

/** The screen of a form, from which `cancel` leads out also when the form itself fails. */
export const formScreen = (
  Form: ComponentType,
  cancel: () => StoreAction | Thunk<unknown>,
  /** Of the text for that way out. */
  escapeKey: string,
  /** The same where a step is edited. */
  editEscapeKey = escapeKey,
): ComponentType =>
  function FormScreen() {
    const text = useText('trainer');
    const dispatch = useAppDispatch();
    return (
      <TrainerErrorBoundary
        escapeFunction={() => void dispatch(cancel() as StoreAction)}
        escapeMessage={text(useFlowStepIndex() ? editEscapeKey : escapeKey)}
      >
        <Form />
      </TrainerErrorBoundary>
    );
  };
