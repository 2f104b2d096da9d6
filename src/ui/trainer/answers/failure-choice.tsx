import { RadioGroupField } from '../../kit/radio-group-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { useFailureOptions } from '../forms/failure-options.ts';

/** What a failing step does to the test. */
export function FailureChoice({ name }: { name: string }) {
  const text = useText('trainer');
  return (
    <RadioGroupField
      name={name}
      label={text('trainer.assert.when.step.fails')}
      required
      options={useFailureOptions()}
    />
  );
}
