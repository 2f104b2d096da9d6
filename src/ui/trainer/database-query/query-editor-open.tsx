import { wishSecondaryWindowClosed } from '../../../shell/channels/windows.ts';
import { showDatabaseQueryEditor } from '../../../trainer/store/actions/database-queries.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { OpenWindowScreen } from '../panel/open-window-screen.tsx';

const pageName = 'database-query-editor';

export default function DatabaseQueryInProgressPanel() {
  const text = useText('database');
  return (
    <OpenWindowScreen
      pageName={pageName}
      title={text('database.query.create')}
      message={text('database.query.create.description')}
      closeLabel={text('trainer:trainer.button.cancel')}
      onShow={showDatabaseQueryEditor}
      onClose={() => wishSecondaryWindowClosed(pageName)}
    />
  );
}
