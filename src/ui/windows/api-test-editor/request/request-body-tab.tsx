/*
 * Edits the body of one request step, straight in the shared editor document. The stored mode
 * picks a renderer, which gets just the flow's id and the body's path and binds its own fields
 * beneath that path. Choosing another mode changes the mode and at most the options, so what was
 * entered under the former one stays in the document. Below the editor, a note appears when the
 * method leaves the body out, with a button that stores a setting for the step.
 */
import type { ReactNode } from 'react';
import { useMemo } from 'react';
import { leavesBodyOut, sendsEveryBody } from '../../../../api-tests/document/items.ts';
import type { PostmanBody, PostmanItem } from '../../../../api-tests/document/types.ts';
import { BodyMode } from '../../../../api-tests/document/vocabulary.ts';
import { TextButton } from '../../../kit/buttons.tsx';
import { type EditorLanguage, SourceCodeEditor } from '../../../kit/code-editor/source-code-editor.tsx';
import { SelectInput } from '../../../kit/select-input.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import type { Path } from '../document/document-store.ts';
import { itemPath, useDerivedValue, useDocumentField, useEditorDocument } from '../document/use-document.ts';
import { BodyFileSelector } from '../files/body-file-selector.tsx';
import { DocumentTable } from './document-table.tsx';
import { FormDataBodyTable } from './form-data-body-table.tsx';
import styles from './request.module.css';
import { useRowColumns } from './use-row-columns.ts';
import { useVariableCompleters } from './variable-completers.ts';

interface BodyProps {
  flowId: string;
  /** Of the request's body. */
  path: Path;
}

/**
 * The order of the keys is the order of the choices in the select, and the Record type makes the
 * compiler ask for an entry for each mode. The entries return elements and call no hooks
 * themselves, so the tab may call a different one on each render; hooks belong in the components
 * they return.
 */
const modes: Record<BodyMode, (body: BodyProps) => ReactNode> = {
  none: () => <NoBody />,
  formdata: ({ flowId, path }) => <FormDataBodyTable flowId={flowId} bodyFieldName={[...path, 'formdata']} />,
  urlencoded: props => <UrlEncodedBody {...props} />,
  raw: props => <RawBody {...props} />,
  graphql: props => <GraphQlBody {...props} />,
  file: props => <FileBody {...props} />,
};

export function RequestBodyTab({ flowId, stepIndex }: { flowId: string; stepIndex: number }) {
  const text = useText('apiTestEditor');
  const path = itemPath(flowId, stepIndex, 'request', 'body');
  // A step without a body reads as an empty one, and a body without a mode as "none". Neither
  // default is written to the document until a mode is chosen.
  const [body = {}, setBody] = useDocumentField<PostmanBody>(path);
  const { mode = BodyMode.none } = body;
  // A text that is only begun is most likely JSON.
  const asJson = { options: { ...body.options, raw: { language: 'json' } } };
  // The spread keeps the fields of the other modes, so going from raw to another mode and back
  // finds the text again. JSON is set only if there is no raw text yet: an empty body turned to
  // raw also gets options.raw.language "json", while one with text keeps the options it has.
  // Spreading false or an empty string adds nothing.
  const setMode = (next: BodyMode) =>
    setBody({ ...body, mode: next, ...(next === BodyMode.raw && !body.raw && asJson) });
  const toOption = (value: BodyMode) => ({ value, label: text(`body.mode.${value}`) });
  return (
    <div className={styles.table}>
      <div className={styles.row}>
        <SelectInput
          autosize
          ariaLabel={text('body.mode')}
          options={(Object.keys(modes) as BodyMode[]).map(toOption)}
          value={toOption(mode)}
          onChange={({ value }) => setMode(value)}
        />
        {mode === BodyMode.raw && <RawLanguage path={path} />}
      </div>
      {modes[mode]({ flowId, path })}
      <LeftOut path={itemPath(flowId, stepIndex)} />
    </div>
  );
}

/** Of a body that the method leaves at home, and how it goes out all the same. */
function LeftOut({ path }: { path: Path }) {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  // Yields the method only while the body is left out, so undefined doubles as the sign to draw
  // nothing. A request that names no method counts as GET.
  const method = useDerivedValue(path, (item?: PostmanItem) =>
    item && leavesBodyOut(item) ? (item.request?.method ?? 'GET') : undefined,
  );
  // Reads the rows at the moment of the click, with a missing list taken as empty. A row with the
  // same key is dropped before the new one is appended, so the setting stands there once however
  // often this runs, and the other rows keep their order. It is the same list that the settings
  // tab edits.
  const sendIt = () => {
    const settings = [...path, 'vornTemporaryStorage', 'vornProtocolProfileBehavior'];
    const rows = (store.read(settings) as { key?: string }[] | undefined) ?? [];
    store.write(settings, [...rows.filter(({ key }) => key !== sendsEveryBody.key), sendsEveryBody]);
  };
  // Has to stay below the hooks, since React needs them called in the same order on each render.
  if (!method) return null;
  return (
    <p role="status" className={styles.leftOut}>
      {text('body.left.out', { method })}
      <TextButton size="small" label={text('body.send')} onClick={sendIt} />
    </p>
  );
}

function NoBody() {
  const text = useText('apiTestEditor');
  return <p className={styles.none}>{text('body.none')}</p>;
}

function UrlEncodedBody({ path }: BodyProps) {
  const text = useText('apiTestEditor');
  return (
    <DocumentTable
      ariaLabel={text('body.mode.urlencoded')}
      valueRoot={[...path, 'urlencoded']}
      fieldDefs={useRowColumns()}
      emptyPlaceholder={text('fields.add')}
    />
  );
}

const languages = ['json', 'text', 'xml', 'html', 'javascript'];
/**
 * Shared by the language select and the raw editor. They pass nothing to each other; a choice
 * reaches the editor through this place in the document.
 */
const languagePath = (path: Path): Path => [...path, 'options', 'raw', 'language'];

function RawLanguage({ path }: { path: Path }) {
  const text = useText('apiTestEditor');
  // The fallback "text" has to match the one in RawBody, or the select would name another language
  // than the editor uses.
  const [language = 'text', setLanguage] = useDocumentField<string>(languagePath(path));
  const toOption = (value: string) => ({ value, label: text(`body.language.${value}`) });
  return (
    <SelectInput
      autosize
      ariaLabel={text('body.language')}
      options={languages.map(toOption)}
      value={toOption(language)}
      onChange={({ value }) => setLanguage(value)}
    />
  );
}

function RawBody({ path }: BodyProps) {
  const text = useText('apiTestEditor');
  const [body = '', setBody] = useDocumentField<string>([...path, 'raw']);
  const [language = 'text'] = useDocumentField<string>(languagePath(path));
  return (
    <div className={styles.editor}>
      <Editor label={text('body.raw')} value={body} onChange={setBody} format={language as EditorLanguage} />
    </div>
  );
}

function GraphQlBody({ path }: BodyProps) {
  const text = useText('apiTestEditor');
  const [query = '', setQuery] = useDocumentField<string>([...path, 'graphql', 'query']);
  // The variables are held as text, not as a parsed object, so JSON that is only half typed can be
  // stored as it stands.
  const [variables = '', setVariables] = useDocumentField<string>([...path, 'graphql', 'variables']);
  return (
    <div className={styles.editors}>
      <div>
        <h3>{text('body.graphql.query')}</h3>
        <Editor label={text('body.graphql.query')} value={query} onChange={setQuery} format="graphqlschema" />
      </div>
      <div>
        <h3>{text('body.graphql.variables')}</h3>
        <Editor
          label={text('body.graphql.variables')}
          value={variables}
          onChange={setVariables}
          format="json"
        />
      </div>
    </div>
  );
}

interface EditorProps {
  label: string;
  value: string;
  onChange: (value: string) => void;
  format: EditorLanguage;
}

/**
 * Shared by the raw and GraphQL bodies, so both offer variables as completions. The memo without
 * dependencies hands over the same options object on each render, so a new identity never looks
 * like a change of options.
 */
function Editor({ label, value, onChange, format }: EditorProps) {
  const extraCompleters = useVariableCompleters();
  // References to variables are no faults of the language.
  const optionsOverrides = useMemo(() => ({ useWorker: false, showPrintMargin: false }), []);
  return (
    <SourceCodeEditor
      ariaLabel={label}
      text={value}
      height={220}
      {...{ onChange, format, extraCompleters, optionsOverrides }}
    />
  );
}

function FileBody({ flowId, path }: BodyProps) {
  const filePath = [...path, 'file'];
  // Only the setter is needed, as the selector gets the path of the field itself. Clearing writes
  // undefined there and leaves the mode at "file".
  const [, setFile] = useDocumentField<object>(filePath);
  return (
    <div className={styles.row}>
      <BodyFileSelector
        flowId={flowId}
        bodyFieldName={filePath}
        onChange={setFile}
        onClear={() => setFile(undefined)}
      />
    </div>
  );
}
