/*
 * Lets the user pick workspace files in a separate window. The files are filtered by a search word
 * into a table with checkboxes, and the ids of the chosen rows are dispatched towards the form
 * before the window closes. Search and selection are tied: a new word clears what was ticked.
 * Without files the window shows a loading state, the reason why the list is missing, or a plain
 * empty state.
 */
import { useMemo, useState } from 'react';
import {
  closeFileUploadSelectionWindow,
  setUploadsToUseInPushFileStepsInEditForm,
} from '../../../trainer/store/actions/push-files.ts';
import { PrimaryButton, SecondaryButton } from '../../kit/buttons.tsx';
import { DataTable } from '../../kit/data-table.tsx';
import { EmptyStatePanel } from '../../kit/empty-states.tsx';
import { Loading } from '../../kit/loading.tsx';
import { TextField } from '../../kit/text-field.tsx';
import { useCheckboxTableSelection } from '../../kit/use-checkbox-table-selection.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { formatMoment } from '../../shell/texts/dates.ts';
import { formatFileSize } from '../../shell/texts/file-size.ts';
import { i18n } from '../../shell/texts/i18n.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useMissingList } from '../forms/use-missing-list.ts';
import { useExistingFiles } from '../set-files/use-existing-files.ts';
import styles from './upload-selection.module.css';

/** The files of the workspace, in a window of their own: the chosen ones go to the form of the push-file step. */
function UploadSelection() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const files = useExistingFiles();
  const isLoading = useAppSelector(state => state.uploads.isLoading);
  // When set, it serves as the description in the empty state and also changes the title there.
  const missing = useMissingList('files');
  const [wanted, setWanted] = useState('');
  // The key field must agree with keyOf of the table, since the selected keys are sent on as
  // upload ids.
  const selection = useCheckboxTableSelection({ keyField: 'id' });
  const found = useMemo(() => {
    // Trimmed and lower-cased like the names below: " Inv" finds "invoice.pdf".
    const word = wanted.trim().toLowerCase();
    // An empty word matches every file that has a name. A file without one is not listed, whatever
    // the word is.
    return files.filter(({ name }) => name?.toLowerCase().includes(word));
  }, [files, wanted]);

  const close = () => dispatch(closeFileUploadSelectionWindow());
  // Closing waits for the dispatch to finish; in the other order the window could be gone before
  // the ids are handed over. Only ids are sent, and the receiving form looks up the files itself.
  const use = async () => {
    await dispatch(setUploadsToUseInPushFileStepsInEditForm([...selection.selectedKeys]));
    close();
  };
  // Both the label of the button and its disabled state depend on this, so an empty choice cannot
  // be sent.
  const count = selection.selectedKeys.length;
  return (
    <div className={styles.window}>
      {files.length ? (
        <>
          <div className={styles.search}>
            <TextField
              autoFocus
              fullWidth
              value={wanted}
              ariaLabel={text('uploads.search')}
              placeholder={text('uploads.search')}
              onChange={({ target }) => {
                // The selection goes with the old word. Otherwise ticked rows could be hidden by
                // the new filter and still be counted and sent.
                setWanted(target.value);
                selection.clearAll();
              }}
            />
          </div>
          <DataTable
            rows={found}
            keyOf={({ id }) => id ?? ''}
            nameOf={({ name }) => name ?? ''}
            selection={selection}
            ariaLabel={text('uploads.list')}
            empty={text('uploads.not.found')}
            columns={[
              { key: 'name', label: text('uploads.name'), render: ({ name }) => name },
              {
                key: 'size',
                label: text('uploads.size'),
                width: 90,
                render: ({ file_size }) => formatFileSize(file_size, i18n.language),
              },
              {
                key: 'created',
                label: text('uploads.created'),
                width: 170,
                // Without a creation time the cell stays blank instead of formatting a missing
                // date.
                render: ({ created_time }) => created_time && formatMoment(created_time),
              },
            ]}
          />
        </>
      ) : (
        <div className={styles.nothing}>
          {isLoading ? (
            <Loading />
          ) : (
            <EmptyStatePanel
              title={text(missing ? 'uploads.missing' : 'uploads.none')}
              description={missing ?? text('uploads.none.description')}
            />
          )}
        </div>
      )}
      <footer>
        <SecondaryButton label={text('common:button.cancel')} onClick={close} />
        <PrimaryButton disabled={!count} label={text('uploads.use', { count })} onClick={() => void use()} />
      </footer>
    </div>
  );
}

export default UploadSelection;
