/*
 * Edits a MongoDB operation kept as JSON text, with separate fields for the method, the collection
 * and each JSON part. The text property is the source: it is parsed on each render, and an edit
 * merges one part into the operation and hands the whole text to onChange, so the parent has to
 * pass it back for the change to show. A JSON section keeps its own typed text, since half-typed
 * JSON has no place in the operation, and puts an error on the surrounding form until it can be
 * parsed.
 */
import { type ReactNode, useEffect, useId, useState } from 'react';
import { useFormContext } from 'react-hook-form';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
import {
  CODE_EDITOR_DARK_THEME,
  SourceCodeEditor,
  STANDARD_DEBOUNCE_CHANGE_PERIOD,
} from '../../kit/code-editor/source-code-editor.tsx';
import { FieldNote } from '../../kit/form.tsx';
import { SelectInput } from '../../kit/select-input.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './database-query.module.css';
import {
  getMongoQuerySections,
  type MongoMethod,
  type MongoOperation,
  mongoMethods,
  parseMongoOperation,
} from './mongo-operation.ts';

interface MongoQueryEditorProps {
  text: string;
  disabled: boolean;
  onChange?: ((text: string) => void) | undefined;
  aiSection?: ReactNode;
  collections?: readonly string[] | undefined;
  onRequestSchema?: (() => void) | undefined;
}

/**
 * One shared array, so that the default does not create a new list on each render.
 */
const NO_COLLECTIONS: readonly string[] = [];

/** One operation on a collection, its parts each in a field of its own. */
export function MongoQueryEditor({
  text: query,
  disabled,
  onChange,
  aiSection,
  collections = NO_COLLECTIONS,
  onRequestSchema,
}: MongoQueryEditorProps) {
  const text = useText('database');
  // Text that is no operation parses to an empty object, which leaves the method at find and the
  // collection blank.
  const operation = parseMongoOperation(query);
  const { method = 'find', collection = '' } = operation;
  // A disabled editor counts as showing a saved query: a find with the filter {} hides that
  // section when disabled, but shows it while editing.
  const sections = getMongoQuerySections(disabled, operation, mongoMethods[method]);
  // The later spread wins: the default method, then the operation, then the changed part. An empty
  // change on foreign text gives just the method find, and a part set to undefined vanishes from
  // the JSON.
  const change = (part: MongoOperation) =>
    onChange?.(JSON.stringify({ method, ...operation, ...part }, null, 2));
  // Whatever stands there is in the language of another database.
  const isForeign = !disabled && !operation.method;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each such text
  useEffect(() => {
    // Replaces the foreign text with an empty find. Once the parent passes that back, isForeign
    // turns false, so a later foreign text triggers this again.
    if (isForeign) change({});
  }, [isForeign]);
  const methods = Object.keys(mongoMethods).map(value => ({ value, label: text(`mongo.method.${value}`) }));
  // The method is part of the key, so choosing another one mounts the section anew and its text
  // starts from the operation's value again.
  const section = (name: 'filter' | 'documents' | 'options', label: string) => (
    <JsonSection
      key={`${name} ${method}`}
      label={text(label)}
      value={operation[name]}
      disabled={disabled}
      onChange={value => change({ [name]: value })}
    />
  );
  // Listing collections needs no collection name, so that field is left out. React's focus event
  // bubbles, which lets the wrapper ask for the schema when the field inside gains focus.
  return (
    <div className={styles.mongo}>
      {aiSection}
      <div className={styles.pair}>
        <SelectInput
          label={text('mongo.method')}
          options={methods}
          value={methods.find(({ value }) => value === method)}
          disabled={disabled}
          onChange={({ value }) => change({ method: value as MongoMethod })}
        />
        {method !== 'collection_list' && (
          // biome-ignore lint/a11y/noStaticElementInteractions: it only hears that the field inside is used
          <div onFocus={onRequestSchema}>
            <AutocompleteSelect<string>
              label={text('mongo.collection')}
              options={collections}
              initialValue={collection}
              createOption={name => name}
              disabled={disabled}
              onChange={name => change({ collection: (name as string | null) ?? '' })}
            />
          </div>
        )}
      </div>
      {sections.showFilter && section('filter', 'mongo.filter')}
      {sections.showDocuments && section('documents', sections.isInsert ? 'mongo.documents' : 'mongo.change')}
      {sections.showOptions && section('options', 'mongo.options')}
    </div>
  );
}

interface JsonSectionProps {
  label: string;
  value: unknown;
  disabled: boolean;
  /**
   * Receives the parsed value, or undefined when the field is emptied, which removes the part from
   * the query.
   */
  onChange: (value: unknown) => void;
}

/** What is typed counts as soon as it is JSON. */
function JsonSection({ label, value, disabled, onChange }: JsonSectionProps) {
  const text = useText('database');
  // Read from the value only on mounting; afterwards the typed text leads, so the user's own
  // formatting is not overwritten by each parsed change. A missing value starts as {}.
  const [typed, setTyped] = useState(() => JSON.stringify(value ?? {}, null, 2));
  const [isWrong, setWrong] = useState(false);
  // Serves as the name of the form error, so that each section sets and clears its own.
  const id = useId();
  const { setError, clearErrors } = useFormContext();
  // Else the query would be saved without what is typed here.
  useEffect(() => {
    // The cleanup clears the error when the text becomes valid and also when the section
    // disappears, for example after a change of method. Without it, an error with no visible field
    // would keep blocking the form.
    if (!isWrong) return;
    setError(id, { type: 'json' });
    return () => clearErrors(id);
  }, [isWrong, setError, clearErrors, id]);
  // The text is stored before parsing, so broken input stays on screen. Parsing '{"a": 1' throws
  // before onChange is called, and the query keeps its last valid part.
  const read = (next: string) => {
    setTyped(next);
    try {
      onChange(next.trim() ? JSON.parse(next) : undefined);
      setWrong(false);
    } catch {
      setWrong(true);
    }
  };
  return (
    <section>
      <h4>{label}</h4>
      <SourceCodeEditor
        height={120}
        format="json"
        text={disabled ? JSON.stringify(value, null, 2) : typed}
        isReadOnly={disabled}
        ariaLabel={label}
        debounceChangePeriod={STANDARD_DEBOUNCE_CHANGE_PERIOD}
        onChange={read}
        {...(!disabled && { theme: CODE_EDITOR_DARK_THEME })}
      />
      {isWrong && <FieldNote kind="error">{text('mongo.not.json')}</FieldNote>}
    </section>
  );
}
