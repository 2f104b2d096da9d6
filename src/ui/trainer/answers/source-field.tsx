import { useFormContext } from 'react-hook-form';
import type { Option } from '../../../trainer/store/http-step-options.ts';
import { FormField } from '../../kit/form-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { useOptions } from './use-options.ts';

interface SourceFieldProps {
  /** The row in the form. */
  name: string;
  sources: readonly Option[];
}

/** Which part of the answer the row is about. */
export function SourceField({ name, sources }: SourceFieldProps) {
  const text = useText('trainer');
  const { setValue } = useFormContext();
  return (
    <FormField
      _component="select"
      name={`${name}.source`}
      ariaLabel={text('answer.source')}
      data={useOptions(sources, 'answer.source')}
      // A place in one part is none in another.
      _handleChange={() => setValue(`${name}.target`, '')}
    />
  );
}
