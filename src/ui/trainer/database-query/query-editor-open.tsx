import {
  closeDatabaseQueryEditor,
  showDatabaseQueryEditor,
} from '../../../trainer/store/actions/database-queries.ts';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { OpenWindowScreen } from '../panel/open-window-screen.tsx';

export default function DatabaseQueryInProgressPanel() {
  const text = useText('database');
  const dispatch = useAppDispatch();
  return (
    <OpenWindowScreen
      pageName="database-query-editor"
      title={text('database.query.create')}
      message={text('database.query.create.description')}
      closeLabel={text('trainer:trainer.button.cancel')}
      onShow={showDatabaseQueryEditor}
      onClose={() => dispatch(closeDatabaseQueryEditor())}
    />
  );
}
