/*
 * Shows the body of a sent request in the way that suits its mode. `SentBodyView` looks the mode
 * up in a table of views: forms become rows, GraphQL two code views, raw text goes to the response
 * viewer, and a file appears as its name. Where the body says too little about itself, length and
 * type are taken from the request's headers.
 */
import type { ReactNode } from 'react';
import { formatContent } from '../../../../api-tests/document/items.ts';
import type {
  FormDataRow,
  PostmanBody,
  PostmanRequest,
  RequestFile,
} from '../../../../api-tests/document/types.ts';
import { CodeView } from '../../../kit/code-view/code-view.tsx';
import { toLines } from '../../../kit/code-view/text-lines.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { SelectedFileTag } from '../files/selected-file-tag.tsx';
import { type DisplayRow, KeyValueRowsTable } from './key-value-rows-table.tsx';
import { ResponseBodyViewer } from './response-body-viewer.tsx';
import styles from './results.module.css';

const ariaLabel = 'API request body';

/**
 * `name` has to be given in lower case, as only the header's own key is lowered. Disabled headers
 * are skipped, the first match wins, and a null value becomes `undefined`.
 */
const headerOf = ({ header = [] }: PostmanRequest, name: string): string | undefined =>
  header.find(({ key, disabled }) => !disabled && key?.toLowerCase() === name)?.value ?? undefined;

const views: Partial<Record<string, (body: PostmanBody, request: PostmanRequest) => ReactNode>> = {
  // File rows arrive as elements rather than strings, which the table renders without masking.
  formdata: ({ formdata = [] }) => <KeyValueRowsTable rows={formDataRowsForDisplay(formdata)} />,
  urlencoded: ({ urlencoded = [] }) => <KeyValueRowsTable rows={urlencoded} />,
  graphql: ({ graphql }) => <GraphQlBodyView query={graphql?.query} variables={graphql?.variables} />,
  // An empty text has length 0, so the viewer shows its note for an empty body.
  raw: ({ raw = '' }, request) => (
    <ResponseBodyViewer
      ariaLabel={ariaLabel}
      body={raw}
      contentLength={raw.length}
      contentType={headerOf(request, 'content-type')}
    />
  ),
  // A missing or unreadable length gives `NaN`, and `||` turns that, like 0, into `undefined`, so
  // that no size is shown.
  file: ({ file }, request) => (
    <FileBodyView
      body={file}
      contentLength={Number(headerOf(request, 'content-length')) || undefined}
      contentType={headerOf(request, 'content-type')}
    />
  ),
};

/**
 * The `!` holds because a request without a body looks up `none`, which has no view, so the call
 * is skipped. A mode that is not in the table ends the same way, in a viewer without content that
 * says the body is empty.
 */
export const SentBodyView = ({ request }: { request: PostmanRequest }) =>
  views[request.body?.mode ?? 'none']?.(request.body!, request) ?? (
    <ResponseBodyViewer ariaLabel={ariaLabel} />
  );

interface GraphQlBodyViewProps {
  query: string | undefined;
  variables: string | undefined;
}

/**
 * The defaults give `toLines` a string even when the request has no query or no variables.
 */
function GraphQlBodyView({ query = '', variables = '' }: GraphQlBodyViewProps) {
  const text = useText('apiTestEditor');
  return (
    <div className={styles.columns}>
      <div>
        <h3>{text('body.graphql.query')}</h3>
        <CodeView ariaLabel="GraphQL Query" lines={toLines(query)} />
      </div>
      <div>
        <h3>{text('body.graphql.variables')}</h3>
        <CodeView isJson ariaLabel="GraphQL Variables" lines={toLines(variables)} />
      </div>
    </div>
  );
}

interface FileBodyViewProps {
  body: RequestFile | undefined;
  contentLength: number | undefined;
  contentType: string | undefined;
}

function FileBodyView({ body, contentLength, contentType }: FileBodyViewProps) {
  const text = useText('apiTestEditor');
  // A file known only by its path is shown by `src`; with neither name the body counts as empty.
  const fileName = body?.vornFile?.name ?? body?.src;
  // The type that the header declares goes before the file's own. Size and type are shown only
  // when both are known.
  const type = contentType ?? body?.vornFile?.type;
  if (!fileName) return <p className={styles.caption}>{text('body.empty')}</p>;
  return (
    <p className={styles.caption}>
      <SelectedFileTag size="medium" fileName={fileName} isCloud={!!body?.vornFile?.id} />{' '}
      {contentLength !== undefined && type && text('body.file.data', { length: contentLength, type })}
    </p>
  );
}

/** Files as their names. */
const formDataRowsForDisplay = (rows: readonly FormDataRow[], valueClassName?: string): DisplayRow[] =>
  rows.map(({ key, value, description, type, vornFile }) =>
    type === 'file' && vornFile?.name
      ? {
          key: key ?? '',
          value: (
            <SelectedFileTag size="small" maxWidth={25} fileName={vornFile.name} isCloud={!!vornFile.id} />
          ),
          valueClassName,
        }
      : { key: key ?? '', value, description: formatContent(description) },
  );
