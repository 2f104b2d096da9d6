import { OnFailure } from '../../../model/steps/script/index.ts';
import { RadioGroupField } from '../../kit/radio-group-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';

const choices = {
  [OnFailure.FailImmediately]: 'trainer.assert.fail',
  [OnFailure.FailTestAtEnd]: 'trainer.assert.fail.at.end',
  [OnFailure.ContinueWithWarning]: 'trainer.assert.continue.and.warning',
};

/** What a failing step does to the test. */
export function FailureChoice({ name }: { name: string }) {
  const text = useText('trainer');
  return (
    <RadioGroupField
      name={name}
      label={text('trainer.assert.when.step.fails')}
      required
      options={Object.entries(choices).map(([value, key]) => ({ value, label: text(key) }))}
    />
  );
}
