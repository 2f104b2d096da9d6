import { useWatch } from 'react-hook-form';
import { isInputVariable } from '../../../trainer/store/variable-lists.ts';
import { FieldNote } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { useVariablesOfStep } from './variables-of-step.tsx';

/** The name of a new variable; it may take the place of one that the test takes in, which only costs a warning. */
export function VariableNameField({ name }: { name: string }) {
  const text = useText('trainer');
  const typed = useWatch({ name });
  const { usableVariablesAsList } = useVariablesOfStep();
  const isTaken = usableVariablesAsList.some(
    variable => isInputVariable(variable) && variable.humanizedName === typed,
  );
  return (
    <div>
      <FormField
        name={name}
        label={text('trainer.variable.set.name')}
        placeholder={text('trainer.variable.set.name.placeholder')}
        autoFocus
      />
      {isTaken && <FieldNote kind="warning">{text('variable.name.taken')}</FieldNote>}
    </div>
  );
}
