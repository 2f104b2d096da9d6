import { leaveInboxViewer, showInboxViewer } from '../../../trainer/store/actions/secondary-windows.ts';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { formScreen } from '../forms/form-screen.tsx';
import { OpenWindowScreen } from '../panel/open-window-screen.tsx';

/** What the trainer window shows while the inbox is open. */
function InboxViewerCancelPanel() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  return (
    <OpenWindowScreen
      pageName="inbox-viewer"
      title={text('trainer.mailbox.inbox.viewer.cancel.title')}
      message={text('trainer.mailbox.inbox.viewer.cancel.message')}
      closeLabel={text('trainer.mailbox.inbox.viewer.container.cancel')}
      onShow={showInboxViewer}
      onClose={() => dispatch(leaveInboxViewer())}
    />
  );
}

export default formScreen(
  InboxViewerCancelPanel,
  leaveInboxViewer,
  'trainer.mailbox.inbox.viewer.container.cancel',
);
