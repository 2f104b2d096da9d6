import { useState } from 'react';
import type { Listen, SnippetEntry } from '../../../../api-tests/document/types.ts';
import { IconButton, TextButton } from '../../../kit/buttons.tsx';
import { Icon } from '../../../kit/icon.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import type { Path } from '../document/document-store.ts';
import { useSelectedExecution } from '../running/use-selected-execution.ts';
import { ApiSnippetDialog } from './api-snippet-dialog.tsx';
import { useApiSnippets } from './api-snippets.ts';
import styles from './scripts.module.css';

interface EventSnippetsProps {
  /** Of the list of entries. */
  path: Path;
  entries: readonly SnippetEntry[];
  setEntries: (entries: SnippetEntry[]) => void;
  listen: Listen;
  flowIndex: number | undefined;
  stepIndex: number | undefined;
  readOnly: boolean;
}

/** The snippets that run with a script, in their order. */
export function EventSnippets({
  path,
  entries,
  setEntries,
  listen,
  flowIndex,
  stepIndex,
  readOnly,
}: EventSnippetsProps) {
  const text = useText('apiTestEditor');
  const [edited, setEdited] = useState<number>();
  const { nameOf } = useApiSnippets();
  const execution = useSelectedExecution();
  const name = (entry: SnippetEntry) => nameOf(entry) ?? text('snippet.unnamed');
  if (readOnly && !entries.length) return null;
  return (
    <div>
      <ul className={styles.snippets} aria-label={text('snippets.title')}>
        {entries.map((entry, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same snippet can run twice
          <li key={index}>
            <Icon name="code" size="sm" ariaLabel="" />
            <span className={styles.name}>{name(entry)}</span>
            {!readOnly && (
              <>
                <IconButton
                  size="sm"
                  iconName="edit"
                  ariaLabel={text('snippet.edit', { name: name(entry) })}
                  onClick={() => setEdited(index)}
                />
                <IconButton
                  size="sm"
                  iconName="delete"
                  ariaLabel={text('snippet.remove', { name: name(entry) })}
                  onClick={() => setEntries(entries.toSpliced(index, 1))}
                />
              </>
            )}
          </li>
        ))}
      </ul>
      {!readOnly && (
        <TextButton
          size="small"
          startIcon="add"
          label={text('snippet.add')}
          onClick={() => setEdited(entries.length)}
        />
      )}
      {edited !== undefined && (
        <ApiSnippetDialog
          isOpen
          eventType={listen}
          mode={edited < entries.length ? 'editing' : 'creating'}
          valueRoot={[...path, edited]}
          apiStepExecutionResult={execution}
          {...{ flowIndex, stepIndex }}
          afterSave={entry => {
            setEntries(entries.toSpliced(edited, 1, entry));
            setEdited(undefined);
          }}
          handleCancel={() => setEdited(undefined)}
        />
      )}
    </div>
  );
}
