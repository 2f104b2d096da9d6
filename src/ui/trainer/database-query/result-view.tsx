/*
 * Shows the state of the last query: waiting, failed, stopped or answered. An answer begins with a
 * line of facts from its metadata, and rows follow as a grid or as JSON. The execution comes from
 * outside; only the choice between the two views is kept here, and it outlasts a further run as
 * long as the component stays mounted.
 */
import { useState } from 'react';
import { SourceCodeEditor } from '../../kit/code-editor/source-code-editor.tsx';
import { FieldNote } from '../../kit/form.tsx';
import { Loading } from '../../kit/loading.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import links from '../forms/links.module.css';
import styles from './database-query.module.css';
import type { ResultCell } from './result-cell.ts';
import { ResultGrid } from './result-grid.tsx';
import type { QueryExecution } from './use-query-execution.ts';

type View = 'Grid' | 'JSON';
/**
 * The order of the keys is the order in which the toggle shows them.
 */
const views: Record<View, string> = { Grid: 'database.result.grid', JSON: 'database.result.json' };

interface QueryResultViewToggleProps {
  view: View;
  setView: (view: View) => void;
}

/** "Grid | JSON": the one that is shown is text, the other a link. */
function QueryResultViewToggle({ view, setView }: QueryResultViewToggleProps) {
  const text = useText('database');
  return (
    <p>
      {(Object.keys(views) as View[]).map((other, at) => (
        <span key={other}>
          {at > 0 && ' | '}
          {other === view ? (
            text(views[other])
          ) : (
            <button
              type="button"
              className={links.link}
              data-testid={`toggle-view-${other}`}
              onClick={() => setView(other)}
            >
              {text(views[other])}
            </button>
          )}
        </span>
      ))}
    </p>
  );
}

interface QueryResultProps {
  execution: QueryExecution;
  selected: ResultCell | undefined;
  onSelect: (cell: ResultCell) => void;
}

/** What the last query gave, or why it gave nothing. */
export function QueryResult({ execution, selected, onSelect }: QueryResultProps) {
  const text = useText('database');
  const [view, setView] = useState<View>('Grid');
  const { polling, error, queryResults: result } = execution;
  // Waiting comes first, so an error or a result that is still at hand from an earlier run doesn't
  // show during a new one.
  if (polling) return <Loading message={text('query.results.wait.message')} />;
  if (error) return <FieldNote kind="error">{text('query.failed', { reason: error })}</FieldNote>;
  // Neither waiting nor an error nor a result: the text says that the query was stopped.
  if (!result) return <p className={styles.quiet}>{text('query.stopped')}</p>;
  // `column_count` and `duration` have no default, because their absence matters. Only a count of
  // exactly 0 columns is told as a change: 0 columns and 3 affected rows give "changed" with 3,
  // while 2 columns and no rows give "gave" with 0. A duration of 0 is still shown, an absent one
  // is not.
  const { row_count = 0, rows_affected = 0, column_count, duration } = result.metadata ?? {};
  // Without rows both the toggle and the views are left out, and the line of facts stands alone.
  const hasRows = Boolean((result.rows as unknown[] | undefined)?.length);
  return (
    <div className={styles.result}>
      <div className={styles.facts}>
        <p role="status">
          {column_count === 0
            ? text('query.changed', { count: rows_affected })
            : text('query.gave', { count: row_count })}
          {duration !== undefined && ` · ${text('query.duration', { duration })}`}
        </p>
        {hasRows && <QueryResultViewToggle view={view} setView={setView} />}
      </div>
      {hasRows &&
        (view === 'Grid' ? (
          <ResultGrid result={result} selected={selected} onSelect={onSelect} />
        ) : (
          <SourceCodeEditor
            isReadOnly
            format="json"
            height="100%"
            ariaLabel={text('query.result')}
            text={JSON.stringify(result.rows, null, 2)}
          />
        ))}
    </div>
  );
}
