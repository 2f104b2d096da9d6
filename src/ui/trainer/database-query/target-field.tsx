/*
 * Edits the target of one row, with the input chosen by the row's source. For `metadata` it offers
 * a fixed list of facts, for any other source, or none yet, a pattern field for a cell. Both write
 * to the same form field, so the text already there is kept when the source changes.
 */
import { useController } from 'react-hook-form';
import type { Option } from '../../../trainer/store/http-step-options.ts';
import { SelectInput } from '../../kit/select-input.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { useOptions } from '../answers/use-options.ts';
import { PatternField } from '../forms/pattern-field.tsx';
import { METADATA_TARGETS } from './query-values.ts';

interface TargetFieldProps {
  /** The row in the form. */
  name: string;
  source: Option | undefined;
  /** After the row has it. */
  onTarget: (target: string) => void;
}

/** Where in the result: a fact from a list, or a cell such as "2.email". */
export function TargetField({ name, source, onTarget }: TargetFieldProps) {
  const text = useText('database');
  const { field } = useController({ name: `${name}.target` });
  const facts = useOptions(METADATA_TARGETS, 'answer.metadata');
  // A stored target that isn't among the facts, such as "2.email", finds no option, so the list
  // shows no choice.
  if (source?.value === 'metadata') {
    return (
      <SelectInput
        ariaLabel={text('query.target')}
        options={facts}
        value={facts.find(({ value }) => value === field.value)}
        onChange={({ value }) => field.onChange(value)}
        onBlur={field.onBlur}
      />
    );
  }
  return (
    <PatternField
      name={`${name}.target`}
      ariaLabel={text('query.target')}
      placeholder={text('query.target.cell')}
      onChange={typed => {
        field.onChange(typed);
        // Only typed cells are reported; choosing a fact changes the row alone.
        onTarget(typed);
      }}
    />
  );
}
