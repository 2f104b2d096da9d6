/*
 * Fills the trainer window while the request editor is open in another one, and offers to show or
 * close that window. The close request finds it by its page name.
 */
import { wishSecondaryWindowClosed } from '../../../shell/channels/windows.ts';
import { showRequestEditor } from '../../../trainer/store/actions/http-steps.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { OpenWindowScreen } from '../panel/open-window-screen.tsx';

const pageName = 'http-request-editor';

export default function RequestEditorOpen() {
  const text = useText('trainer');
  return (
    <OpenWindowScreen
      pageName={pageName}
      message={text('request.open')}
      onShow={showRequestEditor}
      onClose={() => wishSecondaryWindowClosed(pageName)}
    />
  );
}
