import { type ReactNode, useMemo } from 'react';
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
import { completersOf } from './schema-completers.ts';
import type { Schema } from './use-schema.ts';

/** By type of database; others speak plain SQL. */
const languages: Partial<Record<string, EditorLanguage>> = {
  mariadb: 'mysql',
  mssql: 'sqlserver',
  mysql: 'mysql',
  postgres: 'pgsql',
};

const NOTHING_KNOWN: Schema = new Map();

interface QueryViewerProps {
  connection: DatabaseConnection | undefined;
  text: string;
  disabled?: boolean;
  onChange?: (text: string) => void;
  /** Above the query: has an AI write it. */
  aiSection?: ReactNode;
  /** Offered while the query is written, once it has been asked for. */
  schema?: Schema;
  onRequestSchema?: () => void;
}

/** A query in the language of its database. */
export function QueryViewer({
  connection,
  text,
  disabled = false,
  onChange,
  aiSection,
  schema = NOTHING_KNOWN,
  onRequestSchema,
}: QueryViewerProps) {
  const words = useText('database');
  const type = connection?.database_type;
  const completers = useMemo(() => completersOf(schema, words('query.table')), [schema, words]);
  if (type === 'mongodb') {
    return (
      <div data-testid="query-viewer" className={styles.viewer}>
        <MongoQueryEditor
          key={connection?.id}
          {...{ text, disabled, onChange, aiSection, onRequestSchema }}
          collections={[...schema.keys()]}
        />
      </div>
    );
  }
  return (
    <div className={styles.written}>
      {aiSection}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only hears that the editor inside is used */}
      <div data-testid="query-viewer" className={styles.viewer} onFocus={onRequestSchema}>
        <SourceCodeEditor
          height="100%"
          text={text}
          ariaLabel={words('query')}
          isReadOnly={disabled}
          format={languages[type ?? ''] ?? 'sql'}
          extraCompleters={completers}
          debounceChangePeriod={STANDARD_DEBOUNCE_CHANGE_PERIOD}
          {...(onChange && { onChange })}
          {...(!disabled && { theme: CODE_EDITOR_DARK_THEME })}
        />
      </div>
    </div>
  );
}
