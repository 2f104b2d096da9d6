/*
 * Shows the form's parameter list as a table whose inputs are bound to the form by path, such as
 * "parameters.0.name". By default a row can be renamed, given a default and a value, or deleted,
 * and a button appends an empty row. With `valuesOnly` the name becomes a row header and just the
 * value can be edited. Edits land in the surrounding form, and `onValueChange` also hands the
 * row's index and value to the caller on blur.
 */
import { useFieldArray, useFormContext } from 'react-hook-form';
import { IconButton, TextButton } from '../kit/buttons.tsx';
import { EditableTextField } from '../kit/editable-text-field.tsx';
import { useText } from '../shell/texts/use-text.ts';
import { VariableAutocompleteField } from '../variables/variable-autocomplete-field.tsx';
import type { SnippetFormValues } from './save-snippet.ts';
import styles from './snippet-editor.module.css';

interface ParameterTableProps {
  /** Names and defaults belong to the snippet, which is not edited here. */
  valuesOnly?: boolean;
  /** When a value is left. */
  onValueChange?: (index: number, value: string) => void;
}

/** The parameters of a snippet, in the form's field "parameters". */
export function ParameterTable({ valuesOnly = false, onValueChange }: ParameterTableProps) {
  const text = useText('snippets');
  // The form comes from context, so this must be rendered inside a provider whose form has a
  // "parameters" array.
  const { control } = useFormContext<SnippetFormValues>();
  // The row key is named `rowKey` because the hook would otherwise write its generated key to
  // `id`, where a parameter keeps its own id. Keys also outlive a shift of positions: delete row 0
  // of two, and the other row keeps its key while its paths change from "parameters.1" to
  // "parameters.0".
  const { fields, append, remove } = useFieldArray({ control, name: 'parameters', keyName: 'rowKey' });
  return (
    <div className={styles.parameters}>
      {fields.length > 0 && (
        <table>
          <thead>
            <tr>
              <th>{text('parameter.name')}</th>
              {!valuesOnly && <th>{text('parameter.default')}</th>}
              <th>{text('parameter.value')}</th>
              {!valuesOnly && <td />}
            </tr>
          </thead>
          <tbody>
            {fields.map(({ rowKey, name, default_value }, index) => (
              <tr key={rowKey}>
                {valuesOnly ? (
                  <th scope="row">{name}</th>
                ) : (
                  (['name', 'default_value'] as const).map(field => (
                    <td key={field}>
                      <EditableTextField
                        fullWidth
                        name={`parameters.${index}.${field}`}
                        ariaLabel={text(`parameter.${field}.of`, { position: index + 1 })}
                      />
                    </td>
                  ))
                )}
                <td>
                  <VariableAutocompleteField
                    name={`parameters.${index}.currentValue`}
                    placeholder={default_value}
                    ariaLabel={valuesOnly ? name : text('parameter.value.of', { position: index + 1 })}
                    onBlur={value => onValueChange?.(index, value)}
                  />
                </td>
                {!valuesOnly && (
                  <td>
                    <IconButton
                      iconName="delete"
                      size="sm"
                      ariaLabel={text('parameter.delete', { name: name || index + 1 })}
                      onClick={() => remove(index)}
                    />
                  </td>
                )}
              </tr>
            ))}
          </tbody>
        </table>
      )}
      {!valuesOnly && (
        <TextButton
          size="small"
          startIcon="add"
          label={text('parameter.add')}
          onClick={() => append({ name: '', default_value: '', currentValue: '' })}
        />
      )}
    </div>
  );
}
