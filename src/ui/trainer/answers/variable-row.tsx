import type { ReactNode } from 'react';
import type { Option } from '../../../trainer/store/http-step-options.ts';
import { FormField } from '../../kit/form-field.tsx';
import { maybeStringify } from '../../kit/values.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { Readout } from '../forms/readout.tsx';
import styles from './answers.module.css';
import { SourceField } from './source-field.tsx';

interface VariableFieldsProps {
  /** The row in the form. */
  name: string;
  sources: readonly Option[];
  target?: ReactNode;
  /** What the variable would be now. */
  value: unknown;
  /** Why there is none. */
  missing?: string | undefined;
}

/** A place in the answer and the name under which later steps know it; below it what it is now. */
export function VariableFields({ name, sources, target, value, missing }: VariableFieldsProps) {
  const text = useText('trainer');
  return (
    <div className={styles.cells}>
      <FormField
        name={`${name}.name`}
        ariaLabel={text('answer.name')}
        placeholder={text('answer.name')}
        _className={styles.name ?? ''}
      />
      <SourceField name={name} sources={sources} />
      {target}
      <div className={styles.note}>
        {missing ?? <Readout label={text('answer.now')} value={String(maybeStringify(value) ?? '')} />}
      </div>
    </div>
  );
}
