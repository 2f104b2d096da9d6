import { type Control, useFieldArray, useFormContext, useWatch } from 'react-hook-form';
import type { SettingsValues } from '../../../shell/channels/settings.ts';
import { IconButton, SecondaryButton } from '../../kit/buttons.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { CheckboxInput } from '../../kit/toggles.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './settings.module.css';

const columns = ['enabled', 'key', 'value', 'description'];

export function HttpHeadersSettingsTab() {
  const text = useText('settings');
  const { control } = useFormContext<SettingsValues>();
  const { fields, append, remove } = useFieldArray({ control, name: 'extraHttpHeaders' });
  return (
    <>
      <h2>{text('headers.title')}</h2>
      <p className={styles.note}>
        {text('headers.note')} {text('headers.workers')} {text('browser.next')}
      </p>
      {fields.length === 0 ? (
        <p className={styles.empty}>{text('headers.empty')}</p>
      ) : (
        <table className={styles.headers}>
          <thead>
            <tr>
              {columns.map(column => (
                <th key={column}>{text(`headers.${column}`)}</th>
              ))}
              <td />
            </tr>
          </thead>
          <tbody>
            {fields.map((field, index) => (
              <HeaderRow key={field.id} index={index} control={control} onRemove={() => remove(index)} />
            ))}
          </tbody>
        </table>
      )}
      <div>
        <SecondaryButton
          label={text('headers.add')}
          onClick={() => append({ disabled: false, key: '', value: '', description: '' })}
        />
      </div>
    </>
  );
}

interface HeaderRowProps {
  index: number;
  control: Control<SettingsValues>;
  onRemove: () => void;
}

function HeaderRow({ index, control, onRemove }: HeaderRowProps) {
  const text = useText('settings');
  const { setValue } = useFormContext<SettingsValues>();
  const { disabled, key } = useWatch({ control, name: `extraHttpHeaders.${index}` });
  const name = (field: string) => `extraHttpHeaders.${index}.${field}`;
  const change = { shouldDirty: true };
  return (
    <tr aria-label={key ? text('headers.row', { key }) : text('headers.row.empty')}>
      <td>
        <CheckboxInput
          aria-label={text('headers.enabled')}
          checked={!disabled}
          onChange={isEnabled => setValue(`extraHttpHeaders.${index}.disabled`, !isEnabled, change)}
        />
      </td>
      <td>
        <FormField name={name('key')} ariaLabel={text('headers.key')} />
      </td>
      <td>
        <FormField
          name={name('value')}
          _component="textarea"
          ariaLabel={text('headers.value')}
          title={text('headers.value.lines')}
          // A line break would begin another header.
          _handleChange={(_, value: string) => {
            if (/[\r\n]/.test(value)) {
              setValue(`extraHttpHeaders.${index}.value`, value.replace(/[\r\n]+/g, ' '), change);
            }
          }}
        />
      </td>
      <td>
        <FormField name={name('description')} _component="textarea" ariaLabel={text('headers.description')} />
      </td>
      <td>
        <IconButton iconName="delete" size="sm" ariaLabel={text('headers.remove')} onClick={onRemove} />
      </td>
    </tr>
  );
}
