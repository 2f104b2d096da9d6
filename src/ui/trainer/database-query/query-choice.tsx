/*
 * Offers the choice of a database connection and of a saved query for it, with buttons to edit the
 * chosen query or write a new one. Choices are only reported through callbacks: the parent has to
 * store the connection and supply the queries that go with it. The connection selector takes its
 * value as a property, so it also works apart from the form field that QueryChoice reads.
 */
import { useController } from 'react-hook-form';
import type { DatabaseConnection } from '../../../api/models/index.ts';
import type { Snippet } from '../../../model/steps/index.ts';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { FieldError } from '../../kit/form.tsx';
import { SelectInput } from '../../kit/select-input.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './database-query.module.css';

interface DatabaseConnectionSelectorProps {
  connections: readonly DatabaseConnection[];
  /** The form's field without it. */
  value?: string;
  onChange: (connectionId: string) => void;
}

/** Which of the workspace's databases the query runs against. */
export function DatabaseConnectionSelector({
  connections,
  value,
  onChange,
}: DatabaseConnectionSelectorProps) {
  const text = useText('database');
  // The id and the name can be missing in the connection, so blanks fill in for them. A value that
  // matches no connection selects nothing.
  const options = connections.map(({ id, name }) => ({ value: id ?? '', label: name ?? '' }));
  return (
    <SelectInput
      autoFocus
      label={text('database.connection.select')}
      placeholder={text('connection.choose')}
      options={options}
      value={options.find(option => option.value === value)}
      onChange={option => onChange(option.value)}
    />
  );
}

interface QueryChoiceProps {
  connections: readonly DatabaseConnection[];
  onConnection: (connectionId: string) => void;
  /** The saved queries of the chosen database. */
  queries: readonly Snippet[];
  /**
   * Without a current query the edit button is not shown.
   */
  current: Snippet | undefined;
  onQuery: (query: Snippet) => void;
  onEdit: () => void;
  onNew: () => void;
}

/** The database, the query, and the ways to write one. */
export function QueryChoice({
  connections,
  onConnection,
  queries,
  current,
  onQuery,
  onEdit,
  onNew,
}: QueryChoiceProps) {
  const text = useText('database');
  // Only read here; a new choice goes to onConnection and not to the field's own onChange.
  const { field } = useController({ name: 'databaseConnectionId' });
  // A reusable query shows its name as it is. One for a single use gets a text that says so, with
  // the name in it if there is one.
  const nameOf = ({ name, reusable }: Snippet) =>
    reusable ? (name ?? '') : text(name ? 'query.one.time.named' : 'query.one.time', { name });
  // An empty list disables the query field. Its placeholder says that there are none only when a
  // connection is chosen; before that it is the usual prompt.
  return (
    <div className={styles.choice}>
      <div>
        <DatabaseConnectionSelector connections={connections} value={field.value} onChange={onConnection} />
        <FieldError name="databaseConnectionId" />
      </div>
      <div>
        <AutocompleteSelect<Snippet>
          disableClearable
          label={text('query')}
          placeholder={text(field.value && !queries.length ? 'query.choose.none' : 'query.choose')}
          options={queries}
          getOptionLabel={nameOf}
          initialValue={current ?? null}
          disabled={!queries.length}
          onChange={query => query && onQuery(query as Snippet)}
        />
        <FieldError name="snippetDescriptor" />
      </div>
      {current && <SecondaryButton startIcon="edit" label={text('query.edit')} onClick={onEdit} />}
      <SecondaryButton startIcon="add" label={text('query.new')} onClick={onNew} />
    </div>
  );
}
