import { useController } from 'react-hook-form';
import { SelectInput } from '../../kit/select-input.tsx';
import { useText } from '../../shell/texts/use-text.ts';

interface ChoiceFieldProps {
  name: string;
  label: string;
  ariaLabel?: string;
  /** The text of each value is the key "<texts>.<value>". */
  values: readonly (string | number)[];
  texts: string;
  /** What counts while nothing was chosen. */
  usual?: string;
}

/** A choice whose plain value is the setting. */
export function ChoiceField({ name, label, ariaLabel, values, texts, usual }: ChoiceFieldProps) {
  const text = useText('settings');
  const { field } = useController({ name });
  const options = values.map(value => ({ value, label: text(`${texts}.${value}`) }));
  return (
    <SelectInput
      label={label}
      ariaLabel={ariaLabel}
      name={name}
      options={options}
      placeholder={usual && text(`${texts}.${usual}`)}
      value={options.find(option => option.value === field.value)}
      onChange={option => field.onChange(option.value)}
      onBlur={field.onBlur}
    />
  );
}
