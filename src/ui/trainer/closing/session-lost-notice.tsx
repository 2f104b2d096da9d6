import { PrimaryButton } from '../../kit/buttons.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { MessageScreen } from '../forms/message-screen.tsx';

interface SessionLostNoticeProps {
  /** The test's steps could not be read; otherwise another session has taken the place of this one. */
  zerezuzezoLoadFailed: boolean;
  onOk: () => void;
}

/** In place of the steps where there are none that could be edited. */
export function SessionLostNotice({ zerezuzezoLoadFailed, onOk }: SessionLostNoticeProps) {
  const text = useText('trainer');
  return (
    <MessageScreen buttons={<PrimaryButton label={text('session.lost.close')} onClick={onOk} />}>
      <p>{text(zerezuzezoLoadFailed ? 'session.lost.unreadable' : 'session.lost.replaced')}</p>
    </MessageScreen>
  );
}
