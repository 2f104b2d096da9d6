import type { ReactNode } from 'react';
import { useFormContext } from 'react-hook-form';
import type { Option } from '../../../trainer/store/http-step-options.ts';
import { FormField } from '../../kit/form-field.tsx';
import { maybeStringify } from '../../kit/values.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { Readout } from '../forms/readout.tsx';
import styles from './answers.module.css';
import { useOptions } from './use-options.ts';

interface VariableFieldsProps {
  /** The row in the form. */
  name: string;
  sources: readonly Option[];
  target?: ReactNode;
  /** What the variable would be now. */
  value: unknown;
}

/** A place in the answer and the name under which later steps know it; below it what it is now. */
export function VariableFields({ name, sources, target, value }: VariableFieldsProps) {
  const text = useText('trainer');
  const { setValue } = useFormContext();
  return (
    <div className={styles.cells}>
      <FormField
        name={`${name}.name`}
        ariaLabel={text('answer.name')}
        placeholder={text('answer.name')}
        _className={styles.name ?? ''}
      />
      <FormField
        _component="select"
        name={`${name}.source`}
        ariaLabel={text('answer.source')}
        data={useOptions(sources, 'answer.source')}
        // A place in one source is none in another.
        _handleChange={() => setValue(`${name}.target`, '')}
      />
      {target}
      <div className={styles.note}>
        <Readout label={text('answer.now')} value={String(maybeStringify(value) ?? '')} />
      </div>
    </div>
  );
}
