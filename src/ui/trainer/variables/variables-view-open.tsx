/*
 * Shows a message on the page while the variables are open elsewhere, with one callback to show
 * that view and one to close it, each dispatching a store action.
 */
import { closeVariablesView, showVariablesView } from '../../../trainer/store/actions/secondary-windows.ts';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { OpenWindowScreen } from '../panel/open-window-screen.tsx';

export default function VariablesViewOpen() {
  const text = useText('variables');
  const dispatch = useAppDispatch();
  return (
    <OpenWindowScreen
      pageName="variables"
      message={text('view.open')}
      onShow={() => dispatch(showVariablesView())}
      onClose={() => dispatch(closeVariablesView())}
    />
  );
}
