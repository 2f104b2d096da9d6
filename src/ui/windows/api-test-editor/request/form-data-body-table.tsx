/*
 * Edits the rows of a form-data body, where each row sends either a text or a file. The columns
 * are described once for the shared table, and the value column draws its own cell according to
 * the type of the row. Texts and file choices go back through the change callback of the cell,
 * while the file selector also gets the path of its row in the document.
 */
import { useMemo } from 'react';
import type { FormDataRow } from '../../../../api-tests/document/types.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { ReferenceInput } from '../../../variables/reference-input.tsx';
import type { CellProps, FieldDef } from '../../key-value-table/key-value-table.tsx';
import type { Path } from '../document/document-store.ts';
import { BodyFileSelector } from '../files/body-file-selector.tsx';
import { DocumentTable } from './document-table.tsx';

interface FormDataBodyTableProps {
  flowId: string;
  /** Of the list of rows. */
  bodyFieldName: Path;
}

export function FormDataBodyTable({ flowId, bodyFieldName }: FormDataBodyTableProps) {
  const text = useText('apiTestEditor');
  // A path is an array and may be a new one on each render, though its parts are the same. As a
  // string it compares by content, so the columns are not rebuilt for nothing.
  const root = JSON.stringify(bodyFieldName);
  const columns = useMemo(
    (): FieldDef[] => [
      { name: text('form.data.body.enabled'), key: 'disabled', type: 'inverted-checkbox' },
      { name: text('form.data.body.key'), key: 'key', width: '20%', variableAutosuggest: true },
      {
        name: text('form.data.body.type'),
        key: 'type',
        type: 'select',
        width: '82px',
        defaultValue: 'text',
        options: [
          { value: 'text', label: text('form.data.body.text') },
          { value: 'file', label: text('form.data.body.file') },
        ],
      },
      {
        name: text('form.data.body.value'),
        key: 'value',
        type: 'custom',
        // Turns the string back into a path and adds the row: the root ["a","b"] with index 2
        // gives ["a","b",2]. The path follows the row's current index, not an id.
        render: cell => (
          <FormDataValueCell {...cell} flowId={flowId} valueRoot={[...JSON.parse(root), cell.index]} />
        ),
      },
      {
        name: text('form.data.body.description'),
        key: 'description',
        width: '19.5%',
        variableAutosuggest: true,
      },
    ],
    [text, flowId, root],
  );
  return (
    <DocumentTable
      ariaLabel={text('form.data.body.input.field')}
      valueRoot={bodyFieldName}
      fieldDefs={columns}
      emptyPlaceholder={text('fields.add')}
    />
  );
}

interface FormDataValueCellProps extends CellProps {
  /**
   * The file selector needs it along with the path.
   */
  flowId: string;
  /** Of the row. */
  valueRoot: Path;
}

/** A text, or the file that the field sends. */
function FormDataValueCell({ def, row, change, flowId, valueRoot }: FormDataValueCellProps) {
  // A row without a type is treated as text, in line with the default of the type column.
  const { type, value } = row as FormDataRow;
  if (type !== 'file') {
    return (
      <ReferenceInput
        quiet
        ariaLabel={def.ariaLabel ?? def.name}
        value={String(value ?? '')}
        onChange={typed => change({ value: typed })}
      />
    );
  }
  // Clearing unsets both src and vornFile, so that neither is left behind to name a file.
  return (
    <BodyFileSelector
      size="small"
      flowId={flowId}
      bodyFieldName={valueRoot}
      onChange={change}
      onClear={() => change({ src: undefined, vornFile: undefined })}
    />
  );
}
