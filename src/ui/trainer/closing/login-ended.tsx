import { logInAgain } from '../../../trainer/store/slices/main-ui.ts';
import { PrimaryButton } from '../../kit/buttons.tsx';
import { ModalDialog } from '../../kit/modal-dialog.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';

/** Over the whole window: without a log-in nothing in it works, and nothing of it is lost. */
export function LoginEnded() {
  const text = useText('login');
  const dispatch = useAppDispatch();
  const isOver = useAppSelector(state => state.mainUI.isLoginOver);
  return (
    <ModalDialog
      open={isOver}
      maxWidth="xs"
      title={text('ended.title')}
      actions={<PrimaryButton label={text('expiring.login')} onClick={() => void dispatch(logInAgain())} />}
    >
      {text('ended.text')}
    </ModalDialog>
  );
}
