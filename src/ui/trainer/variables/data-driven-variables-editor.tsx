import { zodResolver } from '@hookform/resolvers/zod';
import { useEffect, useState } from 'react';
import { type UseFormReturn, useFieldArray, useForm } from 'react-hook-form';
import { addUserNamespace, removeUserNamespace, uuidV4 } from '../../../model/page/index.ts';
import type { DataDrivenVariable } from '../../../trainer/store/variables/data-driven-variables.ts';
import { IconButton, SecondaryButton } from '../../kit/buttons.tsx';
import { DataTable, type TableColumn } from '../../kit/data-table.tsx';
import { Form } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { caseInsensitiveNaturalCompare } from '../../kit/text-comparison.ts';
import { useCheckboxTableSelection } from '../../kit/use-checkbox-table-selection.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { VariableAutocompleteField } from '../../variables/variable-autocomplete-field.tsx';
import { useLeaveQuestion } from '../forms/leave-question.tsx';
import { letWindowClose } from '../panel/use-closing-window.ts';
import { PanelBar } from './panel-bar.tsx';
import { useVariableListValidationSchema } from './variable-list-rules.ts';
import styles from './variables.module.css';

interface Row {
  name: string;
  default_value: string;
  uuid: string;
}

interface DataDrivenVariablesEditorProps {
  /** A test of the service may lack defaults. */
  variableList: readonly { name: string; default_value?: string | null }[];
  onApply: (list: DataDrivenVariable[]) => void;
  onClose: () => void;
}

const LIST = 'variables';
const DELETE_COLUMN_WIDTH = 50;

const toRows = (list: DataDrivenVariablesEditorProps['variableList']): Row[] =>
  list
    .map(({ name, default_value }) => ({
      name: removeUserNamespace(name),
      default_value: default_value ?? '',
      uuid: uuidV4(),
    }))
    .sort((a, b) => caseInsensitiveNaturalCompare(a.name, b.name));

/** The variables that the test takes in, with the values that count where nobody gives others. */
export function DataDrivenVariablesEditor({
  variableList,
  onApply,
  onClose,
}: DataDrivenVariablesEditorProps) {
  const text = useText('variables');
  // A save brings the list anew, and must not take away what is typed.
  const [rows] = useState(() => toRows(variableList));
  const form = useForm<{ [LIST]: Row[] }>({
    defaultValues: { [LIST]: rows },
    mode: 'onTouched',
    resolver: zodResolver(useVariableListValidationSchema(LIST)) as never,
  });
  const { fields, prepend, remove } = useFieldArray({ control: form.control, name: LIST });
  const selection = useCheckboxTableSelection({ keyField: 'uuid' });
  const { isDirty, isSubmitting, errors, submitCount } = form.formState;
  const { leaveBy, question } = useLeaveQuestion({
    wouldLose: () => isDirty,
    closeWindow: letWindowClose,
  });
  // What keeps the list from being applied may be on another page.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each attempt
  useEffect(() => {
    const wrong = errors[LIST]?.findIndex?.(Boolean) ?? -1;
    if (wrong >= 0) selection.tableRef.current?.showRow(wrong);
  }, [submitCount]);

  const removeRow = (row: Row, at: number) => {
    if (selection.isSelected(row.uuid)) selection.toggleSelection(row.uuid);
    remove(at);
  };
  const removeTicked = () => {
    remove(fields.flatMap(({ uuid }, at) => (selection.isSelected(uuid) ? at : [])));
    selection.clearAll();
  };
  const columns = useColumns(form, removeRow);

  return (
    <Form
      form={form}
      className={styles.editor ?? ''}
      onSubmit={values => {
        onApply(
          values[LIST].map(({ name, default_value }) => ({
            name: addUserNamespace(name),
            default_value: default_value || '',
          })),
        );
        onClose();
      }}
    >
      <PanelBar
        title={text('view.data.driven')}
        note={text('variables.table.data.driven.note')}
        isIdle={!isDirty || isSubmitting}
        onBack={() => leaveBy(onClose)}
      />
      <div className={styles.bar}>
        <SecondaryButton
          startIcon="delete"
          label={text('variables.table.delete.selected.button')}
          disabled={!selection.selectedKeys.length}
          onClick={removeTicked}
        />
        <SecondaryButton
          startIcon="add"
          label={text('variables.table.new.button')}
          onClick={() => {
            prepend({ name: '', default_value: '', uuid: uuidV4() });
            selection.tableRef.current?.showRow(0);
          }}
        />
      </div>
      {fields.length ? (
        <DataTable
          resizable
          ariaLabel={text('variables.table.data.driven')}
          rows={fields}
          keyOf={({ uuid }) => uuid}
          nameOf={({ uuid }) => {
            const typed = form.getValues(LIST).find(row => row.uuid === uuid)?.name;
            return typed || text('variables.table.unnamed');
          }}
          columns={columns}
          selection={selection}
        />
      ) : (
        <p className={styles.none}>{text('variables.table.empty')}</p>
      )}
      {question}
    </Form>
  );
}

function useColumns(
  { getValues }: UseFormReturn<{ [LIST]: Row[] }>,
  removeRow: (row: Row, at: number) => void,
): TableColumn<Row>[] {
  const text = useText('variables');
  const nameAt = (at: number, uuid: string) => getValues(`${LIST}.${at}.name`) || uuid;

  return [
    {
      key: 'name',
      label: text('variables.table.name.label'),
      render: ({ uuid, name }, at) => (
        <FormField
          key={uuid}
          name={`${LIST}.${at}.name`}
          ariaLabel={text('variables.table.name.label')}
          autoFocus={!name}
        />
      ),
    },
    {
      key: 'default_value',
      label: text('variables.table.default.value.label'),
      render: ({ uuid }, at) => (
        <VariableAutocompleteField
          key={uuid}
          name={`${LIST}.${at}.default_value`}
          ariaLabel={text('variables.table.default.value.label')}
          handleChangeEnabled
        />
      ),
    },
    {
      key: 'delete',
      label: <span className="visually-hidden">{text('common:table.actions')}</span>,
      width: DELETE_COLUMN_WIDTH,
      render: (row, at) => (
        <IconButton
          iconName="delete"
          ariaLabel={text('common:table.row.delete', { item: nameAt(at, row.uuid) })}
          onClick={() => removeRow(row, at)}
        />
      ),
    },
  ];
}
