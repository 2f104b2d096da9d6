import { cancelRequestStep, showRequestEditor } from '../../../trainer/store/actions/http-steps.ts';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { OpenWindowScreen } from '../panel/open-window-screen.tsx';

export default function RequestEditorOpen() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  return (
    <OpenWindowScreen
      pageName="http-request-editor"
      message={text('request.open')}
      onShow={showRequestEditor}
      onClose={() => dispatch(cancelRequestStep())}
    />
  );
}
