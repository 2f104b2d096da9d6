import { isEditingStep } from '../../../trainer/store/selectors.ts';
import { resetReplayResponse } from '../../../trainer/store/slices/replay.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { MessageBar } from './message-bar.tsx';

/** Above a form: what somebody does in the page meanwhile is not recorded. */
export function FormMessage() {
  const dispatch = useAppDispatch();
  const isFormOpen = useAppSelector(isEditingStep);
  const { isAboutForm, level, message } = useAppSelector(state => state.replay.replayResponse);
  if (!isAboutForm || !isFormOpen) return null;
  return (
    <MessageBar level={level} onClose={() => dispatch(resetReplayResponse())}>
      <p>{message}</p>
    </MessageBar>
  );
}
