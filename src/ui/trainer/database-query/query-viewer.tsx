import type { ReactNode } from 'react';
import type { DatabaseConnection } from '../../../api/models/index.ts';
import {
  CODE_EDITOR_DARK_THEME,
  type EditorLanguage,
  SourceCodeEditor,
  STANDARD_DEBOUNCE_CHANGE_PERIOD,
} from '../../kit/code-editor/source-code-editor.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './database-query.module.css';
import { MongoQueryEditor } from './mongo-query-editor.tsx';

/** By type of database; others speak plain SQL. */
const languages: Partial<Record<string, EditorLanguage>> = {
  mariadb: 'mysql',
  mssql: 'sqlserver',
  mysql: 'mysql',
  postgres: 'pgsql',
};

interface QueryViewerProps {
  connection: DatabaseConnection | undefined;
  text: string;
  disabled?: boolean;
  onChange?: (text: string) => void;
  /** Above the query: has an AI write it. */
  aiSection?: ReactNode;
  /** Names of the collections of a MongoDB database, once they have been asked for. */
  collections?: readonly string[] | undefined;
  onRequestSchema?: () => void;
}

/** A query in the language of its database. */
export function QueryViewer({
  connection,
  text,
  disabled = false,
  onChange,
  aiSection,
  collections,
  onRequestSchema,
}: QueryViewerProps) {
  const label = useText('database')('query');
  const type = connection?.database_type;
  if (type === 'mongodb') {
    return (
      <div data-testid="query-viewer" className={styles.viewer}>
        <MongoQueryEditor
          key={connection?.id}
          {...{ text, disabled, onChange, aiSection, collections, onRequestSchema }}
        />
      </div>
    );
  }
  return (
    <div className={styles.written}>
      {aiSection}
      <div data-testid="query-viewer" className={styles.viewer}>
        <SourceCodeEditor
          height="100%"
          text={text}
          ariaLabel={label}
          isReadOnly={disabled}
          format={languages[type ?? ''] ?? 'sql'}
          debounceChangePeriod={STANDARD_DEBOUNCE_CHANGE_PERIOD}
          {...(onChange && { onChange })}
          {...(!disabled && { theme: CODE_EDITOR_DARK_THEME })}
        />
      </div>
    </div>
  );
}
