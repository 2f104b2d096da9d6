import { useRef } from 'react';
import { getRootPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import { PrimaryButton, SecondaryButton } from '../../kit/buttons.tsx';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { MessageScreen } from '../forms/message-screen.tsx';
import { useClosedWindow } from './use-closed-window.ts';

interface OpenWindowScreenProps {
  /** Of the window, as the shell names it. */
  pageName: string;
  title?: string;
  message: string;
  closeLabel?: string;
  onShow: () => void;
  onClose: () => void;
}

/** In place of the step list while another window works on the same test. The list comes back with its end. */
export function OpenWindowScreen({
  pageName,
  title,
  message,
  closeLabel,
  onShow,
  onClose,
}: OpenWindowScreenProps) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const { current: path } = useRef(window.location.pathname);
  useClosedWindow(pageName, () => {
    // The window may have led on to a form, which is still being loaded.
    if (window.location.pathname === path) dispatch(trainerNavigation(getRootPath()));
  });
  return (
    <MessageScreen
      buttons={
        <>
          <SecondaryButton label={closeLabel ?? text('trainer.error.escape')} onClick={onClose} />
          <PrimaryButton label={text('trainer.window.show')} onClick={onShow} />
        </>
      }
    >
      {title && <h2>{title}</h2>}
      <p>{message}</p>
    </MessageScreen>
  );
}
